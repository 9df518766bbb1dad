#pragma once

#include "canvas/Image.h"
#include "canvas/SliderBase.h"
#include "canvas/Text.h"
#include "objects/Template.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// Shows the player's gold, food and gems. Add it to the template of any screen.
class TopInfoPanel : public Component, public NeedsAllReferences {
public:
  Ref<Image> BG;
  Ref<Text> Text_CurGold, Text_MaxGold, Text_CurFood, Text_MaxFood, Text_CurDiamond;
  Ref<Slider> Slider_Gold, Slider_Food;
  Ref<Object> Image_GoldMAX, Image_FoodMAX;  // visible when the player can't store more of this resource
  Ref<Image> Image_GoldIcon, Image_FoodIcon, Image_GemIcon;
  Ref<GameButton> Button_AddGemBtn;

  void SetAllInfo();
  void SetGoldInfo();
  void SetFoodInfo();
  void SetDiamondInfo();
  void SetBackGroundState(bool state) { BG->object().setActive(state); }

  void OnClickGold() { showDetails("Gold"); }
  void OnClickFood() { showDetails("Elixir"); }
  void OnClickGem() { showDetails("Gem"); }
  void ShowCharge();

  void onStart() override;
  void onDestroyed() override;

private:
  static void showDetails(const char* code);
};

}  // namespace Ostra
