#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "../../service/UntrustedClient.h"
#include "WorldTest.h"
#include "service/LocalService.h"

namespace Ostra {

// Adds a local service to any kind of test world.
template <class Base>
class WithService : public Base {
protected:
  explicit WithService(LocalService::Options options = {}) {
    options.keepsRequests = true;
    service_ = std::make_unique<LocalService>(options);
  }

  LocalService& local() { return *service_; }

  // Runs frames until the condition is true. Each frame advances the game time by `frameTime` seconds. Returns false
  // after kPatience, which is real time.
  bool stepUntil(const std::function<bool()>& condition, double frameTime = 0.001) {
    const auto end = std::chrono::steady_clock::now() + kPatience;
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end) return false;
      this->frames(1, frameTime);
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    return true;
  }
  // Runs frames, to test that something doesn't happen. Between them the service answers other requests, so that a
  // wrong message would arrive by then even if the computer is busy.
  void stepAWhile() {
    for (int frame = 0; frame < 50; ++frame) {
      UntrustedClient::letAnswer(local());
      this->frames(1, 0.001);
    }
  }

private:
  std::unique_ptr<LocalService> service_;
};

using ServiceTest = WithService<WorldTest>;

}  // namespace Ostra
