#pragma once

#include <memory>
#include <string_view>

#include "ai/BehaviorTreeTask.h"
#include "values/Value.h"

namespace Ostra::GameBattle {

// Creates the condition or action with this name, and sets its fields. If the name is unknown, returns null.
std::shared_ptr<const BehaviorTreeTask> makeLeaf(std::string_view name, const ValueMap& fields);

}  // namespace Ostra::GameBattle
