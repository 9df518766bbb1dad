#pragma once

#include <memory>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "objects/Template.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class BattleSkillData;

// One of the places for tactics in an attack: which tactic stands there, or which town hall opens it. A tap on it leads
// to where one is chosen for it.
class BattleSkillIconItem : public Component, public NeedsAllReferences {
public:
  Ref<Object> LockGO;
  Ref<Text> NeedLV;
  Ref<Image> IconGO, IconFrame;
  Ref<Object> NoNum;  // in place of a price
  Ref<Text> CostNum;  // what its first use in a battle costs
  Ref<Object> Chosen;

  void InitInfo(int32_t nIndex, int32_t nlevel, const std::shared_ptr<BattleSkillData>& data);
  void ShowChosen(bool isShown) { Chosen->setActive(isShown); }

  void onCreated() override;

private:
  void Refresh();
  void OnClickItem();

  int32_t skillIndex_ = 0, unlockLevel_ = 0;
  std::shared_ptr<BattleSkillData> number_;  // none: it is free
};

}  // namespace Ostra
