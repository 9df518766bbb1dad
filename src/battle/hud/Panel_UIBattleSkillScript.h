#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "core/KvEventManager.h"
#include "objects/Template.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class BattleSkillData;

// The card of a tactic.
class UIBattleSkillItem : public Component, public NeedsAllReferences {
public:
  Ref<Image> Image_Fashu;
  Ref<Text> Text_Level, Text_Price;
  // Image_CDReady: the tactic is chosen. Image_LockIcon: an enemy has locked the tactics.
  Ref<Object> Image_CDReady, Image_LockIcon;
  // Image_Dark: the tactic is too expensive, or is still being cast. Rect_ui_shanguang: visible while Image_Dark isn't.
  Ref<Object> Image_Dark, Rect_ui_shanguang;

  void RefreshUI(const std::shared_ptr<BattleSkillData>& tactic);
  void RefreshStrategyPoint();
  void RefreshReady(bool isCasting);
  const std::string& SpellListID() const;
  bool IsActive() const { return !Image_Dark->active(); }
  void ShowSelectImg(bool isShown) { Image_CDReady->setActive(isShown); }
  void ShowLockImg(bool isShown) { Image_LockIcon->setActive(isShown); }

private:
  std::shared_ptr<BattleSkillData> tactic_;
};

// The player's tactics and the points with which they are used. A tap on a card starts aiming the tactic, and another
// tap on any card that isn't dark cancels it.
class Panel_UIBattleSkillScript : public Component, public NeedsAllReferences {
public:
  Ref<Object> Rect_SkillGrid;
  Ref<UIBattleSkillItem> Rect_SkillItem;  // template from which the cards are created
  // Text_Point: current points. Text_Skill: the percentage of destruction at which the player gets the next points.
  Ref<Text> Text_Point, Text_Skill;
  // A ball that flies to Text_Point from the place where the player has earned points.
  Ref<Object> StrategyEffectBallPrefab;
  Ref<Object> Rect_UseSkillItem;  // icon of the tactic that is being aimed, above its target
  Ref<Image> Image_UseKillIcon;

  void Init(bool isShow);
  void OnExit();
  void onFrame() override;

private:
  void OnClickItem(Ref<UIBattleSkillItem> item);
  void select(Ref<UIBattleSkillItem> item);
  void cancelAiming();
  void RefreshStrategyPoint(const ValueList& args);
  void RefreshItemStrategyPoint(const ValueList& args);
  void showFlyingPoint(const Object& from);
  void showPointsEffect();
  void RefreshStrategyPointEffect(const ValueList& args);
  Ref<Object> showEffect(const char* name, const Object& place, float time);
  std::optional<vec3> onScreen(vec3 place) const;
  void showAim();
  void OnSelectStart(const ValueList&);
  void OnSelectEnd(const ValueList& args);
  void OnSelectStop(const ValueList&) { cancelAiming(); }
  void OnInvalidBattleSkill(const ValueList& args);

  std::vector<Ref<UIBattleSkillItem>> items_;
  Ref<UIBattleSkillItem> selectItem;
  Subscription news_;
  // The multiple of BUILD_DESTORY_PER_RATE that brings the next points, at most 5. With a rate of 20: 2 at 34 %.
  int32_t preSkillNum = 1;
  float m_invalid_battle_skill_time = 0;  // seconds for which the tactics are still locked
};

}  // namespace Ostra
