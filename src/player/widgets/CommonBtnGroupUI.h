#pragma once

#include <optional>
#include <string>
#include <vector>

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "state/ReqsData.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// What a cost lacks, as flags.
enum class ButtonStateEnum : int32_t { AllEnough = 1, ItemNotEnough = 2, ResNotEnough = 4 };

// The button of something that costs. It is gray while the player lacks some of it; gold and food that are missing can
// be had for gems:
//
//   group->InitCommonBtnGroupUI(costs, "升级", upgrade, {}, false, false, true);
class CommonBtnGroupUI : public Component {
public:
  using Costs = std::optional<std::vector<CostModel>>;

  // Set by the template: one of the three buttons is there at a time.
  Ref<GameButton> Button_Confirm, Button_Unable, Button_BuyRes;
  Ref<Text> Text_Confirm, Text_Unable, Text_BuyRes;
  Ref<Text> Text_CostGemNum;
  Ref<Image> Image_Gem;

  // Without costs, and where they aren't checked, the button can be pressed. `isCheckDefined`: not during an attack.
  void InitCommonBtnGroupUI(Costs costs, std::string text, Callback<> confirmAction, Callback<> buyResAction,
      bool isUnCheckRes, bool isForceUnable, bool isCheckDefined);
  void InitUI();
  ButtonStateEnum GetButtonState(std::vector<CostModel>& costs);
  static bool CheckIsDefined();  // the city is being attacked; the player is told
  // For screens that sell resources: while nothing else is missing, the button for it stands in place of the gray one.
  bool OfferGems();
  void BuyResByGem();  // what was missing last, after a question; then it goes on as if it had been there
  static void OpenUpgradeBuild(const std::string& buildTID);  // the lowest of that kind

  void onStart() override;

private:
  void confirm(bool isCheckDefined);
  void buy(const CostModel& missing);
  bool offerStorage(const CostModel& missing) const;
  void showOnly(const Ref<GameButton>& button) const;

  Costs curCostModelList_;
  ButtonStateEnum curBtnStateEnum_ = ButtonStateEnum::AllEnough;
  CostModel curBuyResModel_;
  Callback<> curConfirmAction_;
  bool isUnCheckRes_ = false, isForceUnable_ = false;
};

}  // namespace Ostra
