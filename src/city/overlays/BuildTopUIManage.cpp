#include "overlays/BuildTopUIManage.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "buildings/BuildGroups.h"
#include "buildings/MapRawData.h"
#include "buildings/ProducedResource.h"
#include "buildings/WorkShopModel.h"
#include "core/GameConfigManager.h"
#include "core/Session.h"
#include "core/Stopwatch.h"
#include "ground/Ground.h"
#include "heroes/DraftModel.h"
#include "heroes/PlayerBattleSkillData.h"
#include "heroes/RecruitModel.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerSpoilData.h"
#include "net/Messages.h"
#include "net/messages/City.h"
#include "overlays/FollowObjectManager.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "overlays/Panel_BuildTopInfo.h"
#include "rules/Prices.h"
#include "scenes/GameSceneManager.h"
#include "state/GameRules.h"
#include "state/ReqsData.h"
#include "tables/ExcelData.h"
#include "tables/SpellTableItem.h"
#include "tables/TimeHelper.h"
#include "tables/Unit_draftTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/obstaclesTableItem.h"
#include "tables/tokenTableItem.h"
#include "town/BuildingAccessoryCtrl.h"
#include "town/BuildingBottomUnit.h"
#include "town/BuildingBuildCtrl.h"
#include "town/BuildingObjects.h"
#include "town/BuildingRemoval.h"
#include "town/BuildingWorkManager.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "units/BaseObject.h"

namespace Ostra {

using GameLib::KvUnit::ObjType, GameLib::KvUnit::UnitCamp;

namespace {

WallTime now() { return session().serverNow(); }

int32_t secondsOf(TimeSpan time) {
  return static_cast<int32_t>(std::chrono::duration_cast<std::chrono::seconds>(time).count());
}

// A building, and functions that show its status in the bubble above it.
struct StatusBubble {
  Ref<BuildingInfo> building;
  Panel_BuildTopInfo& bubble;
  BuildingData& record = *building->data;

  using TextColour = Panel_BuildTopInfo::TextColour;

  // Shows a short text. A tap on it opens the building's menu. State 0 hides the bubble.
  void showText(int32_t state, const char* textId, TextColour colour = TextColour::Plain, bool hasChest = false) const {
    if (state == 0) return bubble.RefreshEmppty();
    bubble.RefreshBubbleStatus(state, textId, {building.get(), &BuildingInfo::OnClickBuilding}, colour, hasChest);
  }
  void showCountdown(int32_t state, TimeSpan left, double all, const Panel_BuildTopInfo::Icon& icon = {}) const {
    const int32_t seconds = secondsOf(left);
    const bool isGate = record.CodeName == "Gate";
    bubble.RefreshBubbleSilder(building, state, state == kWork || isGate ? 50 : 20);
    bubble.RefreshBubbleButtonProgress(icon, TimeHelper::ToTimeText4(seconds),
        static_cast<float>(all > 0 ? 1 - seconds / all : 0),
        state == kWork && !isGate && rules::gemsToFinish(record.CodeName, seconds, ExcelData::GetglobalsDic()) == 0);
  }

  static constexpr int32_t kWork = 10;  // PanelState during construction and upgrades
};

// Shows that resources can be collected. If the player's storage is full and the player declined to collect, the bubble
// isn't updated until there is room.
void checkCollecting(const StatusBubble& status) {
  const std::string_view resource = producedResource(status.record);
  const bool isFull =
      GameUtility::IsNeedCheckResIsFull(resource) && player().GetTok(resource) >= player().GetTokMax(resource);
  if (!isFull) status.record.HaveStartCollect = false;
  if (status.record.HaveStartCollect) return;
  const int32_t stored = status.record.GetOutPutResource(now());
  const int32_t state = stored >= status.record.ResourceMax ? 2 : stored >= status.record.ResourceIconLimit ? 1 : 0;
  if (state == 0) return status.bubble.RefreshEmppty();
  status.bubble.RefreshBubbleButton(state, isFull, ExcelData::GettokenTableItem(resource)->TokenIcon,
      Callback<>(status.building.get(), &BuildingInfo::CollectResource));
}

bool hasItem(const char* listID) { return Holdings::HasNum(ShowItemType::Item, listID) > 0; }

void checkRecruiting(const StatusBubble& status) {
  constexpr const char* kRecruit = "Panel_RecruitUI";
  if (RecruitModel::GetLastHeroNormalFreeTimeSeconds() < 1 || RecruitModel::GetLastHeroSupperFreeTimeSeconds() < 1)
    return status.bubble.RefreshBubbleShortcut(4, {IconType::BuildOperatButton, "button_zhaomu"}, kRecruit);
  if (hasItem("Ite_trainhero_1") || hasItem("Ite_trainhero_2"))
    return status.bubble.RefreshBubbleShortcut(5, {IconType::ItemIcon, "icon_ite_trainhero_1"}, kRecruit);
  status.bubble.RefreshEmppty();
}

void checkSpoils(const StatusBubble& status) {
  int32_t state = 0;
  if (const auto& spoils = HotScriptClassMapping::PlayerSpoilData) {
    state = spoils->Length() > 0;
    spoils->SetPanelState(state);
  }
  status.showText(state, state == 1 ? "info_tips_03" : "info_tips_04", StatusBubble::TextColour::Plain, state != 1);
}

void checkDraft(const StatusBubble& status) {
  constexpr const char* kScreen = "Panel_Draft";
  const std::string kind = DraftModel::DraftType();  // read only once, because the draft may end between two calls
  if (!kind.empty()) {
    const int32_t left = DraftModel::GetLastDraftSeconds();
    if (left < 1) return status.showText(2, "info_tips_06", StatusBubble::TextColour::Finished);
    const Unit_draftTableItem* const draft = ExcelData::GetUnit_draftTableItem(kind);
    return status.showCountdown(1, std::chrono::seconds(left),
        draft ? static_cast<int32_t>(draft->CostTime * (1 - status.record.staticBuild->DraftTimeRate)) : left);
  }
  // Shows the best item for recruiting soldiers that the player has. Ite_unitdraft_1 is shown only if the building has
  // reached the level that row 3 of the table Unit_draft needs.
  struct SoldierRecruitmentItem {
    int32_t state;
    const char *item, *icon, *needs;
  };
  static constexpr SoldierRecruitmentItem kRecruitingItems[] = {{6, "Ite_unitdraft_3", "icon_ite_unitdraft_3", ""},
      {7, "Ite_unitdraft_2", "icon_ite_unitdraft_2", ""}, {8, "Ite_unitdraft_1", "icon_ite_unitdraft_1", "3"}};
  for (const SoldierRecruitmentItem& order : kRecruitingItems)
    if (hasItem(order.item) &&
        (!*order.needs || status.record.level >= ExcelData::GetUnit_draftTableItem(order.needs)->DraftLevel))
      return status.bubble.RefreshBubbleShortcut(order.state, {IconType::ItemIcon, order.icon}, kScreen);
  status.showText(DraftModel::IsHaveDraftState() ? 3 : 0, "info_tips_05");
}

void checkTactics(const StatusBubble& status) {
  PlayerBattleSkillData& tactics = PlayerBattleSkillData::Instance();
  if (!tactics.IsStudingSkill()) return status.showText(tactics.IsHaveCouldStudySkill() ? 1 : 0, "info_tips_07");
  const auto studied = tactics.GetDataByKey(tactics.StudySkillKey);
  const SpellTableItem* const row = studied ? studied->StaticSpellTable() : nullptr;
  status.showCountdown(2, tactics.StudyTime.LeftTime(), tactics.StudyTime.GetAllSecond(),
      {IconType::SpellIcon, row ? std::string(row->Icon) : std::string()});
}

Panel_BuildTopInfo::Icon iconOfProduct(const WorkShopModel& work) {
  if (!work.CostBaseData) return {};
  return {GameUtility::GetFragmentIconType(work.CostBaseData->Icon), work.CostBaseData->Icon};
}

// Claims finished products, with one request for each product, and shows the progress of the current product. Does
// nothing while the screen of the workshop is open.
void checkWorkshop(const StatusBubble& status) {
  if (screens().IsShow("Panel_WorkShop")) return;
  auto& works = PlayerInfo::Instance().PlayersWorks;
  std::vector<int64_t> done;
  for (const auto& [id, work] : works)
    if (work->IsCanReward(now())) done.push_back(id);
  for (const int64_t id : done) {
    send(C2S_WORK_GET_REWARD(), "Work", 0, now());
    works.erase(id);
  }
  for (const auto& [id, work] : works)
    if (work->StartTimeStamp <= now() && now() < work->FinishTimeStamp)
      return status.showCountdown(2, work->FinishTimeStamp - now(),
          secondsOf(work->FinishTimeStamp - work->StartTimeStamp), iconOfProduct(*work));
  status.showText(1, "info_tips_08");
}

void checkGate(const StatusBubble& status) {
  if (!status.record.IsRepair()) {
    if (status.bubble.PanelState == 1 && status.building->BuildAccessoryCtrl)
      status.building->BuildAccessoryCtrl->PlayEffect("Building/Effect_Bui_chengmen");
    return status.bubble.RefreshEmppty();
  }
  status.showCountdown(1, status.record.GetLeftRepairTime(now()), status.record.staticBuild->GateRecoverTime);
}

void checkObstacle(const StatusBubble& status) {
  const obstaclesTableItem* const row = ExcelData::GetobstaclesTableItem(status.record.ListID);
  if (!row || row->Type != 1 || !BuildingRemoval::HasNoRemoveBaseRequirement(status.record))
    return status.bubble.RefreshEmppty();
  status.bubble.RefreshBubbleButton(3, 0, "", {status.building.get(), &BuildingInfo::OnClickBuilding});
}

bool canLevelUp(const BuildingData& record) {
  const buildingsTableItem& next = *record.nextBdData;
  return !rules::missingRequirements(next, GameUtility::playerProgress()) &&
         Holdings::IsHaveCostReq(next.BuildCostReq, 1);
}

void showLevelUpSign(const BuildingInfo& building, bool isIdle) {
  if (!building.BuildAccessoryCtrl || !building.data->nextBdData) return;
  building.BuildAccessoryCtrl->SetLevelupState(
      isIdle && canLevelUp(*building.data), vec2(building.gridW, building.gridH));
}

constexpr std::pair<std::string_view, void (*)(const StatusBubble&)> kGroups[] = {
    {BuildGroupType::GoldVault,
        [](const StatusBubble& status) {
          status.showText(player().IsGoldMax(), "info_tips_11", StatusBubble::TextColour::Urgent);
        }},
    {BuildGroupType::OilTank,
        [](const StatusBubble& status) {
          status.showText(player().IsFoodMax(), "info_tips_11", StatusBubble::TextColour::Urgent);
        }},
    {BuildGroupType::Defense,
        [](const StatusBubble& status) { status.showText(status.record.GetTransformState() == 1, "info_tips_01"); }},
    {BuildGroupType::FeiTing,
        [](const StatusBubble& status) {
          constexpr const char* kPoints = "Pnt_EP";
          status.showText(player().GetTok(kPoints) == player().GetTokMax(kPoints), "info_tips_14");
        }},
    {BuildGroupType::TrainHero, &checkRecruiting},
    {BuildGroupType::Altar, &checkSpoils},
    {BuildGroupType::Draft, &checkDraft},
    {BuildGroupType::TechLab, &checkTactics},
    {BuildGroupType::Work, &checkWorkshop},
    {BuildGroupType::Gate, &checkGate},
    {BuildGroupType::Obstacle, &checkObstacle},
};

// While the player returns from another city, the data is already the player's own, but the scene still shows the other
// city. So this function checks both.
bool hasBubble(const BuildingInfo& building) {
  const PlayerInfo& info = PlayerInfo::Instance();
  return building.Build && !building.data->IsCreate && building.data->tid != BuildTID::ShenJiang && info.IsMyCity() &&
         info.IsMyCityReal();
}

// Shows the name tag of a hero that stands on an altar.
void showHeroTag(GameBattle::BaseObject& hero) {
  if (hero.HaveBloodUI()) return;
  hero.InitBloodUI(ObjType::Hero, hero.groupType);
  hero.RefreshUIInfo(hero.HeroData, 0);
}

}  // namespace

void BuildTopUIManage::onStart() { start(run()); }
void BuildTopUIManage::onDestroyed() {
  stopRoutines();
  FollowObjectManager::Instance().IsHideAllByCtrl(false);
}

// Creating the overlays takes long. So the work is spread over several frames, and the overlays stay hidden until all
// are created.
Routine BuildTopUIManage::run() {
  FollowObjectManager::Instance().IsHideAllByCtrl(true);
  const auto buildings = ground().BuildingList;
  StopwatchItem budget(StopwatchUseType::HalfTheFrame, true);
  for (const auto& [id, entry] : buildings) {
    const Ref<Panel_BloodControllerScript> overlays = Panel_BloodControllerScript::Instance();
    const Ref<BuildingInfo> building = BuildingObjects::Get(id);
    if (!overlays || !building || !hasBubble(*building)) continue;
    overlays->AddFollowObject(building->Build, ObjType::Building, UnitCamp::Self);
    if (!budget.CheckTimeOver()) continue;
    co_await nextFrame();
    budget.ResetAndStart();
  }
  RefreshBuildTopState();
  co_await seconds(1);
  FollowObjectManager::Instance().IsHideAllByCtrl(false);
  for (;;) {
    RefreshBuildTopState();  // positions the overlays, too
    co_await seconds(1);
  }
}

void BuildTopUIManage::RefreshBuildTopState() {
  if (GameConfigManager::IsGameEditor()) return;
  const Ref<Panel_BloodControllerScript> overlays = Panel_BloodControllerScript::Instance();
  if (!overlays || KvLib::GameSceneManager::Instance().CurSceneType() != KvLib::GameSceneType::PlayerScene) return;
  const auto buildings = ground().BuildingList;  // a copy: completed construction changes the list
  for (const auto& [id, entry] : buildings) {
    const Ref<BuildingInfo> building = BuildingObjects::Get(id);
    if (building && building->AssociateHero) showHeroTag(*building->AssociateHero);
    if (!building || !hasBubble(*building)) continue;
    overlays->AddFollowObject(building->Build, ObjType::Building, UnitCamp::Self);
    const auto item = overlays->GetFollowObjectByObj(building->Build);
    const Ref<Panel_BuildTopInfo> bubble = static_cast<Panel_BuildingFollowObject&>(*item).BuildTopInfo;
    BuildingObjects::checkBuildBuff(building->data);
    const bool isAtWork = checkBuildState(building, *bubble);
    if (isAtWork) building->BuildBottomPanel->RefreshButton_LevelState(false, 0);
    showLevelUpSign(*building, !isAtWork);
    if (isAtWork) continue;
    if (!producedResource(*building->data).empty()) {
      checkCollecting(StatusBubble{building, *bubble});
      continue;
    }
    const auto group = std::ranges::find(
        kGroups, std::string_view(building->data->Group), [](const auto& each) { return each.first; });
    if (group != std::end(kGroups))
      group->second(StatusBubble{building, *bubble});
    else
      bubble->RefreshEmppty();  // removes the bubble of completed work
  }
  FollowObjectManager::Instance().UpdateAllPos();
}

bool BuildTopUIManage::checkBuildState(Ref<BuildingInfo> building, Panel_BuildTopInfo& bubble) {
  BuildingData& record = *building->data;
  if (record.is_Creating < 1) return false;
  const TimeSpan left = record.GetLeftBuildTime(now());
  if (left.count() > 0) {
    if (building->BuildCtrl && !building->BuildCtrl->IsLoopAnimationPlay()) building->BuildCtrl->PlayerLoopBuild();
    StatusBubble{building, bubble}.showCountdown(StatusBubble::kWork, left, record.BuildSecond);
    return true;
  }
  // The animation at the end of the work is still running.
  if (building->BuildCtrl && building->BuildCtrl->IsAnimationPlay()) return true;
  bubble.RefreshEmppty();
  // `left` isn't above 0: this is the time when the work was completed.
  BuildingWorkManager::FinishBuildProcess(building, now() + left, BuildingWorkManager::kTimeIsOver);
  return true;
}

const MemberTable<BuildTopUIManage> kBuildTopUIManage = {};

}  // namespace Ostra
