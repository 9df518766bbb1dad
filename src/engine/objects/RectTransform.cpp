#include "objects/RectTransform.h"

#include "objects/Alignment.h"

namespace Ostra {

float CameraCanvasPlacer::distanceOf(const Object& object) {
  const CameraCanvasPlacer* plane = object.componentAbove<CameraCanvasPlacer>(Search::All);
  return plane ? plane->distance() : kUsualDistance;
}

RectTransform& RectTransform::of(Object& object) {
  const Ref<RectTransform> own = object.component<RectTransform>();
  return own ? *own : *object.add<RectTransform>();
}

void RectTransform::change(vec2& field, vec2 value) {
  if (field == value) return;
  field = value;
  transform().markMoved();
}

void RectTransform::setAnchors(vec2 min, vec2 max) {
  change(anchorMin_, min);
  change(anchorMax_, max);
}

void RectTransform::setAnchoredPosition3D(vec3 position) {
  transform().setLocalPosition({transform().localPosition().x, transform().localPosition().y, position.z});
  setAnchoredPosition(position);
}

void RectTransform::setOffsetMin(vec2 offset) {
  const vec2 grown = offsetMin() - offset;
  setAnchoredPosition(anchoredPosition_ - grown * (1.0f - pivot_));
  setSizeDelta(sizeDelta_ + grown);
}

void RectTransform::setOffsetMax(vec2 offset) {
  const vec2 grown = offset - offsetMax();
  setAnchoredPosition(anchoredPosition_ + grown * pivot_);
  setSizeDelta(sizeDelta_ + grown);
}

void RectTransform::setSize(Axis axis, float size) {
  const int i = axis == Axis::Horizontal ? 0 : 1;
  const Rect parent = parentRect();
  vec2 delta = sizeDelta_;
  delta[i] = size - (i == 0 ? parent.width : parent.height) * (anchorMax_[i] - anchorMin_[i]);
  setSizeDelta(delta);
}

vec2 RectTransform::size() const {
  transform().matrix();
  return size_;
}

Rect RectTransform::rect() const {
  const vec2 size = this->size();
  return {-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
}

Rect RectTransform::parentRect() const {
  const Ref<Object> parent = object().parent();
  const Ref<RectTransform> above = parent ? parent->component<RectTransform>() : nullptr;
  return above ? above->rect() : Rect();
}

vec2 RectTransform::anchorPoint() const {
  const Rect parent = parentRect();
  const vec2 anchor = anchorMin_ + (anchorMax_ - anchorMin_) * pivot_;
  return vec2(parent.x, parent.y) + vec2(parent.width, parent.height) * anchor;
}

void RectTransform::place(vec3& position, quat& rotation, vec3& scale) {
  CameraCanvasPlacer* const plane = object().component<CameraCanvasPlacer>();
  if (const auto viewSize = plane ? plane->fillView(position, rotation, scale) : std::nullopt) {
    pivot_ = vec2(0.5f);  // fillView() has set `position` to the centre of the view
    size_ = *viewSize;
    return;
  }
  const Rect parent = parentRect();
  const vec2 parentSize(parent.width, parent.height);
  size_ = parentSize * (anchorMax_ - anchorMin_) + sizeDelta_;
  const vec2 anchor = anchorMin_ + (anchorMax_ - anchorMin_) * pivot_;
  position = {vec2(parent.x, parent.y) + parentSize * anchor + anchoredPosition_, position.z};
}

void RectTransform::onPositionSet(vec3 position) { anchoredPosition_ = vec2(position) - anchorPoint(); }

std::pair<vec3, vec3> RectTransform::boundsOf(const RectTransform& other) const {
  const mat4 way = glm::inverse(transform().matrix()) * other.transform().matrix();
  const Rect area = other.rect();
  std::pair bounds{vec3(std::numeric_limits<float>::max()), vec3(std::numeric_limits<float>::lowest())};
  for (const vec2 corner : {vec2(0, 0), vec2(0, 1), vec2(1, 1), vec2(1, 0)}) {
    const vec3 at = way * vec4(area.x + area.width * corner.x, area.y + area.height * corner.y, 0, 1);
    bounds = {glm::min(bounds.first, at), glm::max(bounds.second, at)};
  }
  return bounds;
}

std::optional<vec2> pointOnPlane(const mat4& space, const Ray& ray) {
  // Solves ray.origin + t * ray.direction = x * right + y * up + space[3] by Cramer's rule.
  const vec3 right = space[0], up = space[1], way = ray.origin - vec3(space[3]);
  const vec3 normal = glm::cross(right, up);
  const float slope = -glm::dot(ray.direction, normal);
  if (std::abs(slope) <= 1e-6f * glm::length(normal)) return std::nullopt;
  const vec3 across = glm::cross(way, ray.direction);
  return vec2(glm::dot(across, up), -glm::dot(across, right)) / slope;
}

namespace {

// Returns the ray from the camera through a pixel. Without a camera, pixels are units of the world.
Ray rayThrough(vec2 pixel, const Camera* camera) {
  return camera ? camera->screenRay(pixel) : Ray{{pixel, 0}, {0, 0, 1}};
}

}  // namespace

std::optional<vec2> RectTransform::localPoint(vec2 pixel, const Camera* camera) const {
  return pointOnPlane(transform().matrix(), rayThrough(pixel, camera));
}

std::optional<vec3> RectTransform::worldPoint(vec2 pixel, const Camera* camera) const {
  const auto local = localPoint(pixel, camera);
  return local ? std::optional(transform().toWorld({*local, 0})) : std::nullopt;
}

bool RectTransform::contains(vec2 pixel, const Camera* camera) const {
  const auto local = localPoint(pixel, camera);
  return local && rect().contains(*local);
}

const EnumTable<Alignment> kAlignments = Members<Alignment::UpperLeft, Alignment::UpperCenter, Alignment::UpperRight,
    Alignment::MiddleLeft, Alignment::MiddleCenter, Alignment::MiddleRight, Alignment::LowerLeft,
    Alignment::LowerCenter, Alignment::LowerRight>{};

const MemberTable<RectTransform> RectTransform::kMembers = {
    {"anchorMin", &RectTransform::anchorMin_},
    {"anchorMax", &RectTransform::anchorMax_},
    {"pivot", &RectTransform::pivot_},
    {"sizeDelta", &RectTransform::sizeDelta_},
    {"anchoredPosition", &RectTransform::anchoredPosition_},
};

}  // namespace Ostra
