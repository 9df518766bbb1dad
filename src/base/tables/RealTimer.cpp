#include "tables/RealTimer.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "core/RunTimer.h"

namespace Ostra {

RealTimer::RealTimer() : preUpdate_(World::current().clock.now()) {
  RunTimer::Instance().OnUpdate += Callback<>(this, &RealTimer::handleOnUpdate);
}

void RealTimer::AddListener(RealTimerListener* listener) {
  if (std::ranges::find(listeners_, listener) == listeners_.end()) listeners_.push_back(listener);
  listener->RealTimerUpdate(TimeSpan(0));
}

void RealTimer::RemoveListener(RealTimerListener* listener) { std::erase(listeners_, listener); }

void RealTimer::handleOnUpdate() {
  const WallTime now = World::current().clock.now();
  const TimeSpan span = now - preUpdate_;
  if (span < std::chrono::seconds(1)) return;
  preUpdate_ = now;
  // Iterates over a copy of the list and skips listeners that were removed meanwhile. An exception in one listener
  // doesn't affect the others.
  for (RealTimerListener* listener : std::vector(listeners_))
    if (std::ranges::find(listeners_, listener) != listeners_.end())
      EventHelper::Do(Callback<>([listener, span] { listener->RealTimerUpdate(span); }));
}

}  // namespace Ostra
