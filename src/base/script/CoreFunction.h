#pragma once

#include <boost/container/small_vector.hpp>

#include "script/Context.h"

namespace Ostra::KvLisp {

// What every script can use: arithmetic, comparison, definitions, functions, vectors of space, recorded choices.
struct CoreFunction {
  static void SetCoreFunction(Context& context);

  // The values of a call's arguments, in order: the first step of most functions of the host.
  using Values = boost::container::small_vector<NodeRef, 4>;
  static Values EvalArgs(Args args, Context& context, Unit* src_unit, Ability* src_ability);
};

}  // namespace Ostra::KvLisp
