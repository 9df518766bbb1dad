#pragma once

#include "values/Geometry.h"

namespace Ostra {

class Object;

// Beside Component: settles where its object stands whenever that is read after a change. Anchored rectangles do, since
// their place follows from that of the parent.
class TransformDriver {
public:
  virtual ~TransformDriver() = default;
  // Changes what was set to what holds, within the parent, which is settled already.
  virtual void place(vec3& position, quat& rotation, vec3& scale) = 0;
  virtual void onPositionSet(vec3 position) = 0;
};

// Where an object stands, relative to its parent. Angles are kept as they were set, wrapped into 0 to 360.
class Transform {
public:
  explicit Transform(Object& object) : object_(object) {}

  Object& object() const { return object_; }

  vec3 localPosition() const { return settled().position_; }
  vec3 localAngles() const;
  quat localRotation() const { return settled().rotation_; }
  vec3 localScale() const { return settled().scale_; }
  void setLocalPosition(vec3 position);
  void setLocalAngles(vec3 degrees);
  void setLocalRotation(const quat& rotation);
  void setLocalScale(vec3 scale);
  void reset();  // position 0, no rotation, scale 1

  vec3 position() const { return matrix()[3]; }
  vec3 angles() const;  // the ancestors' yaws added while these turn about y only, else read off the rotation
  quat rotation() const;
  vec3 scale() const;  // the product of all scales above: exact while nothing is skewed
  void setPosition(vec3 position);
  void setAngles(vec3 degrees);
  void setRotation(const quat& rotation);

  const mat4& matrix() const;  // from here into the world
  vec3 right() const { return rotation() * vec3(1, 0, 0); }
  vec3 up() const { return rotation() * vec3(0, 1, 0); }
  vec3 forward() const { return rotation() * vec3(0, 0, 1); }
  vec3 toWorld(vec3 point) const { return matrix() * vec4(point, 1); }
  vec3 toLocal(vec3 point) const;
  vec3 directionToWorld(vec3 direction) const { return rotation() * direction; }

  void lookAt(vec3 target, vec3 up = {0, 1, 0});
  void turn(vec3 degrees);                                // in its own space
  void turnAround(vec3 point, vec3 axis, float degrees);  // about a point and axis of the world

  void markMoved();  // for a TransformDriver: what it goes by has changed

private:
  friend class Object;
  friend class Objects;
  void copyFrom(const Transform& other);
  const Transform& settled() const {
    if (placing_ && moved_) matrix();
    return *this;
  }
  void place() const;
  const Transform* above() const;
  bool aboveTurnsAboutYOnly(float& yaws) const;

  Object& object_;
  TransformDriver* placing_ = nullptr;
  mutable vec3 position_{0}, angles_{0}, scale_{1};
  mutable quat rotation_{1, 0, 0, 0};
  // Else they are worked out when asked for: animations turn many joints whose angles nobody reads.
  mutable bool anglesKnown_ = true;
  mutable mat4 matrix_{1};
  // The matrix is out of date. Then those of all descendants are too, so marking stops at the first one that is.
  mutable bool moved_ = true;
};

}  // namespace Ostra
