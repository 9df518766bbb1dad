#pragma once

#include "animation/Tween.h"
#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// Effects of damage, healing and death, such as numbers, debris and ruins. FighterAnimator plays the animations.
class FighterDamageVisuals : public FighterPart {
public:
  // Shows the damage as a number, but only if the attacker is a hero.
  void ShowHurt(
      const GameLib::KvUnit::Unit& attacker, const GameLib::KvUnit::Ability* cause, float damage, bool isCrit);
  void ShowHealed(float hp);
  void ShowImpact();                               // a building that is hit loses debris and shakes
  void ShowDefeat(Ref<GameLib::KvUnit::Unit> by);  // shows a message if the fighter was a senior hero
  void ResourceEffectGold();                       // shows gold that falls out of a plundered building
  void ResourceEffectFood();
  // Changes the size of the model within `seconds`; 0: within one second. If `scale` is 1, the size changes at once.
  void ChangeScale(float scale, float seconds);

  void OnStruck(Ref<GameLib::KvUnit::Unit> attacker, float damage) override;
  void OnDieEnter() override;
  void OnDieOver() override;
  void Hide();
  void Destroy();

private:
  void showResource(const char* effect);
  void burn();
  void showRuin();

  std::optional<Tween> shake_;  // restarted at each hit
  Tween growing_;
  Ref<Object> fire_;
  // Battle time in seconds from which debris or falling resources can be shown again.
  float debrisUntil_ = 0, resourceUntil_ = 0;
};

}  // namespace Ostra::GameBattle
