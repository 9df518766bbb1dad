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
  // Gives points each time the destroyed percentage reaches the next multiple of BUILD_DESTORY_PER_RATE.
  void GetStrategyPointBuildingDestoryPercent(int32_t percent);
  void ConfirmCastSkill(const std::string& spellListID);  // call it when the tactic was aimed; subtracts its cost
  // The fighter that casts the tactic; created at the first use.
  static Ref<GameBattle::Fighter> spell(const std::string& spellListID);
  static bool isCasting(const std::string& spellListID);  // is being aimed or cast

private:
  int32_t StrategyPointCount = 0;  // multiples of BUILD_DESTORY_PER_RATE for which the player has got points
};

}  // namespace Ostra
