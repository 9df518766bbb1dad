#pragma once

#include <utility>

namespace Ostra {

// The one way to raise the wait mask: it is up for as long as any of these lives. For the main thread.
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
