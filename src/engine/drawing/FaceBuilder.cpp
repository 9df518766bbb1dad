#include "drawing/FaceBuilder.h"

#include <glm/gtc/matrix_access.hpp>

namespace Ostra {

namespace {

constexpr float kNoArea = 1e-12f;

// Returns the normal of a face. Two of its corners may coincide, as at the ridge of a gable roof.
vec3 normalOf(std::span<const vec3> at) {
  const vec3 across = glm::cross(at[1] - at[0], at[2] - at[0]);
  if (glm::dot(across, across) > kNoArea || at.size() < 4) return across;
  return glm::cross(at[2] - at[0], at[3] - at[0]);
}

Color tinted(const Color& color, const Color& tint) {
  return {color.r * tint.r, color.g * tint.g, color.b * tint.b, color.a * tint.a};
}

}  // namespace

FaceBuilder::FaceBuilder(Mesh& mesh, const Shape& shape, const mat4& file, const mat4& place, const Color& tint)
    : mesh_(mesh),
      shape_(shape),
      place_(place),
      turn_(glm::transpose(glm::inverse(glm::mat3(place)))),
      height_(glm::row(glm::inverse(file) * place, 1)),
      gust_(glm::fract(glm::dot(vec3(file[3]), vec3(0.05f, 0, 0.03f)))),
      mirrored_(glm::determinant(glm::mat3(place)) < 0),
      tint_(tinted({1, 1, 1, 1 - shape.glow}, tint)) {}

vec2 FaceBuilder::patternUv(Shape::Pattern pattern, vec2 way) {
  static constexpr vec2 kRepeats[] = {{1, 1}, {0.6f, 0.68f}, {1.36f, 1.2f}, {2.48f, 1.68f}, {1.28f, 1.28f}};
  const vec2 uv = way / kRepeats[static_cast<int>(pattern)];
  return {1000 * static_cast<float>(pattern) + 500 + uv.x, uv.y};
}

void FaceBuilder::unit(std::initializer_list<vec3> corners, std::initializer_list<vec3> normals) {
  vec3 at[4], normal[4];
  for (size_t i = 0; i < corners.size(); ++i) at[i] = corners.begin()[i] * shape_.size;
  for (size_t i = 0; i < normals.size(); ++i) normal[i] = normals.begin()[i] / shape_.size;
  add({at, corners.size()}, {normal, normals.size()}, shape_.color);
}

void FaceBuilder::flat(std::initializer_list<vec3> corners, const Color& color) {
  add({corners.begin(), corners.size()}, {}, color);
}

void FaceBuilder::add(std::span<const vec3> corners, std::span<const vec3> normals, const Color& color) {
  if (shape_.jitter > 0) {
    normals = {};
    if (corners.size() == 4) {  // split into triangles, because four displaced corners don't lie in one plane
      const vec3 halves[] = {corners[0], corners[1], corners[2], corners[0], corners[2], corners[3]};
      add({halves, 3}, {}, color);
      return add({halves + 3, 3}, {}, color);
    }
  }
  vec3 at[4];
  for (size_t i = 0; i < corners.size(); ++i) at[i] = corners[i] + displacementOf(corners[i]);
  const vec3 across = normalOf({at, corners.size()});
  if (glm::dot(across, across) < kNoArea) return;

  const vec3 foot = corners.back() - corners.front();
  const vec3 along = glm::dot(foot, foot) > kNoArea ? glm::normalize(foot) : vec3(1, 0, 0);
  const vec3 up = glm::normalize(glm::cross(along, across));
  static constexpr vec2 kWhole[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  const auto first = static_cast<uint32_t>(mesh_.vertices.size());
  for (size_t i = 0; i < corners.size(); ++i) {
    const vec3 way = corners[i] - corners[0];
    const vec2 uv = shape_.pattern == Shape::Pattern::None
                        ? kWhole[i]
                        : patternUv(shape_.pattern, {glm::dot(way, along), std::abs(glm::dot(way, up))});
    corner(at[i], normals.empty() ? across : normals[i], uv, color);
  }
  for (uint32_t i = 2; i < corners.size(); ++i) triangle(first, first + i - 1, first + i);
}

uint32_t FaceBuilder::corner(vec3 at, vec3 normal, vec2 uv, const Color& color) {
  mesh_.vertices.push_back({place_ * vec4(at, 1), glm::normalize(turn_ * normal), shape_.sway.x == 0 ? uv : swayUv(at),
      tinted(color, tint_)});
  return static_cast<uint32_t>(mesh_.vertices.size() - 1);
}

void FaceBuilder::triangle(uint32_t a, uint32_t b, uint32_t c) {
  const auto at = [&](uint32_t corner) { return mesh_.vertices[corner].position; };
  if (at(a) == at(b) || at(b) == at(c) || at(c) == at(a)) return;
  if (mirrored_) std::swap(b, c);
  mesh_.indices.insert(mesh_.indices.end(), {a, b, c});
}

// Returns uv coordinates that tell the shader how far the corner sways in the wind. They replace the coordinates of a
// texture or pattern, so a swaying face can have neither.
vec2 FaceBuilder::swayUv(vec3 corner) const {
  constexpr float kSways = 5000;
  const float reach = std::abs(glm::dot(height_, vec4(corner, 1)) - shape_.sway.y);
  return {kSways + gust_, shape_.sway.x * reach * glm::length(vec3(place_[1]))};
}

// Returns the random displacement of a corner. It depends only on the corner's position, so faces that share the corner
// stay connected. Copies of a shape have other positions and therefore look different.
vec3 FaceBuilder::displacementOf(vec3 corner) const {
  if (shape_.jitter == 0) return vec3(0);
  const glm::ivec3 key(glm::floor((corner + vec3(place_[3])) * 64.0f + 0.137f));
  uint32_t mix = static_cast<uint32_t>(key.x) * 73856093 ^ static_cast<uint32_t>(key.y) * 19349663 ^
                 static_cast<uint32_t>(key.z) * 83492791;
  vec3 by;
  for (int i = 0; i < 3; ++i) {
    mix = (mix ^ mix >> 15) * 0x2C1B3C6D;
    by[i] = static_cast<float>(mix >> 8) / (1 << 23) - 1;
  }
  return by * shape_.jitter;
}

}  // namespace Ostra
