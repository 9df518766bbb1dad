#pragma once

#include "canvas/Image.h"
#include "core/KvEventManager.h"
#include "fighters/BattleUnits.h"
#include "ui/BaseWidget.h"
#include "ui/UTweener.h"

namespace Ostra {

// Where heroes fight heroes: how the spirits of both sides stand. Each brings some; who falls takes it from his
// friends.
class MoraleBar : public KvLib::BaseWidget {
public:
  Ref<Object> LeftCrystalInfo, RightCrystalInfo;  // at its ends; their first children glow
  Ref<UTweenScale> m_left_add_anim, m_right_add_anim;
  Ref<Image> SelfMoraleBarValue;  // over the enemies' part
  Ref<Object> FenJieG;            // where the two meet
  Ref<Object> OffsetT;            // where balls fly
  Ref<Object> EmitEffectBallPrefab;
  float SelfMoraleValue = 0, EnemyMoraleValue = 0;
  bool IsDisableMorale = false;

  void Open() override;                            // the fight begins
  float GetCurMoraleStep() const;                  // the player's part of all
  void OnMoraleChange(const ValueList& args);      // by how much, and whose
  void OnSetDisableMorale(const ValueList& args);  // whether it isn't shown
  // From a unit to the left end or to the right one, and along the bar: then it counts for the unit's side.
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
