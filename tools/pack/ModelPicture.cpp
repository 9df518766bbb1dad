#include "ModelPicture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "drawing/Renderer.h"
#include "resources/Resources.h"
#include "values/Error.h"

using Ostra::Color, Ostra::Mesh, Ostra::MeshRenderer, Ostra::Object, Ostra::Texture;
using Ostra::vec2, Ostra::vec3, Ostra::vec4, Ostra::mat4;

namespace {

constexpr int kSamplesPerPixel = 3;  // samples per pixel in each direction, for smooth edges
constexpr float kMargin = 0.03f;     // empty margin on each side, as a fraction of the picture's size
constexpr int kPatterns = 4;         // surface patterns have the numbers 1 to 4; 5 marks shapes that sway in the wind
constexpr float kFace = 1.6f;        // width of a picture of a face at zoom 1, in units of the model's head

// The light of the city by day. The sun is behind the camera, on the left.
constexpr vec3 kSun{0.78f, 0.68f, 0.52f}, kSky{0.52f, 0.55f, 0.64f}, kGround{0.44f, 0.4f, 0.38f};
constexpr float kSunPitch = 42, kSunYaw = 30;

vec3 forwardOf(float pitch, float yaw) {
  const float up = glm::radians(pitch), round = glm::radians(yaw);
  return {std::sin(round) * std::cos(up), -std::sin(up), std::cos(round) * std::cos(up)};
}

struct ProjectedVertex {
  vec3 at;  // position as seen from the camera: to the right, up, and away from it
  vec3 color;
  vec2 uv;
};

struct PictureCrop {  // the square part of the projected model that the picture shows
  vec2 corner;
  float size;
};

class Rasterizer {
public:
  Rasterizer(CameraAngles view, int size)
      : size_(size * kSamplesPerPixel),
        forward_(forwardOf(view.pitch, view.yaw)),
        right_(glm::normalize(glm::cross(vec3(0, 1, 0), forward_))),
        up_(glm::cross(forward_, right_)),
        sun_(forwardOf(kSunPitch, view.yaw + kSunYaw)),
        patterns_(Ostra::loadResource<Texture>("Materials/Patterns")),
        samples_(static_cast<size_t>(size_) * static_cast<size_t>(size_)) {
    if (!patterns_) throw Ostra::Error("the resource Materials/Patterns is missing");
  }

  void add(const Mesh& mesh, const mat4& place, const Color& tint) {
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
    const size_t first = corners_.size();
    for (const Ostra::Vertex& vertex : mesh.vertices) {
      const vec3 at = place * vec4(vertex.position, 1);
      const vec3 facing = glm::normalize(turn * vertex.normal);
      const vec3 light =
          glm::mix(kGround, kSky, facing.y * 0.5f + 0.5f) + kSun * std::max(-glm::dot(facing, sun_), 0.f);
      const vec3 color = vec3(vertex.color.r * tint.r, vertex.color.g * tint.g, vertex.color.b * tint.b) * light;
      corners_.push_back({{glm::dot(at, right_), glm::dot(at, up_), glm::dot(at, forward_)}, color, vertex.uv});
    }
    const bool isMirrored = glm::determinant(glm::mat3(place)) < 0;
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
      std::array<size_t, 3> triangle{first + mesh.indices[i], first + mesh.indices[i + 1], first + mesh.indices[i + 2]};
      if (isMirrored) std::swap(triangle[1], triangle[2]);
      triangles_.push_back(triangle);
    }
  }

  // Removes triangles below the chin and on the shoulders.
  void keepHead(const mat4& head) {
    constexpr float kChin = -0.16f, kNeck = 0.17f, kShoulders = 0.1f;
    const mat4 toHead = glm::inverse(head);
    std::erase_if(triangles_, [&](const std::array<size_t, 3>& triangle) {
      vec3 middle{0};
      for (const size_t corner : triangle) {
        const vec3 at = corners_[corner].at;
        middle += (right_ * at.x + up_ * at.y + forward_ * at.z) / 3.f;
      }
      const vec3 at = toHead * vec4(middle, 1);
      return at.y < kChin + std::clamp(2 * (glm::length(vec2(at.x, at.z)) - kNeck), 0.f, kShoulders);
    });
  }

  // Pictures of persons are centred between the head and the middle of the model. Otherwise, if a person holds a large
  // weapon, narrow cards would cut off the face.
  PictureCrop whole(const mat4* head = nullptr) const {
    vec2 low(std::numeric_limits<float>::max()), high(-low);
    for (const ProjectedVertex& corner : corners_)
      low = glm::min(low, vec2(corner.at)), high = glm::max(high, vec2(corner.at));
    vec2 middle = (low + high) / 2.f;
    if (head) middle.x = (middle.x + glm::dot(vec3((*head)[3]), right_)) / 2;
    const float width = 2 * std::max(high.x - middle.x, middle.x - low.x);
    return around(middle, std::max(width, high.y - low.y) / (1 - 2 * kMargin));
  }

  // Returns a square around the centre of the head.
  PictureCrop face(const mat4& head, float zoom) const {
    const vec3 at = head[3];
    return around({glm::dot(at, right_), glm::dot(at, up_)}, kFace * glm::length(vec3(head[1])) / zoom);
  }

  std::shared_ptr<Texture> draw(const PictureCrop& frame) {
    if (triangles_.empty()) throw Ostra::Error("the model has no visible mesh");
    const float scale = static_cast<float>(size_) / frame.size;
    for (ProjectedVertex& corner : corners_) {
      corner.at.x = (corner.at.x - frame.corner.x) * scale;
      corner.at.y = (corner.at.y - frame.corner.y) * scale;
    }
    for (const auto& triangle : triangles_) fill(corners_[triangle[0]], corners_[triangle[1]], corners_[triangle[2]]);
    return picture();
  }

private:
  struct Sample {
    float away = std::numeric_limits<float>::max();
    vec3 color{0};
  };

  static PictureCrop around(vec2 middle, float size) { return {middle - size / 2, size}; }

  void fill(const ProjectedVertex& a, const ProjectedVertex& b, const ProjectedVertex& c) {
    const vec2 ab(b.at - a.at), ac(c.at - a.at);
    const float area = ab.x * ac.y - ab.y * ac.x;
    if (area > -1e-6f) return;  // back face
    const auto reach = [&](float low, float high) {
      return std::pair(
          std::max(0, static_cast<int>(std::floor(low))), std::min(size_ - 1, static_cast<int>(std::ceil(high))));
    };
    const auto [left, right] = reach(std::min({a.at.x, b.at.x, c.at.x}), std::max({a.at.x, b.at.x, c.at.x}));
    const auto [bottom, top] = reach(std::min({a.at.y, b.at.y, c.at.y}), std::max({a.at.y, b.at.y, c.at.y}));
    const int pattern = static_cast<int>(std::max(std::floor(a.uv.x / 1000), 0.f));
    for (int y = bottom; y <= top; ++y)
      for (int x = left; x <= right; ++x) {
        const vec2 way = vec2(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f) - vec2(a.at);
        const float ofB = (way.x * ac.y - way.y * ac.x) / area, ofC = (ab.x * way.y - ab.y * way.x) / area;
        if (ofB < 0 || ofC < 0 || ofB + ofC > 1) continue;
        const float ofA = 1 - ofB - ofC;
        Sample& sample = samples_[static_cast<size_t>(y) * static_cast<size_t>(size_) + static_cast<size_t>(x)];
        const float away = a.at.z * ofA + b.at.z * ofB + c.at.z * ofC;
        if (away >= sample.away) continue;
        sample.away = away;
        sample.color = a.color * ofA + b.color * ofB + c.color * ofC;
        if (pattern > 0 && pattern <= kPatterns)
          sample.color *= 1 + 2 * (patternAt(pattern, a.uv * ofA + b.uv * ofB + c.uv * ofC) - 0.5f);
      }
  }

  // Returns the brightness of a surface pattern at a point. As in the material "Materials/Town", each colour channel of
  // the texture is a pattern.
  float patternAt(int pattern, vec2 uv) const {
    const auto in = [](float part, int size) {
      return std::min(size - 1, static_cast<int>((part - std::floor(part)) * static_cast<float>(size)));
    };
    const int x = in(uv.x, patterns_->width()), y = in(uv.y, patterns_->height());
    const size_t at = (static_cast<size_t>(y) * static_cast<size_t>(patterns_->width()) + static_cast<size_t>(x)) * 4;
    return static_cast<float>(patterns_->bytes()[at + static_cast<size_t>(pattern - 1)]) / 255;
  }

  std::shared_ptr<Texture> picture() const {
    const int size = size_ / kSamplesPerPixel;
    auto picture = std::make_shared<Texture>(size, size);
    uint8_t* byte = picture->edit().data();
    const auto toByte = [](float part) { return static_cast<uint8_t>(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
    for (int y = 0; y < size; ++y)
      for (int x = 0; x < size; ++x) {
        vec3 sum{0};
        int count = 0;
        for (int sample = 0; sample < kSamplesPerPixel * kSamplesPerPixel; ++sample) {
          const auto row = static_cast<size_t>(y * kSamplesPerPixel + sample / kSamplesPerPixel),
                     column = static_cast<size_t>(x * kSamplesPerPixel + sample % kSamplesPerPixel);
          const Sample& seen = samples_[row * static_cast<size_t>(size_) + column];
          if (seen.away == std::numeric_limits<float>::max()) continue;
          sum += seen.color, ++count;
        }
        if (count > 0) sum /= static_cast<float>(count);
        for (const float part :
            {sum.r, sum.g, sum.b, static_cast<float>(count) / (kSamplesPerPixel * kSamplesPerPixel)})
          *byte++ = toByte(part);
      }
    return picture;
  }

  int size_;
  vec3 forward_, right_, up_, sun_;
  std::shared_ptr<Texture> patterns_;
  std::vector<ProjectedVertex> corners_;
  std::vector<std::array<size_t, 3>> triangles_;
  std::vector<Sample> samples_;
};

// Returns false for transparent parts, such as soft shadows and lamplight on the ground. Pictures don't show them.
bool isBody(const MeshRenderer& renderer) {
  return renderer.mesh && (renderer.sharedMaterials.empty() || !renderer.sharedMaterials[0] ||
                              !renderer.sharedMaterials[0]->isSeeThrough());
}

// The game hides some parts of a model by moving them far away.
bool isNear(const Object& part) { return glm::length(part.transform.localPosition()) < 1000; }

void addTo(Rasterizer& rasterizer, const Object& object) {
  for (const Ostra::Ref<MeshRenderer>& renderer : object.components<MeshRenderer>())
    if (isBody(*renderer)) rasterizer.add(*renderer->mesh, object.transform.matrix(), renderer->color);
  for (const Ostra::Ref<Object>& child : object.children())
    if (child->active() && isNear(*child)) addTo(rasterizer, *child);
}

}  // namespace

std::shared_ptr<Texture> drawHead(const Ostra::Template& person, CameraAngles view, int size, float zoom) {
  const Ostra::Ref<Object> head = person.root().child("Figure/Head"), body = person.root().child("Figure/Body");
  if (!head || !body) throw Ostra::Error("the model has no Figure/Head or no Figure/Body");
  Rasterizer rasterizer(view, size);
  addTo(rasterizer, *body);
  rasterizer.keepHead(head->transform.matrix());
  return rasterizer.draw(rasterizer.face(head->transform.matrix(), zoom));
}

std::shared_ptr<Texture> drawModel(const Ostra::Template& model, CameraAngles view, int size, float zoom) {
  Rasterizer rasterizer(view, size);
  addTo(rasterizer, model.root());
  const Ostra::Ref<Object> head = model.root().child("Figure/Head");
  if (!head) return rasterizer.draw(rasterizer.whole());
  const mat4 place = head->transform.matrix();
  return rasterizer.draw(zoom > 1 ? rasterizer.face(place, zoom) : rasterizer.whole(&place));
}
