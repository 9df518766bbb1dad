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

  float triggerCD = 0;  // runs again only when more whole seconds than this have passed: 4.0 means after 5 seconds
  std::vector<std::shared_ptr<TriggerEvent>> Events;
  std::vector<std::shared_ptr<Validator>> Validators;
  std::shared_ptr<Effect> effect;
  Ref<Unit> TriggerUnit;
  ContextRef TriggerContext;

  void begin();  // call it when all members are set
  void OnEvent();
  void OnUpdate(Context& context);  // called in each step while the buff lasts
  void OnExit();
  // Call it when the buff has ended. The trigger then runs no more effects. It still checks its conditions, because
  // they use recorded random numbers, and a replay must use the same ones.
  void Rest() { isResting_ = true; }
  void run();                                   // runs the effects without checking the conditions
  // True: the unit is gone, so the conditions can't get recorded random numbers.
  bool isOver() const { return !TriggerUnit; }

private:
  bool areMet() const;

  std::optional<KvLisp::FuncSeqConcurrent> runs_;
  std::optional<int32_t> ranAt_;  // battle step of the last run; none: never ran
  bool isAsked_ = false;          // runs in the next step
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
