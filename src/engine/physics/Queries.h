#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "physics/Collider.h"

// What is where, among the colliders that run. Layers are a bit for each layer, as in 1 << 3. All see the line before
// them.
namespace Ostra {

constexpr int32_t kAllLayers = -1;
constexpr float kEndless = std::numeric_limits<float>::max();

struct RayHit {
  Ref<Collider> collider;
  vec3 point{0};
  float distance = 0;
  Object& object() const { return collider->object(); }
};

// The nearest hit. A ray that begins inside a collider passes its shell unhurt; surfaces of meshes have two sides.
std::optional<RayHit> castRay(const Ray& ray, float length = kEndless, int32_t layers = kAllLayers);
std::vector<RayHit> castRayThrough(
    const Ray& ray, float length = kEndless, int32_t layers = kAllLayers);  // nearest first

std::vector<Ref<Collider>> overlapSphere(vec3 center, float radius, int32_t layers = kAllLayers);

}  // namespace Ostra
