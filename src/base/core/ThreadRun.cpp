#include "core/ThreadRun.h"

#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>
#include <mutex>
#include <optional>
#include <semaphore>

#include "core/EventHelper.h"

namespace Ostra {

namespace {

constexpr int kMostActions = 8;
constexpr int kThreads = kMostActions + 4;  // the additional threads are for runUnlimited()

struct Delayed {
  float time;
  std::function<void()> action;
};

// State that is shared by the threads. It outlives the component, which stops the threads before any service is
// destroyed.
struct Shared {
  std::mutex mutex;
  std::vector<std::function<void()>> actions;
  std::vector<Delayed> delayed;
  std::atomic<bool> waiting = false;  // lets idle frames skip the lock

  std::counting_semaphore<kMostActions> slots{kMostActions};
  std::atomic<bool> initialized = false, ended = false;
  std::mutex poolMutex;
  std::optional<boost::asio::thread_pool> pool;  // created at the first use
};

Shared& shared() { return service<Shared>(); }

void runQuietly(const std::function<void()>& action) {
  try {
    action();
  } catch (...) {
  }
}

}  // namespace

void ThreadRun::Initialize() {
  if (shared().initialized || !World::current().playing()) return;
  shared().initialized = true;
  keepAcrossScenes(makeObject("ThreadRun")->add<ThreadRun>()->object());
}

void ThreadRun::RunAsync(std::function<void()> action) {
  Shared& all = shared();
  while (!all.slots.try_acquire_for(std::chrono::milliseconds(100)))
    if (all.ended) return;
  try {
    runUnlimited([&all, action = std::move(action)] {
      runQuietly(action);
      all.slots.release();
    });
  } catch (...) {
    all.slots.release();
    throw;
  }
}

void ThreadRun::runUnlimited(std::function<void()> action) {
  if (onMainThread()) Initialize();
  Shared& all = shared();
  const std::scoped_lock lock(all.poolMutex);
  if (all.ended || !World::current().playing()) return;
  if (!all.initialized) throw Error("The first call of ThreadRun must be on the main thread");
  if (!all.pool) all.pool.emplace(kThreads);
  boost::asio::post(*all.pool, [action = std::move(action)] { runQuietly(action); });
}

void ThreadRun::QueueOnMainThread(std::function<void()> action, float seconds) {
  if (onMainThread()) Initialize();
  const float now = World::current().clock.time();
  const std::scoped_lock lock(shared().mutex);
  if (seconds == 0)
    shared().actions.push_back(std::move(action));
  else
    shared().delayed.push_back({now + seconds, std::move(action)});
  shared().waiting = true;
}

void ThreadRun::onFrame() {
  Shared& all = shared();
  if (!all.waiting) return;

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
    std::erase_if(all.delayed, [&](Delayed& each) {
      if (each.time > now) return false;
      due.push_back(std::move(each.action));
      return true;
    });
    all.waiting = !all.actions.empty() || !all.delayed.empty();
  }
  runDue();
}

// Running work is completed while everything that it uses still exists. Work that hasn't started is dropped.
void ThreadRun::onDestroyed() {
  Shared& all = shared();
  {
    const std::scoped_lock lock(all.poolMutex);
    all.ended = true;  // no more work starts, so the pool doesn't change
  }
  if (!all.pool) return;
  all.pool->stop();
  all.pool->join();
}

void ThreadMainFuns::RunAbilityFun() {
  for (size_t i = 0; i < abilityList_.size(); ++i) EventHelper::Do(abilityList_[i]);
  abilityList_.clear();
}

const Described<ThreadRun> kThreadRun = {};

}  // namespace Ostra
