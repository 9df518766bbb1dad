#pragma once

#include <limits>
#include <optional>
#include <utility>

#include "values/Geometry.h"

// Where a ray enters a shape, in the shape's own space and in doubles. Bullet's own casts are off by a centimetre at a
// distance of a hundred, since they keep a 32-bit fraction of the ray.
namespace Ostra {

constexpr double kMissed = std::numeric_limits<double>::infinity();

struct LocalRay {
  glm::dvec3 origin;
  glm::dvec3 direction;  // of length 1
};

// The distances at which it is inside the box; the first may be negative.
std::optional<std::pair<double, double>> insideBox(const LocalRay& ray, glm::dvec3 lowest, glm::dvec3 highest);

// The distance to the shape's shell from outside, or kMissed: a ray that begins inside meets nothing.
double castAtBox(const LocalRay& ray, glm::dvec3 halfSize);
double castAtSphere(const LocalRay& ray, double radius);
double castAtCapsule(const LocalRay& ray, double radius, double height);  // upright, height with both caps
double castAtGround(const LocalRay& ray);                                 // solid below y = 0

// From either side.
double castAtTriangle(const LocalRay& ray, glm::dvec3 a, glm::dvec3 b, glm::dvec3 c);

}  // namespace Ostra
