#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "match/BattleItems.h"
#include "objects/Template.h"
#include "ui/UTweener.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// A thing that heals all of the player's at once.
class BattleItemSlot : public Component, public NeedsAllReferences {
public:
  Ref<GameButton> Button;
  Ref<Image> Image_Bottom, Image_Icon, Image_Top, Image_CdMask;
  Ref<UTweener> Tween_cdMaskAnim;  // goes along the edge of the mask
  Ref<Text> Text_Name, Text_Num, Text_CdTime;
  Ref<Object> Image_Null;  // he has too few

  std::string key;      // its row of globals
  bool isOnce = false;  // in a battle; else it comes back after a while

  void Init();
  void onFrame() override;

private:
  void use();
  void show();

  int32_t held_ = 0;
  float wait_ = 0, left_ = 0;  // seconds between two uses, and until the next
  bool isSpent_ = false;
};

}  // namespace Ostra
