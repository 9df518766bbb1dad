#include <algorithm>
#include <glm/gtc/constants.hpp>
#include <glm/gtx/spline.hpp>

#include "drawing/FaceBuilder.h"

namespace Ostra {

namespace {

vec2 around(const Shape& shape, int side) {
  const float angle = 2 * glm::pi<float>() * static_cast<float>(side) / static_cast<float>(shape.sides);
  return {std::cos(angle), std::sin(angle)};
}

void addBlock(FaceBuilder& faces, const Shape& shape) {
  const vec2 t = shape.top / 2.0f;
  const vec3 b[] = {{-0.5f, 0, -0.5f}, {0.5f, 0, -0.5f}, {0.5f, 0, 0.5f}, {-0.5f, 0, 0.5f}};
  const vec3 u[] = {{-t.x, 1, -t.y}, {t.x, 1, -t.y}, {t.x, 1, t.y}, {-t.x, 1, t.y}};
  faces.unit({u[0], u[3], u[2], u[1]});
  if (shape.size.y == 0) return;
  faces.unit({b[0], b[1], b[2], b[3]});
  for (int i = 0; i < 4; ++i) {
    const int next = (i + 1) % 4;
    faces.unit({b[i], u[i], u[next], b[next]});
  }
}

void addCylinder(FaceBuilder& faces, const Shape& shape) {
  const vec2 t = shape.top;
  // Y of the side faces' normals; above 0 if the cylinder is narrower at the top.
  const float slope = 0.5f - (t.x + t.y) / 4;
  for (int i = 0; i < shape.sides; ++i) {
    const vec2 from = around(shape, i) / 2.0f, to = around(shape, i + 1) / 2.0f;
    const vec3 a(from.x, 0, from.y), b(to.x, 0, to.y), c(to.x * t.x, 1, to.y * t.y), d(from.x * t.x, 1, from.y * t.y);
    const vec3 fromNormal(from.x * 2, slope, from.y * 2), toNormal(to.x * 2, slope, to.y * 2);
    faces.unit({a, d, c, b}, {fromNormal, fromNormal, toNormal, toNormal});
    faces.unit({vec3(0, 1, 0), c, d});
    faces.unit({vec3(0), a, b});
  }
}

struct FaceCorner {
  vec3 at, normal;
};

// Adds the faces between rings of corners. Ring 0 is the top. Neighbouring faces share their corners, unless the shape
// has a pattern or randomly displaced corners: then each face needs its own texture coordinates or normals.
template <typename CornerAt>
void addRings(FaceBuilder& faces, const Shape& shape, int rings, const CornerAt& cornerAt) {
  if (shape.jitter != 0 || shape.pattern != Shape::Pattern::None) {
    for (int ring = 1; ring <= rings; ++ring)
      for (int side = 0; side < shape.sides; ++side) {
        const FaceCorner a = cornerAt(side, ring), b = cornerAt(side, ring - 1), c = cornerAt(side + 1, ring - 1),
                         d = cornerAt(side + 1, ring);
        faces.unit({a.at, b.at, c.at, d.at}, {a.normal, b.normal, c.normal, d.normal});
      }
    return;
  }
  const auto sides = static_cast<uint32_t>(shape.sides);
  for (int ring = 0; ring <= rings; ++ring) {
    uint32_t last = 0;
    for (int side = 0; side < shape.sides; ++side) {
      const FaceCorner corner = cornerAt(side, ring);
      last = faces.corner(corner.at * shape.size, corner.normal / shape.size, vec2(0), shape.color);
    }
    const uint32_t low = last + 1 - sides;
    for (uint32_t side = 0; ring > 0 && side < sides; ++side) {
      const uint32_t next = (side + 1) % sides, high = low - sides;
      faces.triangle(low + side, high + side, high + next);
      faces.triangle(low + side, high + next, low + next);
    }
  }
}

void addBall(FaceBuilder& faces, const Shape& shape) {
  const int rings = std::max(2, shape.sides / 2);
  addRings(faces, shape, rings, [&](int side, int ring) {
    const float down = glm::pi<float>() * static_cast<float>(ring) / static_cast<float>(rings);
    // At the bottom of the ball, all corners must be at exactly the same point. The sine would leave a rounding error.
    const vec2 out = ring == rings ? vec2(0) : around(shape, side) * std::sin(down);
    const vec3 way = vec3(out.x, std::cos(down), out.y) / 2.0f;
    return FaceCorner{way + vec3(0, 0.5f, 0), way};
  });
}

// The normals are interpolated across the bends, so that no edges are visible.
void addSmoothLathe(FaceBuilder& faces, const Shape& shape) {
  const auto last = static_cast<int>(shape.outline.size()) - 1;
  const auto facing = [&](int part) {  // normal of the segment from this point to the next
    if (part < 0 || part >= last) return vec2(0);
    const vec2 way = shape.outline[part + 1] - shape.outline[part];
    return vec2(way.y, -way.x) / std::max(glm::length(way), 1e-6f);
  };
  addRings(faces, shape, last, [&](int side, int ring) {
    const int at = last - ring;
    const vec2 way = around(shape, side), point = shape.outline[at], normal = facing(at - 1) + facing(at);
    const float out = point.x == 0 ? 0 : normal.x;  // a point on the axis of rotation has a vertical normal
    return FaceCorner{{way.x * point.x, point.y, way.y * point.x}, {way.x * out, normal.y, way.y * out}};
  });
}

void addLathe(FaceBuilder& faces, const Shape& shape) {
  if (shape.isSmooth) return addSmoothLathe(faces, shape);
  for (size_t i = 1; i < shape.outline.size(); ++i) {
    const vec2 low = shape.outline[i - 1], high = shape.outline[i];
    const float slope = low.x - high.x, rise = high.y - low.y;
    addRings(faces, shape, 1, [&](int side, int ring) {
      const vec2 way = around(shape, side), point = ring == 0 ? high : low;
      return FaceCorner{{way.x * point.x, point.y, way.y * point.x}, {way.x * rise, slope, way.y * rise}};
    });
  }
}

// Extrudes the outline. The whole outline must be visible from its centre.
void addPlate(FaceBuilder& faces, const Shape& shape) {
  vec2 middle(0);
  for (const vec2 point : shape.outline) middle += point / static_cast<float>(shape.outline.size());
  const auto front = [](vec2 point) { return vec3(point, -0.5f); };
  const auto back = [](vec2 point) { return vec3(point, 0.5f); };
  for (size_t i = 0; i < shape.outline.size(); ++i) {
    const vec2 from = shape.outline[i], to = shape.outline[(i + 1) % shape.outline.size()];
    faces.unit({front(middle), front(from), front(to)});
    faces.unit({back(middle), back(to), back(from)});
    faces.unit({front(from), back(from), back(to), front(to)});
  }
}

// Returns the point on a smooth curve through all points. `way` is 0 at the first point and 1 at the second.
vec2 pointOn(const std::vector<vec2>& points, float way) {
  const int last = static_cast<int>(points.size()) - 1, from = std::clamp(static_cast<int>(way), 0, last - 1);
  const auto near = [&](int step) { return points[std::clamp(from + step, 0, last)]; };
  return glm::catmullRom(near(-1), near(0), near(1), near(2), way - static_cast<float>(from));
}

void addPath(FaceBuilder& faces, const Shape& shape) {
  constexpr int kParts = 4;                            // number of segments between two points of the outline
  constexpr float kAcross[] = {-1, -0.45f, 0.45f, 1};  // positions across the path, from side to side
  constexpr float kUneven = 0.15f;                     // the width of the path varies by this fraction
  constexpr uint32_t kColumns = std::size(kAcross);
  if (shape.outline.size() < 2) return;
  const int last = kParts * static_cast<int>(shape.outline.size() - 1);
  for (int part = 0; part <= last; ++part) {
    const float way = static_cast<float>(part) / kParts;
    const vec2 at = pointOn(shape.outline, way);
    const vec2 ahead = glm::normalize(pointOn(shape.outline, way + 0.01f) - pointOn(shape.outline, way - 0.01f));
    const vec2 side = vec2(ahead.y, -ahead.x) * (1 + kUneven * std::sin(static_cast<float>(part) * 1.9f));
    uint32_t corner = 0;
    for (const float across : kAcross) {
      const vec2 place = at + side * (across * shape.size.x / 2);
      const bool isWorn = part > 0 && part < last && std::abs(across) < 1;
      corner = faces.corner({place.x, 0, place.y}, {0, 1, 0}, vec2(0), isWorn ? shape.color : shape.trim);
    }
    for (uint32_t right = corner; part > 0 && right > corner - kColumns + 1; --right) {
      faces.triangle(right - kColumns - 1, right - 1, right);
      faces.triangle(right - kColumns - 1, right, right - kColumns);
    }
  }
}

}  // namespace

void addForm(FaceBuilder& faces, const Shape& shape) {
  switch (shape.form) {
    case Shape::Form::Block: return addBlock(faces, shape);
    case Shape::Form::Cylinder: return addCylinder(faces, shape);
    case Shape::Form::Ball: return addBall(faces, shape);
    case Shape::Form::Roof: return addRoof(faces, shape);
    case Shape::Form::Lathe: return addLathe(faces, shape);
    case Shape::Form::Plate: return addPlate(faces, shape);
    case Shape::Form::Path: return addPath(faces, shape);
  }
}

}  // namespace Ostra
