#pragma once

#include <cmath>
#include <cstdint>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <vector>

// The coordinate system is left-handed: y is up, +z is forward, and a positive yaw turns +z towards +x. Angles are in
// degrees: x is pitch, y is yaw, z is roll.
namespace Ostra {

using glm::ivec2;
using glm::mat4;
using glm::quat;
using glm::vec2;
using glm::vec3;
using glm::vec4;

struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  friend bool operator==(const Color&, const Color&) = default;
};

// A colour with 8 bits per channel, for vertices and pixels.
struct Color32 {
  uint8_t r = 255, g = 255, b = 255, a = 255;

  Color32() = default;
  Color32(int red, int green, int blue, int alpha = 255)
      : r(static_cast<uint8_t>(red)),
        g(static_cast<uint8_t>(green)),
        b(static_cast<uint8_t>(blue)),
        a(static_cast<uint8_t>(alpha)) {}
  Color32(const Color& color);  // clamped and rounded
  operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
  friend bool operator==(const Color32&, const Color32&) = default;
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;  // x and y are the bottom left corner

  bool contains(vec2 point) const {
    return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
  }
  vec2 center() const { return {x + width / 2, y + height / 2}; }
  friend bool operator==(const Rect&, const Rect&) = default;
};

struct Ray {
  vec3 origin{0};
  vec3 direction{0, 0, 1};
  vec3 at(float distance) const { return origin + direction * distance; }
};

// A cubic Hermite curve. Outside its keys it has the value of the first or last key.
struct Curve {
  struct Key {
    float time = 0, value = 0, in = 0, out = 0;  // in and out: the slope of the curve before and after the key
    friend bool operator==(const Key&, const Key&) = default;
  };
  std::vector<Key> keys;  // sorted by time

  float at(float time) const;
  friend bool operator==(const Curve&, const Curve&) = default;
};

// Returns the angle in the range [0, 360).
float wrapDegrees(float degrees);
vec3 wrapDegrees(vec3 degrees);
quat rotationFromAngles(vec3 degrees);
vec3 anglesFromRotation(const quat& rotation);
// Returns the shortest rotation from one direction to the other.
quat rotationBetween(vec3 from, vec3 to);
quat lookRotation(vec3 forward, vec3 up = {0, 1, 0});
// Returns whether two positions count as equal: the square of their distance is below 1e-10.
bool nearlyEqual(vec3 a, vec3 b);
// Truncates toward zero after clamping to the range of int32_t. NaN becomes 0.
int32_t toInt(double value);

}  // namespace Ostra
