#pragma once

#include "animation/Animator.h"
#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// Plays a fighter's animations, except for walking. UnitVisual animates that.
class FighterAnimator : public FighterPart {
public:
  void Born() override;
  void Jump(bool isJump) override;
  void OnStruck(Ref<GameLib::KvUnit::Unit> attacker, float damage) override;
  void InterruptAction() override;
  void OnDieEnter() override;
  void Win() override;

private:
  Animator* animator();  // null: the model has no animations
  Ref<Animator> animator_;
};

}  // namespace Ostra::GameBattle
