#pragma once

#include <memory>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "objects/Template.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class BattleSkillData;

// A slot for a tactic in an attack. It shows the tactic in the slot, or the level of the town hall that unlocks the
// slot. If the slot is unlocked, a tap opens the screen in which the player chooses a tactic.
class BattleSkillIconItem : public Component, public NeedsAllReferences {
public:
  Ref<Object> LockGO;
  Ref<Text> NeedLV;
  Ref<Image> IconGO, IconFrame;
  Ref<Object> NoNum;  // shown instead of the price if the slot is empty or locked
  Ref<Text> CostNum;  // the price of the tactic's first cast in a battle
  Ref<Object> Chosen;

  void InitInfo(int32_t nIndex, int32_t nlevel, const std::shared_ptr<BattleSkillData>& data);
  void ShowChosen(bool isShown) { Chosen->setActive(isShown); }

  void onCreated() override;

private:
  void Refresh();
  void OnClickItem();

  int32_t skillIndex_ = 0, unlockLevel_ = 0;
  std::shared_ptr<BattleSkillData> tactic_;  // null: the slot is empty
};

}  // namespace Ostra
