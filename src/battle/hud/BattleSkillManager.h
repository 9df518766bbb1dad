#pragma once

#include <string>

#include "core/Singletons.h"
#include "fighters/Fighter.h"

namespace Ostra {

// Manages the tactics of a battle and the points that they cost. The player gets points for destroyed buildings. The
// current points are in battleState().
class BattleSkillManager : public Singleton<BattleSkillManager> {
public:
  void Begin();                                                  // call it at the start of a battle
  // Gives points each time the destruction reaches the next step.
  void GetStrategyPointBuildingDestoryPercent(int32_t percent);
  void ConfirmCastSkill(const std::string& spellListID);  // call it when the tactic was aimed; subtracts its cost
  // The fighter that casts the tactic; created at the first use.
  static Ref<GameBattle::Fighter> spell(const std::string& spellListID);
  static bool isStriking(const std::string& spellListID);  // is being aimed or cast

private:
  int32_t StrategyPointCount = 0;  // steps of destruction for which the player has got points
};

}  // namespace Ostra
