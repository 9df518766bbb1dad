#pragma once

#include "abilities/ScriptOptions.h"
#include "script/FuncSeq.h"

namespace Ostra::GameLib::KvUnit {

class GameTrigger;

// An event that starts a trigger.
class TriggerEvent {
public:
  static constexpr const char* kExpected = "an event";

  virtual ~TriggerEvent() = default;
  GameTrigger* Trigger = nullptr;  // the trigger that this event starts
  virtual void OnUpdate() {}
  virtual void OnExit() {}  // removes the listeners of the event
};

// A rule that a buff carries. When one of its events happens and all its conditions hold, its effects run.
class GameTrigger {
public:
  static constexpr const char* kExpected = "a trigger, (def-trigger {...}),";

  // The pause between two runs of the trigger, in seconds. The time since the last run is rounded down, and must be
  // greater than this value. With 4.0, the trigger runs at most once every 5 seconds.
  float triggerCD = 0;
  std::vector<std::shared_ptr<TriggerEvent>> Events;
  std::vector<std::shared_ptr<Validator>> Validators;
  std::shared_ptr<Effect> effect;
  Ref<Unit> TriggerUnit;
  ContextRef TriggerContext;

  void begin();  // connects the trigger with its events and conditions; call it when all members are set
  void OnEvent();
  void OnUpdate(Context& context);  // called in each step until the buff ends
  void OnExit();
  // Call it when the buff has ended. After that, the trigger runs no more effects, but still checks its conditions. The
  // checks use recorded random numbers, and a replay must use the same numbers.
  void Rest() { isResting_ = true; }
  void run();  // runs the effects without checking the conditions
  // Returns true if the unit of the trigger is gone, so that the trigger can be removed.
  bool isOver() const { return !TriggerUnit; }

private:
  bool conditionsHold() const;

  std::optional<KvLisp::FuncSeqConcurrent> runs_;
  std::optional<int32_t> lastRunStep_;  // battle step of the event that caused the last run; none: never ran
  bool isTriggered_ = false;            // the trigger runs in the next battle step
  bool isResting_ = false;
};

// Keeps each trigger at least until its unit is gone or the battle is closed.
struct GameTriggerManager {
  std::vector<std::shared_ptr<GameTrigger>> allGameTrigger;
  static GameTriggerManager& Inst() { return service<GameTriggerManager>(); }
  void Add(std::shared_ptr<GameTrigger> trigger);
  void Dispose();
};

}  // namespace Ostra::GameLib::KvUnit
