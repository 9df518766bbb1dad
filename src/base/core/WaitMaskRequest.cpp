#include "core/WaitMaskRequest.h"

#include "core/HandOvers.h"

namespace Ostra {

// Who asked before there was a mask doesn't lower the one that came later.
WaitMaskRequest::WaitMaskRequest() : holds_(static_cast<bool>(handOvers().setWaitMaskActive)) {
  handOvers().setWaitMaskActive(true);
}

WaitMaskRequest::~WaitMaskRequest() {
  if (holds_ && World::exists() && World::current().playing()) handOvers().setWaitMaskActive(false);
}

}  // namespace Ostra
