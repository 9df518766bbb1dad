#pragma once

#include "core/Singletons.h"

namespace Ostra {

// The state of some red dots, such as those for official ranks. RedHint.lua in the script module reads it, and contains
// the conditions of the other red dots.
class HintSystemManager : public Singleton<HintSystemManager> {
public:
  bool Feat_LevelUp_Hint = false, Feat_SelectHero_Hint = false, Feat_Event_Hint = false, Feat_Law_Hint = false,
       MonthSigin_Hint = false;
  bool MonthCard_Hint() const { return monthCard_; }
  bool FirstCharge_Hint() const { return firstCharge_; }
  bool PlayerExplorerStage() const { return playerExplorerStage_; }

  void CheckFeatLevelUpHint();
  void CheckFeatSelectHeroHint();
  void CheckFeatEventHint();
  void CheckFeatLawHint();
  void SetMontCardRedHint(bool isShown) { monthCard_ = isShown; }
  void SetFirstChargeRedHint(bool isShown) { firstCharge_ = isShown; }
  void SetPlayerExplorerStageHint(bool isShown) { playerExplorerStage_ = isShown; }
  void Clear();

private:
  void set(bool& hint, bool isShown);
  bool monthCard_ = false, firstCharge_ = false, playerExplorerStage_ = false;
};

}  // namespace Ostra
