#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

namespace Ostra {

// A matrix with one byte per cell.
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
  // Returns the value at an index. Cells with the same x have consecutive indices.
  uint8_t operator[](size_t place) const { return bytes_[place]; }
  void set(int32_t x, int32_t y, uint8_t value) { bytes_[place(x, y)] = value; }
  // Sets all four quarters of the cell (x, y). Call it only for a matrix with one byte per quarter cell.
  void setQuarters(int32_t x, int32_t y, uint8_t value) {
    for (const int32_t column : {2 * x, 2 * x + 1}) std::fill_n(&bytes_[place(column, 2 * y)], 2, value);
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
