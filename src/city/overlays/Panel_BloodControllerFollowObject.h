#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "heroes/LineupData.h"
#include "overlays/UnitHealth.h"
#include "units/BaseObject.h"
#include "units/UnitBar.h"
#include "widgets/StarWidgets.h"

namespace Ostra {

// The health bar over a unit or a building. Senior heroes also have a tag with their name, level and stars.
class Panel_BloodControllerFollowObject : public UnitBar {
public:
  using ObjType = GameLib::KvUnit::ObjType;
  using UnitCamp = GameLib::KvUnit::UnitCamp;
  // Decides which parts are visible. Normal: before a battle begins. Battle: during the battle. View: outside battles.
  // None: nothing is visible. Hurt: unused.
  enum class HeroBloodState : int32_t { Hurt, Normal, View, Battle, None };

  Ref<Object> BaseInfoPos, Group_Hp, Group_Name, Group_Fight, Group_Target;
  Ref<Object> Group_Career;                     // null over buildings: see IsShow
  Ref<Image> Image_HPBar, Image_HPAnimBg;       // Image_HPAnimBg shows the lost health for a moment
  Color Image_BloodStyleT, Image_BloodStyleT2;  // colour of the health bars of enemies; colour of all other health bars
  Ref<Text> Text_BuildingLevel, Text_Name, Text_Lv, Text_FightNum;
  Ref<Image> Image_Quality, Image_Career, Image_Fight;
  Ref<HeroStarWidget> Rect_Star;

  int32_t FightValue = 0;  // the hero's power, as the tag shows it; 0: computed from the hero's data
  HeroBloodState CurHeroBloodState = HeroBloodState::None;

  void InitInfo(Ref<Object> target, HeroBloodState state, ObjType type, UnitCamp camp);
  void SetBloodFollowState(HeroBloodState state, ObjType type, UnitCamp camp);
  // Returns whether a part is visible. Without `Group_Career`, always returns true: so the bar over a building, which
  // isn't positioned in each frame, is in its place when it appears.
  bool IsShow() const;

  void ShowBloodUI(bool show) override;
  void SetBloodUITarget(bool isShow) override { Group_Target->setActive(isShow); }
  void SetBattleLineupType(BattleLineupType type) override { battleLineupType_ = type; }
  void RefreshUIInfo(const std::shared_ptr<HeroData>& hero, int32_t fightValue) override;

  void onFrame() override;
  void onDisabled() override { Image_HPAnimBg->fillAmount = Image_HPBar->fillAmount; }

private:
  void ChangeBlood();
  void refreshBaseInfo();
  void updateHeroBaseInfo(const HeroData& hero);
  void showHero(const HeroData& hero);
  void ChangeBloodActive(bool isActive);
  void UpdateHPBackAnim(float passed);

  Ref<GameBattle::BaseObject> unit_;  // null: the object has no BaseObject, for example a building in the city
  Ref<UnitHealth> health_;
  ObjType curType_ = {};
  UnitCamp curCampType_ = {};
  BattleLineupType battleLineupType_ = BattleLineupType::Attack;
  float showTime_ = 0;      // seconds until the bar is hidden again, if `delayHide_` is set
  bool delayHide_ = false;  // the bar is shown only for a few seconds after a change
  // Seconds for which the lost health has been visible; below 0: the lost health shrinks until nothing of it is
  // visible.
  float hurtTime_ = -1;
};

}  // namespace Ostra
