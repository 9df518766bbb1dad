#pragma once

#include <algorithm>
#include <optional>

#include "values/Geometry.h"

namespace Ostra {

// Allocates rectangles in a square. They are placed in rows with a gap of one pixel. Rectangles of equal height waste
// least space.
class RectanglePacker {
public:
  RectanglePacker() = default;
  explicit RectanglePacker(int size) : size_(size) {}

  std::optional<ivec2> take(int width, int height) {  // none if there is no room for the rectangle
    if (next_.x + width >= size_) {
      next_ = {0, next_.y + rowHeight_};
      rowHeight_ = 0;
    }
    if (next_.x + width >= size_ || next_.y + height >= size_) return std::nullopt;
    const ivec2 place = next_;
    next_.x += width + 1;
    rowHeight_ = std::max(rowHeight_, height + 1);
    return place;
  }

private:
  int size_ = 0, rowHeight_ = 0;
  ivec2 next_{0};
};

}  // namespace Ostra
