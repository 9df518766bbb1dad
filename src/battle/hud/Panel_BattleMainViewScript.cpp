#include "hud/Panel_BattleMainViewScript.h"

#include "account/CommonMessageHandle.h"
#include "account/PlayerInfo.h"
#include "camera/CameraMove.h"
#include "canvas/SliderBase.h"
#include "core/ClientData.h"
#include "core/GameConfigManager.h"
#include "field/BattleScene.h"
#include "ground/CurrentScene.h"
#include "ground/Gates.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "hud/BattleItemSlot.h"
#include "match/BattleData.h"
#include "match/GameBattleHelper.h"
#include "raids/DuelBattleScene.h"
#include "raids/Raids.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "state/PlayerData.h"
#include "state/UnlockFunctionHelper.h"
#include "state/VipData.h"
#include "tables/ExcelData.h"
#include "tables/QuestStageTableItem.h"
#include "tables/vipPrivilegeTableItem.h"
#include "ui/Screens.h"
#include "ui/widgets/ScrollNumberAnim.h"

// The layout of the screen for each state, and its buttons.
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

// --- Opening and closing.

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
  Button_SwitchCamera->onEnableClick += {this, &Panel_BattleMainViewScript::OnClickSwitchCamera};
  Button_ResetCamera->onEnableClick += {this, &Panel_BattleMainViewScript::OnClickResetCamera};
  Button_AddStrategyPoint->onEnableClick += [] { battleState().AddStrategyPoint(10); };
  Button_KillAllEnemy->onEnableClick += [] { BattleManager::Instance().KillAllEnemy(); };
  Button_KillTownHall->onEnableClick += [] { BattleManager::Instance().KillTownHall(); };
  showAutoBattle();
  Slider_AutoBattle->onValueChanged += {this, &Panel_BattleMainViewScript::onAutoBattle};
  Button_AutoBattle->onEnableClick += [this] { Slider_AutoBattle->setValue(1 - Slider_AutoBattle->value()); };
  using Panel = Panel_BattleMainViewScript;
  news_ = KvEventManager::Inst().Listen({
      {"BattleScene.Sneaked", [this](const ValueList&) { Button_Sneak->object().setActive(false); }},
      {"BattleScene.EnterBattle", {this, &Panel::EnterBattle}},
      {"BattleScene.UpdateBattleTime", {this, &Panel::OnUpdateBattleTime}},
      {"BattleScene.BattleOver", {this, &Panel::BattleOver}},
      {"BattleScene.PlunderResChange", {this, &Panel::OnPlunderResChange}},
      {"BattleScene.BuildingDestoryPercent", {this, &Panel::OnBuildingDestoryPercent}},
      {"BattleScene.DropUnit", {this, &Panel::OnDropUnit}},
      {"BattleScene.updateCastleHeroNumber", {this, &Panel::updateCastleHeroNumber}},
      {"Panel_BattleMainViewScript.FadeOut", {this, &Panel::OnFadeOut}},
  });
  player().OnTokenChange += {this, &Panel_BattleMainViewScript::updateBattleCost};
  isOpen_ = true;
  UpdateViewState(CurViewState);
}

void Panel_BattleMainViewScript::Close() {
  news_.drop();
  player().OnTokenChange -= {this, &Panel_BattleMainViewScript::updateBattleCost};
  World::current().clock.setTimeScale(1);
  MoraleBar->CloseWidget();
  Rect_MSoldierSelectBar->OnExit();
  Panel_UIBattleSkill->OnExit();
}

// --- The layout for each state.

void Panel_BattleMainViewScript::UpdateViewState(ViewState viewState) {
  CurViewState = viewState;
  if (!isOpen_) return;
  for (const Ref<Object>& each : {Rect_ViewPlayerInfo, Rect_IncityPercentObj, Image_PlunderPlayerInfo,
           AutoBattleSettings, Rect_Stars, Consoles, SameClan, Image_tips, Image_Fight})
    each->setActive(false);
  for (const Ref<GameButton>& each :
      {Button_Exit, Button_ChangeEnemy, Button_StartPlunder, Button_Sneak, Button_SwitchCamera, Button_ResetCamera})
    each->object().setActive(false);
  SetActive(viewState != ViewState::Create);
  Button_Accelerate->object().setActive(isGuideOver("4") && !RecordFactory::IsRecording());
  if (viewState == ViewState::Create) return;
  if (viewState == ViewState::Init) return layOutNew();
  layOutOpponent();
  if (viewState == ViewState::Battle)
    layOutFight();
  else
    layOutSearch();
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
  findVisibleLists();
  Rect_MSoldierSelectBar->Init(IsShowHeroList, IsShowItem);
  Rect_MSoldierSelectBar1->Init(IsShowSoldierList);
  Panel_UIBattleSkill->Init(IsShowSkill && !RecordFactory::IsRecording());
  showItems();
  Rect_UIAutoBtn->object().setActive(false);
  findSpeeds();
  SetBattleSpeed(GameData::ClientData::Instance().BattleSpeed());
}

// Decides which lists the screen shows. In the table QuestStage, the columns IsShowHero and IsShowItem have swapped
// meanings, and its rows rely on that.
void Panel_BattleMainViewScript::findVisibleLists() {
  const BattleSceneParam& rules = *scene()->sceneParam;
  const GameSceneType kind = scene()->SceneType();
  const bool isGuide = kind == GameSceneType::GuideBattleScene;
  IsShowSkill = rules.BattleSort == BattleSort::AttackCity && !isGuide;
  IsShowHeroList = true;
  IsShowItem = CurrentScene::CurBattleType() == BattleType::PVE && !isGuide;
  IsShowSoldierList = false;
  const auto* const row = kind == GameSceneType::EventStagePevScene
                              ? ExcelData::GetQuestStageTableItem(BattleData::Instance().Defender->TargetPVEListID)
                              : nullptr;
  if (row) {
    IsShowSkill = row->IsShowSpell;
    IsShowItem = row->IsShowHero;
    IsShowHeroList = row->IsShowItem;
    IsShowSoldierList = !row->IsShowItem && rules.BattleStyle == BattleStyle::MercenaryBattle;
  }
  IsShowItem = IsShowItem && kind != GameSceneType::PlunderMonsterScene && !*GameConfigManager::IsReviewStatus &&
               isGuideOver("4");
}

void Panel_BattleMainViewScript::layOutOpponent() {
  const BattleDefenderItem& defender = *BattleData::Instance().Defender;
  Button_Exit->object().setActive(isGuideOver("2") && !RecordFactory::IsRecording());
  Text_PlunderPlayerName->text = defender.PlayerData.name;
  Text_PlunderPlayerLevel->text = std::to_string(defender.PlayerData.level);
  // Military affairs and the tower have no levels.
  Text_PlunderPlayerLevel->object().parent()->setActive(defender.PlayerData.level > 0);
  Text_Prize->text = "";
  // In a duel, shows how many stars the player can win. The stars that the player has already won against this opponent
  // are filled.
  if (const auto duel = std::dynamic_pointer_cast<DuelBattleScene>(scene()))
    for (int32_t star = 0; star < duel->TargetGetStarNum(); ++star)
      Text_Prize->text += star < duel->NowStarNum() ? "★" : "☆";
  if (const auto city = std::dynamic_pointer_cast<CityBattleScene>(scene()))
    if (const std::string& mission = city->TargetMissionListID(); !mission.empty())
      Text_Prize->text = textOf("mission_name_" + mission.substr(mission.rfind('_') + 1));
  const bool isPlunder = CurrentScene::IsPlunderScene();
  Rect_TargetPlayerInfo->setActive(isPlunder);
  if (!isPlunder) return;
  SameClan->setActive(defender.sameClanFlag != 0);
  showLoot(defender.MaxPlunderCoin, defender.MaxPlunderFood);
  Text_PluderWinMedal->text = fmt::format("+{}", defender.CityWinHonor());
  Text_PluderLoseMedal->text = fmt::format("-{}", defender.CityFailHonor());
}

void Panel_BattleMainViewScript::layOutSearch() {
  const auto battle = scene();
  Image_PlunderPlayerInfo->setActive(true);
  const GameSceneType kind = battle->SceneType();
  AutoBattleSettings->setActive(!battle->isGuideBattle && kind != GameSceneType::GuideBattleScene &&
                                // In the drill, all heroes are already on the field.
                                kind != GameSceneType::PerformingScene &&
                                battle->sceneParam->BattleStyle < BattleStyle::SpellBattle);
  Text_TimeLabel->text = textOf("UI_BattleMainView_24");
  Button_StartPlunder->object().setActive(Gates::IsHasGate());
  if (battle->sceneParam->BattleSort == BattleSort::HeroBattle) return;
  const bool isMonster = battle->SceneType() == GameSceneType::PlunderMonsterScene;
  if (CurrentScene::IsPlunderScene()) {
    Rect_ViewPlayerInfo->setActive(true);
    updateBattleCost();
    Image_Fight->setActive(SameClan->active());
    Button_ChangeEnemy->object().setActive(!isMonster && battle->sceneParam->BattleMode != BattleModeType::Revenge);
  }
  // The search has found a camp instead of a player's city.
  if (battle->sceneParam->BattleMode == BattleModeType::PVEForPVP) {
    constexpr float kLook = 1, kLift = 60;
    BattleManager::Instance().later(kLook, [] {
      if (!BattleManager::Instance().IsBattleStart)
        battleScreen().ShowTips(
            {.text = textOf("UI_Dialog_Reward_Stage_01", {""}), .sound = "", .stays = true, .lift = kLift});
    });
  }
  const bool isAgainstPlayer = CurrentScene::CurBattleType() == BattleType::PVP;
  Button_Sneak->object().setActive(
      isAgainstPlayer && !isMonster && !BattleManager::Instance().isSneaked && IsHaveSneakItem());
}

void Panel_BattleMainViewScript::layOutFight() {
  const bool isAttackOnCity = scene()->sceneParam->BattleSort == BattleSort::AttackCity;
  Text_TimeLabel->text = textOf("UI_RecorderView_7");
  Rect_Stars->setActive(isAttackOnCity);
  Rect_IncityPercentObj->setActive(isAttackOnCity);
  Button_SwitchCamera->object().setActive(CurrentScene::IsPlunderScene());
  MoraleBar->OnSetDisableMorale({isAttackOnCity});
  if (!isAttackOnCity) MoraleBar->Open();
  if (RecordFactory::IsRecording()) {  // a replay shows only the top bar and the banners of this screen
    OstraUtil::ActiveChildren(object(), false, 0, {Rect_TopBarG, Rect_BattleStateInfoG});
    return;
  }
  if (!isAttackOnCity) Rect_MSoldierSelectBar->SelectItem(0);
  Image_tips->setActive(SameClan->active());
  Rect_UIAutoBtn->Init();
  KvEventManager::Inst().CallEvent("BattleRightList.ShowUI", {true});
  Consoles->setActive(GameConfigManager::Instance().ShowConsole);
}

void Panel_BattleMainViewScript::showItems() {
  Panel_UIBattleItem->setActive(IsShowItem);
  if (!IsShowItem) return;
  for (const Ref<BattleItemSlot>& slot : Panel_UIBattleItem->componentsBelow<BattleItemSlot>(Search::All)) slot->Init();
}

// --- Buttons.

void Panel_BattleMainViewScript::onClickButton_Exit() {
  if (CurViewState == ViewState::SearchEnemy && !CurrentScene::IsPlunderScene()) {
    scene()->TimePause = true;  // otherwise the attack could start while the player returns to their city
    CommonMessageHandle& home = CommonMessageHandle::Instance();
    const GameSceneType kind = scene()->SceneType();
    home.ComeBackTo = kind == GameSceneType::WorldMapStagePveScene ? "Panel_WorldMap"
                      : kind == GameSceneType::DuelBattleScene     ? "Panel_Duel"
                                                                   : "";
    if (scene()->isFoundLevel()) home.IsOpenExplorer = true;
    return home.SendOnC2S_Return_Home();
  }
  const auto leave = [](bool yes) {
    const auto battle = scene();
    if (!yes || !battle || battleState().isBattleOver || battleState().StageWin || battle->IsBattleWin) return;
    battle->BattleOver(BattleManager::Instance().isWonByLeaving(), BattleEndStyle::ButtonTrigger);
  };
  screens().Confirm(textOf("UI_BattleMainView_28"), textOf("UI_BattleMainView_29"), leave);
}

// Stops the clock until the service has found another opponent.
void Panel_BattleMainViewScript::onClickButton_ChangeEnemy() {
  if (!GameBattleHelper::IsReSearchEnemy()) return;
  scene()->TimePause = true;
  Raids::SearchAgain();
}

void Panel_BattleMainViewScript::showAutoBattle() {
  const bool isAuto = GameData::ClientData::Instance().AutoBattleSettings();
  Slider_AutoBattle->setValue(isAuto ? 1 : 0);
  Text_AutoBattle->text = textOf(isAuto ? "UI_BattleMainView_38" : "UI_BattleMainView_37");
  Text_AutoBattle->alignment = isAuto ? Alignment::MiddleLeft : Alignment::MiddleRight;
}

void Panel_BattleMainViewScript::onAutoBattle(float value) {
  GameData::ClientData::Instance().AutoBattleSettings(value == 1);
  showAutoBattle();
}

// At its preset positions, the camera can't be moved. The reset button returns it to its usual position.
void Panel_BattleMainViewScript::OnClickSwitchCamera() {
  CameraMove::Instance()->SwitchCameraSetting();
  Button_ResetCamera->object().setActive(CameraMove::Instance()->IsAtPreset());
}

void Panel_BattleMainViewScript::OnClickResetCamera() {
  CameraMove::Instance()->ResetCameraSetting();
  Button_ResetCamera->object().setActive(false);
}

// --- The game speed.

namespace {

struct Speed {
  int32_t level;
  const char* label;
  float timeScale;
};
constexpr Speed kSpeeds[] = {{1, "x1", 1}, {2, "x2", 1.5f}, {4, "x4", 2}};

// Returns the speed that this VIP level unlocks. 0: the table vipPrivilege doesn't contain the level.
int32_t speedOfVipLevel(int32_t vipLevel) {
  const auto* const row = ExcelData::GetvipPrivilegeDic().find(fmt::format("vipBattleAcceleration{}", vipLevel));
  return row ? row->ModifyValue : 0;
}

}  // namespace

void Panel_BattleMainViewScript::findSpeeds() {
  const int32_t vipLevel = player().Vip_Level();
  MaxSpeedLevel = std::max({UnlockFunctionHelper::IsUnlock("BattleAcceleration") ? 2 : 1,
      PrivilegeManager::GetValue("BattleSpeedUp"), speedOfVipLevel(vipLevel)});
  NextSpeedLevel = MaxSpeedLevel;
  for (int32_t next = vipLevel + 1; NextSpeedLevel == MaxSpeedLevel && speedOfVipLevel(next) > 0; ++next) {
    NextSpeedLevel = std::max(speedOfVipLevel(next), MaxSpeedLevel);
    NextSpeedVIP = next;
  }
}

void Panel_BattleMainViewScript::SetBattleSpeed(int32_t level) {
  const Speed* speed = std::ranges::find(kSpeeds, level, &Speed::level);
  if (speed == std::end(kSpeeds) || level > MaxSpeedLevel) speed = kSpeeds;
  CurSpeedLevel = speed->level;
  World::current().clock.setTimeScale(speed->timeScale);
  Text_Accelerate->text = speed->label;
  NormalSpeed->setActive(speed->level == 1);
  HighSpeed->setActive(speed->level > 1);
}

// Switches to the next speed. After the highest speed that the player can use, starts again with the lowest one. If a
// VIP level allows a higher speed, the first tap at the highest speed only explains that. If the player can only
// use the lowest speed, each tap explains how to unlock others.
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

using MainView = Panel_BattleMainViewScript;
const MemberTable<Panel_BattleMainViewScript, KvLib::BaseWidget> kPanel_BattleMainViewScript =
    Members<&MainView::Button_Exit, &MainView::Button_StartPlunder, &MainView::Button_Sneak,
        &MainView::Button_ChangeEnemy, &MainView::Button_Accelerate, &MainView::Button_SwitchCamera,
        &MainView::Text_Accelerate, &MainView::NormalSpeed, &MainView::HighSpeed, &MainView::AutoBattleSettings,
        &MainView::Slider_AutoBattle, &MainView::Button_AutoBattle, &MainView::Text_AutoBattle,
        &MainView::Image_PlunderPlayerInfo, &MainView::Text_PlunderPlayerName, &MainView::Text_PlunderPlayerLevel,
        &MainView::Text_Prize, &MainView::SameClan, &MainView::Image_tips, &MainView::Image_Fight,
        &MainView::Rect_TargetPlayerInfo, &MainView::Text_PlunderMoney, &MainView::Text_PlunderFood,
        &MainView::Text_PluderWinMedal, &MainView::Text_PluderLoseMedal, &MainView::Image_GoldIcon,
        &MainView::Image_FoodIcon, &MainView::Image_WinMedalIcon, &MainView::Image_LoseMedalIcon,
        &MainView::Rect_ViewPlayerInfo, &MainView::Text_Gold, &MainView::Text_MaxGold, &MainView::Text_Food,
        &MainView::Text_MaxFood, &MainView::Text_Gem, &MainView::Text_Cost, &MainView::Image_GoldBar,
        &MainView::Image_FoodBar, &MainView::Image_ViewGoldIcon, &MainView::Image_ViewFoodIcon,
        &MainView::Image_DiamondIcon, &MainView::Image_Cost, &MainView::Rect_TopBarG, &MainView::Text_TimeLabel,
        &MainView::Text_LastTime, &MainView::Text_TimeEffect, &MainView::Rect_MBattleTimeUI, &MainView::Rect_Stars,
        &MainView::Rect_QizhiObj, &MainView::Rect_IncityPercentObj, &MainView::Text_IncityPercent,
        &MainView::UT_IncityPercentTxt, &MainView::MoraleBar, &MainView::Rect_BattleStateInfoG,
        &MainView::Rect_MSoldierSelectBar, &MainView::Panel_UIBattleSkill, &MainView::Panel_UIBattleItem,
        &MainView::Rect_UIAutoBtn, &MainView::Rect_MSoldierSelectBar1, &MainView::Consoles,
        &MainView::Button_AddStrategyPoint, &MainView::Button_KillAllEnemy, &MainView::Button_KillTownHall,
        &MainView::Button_ResetCamera>{};

}  // namespace Ostra
