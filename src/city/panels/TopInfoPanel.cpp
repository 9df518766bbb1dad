#include "panels/TopInfoPanel.h"

#include "state/PlayerData.h"
#include "tables/Globals.h"
#include "tables/TableHelper.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

bool isDeclared(const char* screen) { return UIIDAttributeManager::Instance().IsDeclared(screen); }

void showStorage(Text& held, Text& capacity, Slider& filled, const char* code, int32_t num, int32_t max) {
  held.text = player().GetTokText(code);
  capacity.text = textOf("UI_Panel_PlayerMainView_27", {max});
  filled.setValue(max > 0 ? static_cast<float>(num) / static_cast<float>(max) : 0);
}

}  // namespace

void TopInfoPanel::onStart() {
  Image_GoldIcon->sprite = iconOf(IconType::TokenIcon, "icon_Gold");
  Image_FoodIcon->sprite = iconOf(IconType::TokenIcon, "icon_Elixir");
  Image_GemIcon->sprite = iconOf(IconType::TokenIcon, "icon_Gem");
  SetAllInfo();
  player().OnTokenChange += {this, &TopInfoPanel::SetAllInfo};
}

void TopInfoPanel::onDestroyed() { player().OnTokenChange -= {this, &TopInfoPanel::SetAllInfo}; }

void TopInfoPanel::SetAllInfo() {
  SetGoldInfo();
  SetFoodInfo();
  SetDiamondInfo();
}

void TopInfoPanel::SetGoldInfo() {
  showStorage(*Text_CurGold, *Text_MaxGold, *Slider_Gold, TokenType::Gold, player().gold(), player().max_gold());
  Image_GoldMAX->setActive(player().IsGoldMax());
}

void TopInfoPanel::SetFoodInfo() {
  showStorage(*Text_CurFood, *Text_MaxFood, *Slider_Food, TokenType::Elixir, player().food(), player().max_food());
  Image_FoodMAX->setActive(player().IsFoodMax());
}

void TopInfoPanel::SetDiamondInfo() { Text_CurDiamond->text = player().GetTokText(TokenType::Gem); }

void TopInfoPanel::showDetails(const char* code) {
  if (isDeclared("Dialog_ItemParticulars")) screens().ShowParticulars(ShowItemType::Token, code, -1);
}

void TopInfoPanel::ShowCharge() {
  constexpr const char* kRecharge = "Panel_ReCharge";
  const bool isOpen = Globals::isOn("RECHARGEBUTTON_SWITCH") && isDeclared(kRecharge);
  if (isOpen)
    screens().Show(kRecharge);
  else
    screens().DriftAlertName("UI_Dialog_MessageUI_02");
}

const MemberTable<TopInfoPanel> kTopInfoPanel =
    Members<&TopInfoPanel::BG, &TopInfoPanel::Text_CurGold, &TopInfoPanel::Text_MaxGold, &TopInfoPanel::Slider_Gold,
        &TopInfoPanel::Image_GoldMAX, &TopInfoPanel::Text_CurFood, &TopInfoPanel::Text_MaxFood,
        &TopInfoPanel::Slider_Food, &TopInfoPanel::Image_FoodMAX, &TopInfoPanel::Text_CurDiamond,
        &TopInfoPanel::Image_GoldIcon, &TopInfoPanel::Image_FoodIcon, &TopInfoPanel::Image_GemIcon,
        &TopInfoPanel::Button_AddGemBtn, &TopInfoPanel::SetAllInfo, &TopInfoPanel::SetBackGroundState,
        &TopInfoPanel::OnClickGold, &TopInfoPanel::OnClickFood, &TopInfoPanel::OnClickGem, &TopInfoPanel::ShowCharge>{};

}  // namespace Ostra
