#include "objects/DelayedCalls.h"

#include <queue>

#include "objects/Component.h"
#include "objects/Objects.h"
#include "objects/Scope.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

using Due = std::pair<double, size_t>;  // due time and index in calls_

void DelayedCalls::add(Component& component, std::string method, float seconds, float interval, const Scope* scope) {
  if (component.isEnding()) return;
  if (!component.type().method(method, 0))
    throw Error("{} has no method '{}' without arguments", component.path(), method);
  const FrameClock& clock = World::current().clock;
  calls_.push_back(
      {component, std::move(method), clock.exactTime() + seconds, interval, clock.frame(), scope ? scope->id() : 0});
}

void DelayedCalls::cancel(Component& component, std::string_view method) {
  for (Call& call : calls_)
    if (call.component.id() == component.id() && (method.empty() || call.method == method)) call.component = nullptr;
}

void DelayedCalls::cancel(const Scope& scope) {
  for (Call& call : calls_)
    if (call.scope == scope.id()) call.component = nullptr;
}

void DelayedCalls::run() {
  constexpr double kTolerance = 1e-6;
  const uint64_t frame = World::current().clock.frame();
  const double now = World::current().clock.exactTime() + kTolerance;
  // Calls run in the order of their due times, also in a long frame. A call may add further calls, so keep no
  // references to entries of the list.
  std::priority_queue<Due, std::vector<Due>, std::greater<>> next;
  for (size_t i = 0; i < calls_.size(); ++i)
    if (calls_[i].frame < frame && calls_[i].due <= now) next.emplace(calls_[i].due, i);
  while (!next.empty()) {
    const size_t i = next.top().second;
    next.pop();
    const Ref<Component> component = calls_[i].component;
    if (!component) continue;
    const std::string method = calls_[i].method;
    if (calls_[i].interval <= 0)
      calls_[i].component = nullptr;
    else if ((calls_[i].due += calls_[i].interval) <= now)
      next.emplace(calls_[i].due, i);
    try {
      component->call(method);
    } catch (...) {
      Log::currentException(fmt::format("A delayed call of {} of {}", method, pathOf(component)));
    }
  }
  std::erase_if(calls_, [](const Call& call) { return !call.component; });
}

}  // namespace Ostra
