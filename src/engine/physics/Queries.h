#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "physics/Collider.h"

// Ray casts and overlap tests for all running colliders. `layers` is a bit mask, e.g. 1 << 3. Queries use the current
// positions and shapes of the colliders.
namespace Ostra {

constexpr int32_t kAllLayers = -1;
constexpr float kEndless = std::numeric_limits<float>::max();

struct RayHit {
  Ref<Collider> collider;
  vec3 point{0};
  float distance = 0;
  Object& object() const { return collider->object(); }
};

// Returns the nearest hit. A ray that starts inside a collider doesn't hit it, except for mesh colliders: they are hit
// from both sides.
std::optional<RayHit> castRay(const Ray& ray, float length = kEndless, int32_t layers = kAllLayers);
std::vector<RayHit> castRayThrough(
    const Ray& ray, float length = kEndless, int32_t layers = kAllLayers);  // sorted by distance

std::vector<Ref<Collider>> overlapSphere(vec3 center, float radius, int32_t layers = kAllLayers);

}  // namespace Ostra
