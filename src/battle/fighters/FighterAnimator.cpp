#include "fighters/FighterAnimator.h"

#include "fighters/Health.h"

namespace Ostra::GameBattle {

// Searches for the animator at each call until there is one, because the model may be created later than this part.
Animator* FighterAnimator::animator() {
  if (!animator_) animator_ = object().componentBelow<Animator>(Search::All);
  return animator_.get();
}

void FighterAnimator::Born() {
  if (Animator* const limbs = animator()) limbs->set("isBorn", 1);
}
void FighterAnimator::Jump(bool isJump) {
  if (Animator* const limbs = animator()) limbs->set("isJump", isJump);
}
// Plays the animation of a hit only if the fighter stands idle.
void FighterAnimator::OnStruck(Ref<GameLib::KvUnit::Unit>, float) {
  Animator* const limbs = animator();
  if (limbs && limbs->state().is("Stand")) limbs->setTrigger("Hit");
}
void FighterAnimator::InterruptAction() {
  if (Animator* const limbs = animator()) limbs->setTrigger("Freeze");
}
void FighterAnimator::Win() {
  if (Animator* const limbs = animator()) limbs->setTrigger("Win");
}

// The death animation counts as finished when 90 % of it has been played.
void FighterAnimator::OnDieEnter() {
  Animator* const limbs = animator();
  if (!limbs || !limbs->controller) return;
  limbs->setTrigger("Die");
  const auto& states = limbs->controller->states;
  const auto die = std::ranges::find(states, "Die", &AnimatorController::State::name);
  if (die != states.end()) fighter->health->dieLength = 0.9f * die->length() / die->speed;
}

const MemberTable<FighterAnimator> kFighterAnimator = {};

}  // namespace Ostra::GameBattle
