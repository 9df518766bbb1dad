#pragma once

#include "hud/BattleTimeUI.h"
#include "hud/BattleUISoldierItem.h"
#include "hud/MoraleBar.h"
#include "hud/Panel_UIBattleSkillScript.h"
#include "hud/SoldierSelectBar.h"
#include "hud/UIAutoButton.h"
#include "match/BattleView.h"

namespace Ostra {

class Slider;

// The main screen of every battle: first what there is to take and whether to go on searching, then how the fight goes.
// The troops below it are SoldierSelectBar's.
class Panel_BattleMainViewScript : public KvLib::BaseWidget {
public:
  using ViewState = BattleView::State;

  Ref<GameButton> Button_Exit, Button_StartPlunder, Button_Sneak, Button_ChangeEnemy, Button_Accelerate,
      Button_SwitchCamera, Button_ResetCamera;
  Ref<Text> Text_Accelerate;
  Ref<Object> AutoBattleSettings;  // a tap sends all heroes at once
  Ref<Slider> Slider_AutoBattle;
  Ref<GameButton> Button_AutoBattle;  // over it: a tap anywhere switches
  Ref<Text> Text_AutoBattle;

  Ref<Object> Image_PlunderPlayerInfo;  // who the opponent is
  Ref<Text> Text_PlunderPlayerName, Text_PlunderPlayerLevel;
  Ref<Object> SameClan, Image_tips, Image_Fight;
  Ref<Object> Rect_TargetPlayerInfo;  // what can be won from him
  Ref<Text> Text_PlunderMoney, Text_PlunderFood, Text_PluderWinMedal, Text_PluderLoseMedal;
  Ref<Image> Image_GoldIcon, Image_FoodIcon, Image_WinMedalIcon, Image_LoseMedalIcon;

  Ref<Object> Rect_ViewPlayerInfo;  // what the player has, and the next search costs
  Ref<Text> Text_Gold, Text_MaxGold, Text_Food, Text_MaxFood, Text_Gem, Text_Cost;
  Ref<Image> Image_GoldBar, Image_FoodBar, Image_ViewGoldIcon, Image_ViewFoodIcon, Image_DiamondIcon, Image_Cost;

  Ref<Object> Rect_TopBarG;  // the clock, and how much has fallen
  Ref<Text> Text_TimeLabel, Text_LastTime, Text_TimeEffect;
  Ref<BattleTimeUI> Rect_MBattleTimeUI;   // not in sight: Text_LastTime counts the same
  Ref<Object> Rect_Stars, Rect_QizhiObj;  // a flag for each star
  Ref<Object> Rect_IncityPercentObj;
  Ref<Text> Text_IncityPercent;
  Ref<UTweener> UT_IncityPercentTxt;
  Ref<Ostra::MoraleBar> MoraleBar;    // where heroes fight alone
  Ref<Object> Rect_BattleStateInfoG;  // the banners at its end

  Ref<SoldierSelectBar> Rect_MSoldierSelectBar;
  Ref<Panel_UIBattleSkillScript> Panel_UIBattleSkill;
  Ref<Object> Panel_UIBattleItem;  // things that heal
  Ref<UIAutoButton> Rect_UIAutoBtn;
  Ref<SoldierList> Rect_MSoldierSelectBar1;  // soldiers that a stage lends

  Ref<Object> Consoles;  // for those who look for faults
  Ref<GameButton> Button_AddStrategyPoint, Button_KillAllEnemy, Button_KillTownHall;

  void Open() override;
  void UpdateViewState(ViewState viewState);

protected:
  void init() override;
  void Close() override;

private:
  // --- What is there in which state.
  void layOutNew();
  void layOutOpponent();
  void layOutSearch();
  void layOutFight();
  void findShown();
  void showItems();

  // --- The buttons.
  void onClickButton_Exit();
  void onClickButton_ChangeEnemy();
  void onClickButton_Accelerate();
  void onAutoBattle();
  void OnClickSwitchCamera();
  void OnClickResetCamera();
  void showAutoBattle();
  void findSpeeds();
  void SetBattleSpeed(int32_t level);

  // --- How it goes: Panel_BattleMainViewScript_Display.cpp.
  void OnUpdateBattleTime(const ValueList& args);
  void EnterBattle(const ValueList&);
  void BattleOver(const ValueList& args);
  void OnPlunderResChange(const ValueList& args);
  void OnBuildingDestoryPercent(const ValueList& args);
  void OnDropUnit(const ValueList& args);
  void OnFadeOut(const ValueList&);
  void updateCastleHeroNumber(const ValueList&);
  void countTo(int32_t gold, int32_t food);
  void updateBattleCost();
  void CalculateQizi(int32_t percent);
  void ShowStarNUm(int32_t stars);
  void PlayBattleStateInfo(bool isWin);

  ViewState CurViewState = ViewState::Create;
  bool isOpen_ = false;
  bool IsShowSkill = false, IsShowItem = false, IsShowHeroList = false, IsShowSoldierList = false;
  int32_t CurSpeedLevel = 1, MaxSpeedLevel = 1, NextSpeedLevel = 1, NextSpeedVIP = 1;
  bool isFirst = true;  // the next press at the highest speed tells how to get a higher one

  int32_t cacheLastTime = -1;
  Ref<Object> lastTimeEffect;  // the fight begins by itself in a moment
  int32_t qiziShowNum = 0;
  bool isLastTenSeconds = false, isHasShowDestoryTip = false;
  Subscription news_;
};

}  // namespace Ostra
