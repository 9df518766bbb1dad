#pragma once

#include <functional>
#include <vector>

#include "core/Singletons.h"
#include "values/Callback.h"

namespace Ostra {

// Heavy work away from the main thread, and the way back. Workers get plain data: objects, handles and events belong to
// the main thread.
class ThreadRun : public Component {
public:
  // At most 8 of these run at once: who asks for a ninth waits until one ends. What an action throws is dropped with
  // it, so catch what matters.
  static void RunAsync(std::function<void()> action);
  // The same threads without that limit, for work of which there is one at a time.
  static void runUnlimited(std::function<void()> action);

  // From any thread. Runs in the next frame, or in the first one after so many seconds of the game clock.
  static void QueueOnMainThread(std::function<void()> action, float seconds = 0);
  template <class Action, class Parameter>
    requires std::is_invocable_v<Action&, Parameter&>
  static void QueueOnMainThread(Action action, Parameter parameter, float seconds = 0) {
    QueueOnMainThread(
        [action = std::move(action), parameter = std::move(parameter)]() mutable { action(parameter); }, seconds);
  }

  // Makes sure that somebody empties the queue. The first use of all of this is on the main thread.
  static void Initialize();

  void onFrame() override;
  void onDestroyed() override;
};

// A worker's task that can be told to stop: it looks now and then whether it still runs.
class IThreadTask {
public:
  virtual ~IThreadTask() = default;
  virtual bool isRunning() const = 0;
  virtual void run() = 0;
  virtual void stop() = 0;
};

// What the units of a battle have put off until the next of them is updated.
class ThreadMainFuns : public Singleton<ThreadMainFuns> {
public:
  void AddAbilityFun(Callback<> fun) { abilityList_.push_back(std::move(fun)); }
  void RunAbilityFun();  // those that come meanwhile, too
  void ClearAbilityFun() { abilityList_.clear(); }

private:
  std::vector<Callback<>> abilityList_;
};

}  // namespace Ostra
