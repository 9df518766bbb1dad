#pragma once

#include "canvas/Image.h"
#include "core/KvEventManager.h"
#include "fighters/BattleUnits.h"
#include "ui/BaseWidget.h"
#include "ui/UTweener.h"

namespace Ostra {

// Shows the morale of both sides in battles of heroes. A hero adds morale to its side when it is deployed, and reduces
// it when it dies.
class MoraleBar : public KvLib::BaseWidget {
public:
  Ref<Object> LeftCrystalInfo, RightCrystalInfo;  // crystals at both ends of the bar; their first children are the glow
  Ref<UTweenScale> m_left_add_anim, m_right_add_anim;
  Ref<Image> SelfMoraleBarValue;  // the part of the bar that belongs to the player; it is drawn over the enemy's part
  Ref<Object> FenJieG;            // border between the player's part and the enemy's part of the bar
  Ref<Object> OffsetT;            // parent of the balls that fly to the bar
  Ref<Object> EmitEffectBallPrefab;
  float SelfMoraleValue = 0, EnemyMoraleValue = 0;
  bool IsDisableMorale = false;

  void Open() override;                            // call it when the fight begins
  float GetCurMoraleStep() const;                  // the player's share of the morale of both sides, from 0 to 1
  // Args: the change of the morale, and a unit of the side that gains or loses it.
  void OnMoraleChange(const ValueList& args);
  void OnSetDisableMorale(const ValueList& args);  // args: true hides the bar, false shows it
  // Shows a ball that flies from a unit to an end of the bar, and then along the bar. `type`: 0 is the left end, 1 the
  // right end. When the ball arrives, `value` is added to the morale of the unit's side.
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
