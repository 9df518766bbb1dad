#include "abilities/AbilityManager.h"
#include "assets/SoundManager.h"
#include "camera/CameraMove.h"
#include "camera/CameraShots.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/KvEventManager.h"
#include "core/RunTimer.h"
#include "field/BattleScene.h"
#include "field/StageCompletionWaiter.h"
#include "fighters/Fighter.h"
#include "ground/CurrentScene.h"
#include "ground/GameSceneHelper.h"
#include "ground/Gates.h"
#include "hotscript/ScreenParams.h"
#include "match/BattleData.h"
#include "match/BattleScreenHooks.h"
#include "match/GameBattleHelper.h"
#include "record/Recorder.h"
#include "state/BuffContainer.h"
#include "state/PlayerData.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

// The course of a battle: its clock, the fight and its end.
namespace Ostra {

using namespace GameBattle;
using KvLib::GameSceneType;
using KvLib::UIManager;

// --- The clock.

void BattleScene::SetBattleShowTime(int32_t seconds) {
  MaxBattleTime = seconds;
  CurBattleTime = 0;
  isClockStopped_ = true;
  sendTime(seconds);
}

void BattleScene::sendTime(int32_t left) {
  lastTime_ = left;
  KvEventManager::Inst().CallEvent("BattleScene.UpdateBattleTime", {left});
}

void BattleScene::UpdateBattleTime() {
  if ((!isViewState && !IsInBattle) || TimePause || isClockStopped_) return;
  CurBattleTime += World::current().clock.delta();
  const int32_t left = toInt(static_cast<float>(MaxBattleTime + 1) - CurBattleTime);
  if (left > 0) {
    if (left != lastTime_) sendTime(left);
    return;
  }
  isClockStopped_ = true;
  sendTime(0);
  // The time limit doesn't end a replay.
  if (!RecordFactory::IsRecording()) OnSceneTimeEnd();
}

// While the player views the opponent's city, the end of the time starts the attack. During the fight, it ends the
// battle.
void BattleScene::OnSceneTimeEnd() {
  BattleManager& manager = BattleManager::Instance();
  if (isViewState) return manager.StartBattle();
  manager.CaculateStars(false);
  const bool isWin = battleState().BattleStar > 0, isInCity = CurrentScene::CurBattleStage() == BattleStage::Castle;
  if (isInCity)
    BattleOver(isWin, BattleEndStyle::TimeEnd);
  else
    manager.OutCityOver(isWin, BattleEndStyle::TimeEnd);
}

void BattleScene::UpdateBuildingDestoryPercent() {
  const int32_t percent = BattleManager::Instance().DestoryPercent();
  if (std::exchange(buildingDestoryPercent_, percent) == percent) return;
  KvEventManager::Inst().CallEvent("BattleScene.BuildingDestoryPercent", {percent});
  battleScreen().DestroyedMore(percent);
}

int32_t BattleScene::CaculateHonor() const {
  if (CurrentScene::CurBattleStage() != BattleStage::Castle) return 0;
  return BattleData::Instance().Defender->CityHonor(battleState().BattleStar);
}

// --- The fight.

// If the gate is closed, catapults break it. After a successful surprise attack, the attackers start inside the wall
// instead.
void BattleScene::BattleStart() {
  constexpr float kLook = 0.5f;
  if (!RecordFactory::IsRecording()) KvEventManager::Inst().CallEvent("Panel_BattleMainViewScript.FadeOut");
  const Ref<ICityGate> gate = breaksGate() ? Gates::ChengmenGroup() : nullptr;
  const bool hasGate = gate && gate->GetGatePos();
  if (hasGate && SneakAttackType == 1) {
    // The camera has shown the gate, and ignored touches.
    CameraMove::Instance()->UpdateBattleStage();
    CameraMove::Instance()->ActionEnable(true);
    return BattleManager::Instance().SwitchToCastleStage();
  }
  if (hasGate && !Gates::IsGateBrake())
    CameraShots::Instance()->SwitchFromCastleToGateBrake(0);
  else
    CameraShots::Instance()->SwitchFromSkipToCastle(kLook);
}

namespace {

bool isRaid(GameSceneType scene) {
  using enum GameSceneType;
  return std::ranges::count(std::array{PlunderScene, PlunderRecordScene, CityBattleScene, ExpeditionScene,
                                DuelBattleScene, PlunderMonsterScene},
             scene) > 0;
}

}  // namespace

void BattleScene::EnterBattle() {
  isViewState = IsBattleWin = false;
  IsInBattle = battleState().IsInBattle = RunTimer::Instance().IsUpdate = true;
  battleScreen().UpdateViewState(BattleScreenHooks::State::Battle);
  SetBattleShowTime(sceneParam->MaxBattleTime);
  isClockStopped_ = false;
  const bool isInCity = CurrentScene::CurBattleStage() == BattleStage::Castle;
  if (!isInCity) CameraMove::Instance()->ActionEnable(true);
  for (const BattleUnits::List* const side : {&battleUnits().Players, &battleUnits().OutBattleEnemeys})
    for (const Ref<Fighter>& each : *side)  // replaces the name tags of the heroes by health bars
      if (each) each->InitBloodUI(each->ObjType, each->groupType);
  SoundManager::Instance().PlaySound(AssetType::Sound, !isInCity              ? "SOUND_PROMPT_BATTLE_OUTSIDE"
                                                       : !isRaid(SceneType()) ? "SOUND_PROMPT_BATTLE_INTSIDE"
                                                       : SneakAttackType == 1 ? "SOUND_PROMPT_BATTLE_ASSULT"
                                                                              : "");
  KvEventManager::Inst().CallEvent("BattleScene.EnterBattle");
  if (isInCity) enterCastle();
  dropPending();
}

namespace {

// If the player attacks another player, they lose their own protection against attacks.
void removeShield() {
  auto& buffs = GameData::ServerBuffData::Instance();
  if (const BuffContainer::Buff shield = buffs.GetBuffByAction(UserBuff::BuffAction::BUFF_TYPE_SHIELD))
    if (shield->RemainTime().count() > 0) buffs.RemoveBuff(shield);
}

}  // namespace

void BattleScene::enterCastle() {
  *GameLib::KvUnit::AbilityManager::IsAllAuto = false;
  GameSceneHelper::Instance()->ReMapCenter(ground().Grid_X, ground().Grid_Y);
  for (const Ref<Fighter>& enemy : BattleUnits::List(battleUnits().AllEnemys)) {
    if (!enemy) continue;
    enemy->AddBasicBuff();
    if (!enemy->IsBuilding()) enemy->InitBloodUI(enemy->ObjType, enemy->groupType);
  }
  showBars(true);
  if (SceneType() != GameSceneType::PveScene && CurrentScene::CurBattleType() == BattleType::PVP) removeShield();
}

// --- The end. Only the first call of BattleOver has an effect.

void BattleScene::BattleOver(bool isWin, BattleEndStyle style) {
  if (battleState().isBattleOver) return;
  BattleManager& manager = BattleManager::Instance();
  // Events after the victory don't change the result. A replay ends with the recorded result.
  isWin = isWin || (manager.IsOver && !RecordFactory::IsRecording());
  World::current().clock.setTimeScale(1);
  manager.CaculateStars(style == BattleEndStyle::ButtonTrigger);
  isViewState = IsInBattle = battleState().IsInBattle = false;
  IsBattleWin = battleState().m_isWin = isWin;
  UpdateBuildingDestoryPercent();
  manager.End(isWin);
  onBattleOver(isWin, style);
  if (!awaitsAnswer()) showEnd();
}

void BattleScene::showEnd() { KvEventManager::Inst().CallEvent("BattleScene.BattleOver", {IsBattleWin}); }

void BattleScene::BattleEnd(bool isWin) {
  showBars(false);
  screens().Close("Panel_BattleMainView");
  showResult(isWin);
  if (!RecordFactory::IsRecording()) reportToChannel(isWin);
  SoundManager::Instance().StopMusic();
  SoundManager::Instance().PlaySound(
      AssetType::Sound, isWin ? "SOUND_EFFECT_SETTLEMENT_WIN" : "SOUND_EFFECT_SETTLEMENT_LOSE");
  const BattleData& battle = BattleData::Instance();
  const bool isSpoken = battleState().BattleStar >= battle.AfterBattleEndDialogStar;
  showConversation(isSpoken ? battle.AfterBattleEndDialogGroupID : 0, [this] {
    if (SceneType() == GameSceneType::GuideBattleScene) battleHooks().endFirstBattle();
    StageCompletionWaiter::Instance().IsCompleteConversation(true);
  });
}

void BattleScene::showResult(bool isWin) {
  using Edition = GameConfigManager::MajiaType;
  if (*GameConfigManager::IsReviewStatus && *GameConfigManager::majiaType != Edition::None) {
    if (*GameConfigManager::majiaType == Edition::Majia_01) screens().Show("Panel_MajiaBattleOver");
    return;
  }
  if (!*GameConfigManager::IsReviewStatus && SceneType() == GameSceneType::GuideBattleScene) return;
  screens().Show("Panel_BattleResultUI", static_cast<int32_t>(CurrentScene::CurBattleStage()), isWin);
}

void BattleScene::reportToChannel(bool isWin) const {
  ValueMap told{{"是否胜利", isWin ? "True" : "False"}};
  const BattleDefenderItem& defender = *BattleData::Instance().Defender;
  const bool isAgainstPlayer =
      CurrentScene::CurBattleType() == BattleType::PVP || CurrentScene::CurBattleStage() == BattleStage::OutCastle;
  told["关卡类型"] = isAgainstPlayer ? "PVP" : "PVE";
  if (isAgainstPlayer)
    told["玩家UID"] = defender.PlayerData.userId;
  else
    told["关卡ID"] = defender.TargetPVEListID;
  GameData::PlayerData::Instance().OnCustomizeEvent("战斗记录", told);
}

// Stops the clock and the AI of all fighters until the conversation is over.
void BattleScene::showConversation(int32_t dialogGroupId, std::function<void()> then) {
  if (dialogGroupId == 0) return then();
  TimePause = true;
  const auto conversation = std::make_shared<HotScript::UI::Param::Panel_ConversationParam>();
  conversation->GroupID = dialogGroupId;
  conversation->OnFinished = {this, &BattleScene::resume};
  conversationListener_ = screens().OnCloseUIAfter.add([this, then](const std::string& id) {
    if (id != "Panel_Conversation") return;
    const Subscription last = std::move(conversationListener_);
    then();
  });
  screens().Show("Panel_Conversation", conversation);
}

}  // namespace Ostra
