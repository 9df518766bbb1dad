#pragma once

#include <map>
#include <memory>
#include <string_view>

#include "ai/BehaviorTree.h"
#include "world/Global.h"

namespace Ostra::GameBattle {

// All behaviour trees, by AI id. The tables of heroes, soldiers and buildings contain the AI ids of these fighters.
class AIManager {
public:
  static AIManager& Instance() { return service<AIManager>(); }

  void Load();  // reads all behaviour trees; call it before each battle

  // Returns the tree with this id. If the id is unknown, returns the tree with the lowest id. If there are no trees,
  // returns null.
  std::shared_ptr<const BehaviorTree> GetAIBehavior(int32_t aiId);

  void Read(std::string_view fileName, std::string_view text);  // throws a LispError with the position of a mistake

private:
  std::map<int32_t, std::shared_ptr<const BehaviorTree>> aiList_;
};

}  // namespace Ostra::GameBattle
