/*
 * Gives scopes increasing numbers from 1, and ends a scope's work through the current World only
 * while one exists.
 */
#include "objects/Scope.h"

#include "objects/DelayedCalls.h"
#include "objects/Routines.h"
#include "world/World.h"

namespace Ostra {

Scope::Scope() {
  static uint64_t last = 0;
  id_ = ++last;
}

void Scope::stop() const {
  if (!World::exists()) return;
  World::current().routines().stop(*this);
  World::current().delayedCalls().cancel(*this);
}

}  // namespace Ostra
