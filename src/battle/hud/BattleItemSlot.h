#pragma once

#include <optional>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "match/BattleItems.h"
#include "objects/Template.h"
#include "ui/UTweener.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// A button for an item that heals all units of the player during a battle.
class BattleItemSlot : public Component, public NeedsAllReferences {
public:
  Ref<GameButton> Button;
  Ref<Image> Image_Bottom, Image_Icon, Image_Top, Image_CdMask;
  Ref<UTweener> Tween_cdMaskAnim;  // turns the clock hand at the edge of the cooldown mask
  Ref<Text> Text_Name, Text_Num, Text_CdTime;
  Ref<Object> Image_Null;  // visible if the player doesn't have enough of the item, or can't use it again

  std::string key;      // id of the item's row in the table `globals`
  bool isOnce = false;  // true: can be used once per battle; false: has a cooldown

  void Init();
  void onFrame() override;

private:
  void use();
  void show();

  std::optional<BattleItem> item_;  // set by Init
  int32_t ownedCount_ = 0;
  float cooldown_ = 0;      // length of the cooldown in seconds
  float cooldownLeft_ = 0;  // remaining seconds of the cooldown
  bool isUsedUp_ = false;
};

}  // namespace Ostra
