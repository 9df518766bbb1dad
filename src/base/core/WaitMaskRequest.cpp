#include "core/WaitMaskRequest.h"

#include "core/Hooks.h"

namespace Ostra {

// A request that was made before the mask existed isn't counted by the mask, so it must not reduce the mask's counter.
WaitMaskRequest::WaitMaskRequest() : isCounted_(static_cast<bool>(hooks().setWaitMaskActive)) {
  hooks().setWaitMaskActive(true);
}

WaitMaskRequest::~WaitMaskRequest() {
  if (isCounted_ && World::exists() && World::current().playing()) hooks().setWaitMaskActive(false);
}

}  // namespace Ostra
