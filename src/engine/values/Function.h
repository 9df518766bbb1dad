#pragma once

#include <functional>

#include "values/Type.h"

namespace Ostra {

// Functions with an answer as described fields and arguments: a comparison, a predicate, a way to write numbers. Those
// of scripts fit.
template <class R, class... A>
  requires(!std::is_void_v<R>)
struct Ops<std::function<R(A...)>> : PlainOps {
  using Function = std::function<R(A...)>;

  static void read(const Json&, Function&, Reading& reading) { reading.fault("a function can't be read"); }
  static Json write(const Function&) { return nullptr; }
  static Value toValue(const Function& from) { return from ? Value(std::make_shared<Function>(from)) : Value(); }
  static void fromValue(const Value& from, Function& to) {
    if (!from) return void(to = nullptr);
    if (!from.is<std::shared_ptr<ValueFunction>>()) return void(to = from.held<Function>());
    to = [function = from.as<std::shared_ptr<ValueFunction>>()](A... arguments) {
      const std::array<Value, sizeof...(A)> values = {Ops<std::decay_t<A>>::toValue(arguments)...};
      std::decay_t<R> answer{};
      Ops<std::decay_t<R>>::fromValue(function->call(values), answer);
      return answer;
    };
  }
  static bool equal(const Function& a, const Function& b) { return !a && !b; }
};

}  // namespace Ostra
