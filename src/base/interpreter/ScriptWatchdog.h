#pragma once

#include <pthread.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <ctime>
#include <limits>
#include <mutex>
#include <thread>

namespace Ostra {

// Stops scripts that don't return, without slowing them down by counting instructions. Its thread checks 20 times
// within a call's time limit. When the time is used up, it sends signals to the main thread until the call has ended,
// because a running script can only be stopped from a signal handler on its own thread.
//
// Only processor time of the main thread counts, so a busy computer, a debugger or a suspended laptop doesn't stop a
// script. A single long operation of the client, e.g. opening a screen, doesn't count, but many short ones do. Client
// code is never interrupted: if the time is up, the script fails when it continues.
class ScriptWatchdog {
public:
  using Time = std::chrono::nanoseconds;

  explicit ScriptWatchdog(void (*interrupt)());  // called in a signal handler, so it may do very little
  ~ScriptWatchdog();

  // Starts the time limit for a call from the client. Calls inside of this call share its limit.
  void begin(Time limit) {
    limit_.store(limit, std::memory_order_relaxed);
    timeLeft_.store(limit.count(), std::memory_order_relaxed);
  }
  void end() { timeLeft_.store(kEndless, std::memory_order_relaxed); }
  bool isOver() const { return timeLeft_.load(std::memory_order_relaxed) <= 0; }

  // As long as this object exists, the watchdog knows that the given side is running: a script or the client. Calls can
  // be nested, because scripts call the client, which may call scripts again.
  class RunningCodeScope {
  public:
    enum Side { Script, Client };
    RunningCodeScope(ScriptWatchdog& watchdog, Side side)
        : watchdog_(watchdog), wasClient_(watchdog.clientOperation_.load(std::memory_order_relaxed) != 0), side_(side) {
      if (involvesClient()) watchdog.setClientRunning(side == Client);
    }
    ~RunningCodeScope() {
      if (involvesClient()) watchdog_.setClientRunning(wasClient_);
    }
    RunningCodeScope(const RunningCodeScope&) = delete;

  private:
    bool involvesClient() const { return wasClient_ || side_ == Client; }

    ScriptWatchdog& watchdog_;
    const bool wasClient_;
    const Side side_;
  };

private:
  static constexpr int kChecksPerLimit = 20;
  static constexpr int64_t kEndless = std::numeric_limits<int64_t>::max();

  void setClientRunning(bool isRunning) {
    clientOperation_.store(isRunning ? ++lastClientOperation_ : 0, std::memory_order_relaxed);
  }

  void watch();
  Time processorTime() const;  // the processor time that the main thread has used

  const pthread_t main_ = pthread_self();
  clockid_t clock_{};

  std::atomic<int64_t> timeLeft_ = kEndless;
  std::atomic<Time> limit_{std::chrono::seconds(2)};
  // Number of the client's operation that a script has called and that is running; 0: there is none. Each operation
  // gets a new number. If the watchdog sees the same number at two checks, this is a single long operation, and the
  // time between the checks doesn't count toward the limit.
  std::atomic<uint64_t> clientOperation_ = 0;
  uint64_t lastClientOperation_ = 0;

  std::mutex mutex_;
  std::condition_variable ending_;
  bool isEnding_ = false;
  std::thread thread_;
};

}  // namespace Ostra
