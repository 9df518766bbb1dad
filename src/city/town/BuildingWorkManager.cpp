#include "town/BuildingWorkManager.h"

#include "account/BuildServerMessage.h"
#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "core/GameConfigManager.h"
#include "core/OstraUtil.h"
#include "core/Session.h"
#include "ground/GameSceneHelper.h"
#include "heroes/BuildingAddress.h"
#include "hotscript/ScreenParams.h"
#include "net/Messages.h"
#include "net/messages/City.h"
#include "reflection/NotNull.h"
#include "rules/Buildings.h"
#include "rules/Prices.h"
#include "state/GameRules.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/TableHelper.h"
#include "tables/Texts.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "town/BuildingBubble.h"
#include "town/BuildingBuildCtrl.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingCombineManager.h"
#include "town/BuildingMenu.h"
#include "town/BuildingObjects.h"
#include "town/GateWall.h"
#include "ui/Screens.h"

namespace Ostra {

using KvLib::UIManager;

namespace {

constexpr int32_t kConstruction = 1, kUpgrade = 2;  // values of BuildingData::is_Creating
constexpr const char *kMessage = "Dialog_MessageUI", *kTitle = "UI_GrowActivity_00";

int32_t secondsLeft(const BuildingData& record, WallTime now) {
  return static_cast<int32_t>(std::chrono::duration_cast<std::chrono::seconds>(record.GetLeftBuildTime(now)).count());
}

int32_t priceToFinish(const BuildingData& record, WallTime now) {
  return rules::gemsToFinish(record.CodeName, secondsLeft(record, now), ExcelData::GetglobalsDic());
}

// Changes the player's capacity for resources. The capacity of a storage building counts from its placement until its
// removal.
void changeCapacity(const BuildingData& record, const buildingsTableItem* before, const buildingsTableItem* now) {
  const auto more = [&](int32_t buildingsTableItem::* capacity) {
    return (now ? now->*capacity : 0) - (before ? before->*capacity : 0);
  };
  if (record.tid == BuildTID::DB_GoldVault) player().AddTokMax("Gold", more(&buildingsTableItem::MaxMoney));
  if (record.tid == BuildTID::OilTank) player().AddTokMax("Elixir", more(&buildingsTableItem::MaxFood));
}

// Plays the end of the work. The building counts as busy until the animation is over.
void playEndOfWork(BuildingInfo& building, bool isLoop) {
  if (!building.BuildCtrl)
    building.data->is_Creating = 0;
  else if (isLoop)
    building.BuildCtrl->EndLoopBuild();
  else
    building.BuildCtrl->PlayerBuildAnimation();
}

// Hides the progress bar over the building, because the player has finished or cancelled the work.
void hideProgress(const BuildingInfo& building) {
  if (building.BuildTopPanel) building.BuildTopPanel->RefreshEmppty();
}

BuildingBuilder& builder() { return *BuildingBuilder::Instance(); }

// The open dialog in which the player can finish the work on a building for gems.
struct FinishOffer {
  Ref<BuildingInfo> building;
  int32_t cost = 0;
  std::shared_ptr<HotScript::UI::Param::Dialog_MessageUIParam> dialog;
};

int64_t nextInstanceId() {
  PlayerInfo& info = PlayerInfo::Instance();
  info.MaxInstanceId(info.MaxInstanceId() + 1);
  return info.MaxInstanceId();
}

}  // namespace

void BuildingWorkManager::StartBuildingBuild(Ref<BuildingInfo> info) {
  BuildingData& record = *info->data;
  const WallTime now = session().serverNow();
  send(C2S_Building_Create{record.BuildingCodenameClient, nextInstanceId(), record.PosX, record.PosY}, record.Group, 0,
      now);
  city().AddBuildingData(info->data);
  changeCapacity(record, nullptr, record.staticBuild);
  record.is_Creating = kConstruction;
  const int32_t seconds = record.staticBuild ? record.staticBuild->BuildingTimeSec : 0;
  if (seconds > 0) {
    record.StartBuild(now, seconds);
    if (info->BuildCtrl) info->BuildCtrl->PlayerLoopBuildAnimation();
  } else {
    FinishBuildProcess(info, now, kTookNoTime);
  }
  builder().ConfirmBuildResult(true);
}

void BuildingWorkManager::StartBuildingDecorate(Ref<BuildingInfo> info) {
  BuildingData& record = *info->data;
  send(C2S_Building_Decos{record.BuildingCodenameClient, nextInstanceId(), record.PosX, record.PosY}, record.Group, 0);
  city().AddBuildingData(info->data);
  record.is_Creating = kConstruction;
  FinishBuildProcess(info, session().serverNow(), kTookNoTime);
  builder().ConfirmBuildResult(true);
}

void BuildingWorkManager::StartUpgrade(const NotNull<BuildingData>& record) {
  const buildingsTableItem* const next = TableHelper::GetBuildByTIDLevel(record->tid, record->level + 1);
  if (!next || record->is_Creating > 0) return;
  const WallTime now = session().serverNow();
  send(C2S_Building_Upgrade{.level = next->Level}, record->Group, record->Guid, now);
  record->is_Creating = kUpgrade;
  record->StartBuild(now, next->BuildingTimeSec);
  const Ref<BuildingInfo> info = BuildingObjects::Get(record->Guid);
  if (!info) return;
  if (next->BuildingTimeSec <= 0) return FinishBuildProcess(info, now, kTookNoTime);
  if (info->BuildCtrl) info->BuildCtrl->PlayerLoopBuildAnimation();
}

void BuildingWorkManager::FinishBuildProcess(Ref<BuildingInfo> info, WallTime now, EndOfWork end) {
  const Ref<BuildingMenu> menu = BuildingMenu::Instance();
  if (end.tellsServer && menu && menu->Building_info() == info) menu->SetActive(false);  // its buttons are outdated
  info->data->FinishBuild(now);
  if (info->data->is_Creating == kConstruction) finishConstruction(info, end);
  if (info->data->is_Creating == kUpgrade) finishUpgrade(info, end);
}

void BuildingWorkManager::finishConstruction(Ref<BuildingInfo> info, EndOfWork end) {
  if (GameConfigManager::IsGameEditor()) return;
  BuildingData& record = *info->data;
  if (end.tellsServer)
    BuildServerMessage::Instance().SendC2S_Building_Complete(session().serverNow(), record.Group, record.Guid);
  playEndOfWork(*info, end.hasScaffolding);
  showExperience(info, BuildingBuilder::Instance());
}

void BuildingWorkManager::finishUpgrade(Ref<BuildingInfo> info, EndOfWork end) {
  const std::shared_ptr<BuildingData> record = info->data;
  if (end.tellsServer && !GameConfigManager::IsGameEditor())
    BuildServerMessage::Instance().SendC2S_Building_Complete(session().serverNow(), record->Group, record->Guid);
  const buildingsTableItem* const before = record->staticBuild;
  const buildingsTableItem* const next = TableHelper::GetBuildByTIDLevel(record->tid, record->level + 1);
  if (!next) return;  // the building is already at its highest level
  changeCapacity(*record, before, next);
  const Ref<BuildingInfo> made = recreateObject(info, *next);
  if (!made) return;
  playEndOfWork(*made, end.hasScaffolding);
  showExperience(made, GameSceneHelper::Instance());
}

// Replaces the object of a building by an object with the new model, at the same position. That also works while the
// player drags the building.
Ref<BuildingInfo> BuildingWorkManager::recreateObject(Ref<BuildingInfo> info, const buildingsTableItem& row) {
  if (builder().GetSelectBuilding() == info) builder().UnSelectBuilding(info);
  const std::shared_ptr<BuildingData> record = info->data;
  BuildingCombineManager::Instance().RemoveBuilding(record->Guid, record->model);
  record->UpBuildingData(std::string(row.TID), row.Level);
  city().UpdataBuildingData(record);
  if (record->tid == BuildTID::GATEWALL) {  // the gate wall is part of the map, so only its model changes
    GateWall::SetGateWallModel(info->object(), row);
    return info;
  }
  record->PosX = info->A;
  record->PosY = info->B;
  record->SetGridKey(gridKey(info->A, info->B));
  info->unSetBuilding();
  info->object().setActive(false);
  destroy(&info->object());
  return BuildingObjects::CreateBuilding(record, true);
}

void BuildingWorkManager::StartReform(const NotNull<BuildingData>& record, int32_t choice) {
  const Ref<BuildingInfo> info = BuildingObjects::Get(record->Guid);
  const auto& targets = record->GetChangeToByIndex;
  if (!info || record->is_Creating > 0 || choice < 1 || choice > std::ssize(targets)) return;
  const buildingsTableItem* const wanted =
      ExcelData::GetbuildingsTableItem(targets[static_cast<size_t>(choice - 1)] + std::to_string(record->level));
  if (!wanted) return;
  send(C2S_Building_Reform{choice}, record->Group, record->Guid);
  const Ref<BuildingInfo> made = recreateObject(info, *wanted);
  if (!made) return;
  record->is_Creating = kUpgrade;  // keeps the building busy until the animation below is over
  playEndOfWork(*made, false);
}

void BuildingWorkManager::showExperience(Ref<BuildingInfo> info, Ref<Component> timer) {
  constexpr float kDelay = 0.3f;
  const int32_t experience = info->data->staticBuild ? info->data->staticBuild->CityExp : 0;
  if (experience <= 0) return;
  OstraUtil::DelayTimeCall(kDelay, timer, [info, experience] {
    if (info) EventHelper::Do(*BuildingInfo::OnGain, info, "icon_Exp_City", experience);
  });
}

// --- Finishing the work immediately, for gems.

void BuildingWorkManager::OnClickQuickFinishButton(Ref<BuildingInfo> info) {
  const WallTime now = session().serverNow();
  auto& offer = service<FinishOffer>();
  offer.building = info;
  offer.cost = priceToFinish(*info->data, now);
  if (offer.cost == 0) return SendComplete_Gem(info, now, 0);
  offer.dialog =
      screens().ConfirmByTime(textOf(kTitle), textOf("info_Building_Build_00", {offer.cost, info->data->Name}),
          &finishForGems, {}, {}, Alignment::MiddleCenter, 1, &refreshFinishDialog);
}

// Updates the price while the dialog is open. If finishing is free now, closes the dialog.
void BuildingWorkManager::refreshFinishDialog() {
  auto& offer = service<FinishOffer>();
  if (!offer.building || !offer.dialog) return;
  offer.cost = priceToFinish(*offer.building->data, session().serverNow());
  if (offer.cost < 1) return screens().Close(kMessage);
  offer.dialog->Context = textOf("info_Building_Build_00", {offer.cost, offer.building->data->Name});
  screens().SetParam(kMessage, offer.dialog);
}

void BuildingWorkManager::finishForGems(bool yes) {
  auto& offer = service<FinishOffer>();
  if (!yes || !offer.building) return;
  if (player().Gem() < offer.cost) return screens().DriftAlertName("UI_Panel_RecruitUIScript_01");
  SendComplete_Gem(offer.building, session().serverNow(), offer.cost);
}

void BuildingWorkManager::SendComplete_Gem(Ref<BuildingInfo> info, WallTime now, int32_t cost) {
  if (info->data->BuildSecond <= 0) return;  // the work ended while the dialog was open
  if (!GameConfigManager::IsGameEditor())
    BuildServerMessage::Instance().SendC2S_Building_Complete_Gem(now, info->data->Group, info->GUID, cost);
  hideProgress(*info);
  FinishBuildProcess(info, now, kPaidWithGems);
}

// --- Cancelling the work.

void BuildingWorkManager::OnClickStopBuildButton(Ref<BuildingInfo> info) {
  screens().Confirm(
      textOf(kTitle), textOf("info_Building_Build_01", {info->data->Name, rules::kRefund}), [info](bool yes) {
        if (yes && info) askForRoom(info);
      });
}

// The service refunds a part of the price of the cancelled level. If the storage for one of its resources is full, that
// part of the refund would be lost, so asks the player first.
void BuildingWorkManager::askForRoom(Ref<BuildingInfo> info) {
  const BuildingData& record = *info->data;
  const buildingsTableItem* const cancelled = record.is_Creating == kConstruction
                                                  ? record.staticBuild
                                                  : TableHelper::GetBuildByTIDLevel(record.tid, record.level + 1);
  GameUtility::CheckResIsFullByReq(cancelled ? cancelled->BuildCostReq.view() : std::string_view(), [info](bool yes) {
    if (yes && info) stopWork(info);
  });
}

void BuildingWorkManager::stopWork(Ref<BuildingInfo> info) {
  const std::shared_ptr<BuildingData> record = info->data;
  if (record->BuildSecond <= 0) return;  // the work ended while the dialog was open
  const WallTime now = session().serverNow();
  if (!GameConfigManager::IsGameEditor()) send(C2S_Building_Create_Upgrade_Cancel{record->Guid}, record->Group, 0, now);
  record->FinishBuild(now);
  hideProgress(*info);
  if (record->is_Creating == kConstruction) {
    changeCapacity(*record, record->staticBuild, nullptr);
    city().RemoveBuilding(record->Guid);
    return BuildingObjects::discard(info);
  }
  if (info->BuildCtrl) info->BuildCtrl->StopLoopBuildAnimation();
  record->is_Creating = 0;
}

// --- The gate.

void BuildingWorkManager::AddRepairTime(
    const std::shared_ptr<BuildingData>& gate, int32_t type, int32_t addSeconds, const ReqOneInfo& cost) {
  const WallTime now = session().serverNow();
  const NotNull<BuildingData> broken(gate);
  BuildingAddress::townHall().send(C2S_Recover_Gate{type, cost.nNum}, now);
  const TimeSpan left = broken->GetLeftRepairTime(now);
  const bool endsNow = addSeconds < 0 && left > TimeSpan(0);
  broken->AddRepairTime(endsNow ? std::chrono::floor<std::chrono::seconds>(left).count() + 1 : addSeconds);
}

}  // namespace Ostra
