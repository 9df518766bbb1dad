#pragma once

#include <memory>
#include <string_view>

#include "ai/Task.h"
#include "values/Value.h"

namespace Ostra::GameBattle {

// The leaf of this name, with what its text sets of it. None when there is no such one.
std::shared_ptr<const Task> makeLeaf(std::string_view name, const ValueMap& fields);

}  // namespace Ostra::GameBattle
