#pragma once

#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// The one component of its kind that lives as long as the game, made by the first who asks. Who asks while the game
// ends, when nothing may be made, gets one that belongs to no object: there is something to unsubscribe from.
template <class T, class Make>
T& persistent(Ref<T>& held, const Make& make) {
  if (!held && World::current().playing()) held = make();
  return held ? *held : service<T>();
}

}  // namespace Ostra
