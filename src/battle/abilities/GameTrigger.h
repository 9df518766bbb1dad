#pragma once

#include "abilities/Options.h"
#include "script/FuncSeq.h"

namespace Ostra::GameLib::KvUnit {

class GameTrigger;

// An event that starts a trigger.
class TriggerEvent {
public:
  static constexpr const char* kExpected = "an event";

  virtual ~TriggerEvent() = default;
  GameTrigger* Trigger = nullptr;  // the trigger that it starts
  virtual void OnUpdate() {}
  virtual void OnExit() {}  // removes its listeners
};

// A rule that a buff carries. When one of its events happens and all its conditions hold, its effects run.
class GameTrigger {
public:
  static constexpr const char* kExpected = "a trigger, (def-trigger {...}),";

  // The trigger runs again only when more than this many whole seconds have passed: 4.0 means every 5 seconds at most.
  float triggerCD = 0;
  std::vector<std::shared_ptr<TriggerEvent>> Events;
  std::vector<std::shared_ptr<Validator>> Validators;
  std::shared_ptr<Effect> effect;
  Ref<Unit> TriggerUnit;
  ContextRef TriggerContext;

  void begin();  // call it after all members were set
  void OnEvent();
  void OnUpdate(Context& context);  // called in each step until the buff ends
  void OnExit();
  // Call it when the buff has ended. From then on, the trigger runs no more effects. It still checks its conditions,
  // because they use recorded random numbers, and a replay must use the same numbers.
  void Rest() { isResting_ = true; }
  void run();                                   // runs the effects without checking the conditions
  // True: the trigger can be removed. Without its unit, the conditions can't use recorded random numbers any more.
  bool isOver() const { return !TriggerUnit; }

private:
  bool conditionsHold() const;

  std::optional<KvLisp::FuncSeqConcurrent> runs_;
  std::optional<int32_t> lastRunStep_;  // battle step of the last run; none: never ran
  bool isTriggered_ = false;            // runs in the next step
  bool isResting_ = false;
};

// Keeps all triggers until the battle ends.
struct GameTriggerManager {
  std::vector<std::shared_ptr<GameTrigger>> allGameTrigger;
  static GameTriggerManager& Inst() { return service<GameTriggerManager>(); }
  void Add(std::shared_ptr<GameTrigger> trigger);
  void Dispose();
};

}  // namespace Ostra::GameLib::KvUnit
