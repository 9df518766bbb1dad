#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

namespace Ostra {

struct RoutineRun;

// Handle of a started routine. Use it to ask for its state or to stop it. `co_await handle` continues as soon as the
// routine no longer runs.
class RoutineHandle {
public:
  enum class State { None, Running, Ended, Failed, Stopped };

  RoutineHandle() = default;
  explicit RoutineHandle(std::shared_ptr<RoutineRun> run) : run_(std::move(run)) {}

  State state() const;
  bool running() const { return state() == State::Running; }
  explicit operator bool() const { return running(); }
  void stop() const;  // a routine that stops itself runs on until its next wait

private:
  friend struct WaitForRunningRoutine;
  std::shared_ptr<RoutineRun> run_;
};

// A coroutine that can wait for frames, times, conditions and other routines:
//
//   Routine Door::open(float speed) {
//     while (angle < 90) {
//       angle += speed * World::current().clock.delta();
//       co_await nextFrame();
//     }
//     co_await seconds(0.5f);
//     co_await ring();  // another routine: continues in the frame in which it ends
//   }
//
// A routine starts when a component starts it (door->start(door->open(90))) or when another routine waits for it. Take
// parameters by value: references may be invalid after a wait.
class [[nodiscard]] Routine {
public:
  struct promise_type;
  using Coroutine = std::coroutine_handle<promise_type>;

  Routine() = default;  // an empty routine ends at once
  Routine(Routine&& other) noexcept : coroutine_(std::exchange(other.coroutine_, nullptr)) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(coroutine_, other.coroutine_);
    return *this;
  }
  ~Routine() {
    if (coroutine_) coroutine_.destroy();
  }

private:
  friend class Routines;
  friend struct RoutineRun;
  friend struct WaitForRoutine;
  explicit Routine(Coroutine coroutine) : coroutine_(coroutine) {}
  Coroutine coroutine_;
};

// The times and conditions that a routine can wait for.
struct NextFrame {};
struct WaitSeconds {
  double seconds;
};
struct WaitUntil {
  std::function<bool()> condition;
};

inline NextFrame nextFrame() { return {}; }
// Waits for this many seconds of scaled time, but at least until the next frame.
inline WaitSeconds seconds(float scaledSeconds) { return {scaledSeconds}; }
// Waits until the condition is true. The condition is checked at once, then once per frame.
inline WaitUntil until(std::function<bool()> condition) { return {std::move(condition)}; }

// Waits for NextFrame, WaitSeconds or WaitUntil.
struct WaitForTimeOrCondition {
  Routine::promise_type& promise;
  WaitUntil until;
  double seconds = 0;
  bool await_ready() const;
  void await_suspend(Routine::Coroutine) const;
  void await_resume() const {}
};

// Runs a new routine as a part of the waiting one.
struct WaitForRoutine {
  Routine routine;
  bool await_ready() const { return !routine.coroutine_; }
  std::coroutine_handle<> await_suspend(Routine::Coroutine waiting) const;
  void await_resume() const;
};

struct WaitForRunningRoutine {
  RoutineHandle handle;
  bool await_ready() const { return !handle.running(); }
  void await_suspend(Routine::Coroutine waiting) const;
  void await_resume() const;
};

struct Routine::promise_type {
  RoutineRun* run = nullptr;
  Coroutine waiting;  // the routine that waits for this one
  std::exception_ptr error;

  struct FinalAwaiter {
    bool await_ready() const noexcept { return false; }
    std::coroutine_handle<> await_suspend(Coroutine ended) const noexcept;
    void await_resume() const noexcept {}
  };

  Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
  std::suspend_always initial_suspend() const noexcept { return {}; }
  FinalAwaiter final_suspend() const noexcept { return {}; }
  void return_void() const {}
  void unhandled_exception() { error = std::current_exception(); }

  WaitForTimeOrCondition await_transform(NextFrame) { return {*this, {}}; }
  WaitForTimeOrCondition await_transform(WaitSeconds wait) { return {*this, {}, wait.seconds}; }
  WaitForTimeOrCondition await_transform(WaitUntil wait) { return {*this, std::move(wait)}; }
  WaitForRoutine await_transform(Routine routine) { return {std::move(routine)}; }
  WaitForRunningRoutine await_transform(RoutineHandle handle) { return {std::move(handle)}; }
};

}  // namespace Ostra
