#include "ai/LeafTasks.h"

#include "ai/FighterAI.h"
#include "animation/Animator.h"
#include "fighters/FighterAttacks.h"
#include "fighters/FighterStatusEffects.h"
#include "fighters/Health.h"
#include "fighters/Movement.h"
#include "fighters/SquadMember.h"
#include "fighters/Targeting.h"
#include "ground/CurrentScene.h"
#include "match/BattleState.h"
#include "record/Recorder.h"

namespace Ostra::GameBattle {

namespace {

TaskStatus holds(bool yes) { return yes ? TaskStatus::Success : TaskStatus::Failure; }

Ref<SquadMember> squad(Fighter& fighter) { return fighter.component<SquadMember>(); }

// --- Conditions.

struct Condition : BehaviorTreeTask {
  using Check = bool (*)(Fighter& fighter);
  explicit Condition(Check check) : check(check) {}
  TaskStatus OnUpdate(Fighter& fighter) const override { return holds(check(fighter)); }
  const Check check;
};

const std::map<std::string_view, Condition::Check> kConditions = {
    {"IsAttackRange", [](Fighter& fighter) { return fighter.targets->IsInAttackRange(); }},
    {"IsBlockOnPath", [](Fighter&) { return false; }},
    {"IsCanAttack", [](Fighter& fighter) { return fighter.combat->IsCanAttack(); }},
    {"IsCanCastSkill", [](Fighter& fighter) { return fighter.combat->IsCanCast(); }},
    {"IsDead", [](Fighter& fighter) { return fighter.IsDie(); }},
    {"IsFleeRange", [](Fighter& fighter) { return fighter.targets->IsFleeRange(); }},
    {"IsGroupMaster", [](Fighter& fighter) { return squad(fighter) && squad(fighter)->master == squad(fighter); }},
    {"IsHasNoTarget", [](Fighter& fighter) { return fighter.targets->IsHasNoTarget(); }},
    {"IsHasSkill", [](Fighter&) { return true; }},
    {"IsInterrupt",
        [](Fighter& fighter) {
          if (!fighter.states->IsInterrupt()) return false;
          fighter.states->InterruptOver();
          return true;
        }},
    {"IsLose", [](Fighter&) { return battleState().isBattleOver; }},  // true after every battle, also after a victory
    {"IsManualCastSkill", [](Fighter& fighter) { return fighter.combat->IsManualSkill(); }},
    {"IsSameGrid", [](Fighter& fighter) { return fighter.movement->IsSameGrid(); }},
    {"IsStageWin", [](Fighter&) { return battleState().StageWin; }},
    {"IsWin", [](Fighter&) { return battleState().isBattleOver && battleState().m_isWin; }},
    {"AttackCondition", [](Fighter&) { return Recorder::Instance().unrecorded().belowOne() >= 0.5; }},
};

}  // namespace

// Waits until the fighter has been hit.
struct IsBehit : BehaviorTreeTask {
  TaskStatus OnUpdate(Fighter& fighter) const override {
    return fighter.states->isBehit ? TaskStatus::Success : TaskStatus::Running;
  }
};

struct IsFMState : BehaviorTreeTask {
  std::string state = "idle";  // name of an animator state
  TaskStatus OnUpdate(Fighter& fighter) const override {
    const Ref<Animator> limbs = fighter.object().componentBelow<Animator>(Search::All);
    return holds(limbs && limbs->state().is(state));
  }
};

// Plays the victory animation after a fight outside the gate. It ends when the attackers are sent to the gate, which
// doesn't happen in the arena.
struct IsWinAction : BehaviorTreeTask {
  void OnStart(Fighter& fighter) const override { fighter.callHook(&FighterPart::Win); }
  TaskStatus OnUpdate(Fighter& fighter) const override {
    if (!battleState().StageWinOver) return TaskStatus::Running;
    fighter.callHook(&FighterPart::InterruptAction);
    return TaskStatus::Success;
  }
};

// --- Searching and moving.

struct SearchAction : BehaviorTreeTask {
  TaskStatus OnUpdate(Fighter& fighter) const override { return holds(fighter.targets->SearchEnemy()); }
};
struct EnemySearchAction : SearchAction {};

struct IdleAction : BehaviorTreeTask {
  TaskStatus OnUpdate(Fighter& fighter) const override {
    if (fighter.targets->SearchEnemy()) return TaskStatus::Success;
    return fighter.movement->Idle() ? TaskStatus::Running : TaskStatus::Failure;
  }
};

// Searches for a path to the target, and ends at once. Movement then moves the fighter along the path, while the
// behaviour tree continues.
struct ApproachAction : BehaviorTreeTask {
  void OnStart(Fighter& fighter) const override { fighter.movement->PathFinding(); }
};
// Walks to the target on the field outside the city. Ends when the target is in range, or when something else stops the
// fighter.
struct OutCityMove : BehaviorTreeTask {
  void OnStart(Fighter& fighter) const override { fighter.movement->PathFinding(); }
  TaskStatus OnUpdate(Fighter& fighter) const override {
    const Ref<Fighter> aim = fighter.targets->aim();
    const bool isOver = !aim || aim->IsDie() || fighter.IsDie() || fighter.targets->IsInAttackRange();
    const bool isCalled = fighter.states->IsFreeze() || fighter.combat->IsManualSkill() || battleState().StageWin;
    return !isOver && !isCalled && fighter.movement->PathFinding() ? TaskStatus::Running : TaskStatus::Success;
  }
};
struct EnemyMoveAction : BehaviorTreeTask {
  TaskStatus OnUpdate(Fighter& fighter) const override { return holds(fighter.movement->IsHaveMovePath()); }
};

struct GoToPosition : BehaviorTreeTask {
  TaskStatus OnUpdate(Fighter& fighter) const override {
    if (!fighter.movement->IsArrivedPos()) return TaskStatus::Running;
    fighter.Target = {};
    return TaskStatus::Success;
  }
  void OnEnd(Fighter& fighter) const override {
    if (CurrentScene::CurBattleStage() == BattleStage::OutCastle)  // turns the fighter towards the city
      fighter.movement->AdjustDirection(fighter.transform().position() - vec3(1, 0, 0));
  }
};

struct FollowTarget : BehaviorTreeTask {
  TaskStatus OnUpdate(Fighter& fighter) const override {
    if (!squad(fighter) || !squad(fighter)->followTarget) return TaskStatus::Failure;
    fighter.movement->SetTargetPos(squad(fighter)->GetFollowPos());
    return TaskStatus::Success;
  }
};

// Walks away from the target. Never ends by itself, so put it into a `While`.
struct FleeAction : BehaviorTreeTask {
  TaskStatus OnUpdate(Fighter& fighter) const override {
    fighter.movement->Flee();
    return TaskStatus::Running;
  }
};

struct ChaseAction : BehaviorTreeTask {
  void OnStart(Fighter& fighter) const override {
    fighter.component<FighterAI>()->leafState = fighter.movement->NowMileage();
  }
  TaskStatus OnUpdate(Fighter& fighter) const override {
    if (fighter.movement->NowMileage() - fighter.component<FighterAI>()->leafState > fighter.targets->ChaseDistance())
      return TaskStatus::Success;
    return fighter.movement->MaxSpeed() > 0 ? TaskStatus::Running : TaskStatus::Failure;
  }
};

// --- Fighting.

struct TurnToAction : BehaviorTreeTask {
  void OnStart(Fighter& fighter) const override { fighter.movement->TurnToTarget(); }
};

struct PaoTaTurnToAction : BehaviorTreeTask {
  void OnStart(Fighter& fighter) const override { fighter.callHook(&FighterPart::OnPaoTaRotate); }
  TaskStatus OnUpdate(Fighter& fighter) const override { return turn(fighter, TaskStatus::Success); }

protected:
  static TaskStatus turn(Fighter& fighter, TaskStatus done) {
    return fighter.combat->IsPaoTaTurning() ? TaskStatus::Running : done;
  }
};
struct XunLuoTurnToAction : PaoTaTurnToAction {
  void OnStart(Fighter& fighter) const override { fighter.callHook(&FighterPart::OnPaoTaXunLuo); }
  TaskStatus OnUpdate(Fighter& fighter) const override { return turn(fighter, TaskStatus::Failure); }
};

struct AttackAction : BehaviorTreeTask {
  void OnStart(Fighter& fighter) const override { fighter.combat->Attack(false); }
  TaskStatus OnUpdate(Fighter& fighter) const override {
    const bool isOver = !fighter.combat->IsAttacking();
    if (!isOver && !fighter.movement->IsBattleMove()) return TaskStatus::Running;
    fighter.combat->AttackOver();
    if (!isOver) fighter.StopAllAbility();  // the fighter must walk, so its attack is interrupted
    return isOver ? TaskStatus::Success : TaskStatus::Failure;
  }
};

struct SkillAction : BehaviorTreeTask {
  void OnStart(Fighter& fighter) const override { fighter.combat->SkillEnter(); }
  TaskStatus OnUpdate(Fighter& fighter) const override {
    const bool goesOn = fighter.combat->PreSkillAttack() || fighter.combat->IsCasting();
    if (goesOn && !fighter.movement->IsBattleMove()) return TaskStatus::Running;
    fighter.combat->SkillOver();
    return TaskStatus::Success;
  }
};
struct UseSkillAction : BehaviorTreeTask {};  // does nothing, because SkillAction already starts the skill

struct SetChildTarget : BehaviorTreeTask {
  void OnStart(Fighter& fighter) const override { fighter.targets->SetChildTarget(); }
};

// --- Spawning, dying, waiting.

struct BornAction : BehaviorTreeTask {
  void OnStart(Fighter& fighter) const override { fighter.callHook(&FighterPart::Born); }
};

struct DieAction : BehaviorTreeTask {
  void OnStart(Fighter& fighter) const override { fighter.health->DieEnter(false); }
  TaskStatus OnUpdate(Fighter& fighter) const override {
    if (fighter.health->Die()) return TaskStatus::Running;
    fighter.health->DieOver();
    return TaskStatus::Success;
  }
};

struct InterruptOverAction : BehaviorTreeTask {
  TaskStatus OnUpdate(Fighter& fighter) const override {
    if (fighter.states->IsFreeze() && !fighter.IsDie()) return TaskStatus::Running;
    fighter.states->InterruptOver();
    return TaskStatus::Failure;
  }
};

struct WaitRandomTime : BehaviorTreeTask {
  float minTime = 0, maxTime = 1;  // seconds

  void OnStart(Fighter& fighter) const override {
    const auto share = static_cast<float>(Recorder::Instance().unrecorded().belowOne());
    fighter.component<FighterAI>()->leafState = battleState().seconds() + minTime + (maxTime - minTime) * share;
  }
  TaskStatus OnUpdate(Fighter& fighter) const override {
    return fighter.component<FighterAI>()->leafState > battleState().seconds() ? TaskStatus::Running
                                                                               : TaskStatus::Success;
  }
};

// --- Creation by name.

std::shared_ptr<const BehaviorTreeTask> makeLeaf(std::string_view name, const ValueMap& fields) {
  if (const auto condition = kConditions.find(name); condition != kConditions.end())
    return std::make_shared<Condition>(condition->second);
  const Type* const type = Type::named(fmt::format("GameBattle::{}", name));
  const std::shared_ptr<void> made = type ? type->make() : nullptr;
  void* const task = made ? type->part(made.get(), typeOf<BehaviorTreeTask>()) : nullptr;
  if (!task) return {};
  type->setFields(fields, made.get());
  return {made, static_cast<const BehaviorTreeTask*>(task)};
}

const MemberTable<BehaviorTreeTask> kBehaviorTreeTask = {};
const MemberTable<IsBehit, BehaviorTreeTask> kIsBehit = {};
const MemberTable<IsFMState, BehaviorTreeTask> kIsFMState = Members<&IsFMState::state>{};
const MemberTable<IsWinAction, BehaviorTreeTask> kIsWinAction = {};
const MemberTable<SearchAction, BehaviorTreeTask> kSearchAction = {};
const MemberTable<EnemySearchAction, BehaviorTreeTask> kEnemySearchAction = {};
const MemberTable<IdleAction, BehaviorTreeTask> kIdleAction = {};
const MemberTable<ApproachAction, BehaviorTreeTask> kApproachAction = {};
const MemberTable<OutCityMove, BehaviorTreeTask> kOutCityMove = {};
const MemberTable<EnemyMoveAction, BehaviorTreeTask> kEnemyMoveAction = {};
const MemberTable<GoToPosition, BehaviorTreeTask> kGoToPosition = {};
const MemberTable<FollowTarget, BehaviorTreeTask> kFollowTarget = {};
const MemberTable<FleeAction, BehaviorTreeTask> kFleeAction = {};
const MemberTable<ChaseAction, BehaviorTreeTask> kChaseAction = {};
const MemberTable<TurnToAction, BehaviorTreeTask> kTurnToAction = {};
const MemberTable<PaoTaTurnToAction, BehaviorTreeTask> kPaoTaTurnToAction = {};
const MemberTable<XunLuoTurnToAction, BehaviorTreeTask> kXunLuoTurnToAction = {};
const MemberTable<AttackAction, BehaviorTreeTask> kAttackAction = {};
const MemberTable<SkillAction, BehaviorTreeTask> kSkillAction = {};
const MemberTable<UseSkillAction, BehaviorTreeTask> kUseSkillAction = {};
const MemberTable<SetChildTarget, BehaviorTreeTask> kSetChildTarget = {};
const MemberTable<BornAction, BehaviorTreeTask> kBornAction = {};
const MemberTable<DieAction, BehaviorTreeTask> kDieAction = {};
const MemberTable<InterruptOverAction, BehaviorTreeTask> kInterruptOverAction = {};
const MemberTable<WaitRandomTime, BehaviorTreeTask> kWaitRandomTime =
    Members<&WaitRandomTime::minTime, &WaitRandomTime::maxTime>{};

}  // namespace Ostra::GameBattle
