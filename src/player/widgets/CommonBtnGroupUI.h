#pragma once

#include <optional>
#include <string>
#include <vector>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "state/ReqsData.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// Which costs the player can't pay, as flags.
enum class ButtonStateEnum : int32_t { AllEnough = 1, ItemNotEnough = 2, ResNotEnough = 4 };

// The button of an action that has costs. It is grey if the player can't pay them; InitUI() checks that again. Call
// OfferGems() to let the player buy missing gold and food with gems. Example:
//
//   group->InitCommonBtnGroupUI(costs, "升级", upgrade);
class CommonBtnGroupUI : public Component {
public:
  using Costs = std::optional<std::vector<CostModel>>;

  // Set by the template. InitUI() and OfferGems() show one of the three buttons and hide the others.
  Ref<GameButton> Button_Confirm, Button_Unable, Button_BuyRes;
  Ref<Text> Text_Confirm, Text_Unable, Text_BuyRes;
  Ref<Text> Text_CostGemNum;
  Ref<Image> Image_Gem;

  // Sets the costs, the text and the action of the button. The button is enabled if the player can pay the costs. The
  // other parameters:
  //   isUnCheckRes     true: the button is always enabled
  //   isForceUnable    true: the button is disabled, if isUnCheckRes is false
  //   isCheckDefined   true: a tap on Button_Confirm doesn't run the action while the city is being attacked
  //   buyResAction     ignored
  void InitCommonBtnGroupUI(Costs costs, std::string text, Callback<> confirmAction, Callback<> buyResAction = {},
      bool isUnCheckRes = false, bool isForceUnable = false, bool isCheckDefined = false);
  void InitUI();
  ButtonStateEnum GetButtonState(std::vector<CostModel>& costs);
  static bool CheckIsDefined();  // if the city is being attacked, tells the player and returns true
  // If only resources are missing, replaces the grey button with a button that sells one of them for gems, and returns
  // true. If a cost exceeds the storage capacity, the button leads to the upgrade of the storage instead.
  bool OfferGems();
  // If the player has enough gems, asks whether to buy the missing resource with them. If the player agrees, buys it
  // and runs the action. If the cost exceeds the storage capacity, offers to upgrade the storage instead.
  void BuyResByGem();
  static void OpenUpgradeBuild(const std::string& buildTID);  // opens the upgrade of the building with the lowest level

  void onStart() override;

private:
  void confirm(bool isCheckDefined);
  void buy(const CostModel& missing);
  void showOnly(const Ref<GameButton>& button) const;

  Costs curCostModelList_;
  ButtonStateEnum curBtnStateEnum_ = ButtonStateEnum::AllEnough;
  CostModel curBuyResModel_;
  Callback<> curConfirmAction_;
  bool isUnCheckRes_ = false, isForceUnable_ = false;
};

}  // namespace Ostra
