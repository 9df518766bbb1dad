/*
 * Keeps an object's local position, rotation and scale, and derives world values from them on
 * demand. Setters change the local values and call markMoved(), which flags the object and its
 * descendants; matrix() later recomputes upward through the parents and clears the flag. With a
 * provider attached, the local getters of a flagged transform go through matrix() too, so they
 * return what place() computed. Angles and rotation describe the same turn, and anglesKnown_ tells
 * whether angles_ matches rotation_.
 */
#include "objects/Transform.h"

#include "objects/Component.h"
#include "objects/Object.h"

namespace Ostra {

void Transform::setLocalPosition(vec3 position) {
  position_ = position;
  if (provider_) provider_->onPositionSet(position);
  markMoved();
}

vec3 Transform::localAngles() const {
  updated();
  // The exchange sets the flag while testing it, so the conversion runs once after a rotation
  // change and later reads use the stored angles.
  if (!std::exchange(anglesKnown_, true)) angles_ = anglesFromRotation(rotation_);
  return angles_;
}

void Transform::setLocalAngles(vec3 degrees) {
  angles_ = wrapDegrees(degrees);
  anglesKnown_ = true;
  rotation_ = rotationFromAngles(angles_);
  markMoved();
}

void Transform::setLocalRotation(const quat& rotation) {
  rotation_ = glm::normalize(rotation);
  anglesKnown_ = false;
  markMoved();
}

void Transform::setLocalScale(vec3 scale) {
  scale_ = scale;
  markMoved();
}

void Transform::reset() {
  angles_ = vec3(0);
  anglesKnown_ = true;
  scale_ = vec3(1);
  rotation_ = quat(1, 0, 0, 0);
  setLocalPosition(vec3(0));
}

const Transform* Transform::parentTransform() const {
  const Object* parent = object_.parent_;
  return parent ? &parent->transform : nullptr;
}

bool Transform::ancestorsRotateOnlyAboutY(float& yaws) const {
  for (const Transform* each = parentTransform(); each; each = each->parentTransform()) {
    const vec3 angles = each->localAngles();
    if (angles.x != 0 || angles.z != 0) return false;
    yaws += angles.y;
  }
  return true;
}

vec3 Transform::angles() const {
  float yaws = 0;
  // A parent yaw of 350 and a local yaw of 20 add up to 370, which wraps to 10.
  if (ancestorsRotateOnlyAboutY(yaws)) return wrapDegrees(localAngles() + vec3(0, yaws, 0));
  return anglesFromRotation(rotation());
}

quat Transform::rotation() const {
  quat rotation = localRotation();
  for (const Transform* each = parentTransform(); each; each = each->parentTransform())
    rotation = each->localRotation() * rotation;
  return rotation;
}

vec3 Transform::scale() const {
  vec3 scale = localScale();
  for (const Transform* each = parentTransform(); each; each = each->parentTransform()) scale *= each->localScale();
  return scale;
}

// If the scale of an axis is 0, the coordinate can't be restored and becomes 0.
vec3 Transform::toLocal(vec3 point) const {
  const mat4& matrix = this->matrix();
  // A zero, subnormal or non-finite determinant has no usable inverse. The fallback undoes
  // translation, rotation and scale one after the other, so the axes that still have a scale keep
  // their coordinates.
  if (std::isnormal(glm::determinant(glm::mat3(matrix)))) return glm::inverse(matrix) * vec4(point, 1);
  const vec3 way = glm::inverse(rotation()) * (point - vec3(matrix[3])), scale = this->scale();
  return {scale.x != 0 ? way.x / scale.x : 0, scale.y != 0 ? way.y / scale.y : 0, scale.z != 0 ? way.z / scale.z : 0};
}

void Transform::setPosition(vec3 position) {
  setLocalPosition(parentTransform() ? parentTransform()->toLocal(position) : position);
}

void Transform::setAngles(vec3 degrees) {
  float yaws = 0;
  if (ancestorsRotateOnlyAboutY(yaws))
    setLocalAngles(degrees - vec3(0, yaws, 0));
  else
    setRotation(rotationFromAngles(degrees));
}

void Transform::setRotation(const quat& rotation) {
  setLocalRotation(parentTransform() ? glm::inverse(parentTransform()->rotation()) * rotation : rotation);
}

const mat4& Transform::matrix() const {
  if (!moved_) return matrix_;
  if (provider_) place();
  const glm::mat3 turned = glm::mat3_cast(rotation_);
  const mat4 local(
      vec4(turned[0] * scale_.x, 0), vec4(turned[1] * scale_.y, 0), vec4(turned[2] * scale_.z, 0), vec4(position_, 1));
  // The parent's matrix() brings all ancestors up to date first. A clean transform therefore never
  // has a flagged ancestor, which markMoved() relies on when it stops early.
  matrix_ = parentTransform() ? parentTransform()->matrix() * local : local;
  moved_ = false;
  return matrix_;
}

void Transform::place() const {
  if (parentTransform()) parentTransform()->matrix();
  const quat before = rotation_;
  provider_->place(position_, rotation_, scale_);
  // The angles are dropped only if the provider really changed the rotation; otherwise angles set
  // through setLocalAngles() survive.
  if (rotation_ != before) anglesKnown_ = false;
}

void Transform::lookAt(vec3 target, vec3 up) {
  const vec3 way = target - position();
  // A target at the object's own position gives no direction, so the rotation stays as it is.
  if (glm::dot(way, way) > 0) setRotation(lookRotation(way, up));
}

void Transform::turn(vec3 degrees) { setLocalRotation(localRotation() * rotationFromAngles(degrees)); }

void Transform::turnAround(vec3 point, vec3 axis, float degrees) {
  const quat turn = glm::angleAxis(glm::radians(degrees), glm::normalize(axis));
  // For example, an object at (2, 0, 0) turned by 90 degrees about the y axis through the origin
  // moves to (0, 0, -2).
  const vec3 arm = turn * (position() - point);
  const quat turned = turn * rotation();
  setPosition(point + arm);
  setRotation(turned);
}

void Transform::copyFrom(const Transform& other) {
  // Only the local values are copied. The provider, the cached matrix and its flag remain this
  // transform's own.
  position_ = other.position_;
  angles_ = other.angles_;
  anglesKnown_ = other.anglesKnown_;
  scale_ = other.scale_;
  rotation_ = other.rotation_;
}

void Transform::markMoved() {
  if (moved_) return;
  // Set before the callbacks, so that an onMoved() which marks this transform again returns at
  // once.
  moved_ = true;
  for (Component* component : object_.components_)
    if (component->has(Callbacks::Moved)) component->onMoved();
  for (Object* child : object_.children_) child->transform.markMoved();
}

}  // namespace Ostra
