#pragma once

#include <map>
#include <memory>
#include <string_view>

#include "ai/BehaviorTree.h"
#include "world/Global.h"

namespace Ostra::GameBattle {

// The trees of the text "BehaviorTrees", by the AI ids of the tables.
class AIManager {
public:
  static AIManager& Instance() { return service<AIManager>(); }

  void Load();  // before a battle: the text may have been updated

  // An id without a tree has the first one; none when there are no trees at all.
  std::shared_ptr<const BehaviorTree> GetAIBehavior(int32_t aiId);

  void Read(std::string_view fileName, std::string_view text);  // fails with the place of a mistake

private:
  std::map<int32_t, std::shared_ptr<const BehaviorTree>> aiList_;
};

}  // namespace Ostra::GameBattle
