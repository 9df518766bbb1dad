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

// Notices scripts that never return, so that they can run at full speed, without anything being counted. A thread of
// its own looks twenty times within the time that a call may take. Once that is used up, it interrupts the main thread
// again and again until the call has ended: only there, in the handler of a signal, may something be done to a script
// that runs. The signal goes to that thread alone; others never notice.
//
// What counts is the time for which the main thread really worked: a busy computer, a debugger or a closed laptop ends
// no script. While the client does one long thing for a script, such as opening a screen, nothing counts; many short
// things do. Nothing interrupts the client's own code, so a script that is over fails when it has the turn again.
class Watchdog {
public:
  using Time = std::chrono::nanoseconds;

  explicit Watchdog(void (*interrupt)());  // is called in the signal's handler: it may do next to nothing
  ~Watchdog();

  // The outermost call from outside begins, with so much time.
  void begin(Time limit) {
    limit_.store(limit, std::memory_order_relaxed);
    left_.store(limit.count(), std::memory_order_relaxed);
  }
  void end() { left_.store(kEndless, std::memory_order_relaxed); }
  bool isOver() const { return left_.load(std::memory_order_relaxed) <= 0; }

  // Whose turn it is, for as long as this exists: scripts call the client, and that calls scripts again.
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
  Time worked() const;  // by the main thread, since it began

  const pthread_t main_ = pthread_self();
  clockid_t clock_{};

  std::atomic<int64_t> left_ = kEndless;
  std::atomic<Time> limit_{std::chrono::seconds(2)};
  std::atomic<uint64_t> turn_ = 0;  // 0 is the scripts', each of the client's has a number
  uint64_t lastTurn_ = 0;

  std::mutex mutex_;
  std::condition_variable ending_;
  bool isEnding_ = false;
  std::thread thread_;
};

}  // namespace Ostra
