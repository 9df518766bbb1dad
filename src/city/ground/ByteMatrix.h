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

  uint8_t operator()(int32_t x, int32_t y) const { return (*this)[place(x, y)]; }
  // By place: those of one x follow each other.
  uint8_t operator[](size_t place) const { return __atomic_load_n(&bytes_[place], __ATOMIC_RELAXED); }
  void set(int32_t x, int32_t y, uint8_t value) { __atomic_store_n(&bytes_[place(x, y)], value, __ATOMIC_RELAXED); }
  // Of the cell (x, y) in a matrix of quarters.
  void setQuarters(int32_t x, int32_t y, uint8_t value) {
    setSquare(place(2 * x, 2 * y), static_cast<size_t>(height_), static_cast<uint16_t>(value * 0x101));
  }
  // Two bytes at this place, and two beside them, so many bytes further on.
  void setSquare(size_t place, size_t next, uint16_t pair) {
    using Pair [[gnu::may_alias]] = uint16_t;
    __atomic_store_n(reinterpret_cast<Pair*>(&bytes_[place]), pair, __ATOMIC_RELAXED);
    __atomic_store_n(reinterpret_cast<Pair*>(&bytes_[place + next]), pair, __ATOMIC_RELAXED);
  }
  void fill(uint8_t value) { std::fill(bytes_.begin(), bytes_.end(), value); }

  friend bool operator==(const ByteMatrix&, const ByteMatrix&) = default;

private:
  size_t place(int32_t x, int32_t y) const {
    return static_cast<size_t>(x) * static_cast<size_t>(height_) + static_cast<size_t>(y);
  }

  int32_t width_ = 0, height_ = 0;
  std::vector<uint8_t> bytes_;
};

}  // namespace Ostra
