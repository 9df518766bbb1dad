#include "widgets/CommonBtnGroupUI.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "core/GameColors.h"
#include "heroes/BuildingAddress.h"
#include "net/messages/City.h"
#include "state/GameRules.h"
#include "state/PlayerData.h"
#include "state/RecordData.h"
#include "tables/tokenTableItem.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

constexpr const char* kResource = "Res";

// The question whether the player wants to upgrade a storage building. It appears if a cost exceeds the storage
// capacity, because the player then can't buy the missing resources.
struct StorageUpgradePrompt {
  const char *code, *title, *question, *buildTID;
};
constexpr StorageUpgradePrompt kStorageUpgradePrompts[] = {
    {"Gold", "升级国库", "是否跳转到升级国库?", "TID_BUILDING_GOLDVAULT"},
    {"Elixir", "升级粮仓", "是否跳转到升级粮仓?", "TID_BUILDING_OILTANK"},
};

// Returns null if the storage is large enough for the cost.
const StorageUpgradePrompt* storageUpgradeFor(const CostModel& cost) {
  if (GameUtility::fitsStorage(cost.CostCodeName, cost.CostNum)) return nullptr;
  return std::ranges::find(kStorageUpgradePrompts, cost.CostCodeName, &StorageUpgradePrompt::code);
}

}  // namespace

void CommonBtnGroupUI::onStart() { Image_Gem->sprite = iconOf(IconType::TokenIcon, "icon_Gem"); }

void CommonBtnGroupUI::InitCommonBtnGroupUI(Costs costs, std::string text, Callback<> confirmAction, Callback<>,
    bool isUnCheckRes, bool isForceUnable, bool isCheckDefined) {
  curCostModelList_ = std::move(costs);
  for (const Ref<Text>& caption : {Text_Confirm, Text_Unable, Text_BuyRes}) caption->text = text;
  curConfirmAction_ = std::move(confirmAction);
  Button_Confirm->onEnableClick = Callback<>([this, isCheckDefined] { confirm(isCheckDefined); });
  isForceUnable_ = isForceUnable;
  isUnCheckRes_ = isUnCheckRes;
  InitUI();
}

void CommonBtnGroupUI::InitUI() {
  if (isUnCheckRes_) return showOnly(Button_Confirm);
  if (isForceUnable_) return showOnly(Button_Unable);
  if (!curCostModelList_) return showOnly(Button_Confirm);
  curBtnStateEnum_ = GetButtonState(*curCostModelList_);
  showOnly(curBtnStateEnum_ == ButtonStateEnum::AllEnough ? Button_Confirm : Button_Unable);
}

void CommonBtnGroupUI::showOnly(const Ref<GameButton>& button) const {
  for (const Ref<GameButton>& each : {Button_Confirm, Button_Unable, Button_BuyRes})
    each->object().setActive(each == button);
}

ButtonStateEnum CommonBtnGroupUI::GetButtonState(std::vector<CostModel>& costs) {
  int32_t lacks = 0;
  for (CostModel& cost : costs) {
    if (cost.IsEnough()) continue;
    const bool isResource = cost.CostGroup == kResource;
    if (isResource) curBuyResModel_ = cost;
    lacks |= static_cast<int32_t>(isResource ? ButtonStateEnum::ResNotEnough : ButtonStateEnum::ItemNotEnough);
  }
  return lacks ? static_cast<ButtonStateEnum>(lacks) : ButtonStateEnum::AllEnough;
}

bool CommonBtnGroupUI::CheckIsDefined() {
  const bool isAttacked = GameData::MyCityStatusData::Instance().IsDefend();
  if (isAttacked) screens().DriftAlertName("UI_Dialog_IconMessageUI_01");
  return isAttacked;
}

void CommonBtnGroupUI::confirm(bool isCheckDefined) {
  if (curBtnStateEnum_ != ButtonStateEnum::AllEnough) return screens().DriftAlertName("UI_Dialog_EquipmentLevelUp_8");
  if (isCheckDefined && CheckIsDefined()) return;
  EventHelper::Do(curConfirmAction_);
}

// --- Buying missing resources with gems.

bool CommonBtnGroupUI::OfferGems() {
  if (!curCostModelList_ || curBtnStateEnum_ != ButtonStateEnum::ResNotEnough) return false;
  for (CostModel& cost : *curCostModelList_) {
    const StorageUpgradePrompt* const upgrade = cost.IsEnough() ? nullptr : storageUpgradeFor(cost);
    if (!upgrade) continue;
    curBuyResModel_ = cost;
    Text_Confirm->text = upgrade->title;
    Button_Confirm->onEnableClick = Callback<>([this] { BuyResByGem(); });
    showOnly(Button_Confirm);
    return true;
  }
  showOnly(Button_BuyRes);
  Text_CostGemNum->text = std::to_string(GameUtility::Res2Gem(curBuyResModel_.SpanNum()));
  Text_CostGemNum->color = Text_BuyRes->color;  // BuyResByGem may have made the previous price red
  return true;
}

void CommonBtnGroupUI::BuyResByGem() {
  if (const StorageUpgradePrompt* const upgrade = storageUpgradeFor(curBuyResModel_))
    return screens().Confirm(upgrade->title, upgrade->question, [tid = upgrade->buildTID](bool yes) {
      if (yes) OpenUpgradeBuild(tid);
    });
  const int32_t num = curBuyResModel_.SpanNum(), price = GameUtility::Res2Gem(num);
  if (player().Gem() < price) {
    Text_CostGemNum->color = *GameUtility::ColorRed;
    return screens().DriftAlertName("Panel_DriftMessage_NoEnoughGem");
  }
  const tokenTableItem* const token = ExcelData::GettokenTableItem(curBuyResModel_.CostCodeName);
  const std::string name = token ? textOf(std::string(token->NameTextID)) : curBuyResModel_.CostCodeName;
  screens().Confirm("购买", fmt::format("确认消耗{}钻石购买{}{}", price, num, name),
      [self = Ref<CommonBtnGroupUI>(this), missing = curBuyResModel_](bool yes) {
        if (yes && self) self->buy(missing);
      });
}

void CommonBtnGroupUI::buy(const CostModel& wanted) {
  CostModel missing = wanted;
  const int32_t num = missing.SpanNum(), price = GameUtility::Res2Gem(num);
  if (player().Gem() < price) {
    Button_Unable->object().setActive(true);
    return screens().DriftAlertName("Panel_DriftMessage_NoEnoughGem");
  }
  BuildingAddress::townHall().send(C2S_Gem_Buy_Res{missing.CostCodeName, num, price, 0});
  EventHelper::Do(curConfirmAction_);
  InitUI();
}

void CommonBtnGroupUI::OpenUpgradeBuild(const std::string& buildTID) {
  constexpr int32_t kLevels = 100;
  const auto city = PlayerInfo::Instance().MapRawData();
  std::shared_ptr<BuildingData> lowest;
  if (city)
    for (const auto& building : city->GetBuildingDatasByBuildTID(buildTID))
      if (building->level < (lowest ? lowest->level : kLevels)) lowest = building;
  if (!lowest) return;
  for (const char* id : {"Dialog_BuildingUpgrade", "Dialog_IconMessageUI"})
    if (screens().IsShow(id)) screens().Close(id);
  screens().Show("Dialog_BuildingUpgrade", lowest);
}

const EnumTable<ButtonStateEnum> kButtonStateEnum =
    Members<ButtonStateEnum::AllEnough, ButtonStateEnum::ItemNotEnough, ButtonStateEnum::ResNotEnough>{};

const MemberTable<CommonBtnGroupUI> kCommonBtnGroupUI =
    Members<&CommonBtnGroupUI::Button_Confirm, &CommonBtnGroupUI::Button_Unable, &CommonBtnGroupUI::Button_BuyRes,
        &CommonBtnGroupUI::Text_Confirm, &CommonBtnGroupUI::Text_Unable, &CommonBtnGroupUI::Text_BuyRes,
        &CommonBtnGroupUI::Text_CostGemNum, &CommonBtnGroupUI::Image_Gem, &CommonBtnGroupUI::InitCommonBtnGroupUI,
        &CommonBtnGroupUI::InitUI, &CommonBtnGroupUI::GetButtonState, &CommonBtnGroupUI::CheckIsDefined,
        &CommonBtnGroupUI::OfferGems, &CommonBtnGroupUI::BuyResByGem, &CommonBtnGroupUI::OpenUpgradeBuild>{};

}  // namespace Ostra
