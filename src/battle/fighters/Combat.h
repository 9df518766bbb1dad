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
  void Attack(bool isRecord);  // isRecord: called by a replay
  bool IsAttacking() const;
  void AttackOver();

  // --- The hero's skill.
  bool IsCanCast() const;
  bool IsManualSkill() const;  // the skill must start: the player has ordered it, or it casts itself and is ready
  void SkillEnter();           // starts the skill in the fighter's next step
  bool PreSkillAttack() const { return isAsked_; }
  void UseHeroActiveSkill();
  bool IsCasting() const;
  void SkillOver();
  void CastSkill();                       // ordered by the player
  void CastSpell() { isManual_ = true; }  // for tactics
  bool IsSkilling() const { return IsAttacking() || IsCasting(); }

  bool isPaoTaTurning = false;  // the gun of a tower still turns to its target
  bool IsPaoTaTurning() const { return isPaoTaTurning; }

  void onUpdate() override;

private:
  bool isAsked_ = false, isManual_ = false;
};

}  // namespace Ostra::GameBattle
