#include "abilities/GameTrigger.h"

#include "abilities/Ability.h"
#include "abilities/EffectSeq.h"
#include "abilities/Validator.h"
#include "core/KvEventManager.h"
#include "match/BattleState.h"

namespace Ostra::GameLib::KvUnit {

using namespace KvLisp;

void GameTrigger::begin() {
  if (Events.empty()) throw LispError("def-trigger needs an :event");
  const auto steps = std::dynamic_pointer_cast<EffectSeq>(effect);
  if (!steps) throw LispError("def-trigger: :effect must be an (EffectSeq [...])");
  TriggerUnit = unitOf(TriggerContext->Find("Unit"));
  for (const auto& event : Events) event->Trigger = this;
  for (const auto& validator : Validators) validator->Unit = TriggerUnit;
  for (const auto& step : steps->FuncSeq.FuncNodes()) static_cast<Effect&>(*step).SrcUnit = TriggerUnit;
  runs_.emplace(std::move(steps->FuncSeq));
}

// Checks all conditions, even if one has already failed, because some conditions use a recorded random number at each
// check.
bool GameTrigger::conditionsHold() const {
  bool all = true;
  for (const auto& validator : Validators) all &= validator->Validate();
  return all;
}

// If the conditions hold and the cooldown is over, starts the trigger in the next battle step. So it runs in the same
// step in the battle and in a replay.
void GameTrigger::OnEvent() {
  if (!conditionsHold()) return;
  // The steps are counted from 0 when the fight begins. If the last run was before that, `passed` can be negative.
  const int32_t now = battleState().Frame, passed = now - lastRunStep_.value_or(now);
  if (lastRunStep_ && passed >= 0 && static_cast<float>(passed / BattleState::kStepsASecond) <= triggerCD) return;
  lastRunStep_ = now;
  isTriggered_ = true;
}

void GameTrigger::run() {
  if (isResting_) return;
  KvLisp::FuncSeq& copy = runs_->GetSeqFuncInst();
  // Resets DstUnit before each effect, so that the effect acts on the unit that TriggerUnit fights now.
  copy.OnBeforeExec = [](IFuncSeqNode& step) { static_cast<Effect&>(step).DstUnit = {}; };
  copy.Run();
}

void GameTrigger::OnUpdate(Context& context) {
  if (isTriggered_ && battleState().Frame != lastRunStep_) {
    isTriggered_ = false;
    run();
  }
  runs_->Update(context);
  for (size_t i = 0; i < Events.size() && !isResting_; ++i) Events[i]->OnUpdate();
}

void GameTrigger::OnExit() {
  for (const auto& event : Events) event->OnExit();
}

void GameTriggerManager::Add(std::shared_ptr<GameTrigger> trigger) {
  std::erase_if(allGameTrigger, [](const auto& each) {
    if (each->isOver()) each->OnExit();
    return each->isOver();
  });
  allGameTrigger.push_back(std::move(trigger));
}

void GameTriggerManager::Dispose() {
  for (const auto& trigger : std::exchange(allGameTrigger, {})) trigger->OnExit();
}

namespace {

// An event of the trigger's own unit: (SelfUnitEvent "BeDamage" 3 0). For "BeDamage", the first number is the distance
// type of the hit, and 3 means melee or ranged. For "Damage", "SkillEnter" and "SkillOver", it is the type of the
// ability. The second number isn't used, and "OnDie" and "OnArticuloMortis" use neither.
class SelfUnitEvent final : public TriggerEvent {
public:
  std::string UnitEventType;
  int32_t kind = 0;  // type of the hit or ability to which the trigger reacts
  Ref<Unit> CurUnit;

  void OnUnitEvent(Unit& unit, const ValueList& args) {
    if (concerns(unit, args)) Trigger->OnEvent();
  }
  void OnExit() override {
    if (CurUnit) CurUnit->RemoveUnitEvent(UnitEventType, handler_);
  }
  void listen(const std::shared_ptr<SelfUnitEvent>& self) {
    handler_ = {self, &SelfUnitEvent::OnUnitEvent};
    if (CurUnit) CurUnit->AddUnitEvent(UnitEventType, handler_);
  }

private:
  bool concerns(const Unit& unit, const ValueList& args) const {
    if (UnitEventType == "OnDie") return unit.isDie;
    if (UnitEventType == "OnArticuloMortis") return unit.GetFlag(UnitFlag::ArticuloMortis);
    if (args.empty()) return false;
    if (UnitEventType == "BeDamage") {
      constexpr int32_t kMeleeOrRemote = 3, kHeal = 2;
      const auto distance = args[0].as<int32_t>();
      return kind == distance || (kind == kMeleeOrRemote && distance < kHeal);
    }
    // In a replay, the event "Damage" only contains the type of the ability.
    if (args[0].is<int32_t>()) return kind == args[0].as<int32_t>();
    // Null: the caster has already left the battle, or the effect doesn't belong to an ability.
    const auto ability = args[0].as<std::shared_ptr<Ability>>();
    return ability && kind == ability->AbilityType;
  }

  Unit::UnitEvent::Listener handler_;
};

constexpr std::string_view kSelfEvents[] = {
    "SkillEnter", "SkillOver", "Damage", "BeDamage", "OnDie", "OnArticuloMortis"};

// Happens when a unit of this side and kind dies: (SceneUnitEvent x camp kind). The first value isn't used.
class SceneUnitEvent final : public TriggerEvent {
public:
  UnitCamp camp{};
  ObjType objType{};

  void OnUnitEvent(const ValueList& args) {
    if (args.size() < 2 || args[0] != Value("Die") || !args[1].is<Ref<Unit>>()) return;
    const Ref<Unit> unit = args[1].as<Ref<Unit>>();
    if (unit && unit->groupType == camp && unit->ObjType == objType) Trigger->OnEvent();
  }
  void OnExit() override { KvEventManager::Inst().RemoveEventHandler(kPath, handler_); }
  void listen(const std::shared_ptr<SceneUnitEvent>& self) {
    handler_ = {self, &SceneUnitEvent::OnUnitEvent};
    KvEventManager::Inst().AddEventHandler(kPath, handler_);
  }

private:
  static constexpr const char* kPath = "Scene.UnitEvent";
  KvEventHandler::HandleFunc handler_;
};

// Happens at regular intervals, in seconds: (PeriodicEvent 2.0).
class PeriodicEvent final : public TriggerEvent {
public:
  float PeriodicTime = 0;
  void OnUpdate() override {
    addTime_ += World::current().clock.delta();
    if (PeriodicTime > addTime_) return;
    Trigger->OnEvent();
    addTime_ = 0;
  }

private:
  float addTime_ = 0;
};

const ScriptOptions<GameTrigger> kTriggerOptions = {
    {":trigger-cd", &GameTrigger::triggerCD},
    {":event", &GameTrigger::Events},
    {":condition", &GameTrigger::Validators},
    {":effect", &GameTrigger::effect},
};

// Arguments: an optional vector that defines variables, such as [Radius 3.0], and the map of the trigger's options.
NodeRef defTrigger(const BuiltinCallContext& call) {
  auto trigger = std::make_shared<GameTrigger>();
  trigger->TriggerContext = makeContext(&call.context);
  if (call.args.size() > 1) {
    const auto& names = need<VectorNode>(call.args[0], "the names of def-trigger").nodes;
    for (size_t i = 0; i + 1 < names.size(); i += 2)
      trigger->TriggerContext->Define(need<SymbolNode>(names[i], "a name of def-trigger").Val, names[i + 1]);
  }
  kTriggerOptions.read(*trigger, "def-trigger", {call.args, *trigger->TriggerContext, call.unit, call.ability});
  trigger->begin();
  GameTriggerManager::Inst().Add(trigger);
  return thingNode(trigger);
}

NodeRef selfUnitEvent(const BuiltinCallContext& call) {
  auto event = std::make_shared<SelfUnitEvent>();
  event->CurUnit = call.unit;
  event->UnitEventType = call.text(0);
  if (std::ranges::find(kSelfEvents, event->UnitEventType) == std::end(kSelfEvents)) {
    scriptFault(call.args[0], fmt::format("SelfUnitEvent: unknown event {}", event->UnitEventType));
    return thingNode<TriggerEvent>(event);  // without a listener, it never starts the trigger
  }
  const bool hasKind = !event->UnitEventType.starts_with("On");
  if (hasKind && call.args.size() > 1) event->kind = RT::EvalNode_Int(call.args[1]);
  event->listen(event);
  return thingNode<TriggerEvent>(event);
}

NodeRef sceneUnitEvent(const BuiltinCallContext& call) {
  auto event = std::make_shared<SceneUnitEvent>();
  event->camp = static_cast<UnitCamp>(call.whole(1));
  event->objType = static_cast<ObjType>(call.whole(2));
  event->listen(event);
  return thingNode<TriggerEvent>(event);
}

NodeRef periodicEvent(const BuiltinCallContext& call) {
  auto event = std::make_shared<PeriodicEvent>();
  event->PeriodicTime = call.number(0);
  return thingNode<TriggerEvent>(event);
}

}  // namespace

const ScriptBuiltin kTriggers[] = {
    {"def-trigger", defTrigger},
    {"SelfUnitEvent", selfUnitEvent},
    {"SceneUnitEvent", sceneUnitEvent},
    {"PeriodicEvent", periodicEvent},
};

}  // namespace Ostra::GameLib::KvUnit
