#include "core/WaitMaskRequest.h"

#include "core/Hooks.h"

namespace Ostra {

// A request that was made before the mask existed isn't counted by the mask, so it must not reduce the mask's counter.
WaitMaskRequest::WaitMaskRequest() : holds_(static_cast<bool>(hooks().setWaitMaskActive)) {
  hooks().setWaitMaskActive(true);
}

WaitMaskRequest::~WaitMaskRequest() {
  if (holds_ && World::exists() && World::current().playing()) hooks().setWaitMaskActive(false);
}

}  // namespace Ostra
