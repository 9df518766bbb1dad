#include "interpreter/ScriptWatchdog.h"

#include <algorithm>
#include <csignal>

#include "values/Error.h"

namespace Ostra {

namespace {

constexpr int kSignal = SIGURG;  // the client uses this signal for nothing else

std::atomic<void (*)()> interruptScripts = nullptr;  // global, because a signal handler has no arguments

}  // namespace

ScriptWatchdog::ScriptWatchdog(void (*interrupt)()) {
  if (pthread_getcpuclockid(main_, &clock_) != 0) throw Error("The main thread's processor time can't be read");
  interruptScripts = interrupt;
  struct sigaction action{};
  action.sa_handler = [](int) {
    if (const auto interrupt = interruptScripts.load()) interrupt();
  };
  action.sa_flags = SA_RESTART;
  sigaction(kSignal, &action, nullptr);
  thread_ = std::thread([this] { watch(); });
}

ScriptWatchdog::~ScriptWatchdog() {
  {
    const std::scoped_lock lock(mutex_);
    isEnding_ = true;
  }
  ending_.notify_one();
  thread_.join();
  interruptScripts = nullptr;
}

ScriptWatchdog::Time ScriptWatchdog::processorTime() const {
  timespec time{};
  clock_gettime(clock_, &time);
  return std::chrono::seconds(time.tv_sec) + Time(time.tv_nsec);
}

void ScriptWatchdog::watch() {
  std::unique_lock lock(mutex_);
  Time lastTime = processorTime();
  uint64_t lastOperation = 0;
  const auto pause = [this] { return limit_.load(std::memory_order_relaxed) / kChecksPerLimit; };
  while (!ending_.wait_for(lock, pause(), [this] { return isEnding_; })) {
    const Time time = processorTime();
    const uint64_t operation = clientOperation_.load(std::memory_order_relaxed);
    const bool isOneLongOperation = operation != 0 && operation == lastOperation;
    // A single late check must not use up the script's time limit. So at most two check intervals count.
    const Time counted = std::min(time - lastTime, 2 * pause());
    if (!isOneLongOperation) timeLeft_.fetch_sub(counted.count(), std::memory_order_relaxed);
    lastTime = time;
    lastOperation = operation;
    if (isOver()) pthread_kill(main_, kSignal);
  }
}

}  // namespace Ostra
