#include <algorithm>

#include "drawing/FaceBuilder.h"

namespace Ostra {

namespace {

// Builds a roof with four sides and a beam on each edge. Sides 0 and 2 slope up to the ridge. Sides 1 and 3 are the
// ends of the roof; their upper part can be vertical.
class Roof {
public:
  Roof(FaceBuilder& faces, const Shape& shape)
      : faces_(faces),
        shape_(shape),
        columns_(std::max(2, shape.sides / 2)),
        rows_(shape.sides > 5 ? 3 : 2),
        upright_(shape.top.x < 1 ? std::clamp(shape.gable, 0.0f, 1.0f) : 0) {}

  void add() {
    for (int side = 0; side < 4; ++side) {
      if (isBroad(side)) {
        addSlope(side, {0, 1, rows_, columns_, shape_.color});
      } else {
        if (upright_ > 0) addSlope(side, {0, upright_, 2, columns_, shape_.color});
        if (upright_ < 1) addSlope(side, {upright_, 1, rows_, 1, shape_.trim});
      }
      addEaves(side);
      addHip(side);
    }
    addRidge();
  }

private:
  struct Slope {
    float from, to;  // lower and upper end of the slope, as fractions of the roof's height
    int rows, columns;
    const Color& color;
  };

  static bool isBroad(int side) { return side % 2 == 0; }

  // Returns the direction in which a side of the roof faces. If you look at this side from outside, front(side + 1)
  // points to the right.
  static vec3 front(int side) {
    static constexpr vec3 kFronts[] = {{0, 0, -1}, {1, 0, 0}, {0, 0, 1}, {-1, 0, 0}};
    return kFronts[side % 4];
  }

  // Returns the position of a column of vertices along a side of the roof, from -1 to 1. The columns are closer
  // together near both ends, where the roof bends most.
  static float column(int i, int columns) {
    const float even = 2 * static_cast<float>(i) / static_cast<float>(columns) - 1;
    return even * (1.5f - 0.5f * even * even);
  }

  // `along` is -1 at the left end of a side and 1 at the right end. `up` is 0 at the eaves and 1 at the ridge.
  vec3 point(int side, float along, float up) const {
    const bool broad = isBroad(side);
    const float ridge = shape_.gable > 0 ? shape_.top.x : 1;
    const float width = shape_.size.x / 2 * glm::mix(1.0f, ridge, std::min(up / std::max(shape_.gable, 1e-3f), 1.0f));
    const float depth = shape_.size.z / 2 * glm::mix(1.0f, shape_.top.y, up);
    const float corner = std::abs(along * along * along), low = corner * (1 - up) * (1 - up);
    const float out = shape_.lift * 0.6f * low;
    const float rise = shape_.lift * (low + (ridge > 0 ? 0.5f * up * up * (broad ? corner : 1) : 0));
    vec3 at = front(side + 1) * (along * (broad ? width : depth) + std::copysign(out, along)) +
              front(side) * ((broad ? depth : width) + out);
    at.y = shape_.edge + (shape_.size.y - shape_.edge) * up * (1 - shape_.sag * (1 - up)) + rise;
    return at;
  }

  vec3 normal(int side, float along, float up) const {
    const vec3 right = point(side, std::min(along + 0.01f, 1.0f), up) - point(side, std::max(along - 0.01f, -1.0f), up);
    return glm::cross(point(side, along, up + 0.01f) - point(side, along, up - 0.01f), right);
  }

  void addSlope(int side, const Slope& slope) {
    const float length = glm::length(vec2(shape_.size.y, shape_.size.z / 2));
    std::vector<uint32_t> lower, upper;
    for (int row = 0; row <= slope.rows; ++row) {
      const float up = glm::mix(slope.from, slope.to, static_cast<float>(row) / static_cast<float>(slope.rows));
      upper.clear();
      for (int i = 0; i <= slope.columns; ++i) {
        const float along = column(i, slope.columns);
        const vec3 at = point(side, along, up);
        const vec2 uv = FaceBuilder::patternUv(Shape::Pattern::Tiles, {glm::dot(at, front(side + 1)), up * length});
        // The normal is computed a little inside the slope, because the slope ends with an edge.
        const float inside = std::clamp(up, slope.from + 0.02f, slope.to - 0.02f);
        upper.push_back(faces_.corner(at, normal(side, along, inside), uv, slope.color));
      }
      for (int i = 0; row > 0 && i < slope.columns; ++i) {
        faces_.triangle(lower[i], upper[i], upper[i + 1]);
        faces_.triangle(lower[i], upper[i + 1], lower[i + 1]);
      }
      lower.swap(upper);
    }
  }

  // Adds the front and the underside of the eaves.
  void addEaves(int side) {
    const vec3 thick(0, shape_.edge, 0);
    for (int i = 0; i < columns_; ++i) {
      const vec3 from = point(side, column(i, columns_), 0), to = point(side, column(i + 1, columns_), 0);
      faces_.flat({from - thick, from, to, to - thick}, shape_.trim);
      faces_.flat({vec3(0), from - thick, to - thick}, shape_.trim);
    }
  }

  // Adds the beam from the ridge to the corner. Its end extends a little beyond the corner and bends upwards.
  void addHip(int side) {
    std::vector<vec3> way;
    for (int i = rows_; i >= 0; --i) way.push_back(point(side, 1, static_cast<float>(i) / static_cast<float>(rows_)));
    const vec3 out = glm::normalize(way.back() - way[way.size() - 2]);
    way.push_back(way.back() + (vec3(out.x, 0, out.z) * 1.2f + vec3(0, 1.2f, 0)) * shape_.edge);
    addBeam(way, shape_.edge);
  }

  void addRidge() {
    if (point(0, 1, 1).x < shape_.edge) return;  // a pyramid roof has no ridge
    std::vector<vec3> way;
    const int parts = rows_ > 2 ? 4 : 2;
    for (int i = 0; i <= parts; ++i)
      way.push_back(point(0, 2 * static_cast<float>(i) / static_cast<float>(parts) - 1, 1));
    addBeam(way, shape_.edge * 1.6f);
  }

  // Adds a beam along a line, with a sharp upper edge.
  void addBeam(std::span<const vec3> way, float width) {
    const auto beside = [&](size_t at) {
      const vec3 along = way[std::min(at + 1, way.size() - 1)] - way[at > 0 ? at - 1 : 0];
      return glm::normalize(vec3(along.z, 0, -along.x)) * width / 2.0f;
    };
    const vec3 top(0, width, 0);
    for (size_t i = 1; i < way.size(); ++i) {
      const vec3 a = way[i - 1], b = way[i], besideA = beside(i - 1), besideB = beside(i);
      faces_.flat({a + besideA, a + top, b + top, b + besideB}, shape_.trim);
      faces_.flat({b - besideB, b + top, a + top, a - besideA}, shape_.trim);
    }
  }

  FaceBuilder& faces_;
  const Shape& shape_;
  int columns_, rows_;
  float upright_;  // above this fraction of the height, the ends of the roof are vertical
};

}  // namespace

void addRoof(FaceBuilder& faces, const Shape& shape) { Roof(faces, shape).add(); }

}  // namespace Ostra
