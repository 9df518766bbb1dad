#pragma once

#include "canvas/Image.h"
#include "canvas/Text.h"
#include "core/KvEventManager.h"
#include "objects/Template.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class BattleSkillData;

// The card of a tactic. It is bright when the tactic can be used.
class UIBattleSkillItem : public Component, public NeedsAllReferences {
public:
  Ref<Image> Image_Fashu;
  Ref<Text> Text_Level, Text_Price;
  // Image_CDReady: the tactic is chosen. Image_LockIcon: an enemy has locked the tactics.
  Ref<Object> Image_CDReady, Image_LockIcon;
  // Image_Dark: the tactic is too expensive or still active. Rect_ui_shanguang: it can be used.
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

// The player's tactics and the points for them. A tap on a card lets the player aim the tactic, and the next tap
// cancels it.
class Panel_UIBattleSkillScript : public Component, public NeedsAllReferences {
public:
  Ref<Object> Rect_SkillGrid;
  Ref<UIBattleSkillItem> Rect_SkillItem;  // template of the cards
  // Text_Point: current points. Text_Skill: percentage of destruction that gives the next points.
  Ref<Text> Text_Point, Text_Skill;
  Ref<Object> StrategyEffectBallPrefab;   // a point that flies to Text_Point from the place where it was earned
  Ref<Object> Rect_UseSkillItem;          // icon of the tactic that is being aimed, above its target
  Ref<Image> Image_UseKillIcon;

  void Init(bool isShow);
  void OnExit();
  void onFrame() override;

private:
  void OnClickItem(Ref<UIBattleSkillItem> item);
  void select(Ref<UIBattleSkillItem> item);
  void breakOff();
  void RefreshStrategyPoint(const ValueList& args);
  void RefreshItemStrategyPoint(const ValueList& args);
  void flyPoint(const Object& from);
  void celebrateStep();
  void RefreshStrategyPointEffect(const ValueList& args);
  Ref<Object> showEffect(const char* name, const Object& place, float time);
  std::optional<vec3> onScreen(vec3 place) const;
  void showAim();
  void OnSelectStart(const ValueList&);
  void OnSelectEnd(const ValueList& args);
  void OnSelectStop(const ValueList&) { breakOff(); }
  void OnInvalidBattleSkill(const ValueList& args);

  std::vector<Ref<UIBattleSkillItem>> items_;
  Ref<UIBattleSkillItem> selectItem;
  Subscription news_;
  int32_t preSkillNum = 0;                // multiples of BUILD_DESTORY_PER_RATE that have given points
  float m_invalid_battle_skill_time = 0;  // remaining seconds in which tactics are locked
};

}  // namespace Ostra
