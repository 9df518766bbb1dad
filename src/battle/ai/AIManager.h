#pragma once

#include <map>
#include <memory>
#include <string_view>

#include "ai/BehaviorTree.h"
#include "world/Global.h"

namespace Ostra::GameBattle {

// The behaviour trees of the text asset "BehaviorTrees", by AI id. The tables of fighters name these ids.
class AIManager {
public:
  static AIManager& Instance() { return service<AIManager>(); }

  void Load();  // before each battle, because an update can change the text

  // Returns the first tree for an unknown id; null if there are no trees.
  std::shared_ptr<const BehaviorTree> GetAIBehavior(int32_t aiId);

  void Read(std::string_view fileName, std::string_view text);  // throws a ScriptFailure with the position of a mistake

private:
  std::map<int32_t, std::shared_ptr<const BehaviorTree>> aiList_;
};

}  // namespace Ostra::GameBattle
