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
// code is never interrupted: a script whose time is up fails when it continues.
class Watchdog {
public:
  using Time = std::chrono::nanoseconds;

  explicit Watchdog(void (*interrupt)());  // called in a signal handler, so it may do very little
  ~Watchdog();

  // Starts the time for an outermost call.
  void begin(Time limit) {
    limit_.store(limit, std::memory_order_relaxed);
    left_.store(limit.count(), std::memory_order_relaxed);
  }
  void end() { left_.store(kEndless, std::memory_order_relaxed); }
  bool isOver() const { return left_.load(std::memory_order_relaxed) <= 0; }

  // Records whether a script or the client is running, while this object exists. Scripts call the client, which may
  // call scripts again.
  class Turn {
  public:
    enum Whose { Scripts, Clients };
    Turn(Watchdog& watchdog, Whose whose)
        : watchdog_(watchdog), wasClients_(watchdog.turn_.load(std::memory_order_relaxed) != 0), whose_(whose) {
      if (isPassed()) watchdog.pass(whose == Clients);
    }
    ~Turn() {
      if (isPassed()) watchdog_.pass(wasClients_);
    }
    Turn(const Turn&) = delete;

  private:
    bool isPassed() const { return wasClients_ || whose_ == Clients; }

    Watchdog& watchdog_;
    const bool wasClients_;
    const Whose whose_;
  };

private:
  static constexpr int kLooks = 20;
  static constexpr int64_t kEndless = std::numeric_limits<int64_t>::max();

  void pass(bool toClient) { turn_.store(toClient ? ++lastTurn_ : 0, std::memory_order_relaxed); }

  void watch();
  Time worked() const;  // processor time of the main thread

  const pthread_t main_ = pthread_self();
  clockid_t clock_{};

  std::atomic<int64_t> left_ = kEndless;
  std::atomic<Time> limit_{std::chrono::seconds(2)};
  std::atomic<uint64_t> turn_ = 0;  // 0: a script is running; else the number of the client's operation
  uint64_t lastTurn_ = 0;

  std::mutex mutex_;
  std::condition_variable ending_;
  bool isEnding_ = false;
  std::thread thread_;
};

}  // namespace Ostra
