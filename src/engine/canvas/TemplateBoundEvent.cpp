#include "canvas/TemplateBoundEvent.h"

#include "world/Log.h"

namespace Ostra {

void TemplateBoundCall::operator()(std::span<const Value> fromEvent) const {
  if (!target) return;
  const auto callWith = [&](std::span<const Value> values) {
    for (const Ref<Component>& component : target->components<Component>()) {
      if (!component->type().method(method, static_cast<int>(values.size()))) continue;
      component->callWith(method, values);
      return true;
    }
    return false;
  };
  if (!arguments.empty() ? callWith(arguments) : callWith(fromEvent) || (!fromEvent.empty() && callWith({}))) return;
  Log::errorOnce("{} has no method '{}' that accepts the arguments of the bound event", target->path(), method);
}

const MemberTable<TemplateBoundCall> kTemplateBoundCall =
    Members<&TemplateBoundCall::target, &TemplateBoundCall::method, &TemplateBoundCall::arguments>{};

}  // namespace Ostra
