#pragma once

#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// Attacks and skills of a fighter.
class Combat : public FighterPart {
public:
  float attackInterval = 0;  // seconds between two attacks
  float attackTime = 0;      // seconds until the next attack

  // --- Attacks.
  bool IsCanAttack();
  void Attack(bool isRecord);  // isRecord: true if a replay calls the function
  bool IsAttacking() const;
  void AttackOver();

  // --- The hero's skill.
  bool IsCanCast() const;
  // The skill must start now, because the player has tapped its card, or because it is cast automatically and is ready.
  bool IsManualSkill() const;
  void SkillEnter();                                         // stops the hero; the skill starts in the hero's next step
  bool PreSkillAttack() const { return isSkillRequested_; }  // SkillEnter was called, but the cast hasn't begun
  void UseHeroActiveSkill();
  bool IsCasting() const;
  void SkillOver();
  void CastSkill();                       // called when the player taps the card of the skill
  void CastSpell() { isManual_ = true; }  // for tactics
  bool IsSkilling() const { return IsAttacking() || IsCasting(); }

  bool isPaoTaTurning = false;  // the gun of a tower is still turning to its target
  bool IsPaoTaTurning() const { return isPaoTaTurning; }

  void onUpdate() override;

private:
  bool isSkillRequested_ = false, isManual_ = false;
};

}  // namespace Ostra::GameBattle
