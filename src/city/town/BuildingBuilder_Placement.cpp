#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "camera/CameraMove.h"
#include "core/GameConfigManager.h"
#include "ground/CurrentScene.h"
#include "ground/GridQueries.h"
#include "heroes/HeroData.h"
#include "heroes/LineupServerMessage.h"
#include "net/Messages.h"
#include "net/messages/City.h"
#include "rules/DefendingHeroCount.h"
#include "tables/SoundTableItem.h"
#include "tables/buildingsTableItem.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "town/BuildingWorkManager.h"
#include "town/CityPeople.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

// BuildingBuilder: places the selected building, moves it back to its old place, or removes it.
namespace Ostra {

namespace {

constexpr int32_t kTray = 1000;  // x and y of buildings that the edited layout doesn't contain; far outside the grid
constexpr int32_t kFarthestCell = 99;  // if x is larger, the edited layout doesn't contain the building

bool isInTray(const BuildingData& record) { return record.PosX > kFarthestCell; }

// Returns whether the edited layout has room for the altar at its current position. The town hall limits the number of
// defenders inside the city.
bool hasRoomInLayout(const BuildingInfo& altar) {
  if (rules::isBeforeGate({altar.gridInfo->PX, altar.gridInfo->PY})) return true;
  rules::DefendingHeroCount others;
  for (const auto& each : city().GetBuildingDatas()) {
    const bool isInside = !isInTray(*each) && !rules::isBeforeGate({each->PosX, each->PosY});
    if (each->tid == BuildTID::ShenJiang && each != altar.data && isInside) ++others.inCity;
  }
  return others.hasRoomInCity(PlayerInfo::Instance().GetPlayerTownHallInfo());
}

void sendMove(const BuildingData& record) {
  if (record.BuildingType == BuildingDataType::Decorate)
    return send(C2S_Building_Decos_Move{record.PosX, record.PosY}, record.Group, record.Guid);
  send(C2S_Building_Move{record.PosX, record.PosY}, record.Group, record.Guid);
}

}  // namespace

bool BuildingBuilder::ConfirmBuild() {
  if (!selected_ || !selected_->gridInfo) return false;
  const Ref<BuildingInfo> building = selected_;
  BuildingData& record = *building->data;
  const bool isLayout = CurrentScene::scene_status() == KvLib::GameSceneType::EditScene;
  const auto hero = CityPeople::heroOf(*building);
  if (hero && isLayout) {
    CityPeople::leavePassage(*building);
    if (!hasRoomInLayout(*building)) {
      screens().DriftAlertName("Panel_DriftMessage_BuildingHeroInCityLimit");
      return false;
    }
  }
  if (hero && !IsEditModel()) {
    if (!PlayerInfo::Instance().IsMyCity() || !CityPeople::placeHero(*building, hero)) return false;
    ConfirmBuildResult(true);
    return true;
  }
  const bool hasMoved = record.PosX != building->gridInfo->PX || record.PosY != building->gridInfo->PY;
  record.PosX = building->gridInfo->PX;
  record.PosY = building->gridInfo->PY;
  const bool isEditor = GameConfigManager::IsGameEditor();
  if (isNewCreate_) BuildingObjects::moveTo(*building, building->gridInfo);  // it may be between two cells

  if (isLayout) {
    EventHelper::Do(OnPullDownBuilding, building->data);
  } else if (isNewCreate_ && !isEditor) {
    const bool isDecorate = record.BuildingType == BuildingDataType::Decorate;
    if (isDecorate)
      BuildingWorkManager::StartBuildingDecorate(building);
    else
      BuildingWorkManager::StartBuildingBuild(building);
    return true;
  } else if (isNewCreate_) {
    PlayerInfo::Instance().MaxInstanceId(PlayerInfo::Instance().MaxInstanceId() + 1);
    city().AddBuildingData(building->data);
    BuildingWorkManager::FinishBuildProcess(building, World::current().clock.now(), BuildingWorkManager::kTookNoTime);
  } else if (hasMoved && !isEditor) {
    sendMove(record);
  }
  ConfirmBuildResult(true);
  return true;
}

void BuildingBuilder::ConfirmBuildResult(bool showRect) {
  const Ref<BuildingInfo> building = selected_;
  playSound(*building, &SoundTableItem::SetSound);
  building->Create();
  building->setBuilding();
  SelectBuilderItem = nullptr;
  UnSelectBuilding(building, showRect);
  CityPeople::ShenjiangAI(true, building);
}

void BuildingBuilder::DoBuilding(bool showRect) {
  if (!selected_ || CurrentScene::CurBattleStage() == BattleStage::OutCastle) return;
  const Ref<BuildingInfo> building = selected_;
  if (isNewCreate_) {
    CancelBuild();
    return screens().Close("Panel_Shop");
  }
  if (IsEditModel() && building->data->CoudldUseInEdit() && isInTray(*building->data))
    return StartPullBackBuilding(building);
  if (building->IsCanMove()) BuildingObjects::putBack(*building);
  ConfirmBuildResult(showRect);
}

void BuildingBuilder::ResetBuilding() {
  if (selected_ && !isNewCreate_) DoBuilding(true);
}

void BuildingBuilder::ClearPressInfo() {
  if (selected_) DoBuilding(true);
  if (isHolding_) CameraMove::Instance()->ActionEnable(true);
  setPressed(nullptr);
}

void BuildingBuilder::SetDeleteSate(bool state) {
  ClearPressInfo();
  isDeleteState_ = state;
}
void BuildingBuilder::SetClipScreenState(bool state) {
  ClearPressInfo();
  isClipScreenState_ = state;
}

void BuildingBuilder::CancelBuild() {
  if (!selected_) return;
  const Ref<BuildingInfo> building = selected_;
  if (const auto hero = CityPeople::heroOf(*building); hero && !isNewCreate_ && !IsEditModel()) {
    LineupServerMessage::Instance().SendC2S_Hanger_Remove_Lineup(BattleLineupType::Defend, hero->GUID);
    city().RemoveHero(hero->GUID);
  }
  SelectBuilderItem = nullptr;
  UnSelectBuilding(building);
  BuildingObjects::discard(building);
}

void BuildingBuilder::RotateBuilding() {
  if (!selected_) return;
  const int32_t next = static_cast<int32_t>(selected_->direction) + 1;
  selected_->ChangeDirection(static_cast<BuildingDirection>(next % static_cast<int32_t>(BuildingDirection::_Max_)));
  SetGridSprite(selected_, selected_->checkCanBuild());
}

// --- Buildings that the edited layout doesn't contain.

void BuildingBuilder::StartPullBackBuilding(Ref<BuildingInfo> info) {
  if (selected_) UnSelectBuilding(selected_);
  EventHelper::Do(OnPullBackBuilding, info->data);
  SetBuildingActiveState(info, false);
  SelectBuilderItem = nullptr;
}

void BuildingBuilder::SetBuildingActiveState(Ref<BuildingInfo> info, bool state) {
  if (!info) return;
  info->object().setActive(state);
  if (state) return SetOverflow(info, false);
  info->gridInfo = GridQueries::GetGridInfo(kTray, kTray, true);
  info->ShenjiangIndex = 0;
  info->transform().setPosition({kTray, kTray, 0});
  info->data->PosX = info->data->PosY = kTray;
  info->setBuilding();
}

void BuildingBuilder::PullBackAllEditBuilding() {
  for (const auto& record : city().GetBuildingDatas())
    if (record->CoudldUseInEdit()) SetBuildingActiveState(record->buildingInfo, false);
}

}  // namespace Ostra
