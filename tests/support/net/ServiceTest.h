#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "WorldTest.h"
#include "service/LocalService.h"

namespace Ostra {

// A world, of whatever kind, beside a service of its own.
template <class Base>
class BesideService : public Base {
protected:
  explicit BesideService(LocalService::Options options = {}) {
    options.keepsRequests = true;
    service_ = std::make_unique<LocalService>(options);
  }

  LocalService& local() { return *service_; }

  // Steps frames until it is so. Real time passes between them, game time hardly any. False when it never comes.
  bool stepUntil(const std::function<bool()>& condition, double frameTime = 0.001) {
    const auto end = std::chrono::steady_clock::now() + kPatience;
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end) return false;
      this->frames(1, frameTime);
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    return true;
  }
  // For what must not happen: frames over a short real time.
  void stepAWhile() {
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(50);
    stepUntil([&] { return std::chrono::steady_clock::now() > end; });
  }

private:
  std::unique_ptr<LocalService> service_;
};

using ServiceTest = BesideService<WorldTest>;

}  // namespace Ostra
