#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

namespace Ostra {

// A byte for each cell. The main thread may write while workers read: each byte is seen as it was or as it is.
class ByteMatrix {
public:
  ByteMatrix() = default;
  ByteMatrix(int32_t width, int32_t height, uint8_t fill = 0)
      : width_(width), height_(height), bytes_(static_cast<size_t>(width) * static_cast<size_t>(height), fill) {}

  int32_t width() const { return width_; }
  int32_t height() const { return height_; }
  bool empty() const { return bytes_.empty(); }
  bool contains(int32_t x, int32_t y) const {
    return static_cast<uint32_t>(x) < static_cast<uint32_t>(width_) &&
           static_cast<uint32_t>(y) < static_cast<uint32_t>(height_);
  }

  uint8_t operator()(int32_t x, int32_t y) const { return __atomic_load_n(&bytes_[place(x, y)], __ATOMIC_RELAXED); }
  void set(int32_t x, int32_t y, uint8_t value) { __atomic_store_n(&bytes_[place(x, y)], value, __ATOMIC_RELAXED); }
  // Of the cell (x, y) in a matrix of quarters.
  void setQuarters(int32_t x, int32_t y, uint8_t value) {
    set(2 * x, 2 * y, value);
    set(2 * x, 2 * y + 1, value);
    set(2 * x + 1, 2 * y, value);
    set(2 * x + 1, 2 * y + 1, value);
  }
  void fill(uint8_t value) { std::fill(bytes_.begin(), bytes_.end(), value); }

  friend bool operator==(const ByteMatrix&, const ByteMatrix&) = default;

private:
  size_t place(int32_t x, int32_t y) const {
    return static_cast<size_t>(x) * static_cast<size_t>(height_) + static_cast<size_t>(y);
  }

  int32_t width_ = 0, height_ = 0;
  std::vector<uint8_t> bytes_;  // those of one x follow each other
};

}  // namespace Ostra
