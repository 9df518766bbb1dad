#include "core/WaitMaskRequest.h"

#include "core/Hooks.h"

namespace Ostra {

// Who asked before there was a mask doesn't lower the one that came later.
WaitMaskRequest::WaitMaskRequest() : holds_(static_cast<bool>(hooks().setWaitMaskActive)) {
  hooks().setWaitMaskActive(true);
}

WaitMaskRequest::~WaitMaskRequest() {
  if (holds_ && World::exists() && World::current().playing()) hooks().setWaitMaskActive(false);
}

}  // namespace Ostra
