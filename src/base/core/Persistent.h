#pragma once

#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// Returns a component that exists once and lives as long as the game. The first call creates it. While the game ends,
// the component may already be destroyed, and can't be created again. A call then returns a component without an
// object, so that callers can still unsubscribe from it.
template <class T, class Make>
T& persistent(Ref<T>& held, const Make& make) {
  if (!held && World::current().playing()) held = make();
  return held ? *held : service<T>();
}

}  // namespace Ostra
