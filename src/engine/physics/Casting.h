#pragma once

#include <limits>
#include <optional>
#include <utility>

#include "values/Geometry.h"

// Intersections of rays with shapes, in the shape's local space and in double precision. Bullet's own ray casts are off
// by up to 1 cm at a distance of 100 m.
namespace Ostra {

constexpr double kMissed = std::numeric_limits<double>::infinity();

struct LocalRay {
  glm::dvec3 origin;
  glm::dvec3 direction;  // normalised, except in CollisionMesh
};

// Returns the distances at which the ray enters and leaves the box. The first is negative if the ray starts inside.
// None if the ray misses the box.
std::optional<std::pair<double, double>> insideBox(const LocalRay& ray, glm::dvec3 lowest, glm::dvec3 highest);

// These functions return the distance at which the ray enters the shape, or kMissed. A ray that starts inside hits
// nothing.
double castAtBox(const LocalRay& ray, glm::dvec3 halfSize);
double castAtSphere(const LocalRay& ray, double radius);
double castAtCapsule(const LocalRay& ray, double radius, double height);  // upright; the height includes both caps
double castAtGround(const LocalRay& ray);                                 // everything below y = 0 is solid

// Returns the distance to the triangle, or kMissed. The ray hits the triangle from both sides.
double castAtTriangle(const LocalRay& ray, glm::dvec3 a, glm::dvec3 b, glm::dvec3 c);

}  // namespace Ostra
