#pragma once

#include <utility>

namespace Ostra {

// Shows the wait mask, which blocks touches, while at least one such object exists. Use it on the main thread only.
class [[nodiscard]] WaitMaskRequest {
public:
  WaitMaskRequest();
  WaitMaskRequest(WaitMaskRequest&& other) noexcept : isCounted_(std::exchange(other.isCounted_, false)) {}
  WaitMaskRequest& operator=(WaitMaskRequest other) noexcept {
    std::swap(isCounted_, other.isCounted_);
    return *this;
  }
  ~WaitMaskRequest();

private:
  bool isCounted_;
};

}  // namespace Ostra
