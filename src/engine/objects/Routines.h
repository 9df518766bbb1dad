#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "objects/Routine.h"
#include "values/Ref.h"

namespace Ostra {

class Component;
class Scope;

// A started routine, including the routines that run as a part of it (see WaitForRoutine).
struct RoutineRun : std::enable_shared_from_this<RoutineRun> {
  RoutineHandle::State state = RoutineHandle::State::Running;
  Ref<Component> owner;
  uint64_t scope = 0;

  Routine outermost;
  Routine::Coroutine innermost;  // the routine that runs next
  bool resuming = false;

  uint64_t frame = 0;  // the frame in which the last wait for a time or condition began; it ends in a later one
  double due = 0;      // the earliest time at which it continues, by FrameClock::exactTime()
  std::function<bool()> condition;
  // This routine continues when `other` no longer runs; null: it doesn't wait for another started routine.
  std::shared_ptr<RoutineRun> other;

  std::exception_ptr error;
  bool errorTaken = false;  // the error was logged, or thrown in a routine that waited for this one
  std::vector<std::weak_ptr<RoutineRun>> waiting;  // the routines that wait for this one
};

class Routines {
public:
  RoutineHandle start(Component& owner, Routine routine, const Scope* scope);
  void stop(Component& owner);
  void stop(const Scope& scope);
  void stop(RoutineRun& run);
  void run();  // called once per frame; continues the routines that are due

private:
  bool isDue(RoutineRun& run);
  void resume(const std::shared_ptr<RoutineRun>& run);
  void finish(RoutineRun& run, RoutineHandle::State state);

  std::vector<std::shared_ptr<RoutineRun>> runs_;  // in the order in which the routines were started
  // Running routines by the id of their owner.
  std::unordered_map<uint64_t, std::vector<std::shared_ptr<RoutineRun>>> ofOwner_;
};

}  // namespace Ostra
