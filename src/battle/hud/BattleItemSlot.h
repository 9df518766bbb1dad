#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "match/BattleItems.h"
#include "objects/Template.h"
#include "ui/UTweener.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// A button for an item that heals all units of the player.
class BattleItemSlot : public Component, public NeedsAllReferences {
public:
  Ref<GameButton> Button;
  Ref<Image> Image_Bottom, Image_Icon, Image_Top, Image_CdMask;
  Ref<UTweener> Tween_cdMaskAnim;  // turns the clock hand at the edge of the cooldown mask
  Ref<Text> Text_Name, Text_Num, Text_CdTime;
  Ref<Object> Image_Null;  // visible if the player has too few items

  std::string key;      // id of its row in the table `globals`
  bool isOnce = false;  // can be used once per battle; else it has a cooldown

  void Init();
  void onFrame() override;

private:
  void use();
  void show();

  int32_t held_ = 0;
  float wait_ = 0, left_ = 0;  // wait_: cooldown in seconds; left_: remaining seconds of the cooldown
  bool isSpent_ = false;
};

}  // namespace Ostra
