#pragma once

#include <array>
#include <span>

#include "values/Error.h"
#include "values/Geometry.h"

namespace Ostra::ostra_util {

// A Bezier curve from the first point to the last one. The points between them are control points: they bend the curve
// towards them. For t = 0, Evaluate returns the first point, and for t = 1 the last one. Values outside of 0 to 1
// continue the curve beyond its ends.
class BezierCurve {
public:
  virtual ~BezierCurve() = default;
  virtual vec3 Evaluate(float t) const = 0;
};

template <size_t N>
class FixedSizeBezierCurve : public BezierCurve {
public:
  using Points = std::array<vec3, N>;

  FixedSizeBezierCurve() = default;
  explicit FixedSizeBezierCurve(const Points& all) : points(all) {}
  explicit FixedSizeBezierCurve(std::span<const vec3> first) { SetPoints(first); }

  // Sets the curve's points to the first N entries of the list. Throws if the list is shorter.
  void SetPoints(std::span<const vec3> first) {
    if (first.size() < N) throw Error("BezierCurve{} must have {} points.", N, N);
    std::copy_n(first.begin(), N, points.begin());
  }

  vec3 Evaluate(float t) const override {
    const float u = 1 - t;
    const auto& p = points;
    if constexpr (N == 2) return u * p[0] + t * p[1];
    if constexpr (N == 3) return u * u * p[0] + 2 * t * u * p[1] + t * t * p[2];
    if constexpr (N == 4) return u * u * u * p[0] + 3 * t * u * u * p[1] + 3 * t * t * u * p[2] + t * t * t * p[3];
  }

  Points points{};
};

using BezierCurve2 = FixedSizeBezierCurve<2>;
using BezierCurve3 = FixedSizeBezierCurve<3>;
using BezierCurve4 = FixedSizeBezierCurve<4>;

}  // namespace Ostra::ostra_util
