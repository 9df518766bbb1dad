#pragma once

#include "animation/Tween.h"
#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// Effects of damage, healing and death, such as numbers, debris and ruins. FighterAnimator plays the animations.
class Visuals : public FighterPart {
public:
  // Shows a damage number, for attacks by heroes only.
  void ShowHurt(
      const GameLib::KvUnit::Unit& attacker, const GameLib::KvUnit::Ability* cause, float damage, bool isCrit);
  void ShowHealed(float hp);
  void ShowDefeat(Ref<GameLib::KvUnit::Unit> by);  // message, if the fighter was a hero
  void ResourceEffectGold();                       // gold drops from a plundered building
  void ResourceEffectFood();
  void ChangeScale(float scale, float seconds);  // scale 1: at once

  static const char* dustOf(std::string_view soldier);  // effect when a soldier dies

  void OnStruck(Ref<GameLib::KvUnit::Unit> attacker, float damage) override;
  void OnDieEnter() override;
  void OnDieOver() override;
  void Hide();
  void Destroy();

private:
  void showResource(const char* effect);
  void burn();
  void fallDown();

  Tween shake_, growing_;
  Ref<Object> fire_;
  float debrisUntil_ = 0, resourceUntil_ = 0;  // battle time in seconds
};

}  // namespace Ostra::GameBattle
