#pragma once

#include "hud/BattleTimeUI.h"
#include "hud/BattleUISoldierItem.h"
#include "hud/MoraleBar.h"
#include "hud/Panel_UIBattleSkillScript.h"
#include "hud/SoldierSelectBar.h"
#include "hud/UIAutoButton.h"
#include "match/BattleScreenHooks.h"

namespace Ostra {

class Slider;

// The main screen of every battle. First it shows the opponent. In raids, it also shows the possible loot, and the
// player can search for another opponent. Then it shows the course of the fight. SoldierSelectBar has the player's
// troops.
class Panel_BattleMainViewScript : public KvLib::BaseWidget {
public:
  using ViewState = BattleScreenHooks::State;

  Ref<GameButton> Button_Exit, Button_StartPlunder, Button_Sneak, Button_ChangeEnemy, Button_Accelerate,
      Button_SwitchCamera, Button_ResetCamera;
  Ref<Text> Text_Accelerate;
  Ref<Object> NormalSpeed, HighSpeed;  // marks on Button_Accelerate; one of them is visible
  Ref<Object> AutoBattleSettings;      // setting: one tap deploys all heroes
  Ref<Slider> Slider_AutoBattle;
  Ref<GameButton> Button_AutoBattle;  // covers the slider, so that a tap anywhere on it changes the setting
  Ref<Text> Text_AutoBattle;

  Ref<Object> Image_PlunderPlayerInfo;  // name and level of the opponent
  Ref<Text> Text_PlunderPlayerName, Text_PlunderPlayerLevel;
  Ref<Text> Text_Prize;  // what this opponent brings: stars in a duel, a mission in a battle for a city
  Ref<Object> SameClan, Image_tips, Image_Fight;
  Ref<Object> Rect_TargetPlayerInfo;  // the resources that the player can win, and the honour that they can win or lose
  Ref<Text> Text_PlunderMoney, Text_PlunderFood, Text_PluderWinMedal, Text_PluderLoseMedal;
  Ref<Image> Image_GoldIcon, Image_FoodIcon, Image_WinMedalIcon, Image_LoseMedalIcon;

  // Rect_ViewPlayerInfo: the player's resources. Text_Cost: the price of the next search, on Button_ChangeEnemy.
  Ref<Object> Rect_ViewPlayerInfo;
  Ref<Text> Text_Gold, Text_MaxGold, Text_Food, Text_MaxFood, Text_Gem, Text_Cost;
  Ref<Image> Image_GoldBar, Image_FoodBar, Image_ViewGoldIcon, Image_ViewFoodIcon, Image_DiamondIcon, Image_Cost;

  Ref<Object> Rect_TopBarG;  // the clock, the stars, the destroyed percentage and the morale
  Ref<Text> Text_TimeLabel, Text_LastTime, Text_TimeEffect;
  Ref<BattleTimeUI> Rect_MBattleTimeUI;   // hidden, because Text_LastTime shows the same time
  Ref<Object> Rect_Stars, Rect_QizhiObj;  // Rect_QizhiObj: contains the stars that were won
  Ref<Object> Rect_IncityPercentObj;
  Ref<Text> Text_IncityPercent;
  Ref<UTweener> UT_IncityPercentTxt;
  Ref<Ostra::MoraleBar> MoraleBar;    // for battles of heroes
  Ref<Object> Rect_BattleStateInfoG;  // banners of victory and defeat

  Ref<SoldierSelectBar> Rect_MSoldierSelectBar;
  Ref<Panel_UIBattleSkillScript> Panel_UIBattleSkill;
  Ref<Object> Panel_UIBattleItem;  // items that heal the player's units
  Ref<UIAutoButton> Rect_UIAutoBtn;
  Ref<SoldierList> Rect_MSoldierSelectBar1;  // soldiers that a stage lends

  Ref<Object> Consoles;  // buttons for debugging
  Ref<GameButton> Button_AddStrategyPoint, Button_KillAllEnemy, Button_KillTownHall;

  void Open() override;
  void UpdateViewState(ViewState viewState);

protected:
  void init() override;
  void Close() override;

private:
  // --- The layout for each state.
  void layOutNew();
  void layOutOpponent();
  void layOutSearch();
  void layOutFight();
  void findVisibleLists();
  void showItems();

  // --- Buttons.
  void onClickButton_Exit();
  void onClickButton_ChangeEnemy();
  void onClickButton_Accelerate();
  void onAutoBattle(float value);
  void OnClickSwitchCamera();
  void OnClickResetCamera();
  void showAutoBattle();
  void findSpeeds();
  void SetBattleSpeed(int32_t level);

  // --- The course of the fight: Panel_BattleMainViewScript_Display.cpp.
  void OnUpdateBattleTime(const ValueList& args);
  void EnterBattle(const ValueList&);
  void BattleOver(const ValueList& args);
  void OnPlunderResChange(const ValueList& args);
  void OnBuildingDestoryPercent(const ValueList& args);
  void OnDropUnit(const ValueList& args);
  void OnFadeOut(const ValueList&);
  void updateCastleHeroNumber(const ValueList&);
  void showLoot(int32_t gold, int32_t food);
  void countTo(int32_t gold, int32_t food);
  void updateBattleCost();
  void CalculateQizi(int32_t percent);
  void ShowStarNUm(int32_t stars);
  void PlayBattleStateInfo(bool isWin);

  ViewState CurViewState = ViewState::Create;
  bool isOpen_ = false;
  bool IsShowSkill = false, IsShowItem = false, IsShowHeroList = false, IsShowSoldierList = false;
  int32_t CurSpeedLevel = 1, MaxSpeedLevel = 1, NextSpeedLevel = 1, NextSpeedVIP = 1;
  bool isFirst = true;  // true: the next tap at the highest speed only explains how to unlock a higher one

  int32_t cacheLastTime = -1;
  Ref<Object> lastTimeEffect;  // a warning that the fight starts soon
  int32_t qiziShowNum = 0;
  bool isLastTenSeconds = false, isHasShowDestoryTip = false;
  Subscription news_;
};

}  // namespace Ostra
