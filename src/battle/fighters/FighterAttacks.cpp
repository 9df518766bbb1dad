#include "fighters/FighterAttacks.h"

#include "abilities/Ability.h"
#include "abilities/IUnitScene.h"
#include "camera/CameraMove.h"
#include "fighters/FighterStatusEffects.h"
#include "fighters/Movement.h"
#include "fighters/Targeting.h"
#include "match/BattleState.h"
#include "record/Recorder.h"
#include "world/World.h"

namespace Ostra::GameBattle {

// Counts down the seconds until the next attack.
void FighterAttacks::onUpdate() {
  constexpr float kNothing = 0.001f;  // seconds; a shorter time is only a rounding error
  attackTime -= World::current().clock.delta();
  if (attackTime < kNothing) attackTime = 0;
}

// --- Attacks.

// If the target of a healer needs no more healing, the healer searches for another target.
bool FighterAttacks::IsCanAttack() {
  if (fighter->IsDie() || fighter->states->IsFreeze() || !fighter->NormalATKAbility || fighter->movement->isMove ||
      IsManualSkill() || !fighter->targets->IsInAttackRange())
    return false;
  if (fighter->targets->isHealer && !fighter->targets->NeedsHealing()) {
    fighter->targets->SearchEnemy();
    return false;
  }
  return attackTime <= 0 && fighter->CanRunAbility(fighter->NormalATKAbility.get());
}

void FighterAttacks::Attack(bool isRecord) {
  const Ref<Fighter> aim = fighter->targets->aim();
  if (!isRecord && (battleState().isReplay || !aim)) return;  // a tower may lose its target while its gun turns
  attackTime = attackInterval;
  if (fighter->NormalATKAbility) fighter->RunAbility(*fighter->NormalATKAbility);
  if (aim) fighter->AddEvent(RecordFactory::CreateAttackRecord(fighter->GetRecordId(), aim->GetRecordId()));
  fighter->callHook(&FighterPart::OnAttackEnter);
}

bool FighterAttacks::IsAttacking() const { return fighter->NormalATKAbility && fighter->NormalATKAbility->IsRuning(); }

void FighterAttacks::AttackOver() {
  constexpr float kWell = 0.95f;  // a healer leaves a target that has more than this share of its maximum health
  const Ref<Fighter> target = fighter->targets->target();
  if (!battleState().isReplay && fighter->targets->isHealer && target && target->HP() > kWell * target->MaxHP())
    fighter->ResetAll();
  fighter->AddEvent(RecordFactory::CreateNormalRecord(fighter->GetRecordId(), RecordAction::AttackOver));
}

// --- The hero's skill.

bool FighterAttacks::IsCanCast() const {
  const auto& skill = fighter->ActiveATKAbility;
  if (!skill || fighter->IsDie() || fighter->states->isInvalidSkill || fighter->states->IsFreeze() ||
      !fighter->CanRunAbility(skill.get()))
    return false;
  return fighter->groupType == BaseObject::Camp::Self || skill->IsCanAutoRun();
}

bool FighterAttacks::IsManualSkill() const {
  const auto& skill = fighter->ActiveATKAbility;
  if (!skill || fighter->IsDie()) return false;
  return skill->IsAutoCast ? !fighter->states->isInvalidSkill && skill->IsCanAutoRun() : isManual_;
}

// The hero stops walking. If another ability with a lower priority is running, it is interrupted.
void FighterAttacks::SkillEnter() {
  if (std::exchange(isSkillRequested_, true)) return;
  fighter->movement->ResetPath();
  std::shared_ptr<GameLib::KvUnit::Ability> inItsWay;
  if (fighter->CanRunAbility(fighter->ActiveATKAbility.get(), &inItsWay) && inItsWay) inItsWay->Stop();
}

void FighterAttacks::UseHeroActiveSkill() {
  // kPrepared: the hero first prepares the skill. Then the player aims it, or the hero casts it by itself. kAsRecorded:
  // the hero only prepares the skill, and the record starts the cast.
  constexpr int32_t kPrepared = 1, kAsRecorded = -1;
  isSkillRequested_ = false;
  const auto& skill = fighter->ActiveATKAbility;
  if (!skill || !fighter->CanRunAbility(skill.get())) return;
  fighter->RunAbility(*skill, battleState().isReplay ? kAsRecorded : kPrepared,
      fighter->Scene ? fighter->Scene->Group_SceneSelector : nullptr);
  fighter->AddEvent(
      RecordFactory::CreateAutoRecord(fighter->GetRecordId(), RecordAction::SkillEnter, skill->IsAutoCast));
  fighter->callHook(&FighterPart::OnSkillEnter);
}

bool FighterAttacks::IsCasting() const { return fighter->ActiveATKAbility && fighter->ActiveATKAbility->IsRuning(); }

void FighterAttacks::SkillOver() {
  fighter->AddEvent(RecordFactory::CreateSkillOverRecord(fighter->GetRecordId()));
  fighter->movement->ResetPath();
  if (std::exchange(isManual_, false)) {
    isSkillRequested_ = false;
    fighter->movement->TurnToTarget();
  }
  if (fighter->ActiveATKAbility) fighter->ActiveATKAbility->IsRuning(false);
}

// If the cast hasn't begun, the fighter forgets the tap on the card. Otherwise a stunned hero would prepare the skill
// later and take the aim from another hero, and a tactic would be cast without being paid.
void FighterAttacks::CancelSkill() {
  if (IsCasting()) {
    // The behaviour tree records the end some steps later. Until then, a replay would go on with the cast.
    fighter->AddEvent(RecordFactory::CreateSkillOverRecord(fighter->GetRecordId()));
    return fighter->ActiveATKAbility->Stop();
  }
  if (isManual_) SkillOver();
}

// Also moves the camera to the hero's target, or to the hero if there is no target. For a tactic without a target, the
// camera doesn't move.
void FighterAttacks::CastSkill() {
  // If the last cast is over, but the behaviour tree hasn't noticed that yet, runs the tree now.
  if (!IsCasting()) fighter->callHook(&FighterPart::Think);
  isManual_ = true;
  AttackOver();
  if (IsAttacking()) fighter->NormalATKAbility->Stop();
  fighter->callHook(&FighterPart::Think);
  const Ref<Fighter> aim = fighter->targets->aim();
  if (!aim && fighter->ObjType == BaseObject::Kind::Spell) return;
  if (const Ref<CameraMove> camera = CameraMove::Instance()) camera->CenterTarget((aim ? aim : fighter)->object());
}

const MemberTable<FighterAttacks> kCombat = {};

}  // namespace Ostra::GameBattle
