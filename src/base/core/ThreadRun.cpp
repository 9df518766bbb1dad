#include "core/ThreadRun.h"

#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>
#include <mutex>
#include <optional>
#include <semaphore>

#include "core/EventHelper.h"

namespace Ostra {

namespace {

constexpr int kMaxActions = 8;
constexpr int kThreads = kMaxActions + 4;  // the additional threads are for runUnlimited()

struct DelayedAction {
  float time;
  std::function<void()> action;
};

// State that is shared by the threads. It outlives the component, which stops the threads before any service is
// destroyed.
struct ThreadRunSharedData {
  std::mutex mutex;
  std::vector<std::function<void()>> actions;
  std::vector<DelayedAction> delayed;
  std::atomic<bool> hasActions = false;  // lets idle frames skip the lock

  std::counting_semaphore<kMaxActions> slots{kMaxActions};
  std::atomic<bool> initialized = false, ended = false;
  std::mutex poolMutex;
  std::optional<boost::asio::thread_pool> pool;  // created at the first use
};

ThreadRunSharedData& threadRunSharedData() { return service<ThreadRunSharedData>(); }

void runIgnoringExceptions(const std::function<void()>& action) {
  try {
    action();
  } catch (...) {
  }
}

}  // namespace

void ThreadRun::Initialize() {
  if (threadRunSharedData().initialized || !World::current().playing()) return;
  threadRunSharedData().initialized = true;
  keepAcrossScenes(makeObject("ThreadRun")->add<ThreadRun>()->object());
}

void ThreadRun::RunAsync(std::function<void()> action) {
  ThreadRunSharedData& all = threadRunSharedData();
  while (!all.slots.try_acquire_for(std::chrono::milliseconds(100)))
    if (all.ended) return;
  try {
    runUnlimited([&all, action = std::move(action)] {
      runIgnoringExceptions(action);
      all.slots.release();
    });
  } catch (...) {
    all.slots.release();
    throw;
  }
}

void ThreadRun::runUnlimited(std::function<void()> action) {
  if (onMainThread()) Initialize();
  ThreadRunSharedData& all = threadRunSharedData();
  const std::scoped_lock lock(all.poolMutex);
  if (all.ended || !World::current().playing()) return;
  if (!all.initialized) throw Error("The first call of ThreadRun must be on the main thread");
  if (!all.pool) all.pool.emplace(kThreads);
  boost::asio::post(*all.pool, [action = std::move(action)] { runIgnoringExceptions(action); });
}

void ThreadRun::QueueOnMainThread(std::function<void()> action, float seconds) {
  if (onMainThread()) Initialize();
  const float now = World::current().clock.time();
  const std::scoped_lock lock(threadRunSharedData().mutex);
  if (seconds == 0)
    threadRunSharedData().actions.push_back(std::move(action));
  else
    threadRunSharedData().delayed.push_back({now + seconds, std::move(action)});
  threadRunSharedData().hasActions = true;
}

void ThreadRun::onFrame() {
  ThreadRunSharedData& all = threadRunSharedData();
  if (!all.hasActions) return;

  std::vector<std::function<void()>> due;
  const auto runDue = [&due] {
    for (const auto& action : std::exchange(due, {})) EventHelper::Do([&] { action(); });
  };
  {
    const std::scoped_lock lock(all.mutex);
    due.swap(all.actions);
  }
  runDue();
  {
    const std::scoped_lock lock(all.mutex);
    const float now = World::current().clock.time();
    std::erase_if(all.delayed, [&](DelayedAction& each) {
      if (each.time > now) return false;
      due.push_back(std::move(each.action));
      return true;
    });
    all.hasActions = !all.actions.empty() || !all.delayed.empty();
  }
  runDue();
}

// Waits for running actions while everything that they use still exists. Actions that haven't started are discarded.
void ThreadRun::onDestroyed() {
  ThreadRunSharedData& all = threadRunSharedData();
  {
    const std::scoped_lock lock(all.poolMutex);
    all.ended = true;  // from now on, runUnlimited() starts no more actions
  }
  if (!all.pool) return;
  all.pool->stop();
  all.pool->join();
}

void ThreadMainFuns::RunAbilityFun() {
  for (size_t i = 0; i < abilityList_.size(); ++i) EventHelper::Do(abilityList_[i]);
  abilityList_.clear();
}

const MemberTable<ThreadRun> kThreadRun = {};

}  // namespace Ostra
