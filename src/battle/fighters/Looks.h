#pragma once

#include "animation/Tween.h"
#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// What is seen of blows, healing and death, beside how he moves: numbers, debris, ruins.
class Looks : public FighterPart {
public:
  // What a skill or a blow took from him.
  void ShowHurt(
      const GameLib::KvUnit::Unit& attacker, const GameLib::KvUnit::Ability* cause, float damage, bool isCrit);
  void ShowHealed(float hp);
  void ShowDefeat(Ref<GameLib::KvUnit::Unit> by);  // of a hero: whose it was
  void ResourceEffectGold();                       // gold falls out of a building that is plundered
  void ResourceEffectFood();
  void ChangeScale(float scale, float seconds);  // 1: he is as he was, at once

  static const char* dustOf(std::string_view soldier);  // that he leaves when he falls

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
  float debrisUntil_ = 0, resourceUntil_ = 0;  // seconds of the battle
};

}  // namespace Ostra::GameBattle
