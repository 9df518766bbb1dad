/*
 * Finds where a ray meets simple shapes by solving for t in origin + direction * t, which is a
 * distance when the direction has length 1. The capsule is put together from a round wall and two
 * spheres. As kMissed is infinity, the minimum of several results is the nearest hit.
 */
#include "physics/Casting.h"

#include <algorithm>

namespace Ostra {

using glm::dvec2;
using glm::dvec3;

std::optional<std::pair<double, double>> insideBox(const LocalRay& ray, dvec3 lowest, dvec3 highest) {
  double enter = -kMissed, leave = kMissed;
  for (int axis = 0; axis < 3; ++axis) {
    const double from = lowest[axis] - ray.origin[axis], to = highest[axis] - ray.origin[axis];
    const double speed = ray.direction[axis];
    // A ray parallel to these two faces never crosses them, so it misses unless it starts between
    // them; dividing by 0 would give no usable distance.
    if (speed == 0) {
      if (from > 0 || to < 0) return std::nullopt;
      continue;
    }
    const auto [first, last] = std::minmax(from / speed, to / speed);
    enter = std::max(enter, first);
    leave = std::min(leave, last);
  }
  if (enter > leave || leave < 0) return std::nullopt;
  return std::pair(enter, leave);
}

double castAtBox(const LocalRay& ray, dvec3 halfSize) {
  const auto inside = insideBox(ray, -halfSize, halfSize);
  return inside && inside->first >= 0 ? inside->first : kMissed;
}

namespace {

// Returns the distance at which the ray enters a circle or sphere around the origin; negative if it starts inside.
template <class Vector>
double enterRound(Vector origin, Vector direction, double radius) {
  const double speed = glm::dot(direction, direction);
  if (speed == 0) return kMissed;
  const double nearest = -glm::dot(origin, direction) / speed;
  const Vector across = origin + direction * nearest;
  // The squared half chord, in units of t. From z = -5 along +z with radius 2, nearest is 5 and
  // half is 4, so the ray enters at 3. From z = 1 the result is -3, which means inside.
  const double half = (radius * radius - glm::dot(across, across)) / speed;
  const bool isBehind = nearest < 0 && nearest * nearest > half;
  return half < 0 || isBehind ? kMissed : nearest - std::sqrt(half);
}

}  // namespace

double castAtSphere(const LocalRay& ray, double radius) {
  const double enter = enterRound(ray.origin, ray.direction, radius);
  return enter >= 0 ? enter : kMissed;
}

double castAtCapsule(const LocalRay& ray, double radius, double height) {
  const double cap = std::max(0.0, height / 2 - radius);
  const dvec3 core(0, std::clamp(ray.origin.y, -cap, cap), 0);
  // Tested against the whole capsule first, because a ray from its middle would otherwise hit a
  // cap sphere from within.
  if (glm::distance(ray.origin, core) < radius) return kMissed;
  const double wall = enterRound(dvec2(ray.origin.x, ray.origin.z), dvec2(ray.direction.x, ray.direction.z), radius);
  // The wall is solved as an endless cylinder, so a hit counts only between the centres of the
  // caps.
  const bool hitsWall = wall >= 0 && std::abs(ray.origin.y + ray.direction.y * wall) <= cap;
  return std::min({hitsWall ? wall : kMissed, castAtSphere({ray.origin - dvec3(0, cap, 0), ray.direction}, radius),
      castAtSphere({ray.origin + dvec3(0, cap, 0), ray.direction}, radius)});
}

double castAtGround(const LocalRay& ray) {
  if (ray.origin.y < 0 || ray.direction.y >= 0) return kMissed;
  return -ray.origin.y / ray.direction.y;
}

double castAtTriangle(const LocalRay& ray, dvec3 a, dvec3 b, dvec3 c) {
  constexpr double kTolerance = 1e-9;  // tolerance, so that no ray passes between two adjacent triangles
  const dvec3 ab = b - a, ac = c - a;
  const dvec3 side = glm::cross(ray.direction, ac);
  const double volume = glm::dot(ab, side);
  // Zero if the ray runs parallel to the triangle's plane or the triangle has no area.
  if (volume == 0) return kMissed;
  const dvec3 arm = ray.origin - a;
  const double u = glm::dot(arm, side) / volume;
  const dvec3 turned = glm::cross(arm, ab);
  const double v = glm::dot(ray.direction, turned) / volume;
  // u and v are the weights of b and c at the hit point, and a has the rest, so all three must not
  // be negative.
  if (u < -kTolerance || v < -kTolerance || u + v > 1 + kTolerance) return kMissed;
  const double distance = glm::dot(ac, turned) / volume;
  return distance >= 0 ? distance : kMissed;
}

}  // namespace Ostra
