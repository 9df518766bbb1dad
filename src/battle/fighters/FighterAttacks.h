#pragma once

#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// Attacks and skills of a fighter.
class FighterAttacks : public FighterPart {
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
  // Returns whether the hero must cast its skill now. Either the player has tapped the card of the skill, or the skill
  // is ready and is cast automatically.
  bool IsManualSkill() const;
  void SkillEnter();                                         // stops the hero; the hero's next update starts the skill
  bool PreSkillAttack() const { return isSkillRequested_; }  // SkillEnter was called, but the cast hasn't begun
  void UseHeroActiveSkill();
  bool IsCasting() const;
  void SkillOver();
  void CastSkill();                       // called when the player taps the card of a hero's skill or of a tactic
  void CancelSkill();                     // ends the cast, or cancels it if it hasn't begun
  void CastSpell() { isManual_ = true; }  // starts a tactic; not used, because CastSkill does this, too
  bool IsSkilling() const { return IsAttacking() || IsCasting(); }

  bool isPaoTaTurning = false;  // the gun of a tower is turning to its target, or looks around
  bool IsPaoTaTurning() const { return isPaoTaTurning; }

  void onUpdate() override;

private:
  bool isSkillRequested_ = false, isManual_ = false;
};

}  // namespace Ostra::GameBattle
