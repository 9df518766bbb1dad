#pragma once

#include <utility>

namespace Ostra {

// Shows the wait mask, which blocks touches, while at least one such object exists. Use it on the main thread only.
class [[nodiscard]] WaitMaskRequest {
public:
  WaitMaskRequest();
  WaitMaskRequest(WaitMaskRequest&& other) noexcept : holds_(std::exchange(other.holds_, false)) {}
  WaitMaskRequest& operator=(WaitMaskRequest other) noexcept {
    std::swap(holds_, other.holds_);
    return *this;
  }
  ~WaitMaskRequest();

private:
  bool holds_;
};

}  // namespace Ostra
