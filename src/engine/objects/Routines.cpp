#include "objects/Routines.h"

#include <algorithm>

#include "objects/Component.h"
#include "objects/Objects.h"
#include "objects/Scope.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

using State = RoutineHandle::State;

// --- Waiting.

bool WaitForTimeOrCondition::await_ready() const { return until.condition && until.condition(); }

void WaitForTimeOrCondition::await_suspend(Routine::Coroutine) const {
  const FrameClock& clock = World::current().clock;
  RoutineRun& run = *promise.run;
  run.frame = clock.frame();
  run.due = clock.exactTime() + seconds;
  run.condition = until.condition;
}

std::coroutine_handle<> WaitForRoutine::await_suspend(Routine::Coroutine waiting) const {
  Routine::promise_type& inner = routine.coroutine_.promise();
  inner.run = waiting.promise().run;
  inner.waiting = waiting;
  inner.run->innermost = routine.coroutine_;
  return routine.coroutine_;
}

void WaitForRoutine::await_resume() const {
  if (routine.coroutine_ && routine.coroutine_.promise().error)
    std::rethrow_exception(routine.coroutine_.promise().error);
}

void WaitForRunningRoutine::await_suspend(Routine::Coroutine waiting) const {
  RoutineRun& run = *waiting.promise().run;
  run.other = handle.run_;
  handle.run_->waiting.push_back(run.weak_from_this());
}

void WaitForRunningRoutine::await_resume() const {
  if (!handle.run_ || !handle.run_->error || handle.run_->errorTaken) return;
  handle.run_->errorTaken = true;
  std::rethrow_exception(handle.run_->error);
}

std::coroutine_handle<> Routine::promise_type::FinalAwaiter::await_suspend(Coroutine ended) const noexcept {
  const Coroutine waiting = ended.promise().waiting;
  if (!waiting) return std::noop_coroutine();
  ended.promise().run->innermost = waiting;
  return waiting;
}

State RoutineHandle::state() const { return run_ ? run_->state : State::None; }

void RoutineHandle::stop() const {
  if (running()) World::current().routines().stop(*run_);
}

// --- Running.

RoutineHandle Routines::start(Component& owner, Routine routine, const Scope* scope) {
  if (owner.isEnding() || !owner.object().activeInTree()) {
    Log::error("{} can't start a routine: its object is inactive or was destroyed", owner.path());
    return {};
  }
  auto run = std::make_shared<RoutineRun>();
  run->owner = owner;
  run->scope = scope ? scope->id() : 0;
  run->outermost = std::move(routine);
  run->innermost = run->outermost.coroutine_;
  if (!run->innermost) {
    run->state = State::Ended;
    return RoutineHandle(run);
  }
  run->innermost.promise().run = run.get();
  owner.hasRoutines_ = true;
  runs_.push_back(run);
  ofOwner_[owner.id()].push_back(run);
  resume(run);
  return RoutineHandle(run);
}

void Routines::resume(const std::shared_ptr<RoutineRun>& run) {
  run->condition = nullptr;
  run->other = nullptr;
  run->due = 0;
  run->resuming = true;
  run->innermost.resume();
  run->resuming = false;

  if (run->state != State::Running) {  // the routine was stopped while it ran
    run->outermost = {};
  } else if (run->outermost.coroutine_.done()) {
    run->error = run->outermost.coroutine_.promise().error;
    finish(*run, run->error ? State::Failed : State::Ended);
  }
}

void Routines::finish(RoutineRun& run, State state) {
  run.state = state;
  if (const auto siblings = ofOwner_.find(run.owner.id()); siblings != ofOwner_.end()) {
    std::erase_if(siblings->second, [&](const auto& each) { return each.get() == &run; });
    if (siblings->second.empty()) ofOwner_.erase(siblings);
  }
  if (!run.resuming) run.outermost = {};
  const auto waits = [&run](const std::weak_ptr<RoutineRun>& weak) {
    const auto waiting = weak.lock();
    return waiting && waiting->state == State::Running && waiting->other.get() == &run ? waiting : nullptr;
  };
  if (run.error && std::ranges::none_of(run.waiting, [&](const auto& each) { return bool(waits(each)); })) {
    run.errorTaken = true;
    try {
      std::rethrow_exception(run.error);
    } catch (...) {
      Log::currentException(fmt::format("A routine of {}", pathOf(run.owner)));
    }
  }
  for (const auto& weak : std::exchange(run.waiting, {}))
    if (const auto waiting = waits(weak)) resume(waiting);
}

void Routines::stop(RoutineRun& run) {
  if (run.state != State::Running) return;
  const auto held = run.shared_from_this();
  finish(run, State::Stopped);
}

void Routines::stop(Component& owner) {
  owner.hasRoutines_ = false;
  if (const auto own = ofOwner_.extract(owner.id()))
    for (const std::shared_ptr<RoutineRun>& run : own.mapped()) stop(*run);
}

void Routines::stop(const Scope& scope) {
  for (size_t i = 0; i < runs_.size(); ++i)
    if (runs_[i]->scope == scope.id()) stop(*std::shared_ptr(runs_[i]));
}

bool Routines::isDue(RoutineRun& run) {
  constexpr double kTolerance = 1e-6;  // tolerance, so that five frames of 0.1 s are half a second
  const FrameClock& clock = World::current().clock;
  if (run.state != State::Running || run.resuming || run.other) return false;
  if (clock.frame() <= run.frame || clock.exactTime() + kTolerance < run.due) return false;
  if (!run.condition) return true;
  try {
    return run.condition() && run.state == State::Running;  // the condition may have stopped the routine
  } catch (...) {
    Log::currentException(fmt::format("A condition that a routine of {} waits for", pathOf(run.owner)));
    stop(run);
    return false;
  }
}

void Routines::run() {
  for (size_t i = 0; i < runs_.size(); ++i) {
    const auto run = runs_[i];
    if (isDue(*run)) resume(run);
  }
  std::erase_if(runs_, [](const auto& run) { return run->state != State::Running; });
}

const MemberTable<RoutineHandle> kRoutineHandle = Members<&RoutineHandle::running, &RoutineHandle::stop>{};

}  // namespace Ostra
