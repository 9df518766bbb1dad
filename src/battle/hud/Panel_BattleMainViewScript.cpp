#include "hud/Panel_BattleMainViewScript.h"

#include "account/CommonMessageHandle.h"
#include "account/PlayerInfo.h"
#include "canvas/Track.h"
#include "core/ClientData.h"
#include "core/GameConfigManager.h"
#include "field/BattleScene.h"
#include "ground/GameSceneHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/faces/IHotScriptPlayerGuideManager.h"
#include "hud/BattleItemSlot.h"
#include "match/BattleData.h"
#include "match/GameBattleHelper.h"
#include "raids/Raids.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "state/UnlockFunctionHelper.h"
#include "tables/vipPrivilegeTableItem.h"
#include "ui/Screens.h"
#include "ui/widgets/ScrollNumberAnim.h"

// What the screen offers in which state, and what its buttons do.
namespace Ostra {

using namespace GameBattle;
using KvLib::GameSceneType;

namespace {

std::shared_ptr<BattleScene> scene() { return KvLib::GameSceneManager::Instance().Cur<BattleScene>(); }

bool isGuideOver(const char* step) {
  const auto& guide = HotScriptClassMapping::PlayerGuideManager;
  return !guide || guide->IsFinishedPlayerGuide(step);
}

constexpr const char* kSneakItems[] = {"Ite_sneak_3", "Ite_sneak_2", "Ite_sneak_1"};
bool IsHaveSneakItem() {
  return std::ranges::any_of(kSneakItems, [](const char* item) { return PlayerInfo::HasNum("Ite", item) > 0; });
}

}  // namespace

std::vector<std::pair<const char*, KvEventHandler::HandleFunc>> Panel_BattleMainViewScript::handlers() {
  using Panel = Panel_BattleMainViewScript;
  return {
      {"BattleScene.EnterBattle", {this, &Panel::EnterBattle}},
      {"BattleScene.UpdateBattleTime", {this, &Panel::OnUpdateBattleTime}},
      {"BattleScene.BattleOver", {this, &Panel::BattleOver}},
      {"BattleScene.PlunderResChange", {this, &Panel::OnPlunderResChange}},
      {"BattleScene.BuildingDestoryPercent", {this, &Panel::OnBuildingDestoryPercent}},
      {"BattleScene.updateCastleHeroNumber", {this, &Panel::updateCastleHeroNumber}},
      {"Panel_BattleMainViewScript.FadeOut", {this, &Panel::OnFadeOut}},
  };
}

// ---- From its opening to its end

void Panel_BattleMainViewScript::init() {
  if (!args.empty()) CurViewState = static_cast<ViewState>(args.front().as<int32_t>());
  initFinished();
}

void Panel_BattleMainViewScript::Open() {
  Button_Exit->onEnableClick += {this, &Panel_BattleMainViewScript::onClickButton_Exit};
  Button_StartPlunder->onEnableClick += [] { BattleManager::Instance().StartBattle(); };
  Button_Sneak->onEnableClick += [] { screens().Show("Dialog_SneakItemChoose"); };
  Button_ChangeEnemy->onEnableClick += {this, &Panel_BattleMainViewScript::onClickButton_ChangeEnemy};
  Button_Accelerate->onEnableClick += {this, &Panel_BattleMainViewScript::onClickButton_Accelerate};
  Button_AddStrategyPoint->onEnableClick += [] { battleState().AddStrategyPoint(10); };
  Button_KillAllEnemy->onEnableClick += [] { BattleManager::Instance().KillAllEnemy(); };
  Button_KillTownHall->onEnableClick += [] { BattleManager::Instance().KillTownHall(); };
  showAutoBattle();
  Slider_AutoBattle->onValueChanged += {this, &Panel_BattleMainViewScript::onAutoBattle};
  for (const auto& [path, handler] : handlers()) KvEventManager::Inst().AddEventHandler(path, handler);
  PlayerInfo::Pd().OnTokenChange += {this, &Panel_BattleMainViewScript::updateBattleCost};
  isOpen_ = true;
  UpdateViewState(CurViewState);
}

void Panel_BattleMainViewScript::Close() {
  for (const auto& [path, handler] : handlers()) KvEventManager::Inst().RemoveEventHandler(path, handler);
  PlayerInfo::Pd().OnTokenChange -= {this, &Panel_BattleMainViewScript::updateBattleCost};
  World::current().clock.setTimeScale(1);
  Rect_MSoldierSelectBar->OnExit();
  Panel_UIBattleSkill->OnExit();
}

// ---- What is there in which state

void Panel_BattleMainViewScript::UpdateViewState(ViewState viewState) {
  CurViewState = viewState;
  if (!isOpen_) return;
  for (const Ref<Object>& each : {Rect_ViewPlayerInfo, Rect_IncityPercentObj, Image_PlunderPlayerInfo,
           AutoBattleSettings, Rect_Stars, Consoles, SameClan, Image_tips, Image_Fight})
    each->setActive(false);
  for (const Ref<GameButton>& each : {Button_ChangeEnemy, Button_StartPlunder, Button_Sneak})
    each->object().setActive(false);
  SetActive(viewState != ViewState::Create);
  Button_Accelerate->object().setActive(isGuideOver("4") && !RecordFactory::IsRecording());
  if (viewState == ViewState::Create) return;
  if (viewState == ViewState::Init) return layOutNew();
  layOutOpponent();
  viewState == ViewState::Battle ? layOutFight() : layOutSearch();
  if (!RecordFactory::IsRecording()) KvEventManager::Inst().CallEvent("BattleScene.StartBattleTime");
}

void Panel_BattleMainViewScript::layOutNew() {
  constexpr const char *kGold = "icon_Gold", *kFood = "icon_Elixir", *kHonor = "icon_Honor", *kGem = "icon_Gem";
  const std::pair<Ref<Image>, const char*> icons[] = {{Image_Cost, kGold}, {Image_GoldIcon, kGold},
      {Image_ViewGoldIcon, kGold}, {Image_FoodIcon, kFood}, {Image_ViewFoodIcon, kFood}, {Image_WinMedalIcon, kHonor},
      {Image_LoseMedalIcon, kHonor}, {Image_DiamondIcon, kGem}};
  for (const auto& [image, icon] : icons) image->sprite = iconOf(IconType::TokenIcon, icon);
  for (const Ref<Image>& star : Rect_Stars->componentsBelow<Image>(Search::All))
    star->sprite =
        iconOf(IconType::Quality, star->object().isBelow(*Rect_QizhiObj) ? "icon_xing_gold" : "icon_xing_silver");
  Text_IncityPercent->text = "0%";
  Text_TimeEffect->object().setActive(false);
  OstraUtil::ActiveChildren(Rect_QizhiObj, false);
  OstraUtil::ActiveChildren(Rect_BattleStateInfoG, false);
  Rect_MSoldierSelectBar->Init(true);
  Panel_UIBattleSkill->Init(false);  // until the fight
  Panel_UIBattleItem->setActive(false);
  Rect_UIAutoBtn->object().setActive(false);
  findSpeeds();
  SetBattleSpeed(GameData::ClientData::Instance().BattleSpeed());
}

void Panel_BattleMainViewScript::layOutOpponent() {
  const BattleDefenderItem& defender = *BattleData::Instance().Defender;
  Button_Exit->object().setActive(isGuideOver("2") && !RecordFactory::IsRecording());
  Text_PlunderPlayerName->text = defender.PlayerData.name;
  Text_PlunderPlayerLevel->text = fmt::format("Lv{}", defender.PlayerData.level);
  const bool isPlunder = GameSceneHelper::IsPlunderScene();
  Rect_TargetPlayerInfo->setActive(isPlunder);
  if (!isPlunder) return;
  SameClan->setActive(defender.sameClanFlag != 0);
  Text_PluderWinMedal->text = fmt::format("+{}", defender.CityWinHonor());
  Text_PluderLoseMedal->text = fmt::format("-{}", defender.CityFailHonor());
}

void Panel_BattleMainViewScript::layOutSearch() {
  const auto battle = scene();
  Image_PlunderPlayerInfo->setActive(true);
  AutoBattleSettings->setActive(!battle->isGuideBattle && battle->sceneParam->BattleStyle < BattleStyle::SpellBattle);
  Text_TimeLabel->text = textOf("UI_BattleMainView_24");
  Button_StartPlunder->object().setActive(GameSceneHelper::IsHasGate());
  if (battle->sceneParam->BattleSort == BattleSort::HeroBattle) return;
  const bool isMonster = battle->SceneType() == GameSceneType::PlunderMonsterScene;
  if (GameSceneHelper::IsPlunderScene()) {
    Rect_ViewPlayerInfo->setActive(true);
    updateBattleCost();
    Image_Fight->setActive(SameClan->active());
    Button_ChangeEnemy->object().setActive(!isMonster && battle->sceneParam->BattleMode != BattleModeType::Revenge);
  }
  const bool isAgainstPlayer = GameSceneHelper::CurBattleType() == BattleType::PVP;
  Button_Sneak->object().setActive(
      isAgainstPlayer && !isMonster && !BattleManager::Instance().isSneaked && IsHaveSneakItem());
}

void Panel_BattleMainViewScript::layOutFight() {
  const bool isAttackOnCity = scene()->sceneParam->BattleSort == BattleSort::AttackCity;
  Text_TimeLabel->text = textOf("UI_RecorderView_7");
  Rect_Stars->setActive(isAttackOnCity);
  Rect_IncityPercentObj->setActive(isAttackOnCity);
  if (RecordFactory::IsRecording()) {  // its own screen tells the rest
    OstraUtil::ActiveChildren(object(), false, 0, {Rect_TopBarG, Rect_BattleStateInfoG});
    return;
  }
  Image_tips->setActive(SameClan->active());
  Panel_UIBattleSkill->Init(isAttackOnCity);
  showItems();
  Rect_UIAutoBtn->object().setActive(isGuideOver("4"));
  KvEventManager::Inst().CallEvent("BattleRightList.ShowUI", {true});
  Consoles->setActive(GameConfigManager::Instance().ShowConsole);
}

void Panel_BattleMainViewScript::showItems() {
  const bool isUsed = GameSceneHelper::CurBattleType() == BattleType::PVE && isGuideOver("4") &&
                      scene()->SceneType() != GameSceneType::PlunderMonsterScene && !*GameConfigManager::IsReviewStatus;
  Panel_UIBattleItem->setActive(isUsed);
  if (!isUsed) return;
  for (const Ref<BattleItemSlot>& slot : Panel_UIBattleItem->componentsBelow<BattleItemSlot>(Search::All)) slot->Init();
}

// ---- The buttons

void Panel_BattleMainViewScript::onClickButton_Exit() {
  if (CurViewState == ViewState::SearchEnemy && !GameSceneHelper::IsPlunderScene())
    return CommonMessageHandle::Instance().SendOnC2S_Return_Home();
  screens().Confirm(textOf("UI_BattleMainView_28"), textOf("UI_BattleMainView_29"), [](bool yes) {
    const auto battle = scene();
    if (!yes || !battle || battleState().isBattleOver || battleState().StageWin || battle->IsBattleWin) return;
    BattleManager::Instance().CaculateStars(false);
    const bool isWin = battle->sceneParam->BattleSort == BattleSort::AttackCity && battleState().BattleStar > 0;
    battle->BattleOver(isWin, BattleEndStyle::ButtonTrigger);
  });
}

// The clock stands until the answer comes.
void Panel_BattleMainViewScript::onClickButton_ChangeEnemy() {
  if (!GameBattleHelper::IsReSearchEnemy()) return;
  scene()->TimePause = true;
  Raids::SearchAgain();
}

void Panel_BattleMainViewScript::showAutoBattle() {
  const bool isAuto = GameData::ClientData::Instance().AutoBattleSettings();
  Slider_AutoBattle->setValue(isAuto ? 1 : 0);
  Text_AutoBattle->text = textOf(isAuto ? "UI_BattleMainView_38" : "UI_BattleMainView_37");
}

void Panel_BattleMainViewScript::onAutoBattle(float value) {
  GameData::ClientData::Instance().AutoBattleSettings(value == 1);
  showAutoBattle();
}

// ---- How fast it goes

namespace {

struct Speed {
  int32_t level;
  const char* label;
  float timeScale;
};
constexpr Speed kSpeeds[] = {{1, "x1", 1}, {2, "x2", 1.5f}, {4, "x4", 2}};

int32_t speedOfRank(int32_t rank) {  // of nobility; 0: there is no such rank
  const auto* const row = ExcelData::GetvipPrivilegeTableItem(fmt::format("vipBattleAcceleration{}", rank));
  return row ? row->ModifyValue : 0;
}

}  // namespace

void Panel_BattleMainViewScript::findSpeeds() {
  const int32_t rank = PlayerInfo::Pd().Vip_Level();
  MaxSpeedLevel = std::max(UnlockFunctionHelper::IsUnlock("BattleAcceleration") ? 2 : 1, speedOfRank(rank));
  NextSpeedLevel = MaxSpeedLevel;
  for (int32_t next = rank + 1; NextSpeedLevel == MaxSpeedLevel && speedOfRank(next) > 0; ++next) {
    NextSpeedLevel = std::max(speedOfRank(next), MaxSpeedLevel);
    NextSpeedVIP = next;
  }
}

void Panel_BattleMainViewScript::SetBattleSpeed(int32_t level) {
  const Speed* speed = std::ranges::find(kSpeeds, level, &Speed::level);
  if (speed == std::end(kSpeeds) || level > MaxSpeedLevel) speed = kSpeeds;
  CurSpeedLevel = speed->level;
  World::current().clock.setTimeScale(speed->timeScale);
  Text_Accelerate->text = speed->label;
}

// Up to the highest that he has, then from the beginning. Between the two he reads, once, how to get more.
void Panel_BattleMainViewScript::onClickButton_Accelerate() {
  const auto hint = [this](const char* text) { screens().DriftAlert(textOf(text, {NextSpeedVIP, NextSpeedLevel})); };
  if (MaxSpeedLevel == 1) return hint("UI_Panel_BattleMainViewScript_LEVEL_OR_VIP_UNLOCK");
  const Speed* const next = std::ranges::find(kSpeeds, CurSpeedLevel, &Speed::level) + 1;
  const bool isHighest = next == std::end(kSpeeds) || next->level > MaxSpeedLevel;
  if (isHighest && MaxSpeedLevel < NextSpeedLevel && std::exchange(isFirst, false))
    return hint("UI_Panel_BattleMainViewScript_30");
  isFirst = true;
  SetBattleSpeed(isHighest ? 1 : next->level);
  GameData::ClientData::Instance().BattleSpeed(CurSpeedLevel);
}

const Described<Panel_BattleMainViewScript, KvLib::BaseWidget> kPanel_BattleMainViewScript = {
    {"Button_Exit", &Panel_BattleMainViewScript::Button_Exit},
    {"Button_StartPlunder", &Panel_BattleMainViewScript::Button_StartPlunder},
    {"Button_Sneak", &Panel_BattleMainViewScript::Button_Sneak},
    {"Button_ChangeEnemy", &Panel_BattleMainViewScript::Button_ChangeEnemy},
    {"Button_Accelerate", &Panel_BattleMainViewScript::Button_Accelerate},
    {"Text_Accelerate", &Panel_BattleMainViewScript::Text_Accelerate},
    {"AutoBattleSettings", &Panel_BattleMainViewScript::AutoBattleSettings},
    {"Slider_AutoBattle", &Panel_BattleMainViewScript::Slider_AutoBattle},
    {"Text_AutoBattle", &Panel_BattleMainViewScript::Text_AutoBattle},
    {"Image_PlunderPlayerInfo", &Panel_BattleMainViewScript::Image_PlunderPlayerInfo},
    {"Text_PlunderPlayerName", &Panel_BattleMainViewScript::Text_PlunderPlayerName},
    {"Text_PlunderPlayerLevel", &Panel_BattleMainViewScript::Text_PlunderPlayerLevel},
    {"SameClan", &Panel_BattleMainViewScript::SameClan},
    {"Image_tips", &Panel_BattleMainViewScript::Image_tips},
    {"Image_Fight", &Panel_BattleMainViewScript::Image_Fight},
    {"Rect_TargetPlayerInfo", &Panel_BattleMainViewScript::Rect_TargetPlayerInfo},
    {"Text_PlunderMoney", &Panel_BattleMainViewScript::Text_PlunderMoney},
    {"Text_PlunderFood", &Panel_BattleMainViewScript::Text_PlunderFood},
    {"Text_PluderWinMedal", &Panel_BattleMainViewScript::Text_PluderWinMedal},
    {"Text_PluderLoseMedal", &Panel_BattleMainViewScript::Text_PluderLoseMedal},
    {"Image_GoldIcon", &Panel_BattleMainViewScript::Image_GoldIcon},
    {"Image_FoodIcon", &Panel_BattleMainViewScript::Image_FoodIcon},
    {"Image_WinMedalIcon", &Panel_BattleMainViewScript::Image_WinMedalIcon},
    {"Image_LoseMedalIcon", &Panel_BattleMainViewScript::Image_LoseMedalIcon},
    {"Rect_ViewPlayerInfo", &Panel_BattleMainViewScript::Rect_ViewPlayerInfo},
    {"Text_Gold", &Panel_BattleMainViewScript::Text_Gold},
    {"Text_MaxGold", &Panel_BattleMainViewScript::Text_MaxGold},
    {"Text_Food", &Panel_BattleMainViewScript::Text_Food},
    {"Text_MaxFood", &Panel_BattleMainViewScript::Text_MaxFood},
    {"Text_Gem", &Panel_BattleMainViewScript::Text_Gem},
    {"Text_Cost", &Panel_BattleMainViewScript::Text_Cost},
    {"Image_GoldBar", &Panel_BattleMainViewScript::Image_GoldBar},
    {"Image_FoodBar", &Panel_BattleMainViewScript::Image_FoodBar},
    {"Image_ViewGoldIcon", &Panel_BattleMainViewScript::Image_ViewGoldIcon},
    {"Image_ViewFoodIcon", &Panel_BattleMainViewScript::Image_ViewFoodIcon},
    {"Image_DiamondIcon", &Panel_BattleMainViewScript::Image_DiamondIcon},
    {"Image_Cost", &Panel_BattleMainViewScript::Image_Cost},
    {"Rect_TopBarG", &Panel_BattleMainViewScript::Rect_TopBarG},
    {"Text_TimeLabel", &Panel_BattleMainViewScript::Text_TimeLabel},
    {"Text_LastTime", &Panel_BattleMainViewScript::Text_LastTime},
    {"Text_TimeEffect", &Panel_BattleMainViewScript::Text_TimeEffect},
    {"Rect_Stars", &Panel_BattleMainViewScript::Rect_Stars},
    {"Rect_QizhiObj", &Panel_BattleMainViewScript::Rect_QizhiObj},
    {"Rect_IncityPercentObj", &Panel_BattleMainViewScript::Rect_IncityPercentObj},
    {"Text_IncityPercent", &Panel_BattleMainViewScript::Text_IncityPercent},
    {"UT_IncityPercentTxt", &Panel_BattleMainViewScript::UT_IncityPercentTxt},
    {"Rect_BattleStateInfoG", &Panel_BattleMainViewScript::Rect_BattleStateInfoG},
    {"Rect_MSoldierSelectBar", &Panel_BattleMainViewScript::Rect_MSoldierSelectBar},
    {"Panel_UIBattleSkill", &Panel_BattleMainViewScript::Panel_UIBattleSkill},
    {"Panel_UIBattleItem", &Panel_BattleMainViewScript::Panel_UIBattleItem},
    {"Rect_UIAutoBtn", &Panel_BattleMainViewScript::Rect_UIAutoBtn},
    {"Consoles", &Panel_BattleMainViewScript::Consoles},
    {"Button_AddStrategyPoint", &Panel_BattleMainViewScript::Button_AddStrategyPoint},
    {"Button_KillAllEnemy", &Panel_BattleMainViewScript::Button_KillAllEnemy},
    {"Button_KillTownHall", &Panel_BattleMainViewScript::Button_KillTownHall},
};

}  // namespace Ostra
