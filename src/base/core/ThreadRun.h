#pragma once

#include <functional>
#include <vector>

#include "core/Singletons.h"
#include "values/Callback.h"

namespace Ostra {

// Runs heavy work on other threads and returns results to the main thread. Workers get plain data: objects, handles and
// events belong to the main thread.
class ThreadRun : public Component {
public:
  // Runs at most 8 actions at once; a further call waits until one ends. Exceptions of an action are neither reported
  // nor logged, so the action must catch those that matter.
  static void RunAsync(std::function<void()> action);
  // Like RunAsync(), but the call never waits. Use it only for work that never runs twice at the same time.
  static void runUnlimited(std::function<void()> action);

  // Can be called from any thread. The action runs in the next frame at the latest. With `seconds`, it runs in the
  // first frame after that time on the game clock.
  static void QueueOnMainThread(std::function<void()> action, float seconds = 0);
  template <class Action, class Parameter>
    requires std::is_invocable_v<Action&, Parameter&>
  static void QueueOnMainThread(Action action, Parameter parameter, float seconds = 0) {
    QueueOnMainThread(
        [action = std::move(action), parameter = std::move(parameter)]() mutable { action(parameter); }, seconds);
  }

  // Creates the component that processes the queue. The first call must be on the main thread.
  static void Initialize();

  void onFrame() override;
  void onDestroyed() override;
};

// A task that can be stopped. Before each step, the code that does the work calls beginStep() and checks isRunning().
class IThreadTask {
public:
  virtual ~IThreadTask() = default;
  virtual void beginStep() {}  // a task that is limited to a number of steps counts them here
  virtual bool isRunning() const = 0;
  virtual void run() = 0;
  virtual void stop() = 0;
};

// Functions that skills postpone during a battle. They run as soon as the skills of the unit that is being updated have
// been updated. Outside of an update, they wait for the next one.
class ThreadMainFuns : public Singleton<ThreadMainFuns> {
public:
  void AddAbilityFun(Callback<> fun) { abilityList_.push_back(std::move(fun)); }
  void RunAbilityFun();  // runs all added functions, and those that they add while they run
  void ClearAbilityFun() { abilityList_.clear(); }

private:
  std::vector<Callback<>> abilityList_;
};

}  // namespace Ostra
