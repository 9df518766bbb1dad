#pragma once

#include <string>

#include "core/Singletons.h"
#include "fighters/Fighter.h"

namespace Ostra {

// Manages the tactics of a battle and the points that they cost. The player gets points for destroyed buildings. The
// current points are in battleState().
class BattleSkillManager : public Singleton<BattleSkillManager> {
public:
  void Begin();  // call it at the start of a battle
  // Call it when the destroyed percentage has changed. Gives points for each multiple of BUILD_DESTORY_PER_RATE that
  // the percentage has newly reached. At 100 %, gives no points.
  void GetStrategyPointBuildingDestoryPercent(int32_t percent);
  // Call it when the player has aimed the tactic; subtracts its cost from the points.
  void ConfirmCastSkill(const std::string& spellListID);
  // Returns the fighter that casts the tactic. It is created when the tactic is used for the first time.
  static Ref<GameBattle::Fighter> spell(const std::string& spellListID);
  static bool isCasting(const std::string& spellListID);  // the tactic is being aimed or cast

private:
  // How many multiples of BUILD_DESTORY_PER_RATE the destroyed percentage has reached. With a rate of 10: 3 at 34 %.
  int32_t StrategyPointCount = 0;
};

}  // namespace Ostra
