#pragma once

#include <string>

#include "core/Singletons.h"
#include "fighters/Fighter.h"

namespace Ostra {

// Tactics are paid with points, which come with what was destroyed. What the player holds is in battleState().
class BattleSkillManager : public Singleton<BattleSkillManager> {
public:
  void Begin();                                                           // of a battle
  void GetStrategyPointBuildingDestoryPercent(int32_t percent);           // each step of the way is paid once
  void ConfirmCastSkill(const std::string& spellListID);                  // it was aimed: now it costs
  static Ref<GameBattle::Fighter> spell(const std::string& spellListID);  // which casts it, from the first use on
  static bool isStriking(const std::string& spellListID);                 // or is being aimed

private:
  int32_t StrategyPointCount = 0;  // steps that were paid
};

}  // namespace Ostra
