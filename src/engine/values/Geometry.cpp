#include "values/Geometry.h"

#include <algorithm>
#include <glm/gtx/euler_angles.hpp>
#include <limits>

namespace Ostra {

Color32::Color32(const Color& color) {
  const auto byte = [](float part) { return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
  *this = {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

float Curve::at(float time) const {
  if (keys.empty()) return 0;
  const auto next =
      std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
  if (next == keys.begin()) return keys.front().value;
  if (next == keys.end()) return keys.back().value;
  const Key& a = next[-1];
  const Key& b = *next;
  const float length = b.time - a.time;
  const float t = (time - a.time) / length;
  const float t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.out + (3 * t2 - 2 * t3) * b.value +
         (t3 - t2) * length * b.in;
}

float wrapDegrees(float degrees) {
  const float wrapped = std::fmod(degrees, 360.0f);
  if (wrapped >= 0) return wrapped;
  return wrapped + 360.0f < 360.0f ? wrapped + 360.0f : 0.0f;
}

vec3 wrapDegrees(vec3 degrees) { return {wrapDegrees(degrees.x), wrapDegrees(degrees.y), wrapDegrees(degrees.z)}; }

quat rotationFromAngles(vec3 degrees) {
  const vec3 r = glm::radians(degrees);
  return glm::angleAxis(r.y, vec3(0, 1, 0)) * glm::angleAxis(r.x, vec3(1, 0, 0)) * glm::angleAxis(r.z, vec3(0, 0, 1));
}

vec3 anglesFromRotation(const quat& rotation) {
  float yaw = 0, pitch = 0, roll = 0;
  glm::extractEulerAngleYXZ(glm::mat4_cast(rotation), yaw, pitch, roll);
  return wrapDegrees(glm::degrees(vec3(pitch, yaw, roll)));
}

quat rotationBetween(vec3 from, vec3 to) {
  const vec3 a = glm::normalize(from), b = glm::normalize(to);
  const float cosine = glm::dot(a, b);
  if (cosine < -0.999999f) {  // opposite directions: any perpendicular axis works
    const vec3 across = std::abs(a.y) < 0.9f ? glm::cross(vec3(0, 1, 0), a) : glm::cross(vec3(1, 0, 0), a);
    return glm::angleAxis(glm::pi<float>(), glm::normalize(across));
  }
  return glm::normalize(quat(1 + cosine, glm::cross(a, b)));
}

quat lookRotation(vec3 forward, vec3 up) {
  if (forward == vec3(0)) return {1, 0, 0, 0};
  const vec3 z = glm::normalize(forward);
  const vec3 side = glm::cross(up, z);
  if (glm::dot(side, side) < 1e-12f) return rotationBetween({0, 0, 1}, z);
  const vec3 x = glm::normalize(side);
  return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

bool nearlyEqual(vec3 a, vec3 b) { return glm::dot(a - b, a - b) < 1e-10f; }

int32_t toInt(double value) {
  if (std::isnan(value)) return 0;
  return static_cast<int32_t>(
      std::clamp<double>(value, std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max()));
}

}  // namespace Ostra
