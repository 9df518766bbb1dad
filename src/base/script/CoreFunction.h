#pragma once

#include <boost/container/small_vector.hpp>

#include "script/Context.h"

namespace Ostra::KvLisp {

// The functions that are available to all scripts, such as arithmetic, comparisons, definitions, 3D vectors and
// recorded random choices.
struct CoreFunction {
  static void SetCoreFunction(Context& context);

  using Values = boost::container::small_vector<NodeRef, 4>;
  // Evaluates all arguments of a call in order.
  static Values EvalArgs(Args args, Context& context, Unit* src_unit, Ability* src_ability);
};

}  // namespace Ostra::KvLisp
