#pragma once

#include "animation/Animator.h"
#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// Plays a fighter's animations, except for walking, attacks and skills. UnitVisual animates walking. The abilities
// animate attacks and skills.
class FighterAnimator : public FighterPart {
public:
  void Born() override;
  void Jump(bool isJump) override;
  void OnStruck(Ref<GameLib::KvUnit::Unit> attacker, float damage) override;
  void InterruptAction() override;
  void OnDieEnter() override;
  void Win() override;

private:
  Animator* animator();  // null: there is no model yet, or it has no animations
  Ref<Animator> animator_;
};

}  // namespace Ostra::GameBattle
