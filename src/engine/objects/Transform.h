#pragma once

#include "values/Geometry.h"

namespace Ostra {

class Object;

// An interface for components that compute the transform of their object, e.g. anchored rectangles, which depend on
// their parent. place() is called when a changed transform is read.
class ComputedTransformProvider {
public:
  virtual ~ComputedTransformProvider() = default;
  // Overwrites the local position, rotation or scale with the computed one. The parent's transform is already up to
  // date.
  virtual void place(vec3& position, quat& rotation, vec3& scale) = 0;
  virtual void onPositionSet(vec3 position) = 0;  // called by Transform::setLocalPosition()
};

// Position, rotation and scale relative to the parent. setLocalAngles() stores the angles as they are, wrapped to 0 to
// 360 degrees.
class Transform {
public:
  explicit Transform(Object& object) : object_(object) {}

  Object& object() const { return object_; }

  vec3 localPosition() const { return updated().position_; }
  vec3 localAngles() const;
  quat localRotation() const { return updated().rotation_; }
  vec3 localScale() const { return updated().scale_; }
  void setLocalPosition(vec3 position);
  void setLocalAngles(vec3 degrees);
  void setLocalRotation(const quat& rotation);
  void setLocalScale(vec3 scale);
  void reset();  // position 0, no rotation, scale 1

  vec3 position() const { return matrix()[3]; }
  // Returns the angles in world space. If all ancestors rotate only about y, their yaws are added. Otherwise the angles
  // are computed from the rotation.
  vec3 angles() const;
  quat rotation() const;
  // The product of all scales up to the root. Inexact if the object is rotated below an unevenly scaled ancestor.
  vec3 scale() const;
  void setPosition(vec3 position);
  void setAngles(vec3 degrees);
  void setRotation(const quat& rotation);

  const mat4& matrix() const;  // from local space to world space
  vec3 right() const { return rotation() * vec3(1, 0, 0); }
  vec3 up() const { return rotation() * vec3(0, 1, 0); }
  vec3 forward() const { return rotation() * vec3(0, 0, 1); }
  vec3 toWorld(vec3 point) const { return matrix() * vec4(point, 1); }
  vec3 toLocal(vec3 point) const;
  vec3 directionToWorld(vec3 direction) const { return rotation() * direction; }

  void lookAt(vec3 target, vec3 up = {0, 1, 0});
  void turn(vec3 degrees);                                // rotates the object about its own axes
  void turnAround(vec3 point, vec3 axis, float degrees);  // about an axis through a point, both in world space

  // Marks the transforms of the object and its descendants as out of date. Call it when a ComputedTransformProvider has
  // to compute the transform again.
  void markMoved();

private:
  friend class Object;
  friend class Objects;
  void copyFrom(const Transform& other);
  const Transform& updated() const {
    if (provider_ && moved_) matrix();
    return *this;
  }
  void place() const;
  const Transform* parentTransform() const;
  bool ancestorsRotateOnlyAboutY(float& yaws) const;

  Object& object_;
  ComputedTransformProvider* provider_ = nullptr;
  mutable vec3 position_{0}, angles_{0}, scale_{1};
  mutable quat rotation_{1, 0, 0, 0};
  // If false, the angles are computed at the next read. Animations rotate many joints whose angles nothing reads.
  mutable bool anglesKnown_ = true;
  mutable mat4 matrix_{1};
  // True: the matrix is out of date, and so are those of all descendants. Marking therefore stops at the first object
  // that is already marked.
  mutable bool moved_ = true;
};

}  // namespace Ostra
