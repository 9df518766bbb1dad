#pragma once

#include "abilities/Options.h"
#include "script/FuncSeq.h"

namespace Ostra::GameLib::KvUnit {

class GameTrigger;

// What a trigger waits for.
class TriggerEvent {
public:
  static constexpr const char* kExpected = "an event";

  virtual ~TriggerEvent() = default;
  GameTrigger* Trigger = nullptr;  // whose it is
  virtual void OnUpdate() {}
  virtual void OnExit() {}  // it listens no more
};

// A rule that a buff carries: when one of its events happens, and all its conditions hold, its effects run.
class GameTrigger {
public:
  static constexpr const char* kExpected = "a trigger, (def-trigger {...}),";

  float triggerCD = 0;  // seconds between two runs
  std::vector<std::shared_ptr<TriggerEvent>> Events;
  std::vector<std::shared_ptr<Validator>> Validators;
  std::shared_ptr<Effect> effect;
  Ref<Unit> TriggerUnit;
  ContextRef TriggerContext;

  void begin();  // everything was read
  void OnEvent();
  void OnUpdate(Context& context);  // each step of the buff
  void OnExit();
  // Its buff has ended. It goes on to ask its conditions, since records count on their draws, and does nothing more.
  void Rest() { isResting_ = true; }
  void run();                                   // whatever its conditions say
  bool isOver() const { return !TriggerUnit; }  // nobody is left whose numbers it could draw

private:
  bool areMet() const;

  std::optional<KvLisp::FuncSeqConcurrent> runs_;
  std::optional<int32_t> ranAt_;  // in which step of the battle; none: it never ran
  bool isAsked_ = false;          // it runs with the next step
  bool isResting_ = false;
};

// Keeps all triggers of a battle, and ends them with it.
struct GameTriggerManager {
  std::vector<std::shared_ptr<GameTrigger>> allGameTrigger;
  static GameTriggerManager& Inst() { return service<GameTriggerManager>(); }
  void Add(std::shared_ptr<GameTrigger> trigger);
  void Dispose();
};

}  // namespace Ostra::GameLib::KvUnit
