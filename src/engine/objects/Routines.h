#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "objects/Routine.h"
#include "values/Ref.h"

namespace Ostra {

class Component;
class Scope;

// One started routine, with those it waits for inside it.
struct RoutineRun : std::enable_shared_from_this<RoutineRun> {
  RoutineHandle::State state = RoutineHandle::State::Running;
  Ref<Component> owner;
  uint64_t scope = 0;

  Routine outermost;
  Routine::Coroutine innermost;  // the one that goes on next
  bool resuming = false;

  uint64_t frame = 0;  // it waits at least for a later one than this
  double due = 0;
  std::function<bool()> condition;
  std::shared_ptr<RoutineRun> other;  // waits for its end

  std::exception_ptr error;
  bool errorTaken = false;
  std::vector<std::weak_ptr<RoutineRun>> waiting;
};

class Routines {
public:
  RoutineHandle start(Component& owner, Routine routine, const Scope* scope);
  void stop(Component& owner);
  void stop(const Scope& scope);
  void stop(RoutineRun& run);
  void run();  // once a frame

private:
  bool isDue(RoutineRun& run);
  void resume(const std::shared_ptr<RoutineRun>& run);
  void finish(RoutineRun& run, RoutineHandle::State state);

  std::vector<std::shared_ptr<RoutineRun>> runs_;                                   // in the order in which they began
  std::unordered_map<uint64_t, std::vector<std::shared_ptr<RoutineRun>>> ofOwner_;  // the running ones, by its id
};

}  // namespace Ostra
