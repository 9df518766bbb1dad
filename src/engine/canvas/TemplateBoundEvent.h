#pragma once

#include <string>
#include <vector>

#include "objects/Component.h"
#include "world/Event.h"

namespace Ostra {

// A method call that a template binds to an event. The first component of the target that has the method receives the
// call. Without "arguments", the method receives the arguments of the event, or none if it has no parameters. Example:
//   {"target": "Panel", "method": "ShowPage", "arguments": [2]}
struct TemplateBoundCall {
  Ref<Object> target;
  std::string method;
  std::vector<Value> arguments;

  void operator()(std::span<const Value> fromEvent = {}) const;
};

// An event that can also have listeners in a template. The template's listeners are called first.
template <class... A>
class TemplateBoundEvent : public Event<A...> {
public:
  std::vector<TemplateBoundCall> calls;

  TemplateBoundEvent() = default;
  // A copy of a component has the calls of its template, but not the listeners that code added.
  TemplateBoundEvent(const TemplateBoundEvent& other) : Event<A...>(), calls(other.calls) {}
  TemplateBoundEvent& operator=(const TemplateBoundEvent& other) {
    calls = other.calls;
    return *this;
  }
  using Event<A...>::operator=;
  bool empty() const { return calls.empty() && Event<A...>::empty(); }

  template <class... B>
  void operator()(const B&... arguments) const {
    if (!calls.empty()) {
      const std::vector<TemplateBoundCall> present = calls;  // a copy, because a call may change the list
      const std::vector<Value> values = {TypeConverter<std::decay_t<A>>::toValue(arguments)...};
      for (const TemplateBoundCall& call : present) call(values);
    }
    Event<A...>::operator()(arguments...);
  }
};

template <class... A>
struct TypeConverter<TemplateBoundEvent<A...>> {
  using Calls = TypeConverter<std::vector<TemplateBoundCall>>;
  static void read(const Json& from, TemplateBoundEvent<A...>& to, ReadContext& reading) {
    Calls::read(from, to.calls, reading);
  }
  static Json write(const TemplateBoundEvent<A...>& from) { return Calls::write(from.calls); }
  static Value toValue(const TemplateBoundEvent<A...>& from) {
    return std::make_shared<TemplateBoundEvent<A...>>(from);
  }
  static void fromValue(const Value& from, TemplateBoundEvent<A...>& to) { to = from.held<TemplateBoundEvent<A...>>(); }
  static bool equal(const TemplateBoundEvent<A...>& a, const TemplateBoundEvent<A...>& b) {
    return Calls::equal(a.calls, b.calls);
  }
  static void visit(TemplateBoundEvent<A...>& value, Type::VisitHandle visit, void* context) {
    Calls::visit(value.calls, visit, context);
  }
  static bool holdsHandles() { return true; }
};
template <class... A>
constexpr const Type::EventAccessFunctions* kCalling<TemplateBoundEvent<A...>> =
    &kEventCalling<TemplateBoundEvent<A...>, A...>;

}  // namespace Ostra
