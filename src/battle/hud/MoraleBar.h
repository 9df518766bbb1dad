#pragma once

#include "canvas/Image.h"
#include "core/KvEventManager.h"
#include "fighters/BattleUnits.h"
#include "ui/BaseWidget.h"
#include "ui/UTweener.h"

namespace Ostra {

// Shows the morale of both sides in battles of heroes. Each hero adds morale to its side, and takes it away when it
// dies.
class MoraleBar : public KvLib::BaseWidget {
public:
  Ref<Object> LeftCrystalInfo, RightCrystalInfo;  // at the ends of the bar; their first children glow
  Ref<UTweenScale> m_left_add_anim, m_right_add_anim;
  Ref<Image> SelfMoraleBarValue;  // the player's part, drawn over the enemy's
  Ref<Object> FenJieG;            // border between the two parts
  Ref<Object> OffsetT;            // parent of the flying balls
  Ref<Object> EmitEffectBallPrefab;
  float SelfMoraleValue = 0, EnemyMoraleValue = 0;
  bool IsDisableMorale = false;

  void Open() override;                            // call it when the fight begins
  float GetCurMoraleStep() const;                  // the player's share of the total morale
  void OnMoraleChange(const ValueList& args);      // args: change of the morale; any unit of that side
  void OnSetDisableMorale(const ValueList& args);  // args: true hides the bar
  // Lets a ball fly from a unit to an end of the bar (type 0: left, 1: right) and along the bar. Then `value` is added
  // to the morale of the unit's side.
  void GenHeroMoraleBall(GameBattle::BaseObject& unit, int32_t type, float value);

protected:
  void Close() override;

private:
  void OnDropUnit(const ValueList& args);
  void onDying(GameBattle::Fighter& fighter, Ref<GameLib::KvUnit::Unit> by);
  void add(GameBattle::BaseObject::Camp camp, float value);
  void SetMoraleBar();

  Subscription news_, dying_;
};

}  // namespace Ostra
