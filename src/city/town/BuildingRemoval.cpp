#include "town/BuildingRemoval.h"

#include "account/BuildServerMessage.h"
#include "account/CommonMessageHandle.h"
#include "account/PlayerInfo.h"
#include "buildings/CityScreenParams.h"
#include "buildings/MapRawData.h"
#include "core/GameColors.h"
#include "core/GameConfigManager.h"
#include "core/WaitMaskRequest.h"
#include "ground/GridQueries.h"
#include "net/Messages.h"
#include "net/messages/City.h"
#include "state/Gains.h"
#include "state/GameRules.h"
#include "state/RecordData.h"
#include "tables/ExcelData.h"
#include "tables/ExcelDataHelper.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/obstaclesTableItem.h"
#include "tables/reqTableItem.h"
#include "town/BuildingBuildCtrl.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "ui/Screens.h"
#include "viewmodels/Offer.h"
#include "widgets/ItemDialogs.h"

namespace Ostra {

using namespace HotScript::UI::Param;

namespace {

constexpr const char* kTitle = "UI_GrowActivity_00";
constexpr int32_t kRefused = 2;  // ForceState of a dialog that can't be confirmed

// The obstacle that the open dialog offers to clear, and the subscription that keeps the dialog up to date.
struct RemovalDialogState {
  Ref<BuildingInfo> obstacle;
  Subscription toTokens;
};

std::vector<CostModel> costLinesOf(std::string_view reqListID) {
  const reqTableItem* const row = reqListID.empty() ? nullptr : ExcelData::GetreqTableItem(reqListID);
  return row ? CostModel::GetCostModelListFormReq(*row) : std::vector<CostModel>();
}

template <class Param>
void show(const char* screen, Param param) {
  screens().ShowOrSetParam(
      screen, TypeConverter<std::shared_ptr<Param>>::toValue(std::make_shared<Param>(std::move(param))));
}

}  // namespace

// --- Obstacles. Some can be cleared only after others.

std::vector<std::string> BuildingRemoval::blockersOf(const BuildingData& obstacle) {
  std::vector<std::string> names;
  for (const std::string& codeName : ExcelDataHelper::GetObstaclesClearCondition(obstacle.ListID))
    if (city().GetBuildingDataByBuildCodeName(codeName))
      if (const obstaclesTableItem* const row = TableHelper::GetObstaclesTableItemByCodeName(codeName))
        names.push_back(textOf(row->NameTextID));
  return names;
}

bool BuildingRemoval::HasNoRemoveBaseRequirement(const BuildingData& obstacle) { return blockersOf(obstacle).empty(); }

// Prefers an obstacle that the player can clear now. The second choice is an obstacle that the player can't pay for
// yet. The last choice is any obstacle that isn't blocked by others.
std::shared_ptr<BuildingData> BuildingRemoval::GetCouldUseObstacles() {
  const MapRawData::Building hall = city().GetTownHall();
  std::shared_ptr<BuildingData> first, allowed;
  for (const auto& [guid, obstacle] : ground().BuildingList) {
    const auto* const row = obstacle->BuildingType == BuildingDataType::Obstacles
                                ? ExcelData::GetobstaclesTableItem(obstacle->ListID)
                                : nullptr;
    if (!row || !HasNoRemoveBaseRequirement(*obstacle)) continue;
    if (!first) first = obstacle;
    if (hall && hall->level < row->ClearTownHallLevel) continue;
    if (!allowed) allowed = obstacle;
    if (row->ClearCostReq.empty() || Holdings::IsHaveCostReq(row->ClearCostReq, 1)) return obstacle;
  }
  return allowed ? allowed : first;
}

void BuildingRemoval::StartRemoveBuild(Ref<BuildingInfo> info) {
  if (const std::vector<std::string> blockers = blockersOf(*info->data); !blockers.empty())
    return screens().Alert(
        textOf(kTitle), textOf("UI_Dialog_ObstaclesRemove_00", {fmt::to_string(fmt::join(blockers, ","))}));
  auto& dialog = service<RemovalDialogState>();
  dialog.obstacle = info;
  dialog.toTokens = player().OnTokenChange.add(&updateRemoveDialog);
  showRemoveDialog(*info);
}

void BuildingRemoval::showRemoveDialog(const BuildingInfo& obstacle) {
  const obstaclesTableItem& row = *ExcelData::GetobstaclesTableItem(obstacle.data->ListID);
  const MapRawData::Building hall = city().GetTownHall();
  const rules::MissingRequirements lacks = rules::missingRequirements(row, GameUtility::playerProgress());
  const auto colour = [](bool isMet) { return *(isMet ? GameUtility::ColorGreenStr : GameUtility::ColorRedStr); };
  const Feat_levelTableItem* const feat = ExcelData::GetFeat_levelTableItem(std::to_string(row.ClearFeatLevel));
  const ValueList words{colour(!lacks.feats), feat ? textOf(feat->NameTextID) : std::string(), colour(!lacks.hall),
      hall ? hall->Name : std::string(), row.ClearTownHallLevel};
  Offer clearing{.costs = CostLine::ofReq(row.ClearCostReq)};
  clearing.needs(!lacks.hall, "UI_CityOffer_Hall", {row.ClearTownHallLevel});
  clearing.needs(!lacks.feats, "UI_Feat_NeedRank", {feat ? textOf(feat->NameTextID) : ""});
  clearing.needsCosts();
  show("Dialog_ObstaclesRemove", Dialog_ObstaclesRemoveParam{.Title = textOf(kTitle),
                                     .Context = textOf("UI_Dialog_ObstaclesRemove_01", words),
                                     .CostList = costLinesOf(row.ClearCostReq),
                                     .HarvestList = costLinesOf(row.LootReq),
                                     .OnClickOK = &askForRoomForLoot,
                                     .ForceState = clearing.missing.empty() ? 0 : kRefused,
                                     .Missing = clearing.missing});
}

// Updates the dialog, because the player may now have the missing tokens.
void BuildingRemoval::updateRemoveDialog() {
  const Ref<BuildingInfo> obstacle = service<RemovalDialogState>().obstacle;
  if (obstacle && screens().IsShow("Dialog_ObstaclesRemove")) showRemoveDialog(*obstacle);
}

void BuildingRemoval::askForRoomForLoot() {
  const Ref<BuildingInfo> obstacle = service<RemovalDialogState>().obstacle;
  if (!obstacle) return;
  if (GameData::MyCityStatusData::Instance().IsDefend()) return screens().DriftAlertName("Panel_DriftMessage_BeAttack");
  GameUtility::CheckResIsFullByReq(ExcelData::GetobstaclesTableItem(obstacle->data->ListID)->LootReq, &removeObstacle);
}

void BuildingRemoval::removeObstacle(bool yes) {
  if (!yes) return;  // the dialog stays open
  const Ref<BuildingInfo> obstacle = std::exchange(service<RemovalDialogState>(), {}).obstacle;
  if (!obstacle) return;
  screens().Close("Dialog_ObstaclesRemove");
  send(C2S_Obstacle_Complete(), obstacle->data->Group, obstacle->GUID);
  const std::string_view loot = ExcelData::GetobstaclesTableItem(obstacle->data->ListID)->LootReq;
  shrinkAndRemove(obstacle, [loot] {
    if (!loot.empty()) showGains(QDNWDef::DefInstance::getReqList(loot));
  });
}

// Blocks all input, shrinks the building, and then removes it.
void BuildingRemoval::shrinkAndRemove(Ref<BuildingInfo> info, Callback<> whenGone) {
  const auto end = [info, whenGone, waiting = std::make_shared<WaitMaskRequest>()] {
    const WaitMaskRequest over = std::move(*waiting);
    if (info) {
      city().RemoveBuilding(info->GUID);
      BuildingObjects::discard(info);
    }
    whenGone();
  };
  if (!info->BuildCtrl) return end();
  info->BuildCtrl->OnRemoveAnimationEnd = end;
  info->BuildCtrl->PlayerScaleAnimationReverse();
}

// --- Decorations.

void BuildingRemoval::StartSellDecorate(Ref<BuildingInfo> info) {
  if (info->data->BuildingType != BuildingDataType::Decorate) return;
  const std::string_view price = ExcelData::GetdecoratesTableItem(info->data->ListID)->ClearRewardReq;
  const Callback<bool> sell = [info](bool yes) {
    if (!yes || !info) return;
    if (!GameConfigManager::IsGameEditor())
      BuildingDecosMessage::Instance().SendC2S_Building_Decos_SellRequest(info->data->Group, info->GUID);
    shrinkAndRemove(info, [] {});
  };
  const auto checkRoom = [price, sell] { GameUtility::CheckResIsFullByReq(price, sell); };
  ItemDialogs::ItemSupply(textOf("UI_Panel_Shop_19"), textOf("UI_Panel_Shop_20"), costLinesOf(price), {}, "", checkRoom,
      {}, textOf("UI_Panel_Shop_21"), 0);
}

// --- The gate. A new city has only its ruin.

void BuildingRemoval::StartRepairGateRuin(Ref<BuildingInfo> ruin) {
  const buildingsTableItem* const gate = TableHelper::GetBuildByTIDLevel(BuildTID::GATE, 1);
  if (!gate || ruin->data->tid != BuildTID::GATE_RUIN) return;
  const rules::MissingRequirements lacks = rules::missingRequirements(*gate, GameUtility::playerProgress());
  if (lacks.feats) {
    const Feat_levelTableItem* const feat = ExcelData::GetFeat_levelTableItem(std::to_string(gate->FeatLevel));
    return screens().Alert(
        textOf("into_GateRepair_07"), textOf("into_GateRepair_08", {feat ? textOf(feat->NameTextID) : ""}));
  }
  if (lacks.hall)
    return screens().Alert(textOf("into_GateRepair_00"), textOf("into_GateRepair_01", {gate->TownHallLevel}));
  if (lacks.stage) {
    screens().Show("Dialog_BuildingBattle", std::string(gate->ListID));
    CommonMessageHandle::Instance().IsOpenShop = false;
    return;
  }
  const std::vector<CostModel> cost = costLinesOf(gate->BuildCostReq);
  ItemDialogs::ItemSupply(
      textOf(kTitle), textOf("into_GateRepair_02", {textOf(gate->NameTextID)}), cost, cost, "",
      [ruin] { replaceGateRuin(ruin); }, {}, textOf("into_GateRepair_03"), 0);
}

void BuildingRemoval::replaceGateRuin(Ref<BuildingInfo> ruin) {
  if (!ruin) return;
  city().RemoveBuilding(ruin->GUID);
  BuildingObjects::discard(ruin);
  const Ref<BuildingInfo> gate =
      BuildingBuilder::CreateBuilding(BuildTID::GATE, PlayerInfo::Instance().MaxInstanceId() + 1);
  if (!gate) return;
  BuildingObjects::moveTo(*gate, GridQueries::GetGridInfo(MapRawData::GatePosX, MapRawData::GatePosY, true));
  BuildingBuilder::Instance()->SelectBuilding(gate);
  BuildingBuilder::Instance()->ConfirmBuild();
}

}  // namespace Ostra
