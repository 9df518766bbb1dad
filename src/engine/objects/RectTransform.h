#pragma once

#include <optional>

#include "objects/Camera.h"

namespace Ostra {

enum class Axis { Horizontal, Vertical };

// An interface for a component that places the rectangle of its object in front of a camera. Canvas implements it.
class CameraCanvasPlacer {
public:
  virtual ~CameraCanvasPlacer() = default;
  // Sets the transform so that the canvas fills the camera's view, or the screen if there is no camera. Returns the
  // canvas's size in canvas units. If the canvas is inside another canvas, changes nothing and returns none; its
  // rectangle is then anchored to its parent.
  virtual std::optional<vec2> fillView(vec3& position, quat& rotation, vec3& scale) = 0;
  virtual float distance() const = 0;  // distance from the camera to the canvas

  static constexpr float kUsualDistance = 100;
  // Returns the distance from the camera to the canvas that contains the object. If there is no canvas, returns
  // kUsualDistance.
  static float distanceOf(const Object& object);
};

// A rectangle that is anchored to its parent. Anchors are fractions (0 to 1) of the parent's rectangle. The position of
// the object is the position of the pivot.
class RectTransform : public Component, public ComputedTransformProvider {
public:
  // Returns the object's RectTransform. Adds one if there is none.
  static RectTransform& of(Object& object);

  vec2 anchorMin() const { return anchorMin_; }
  vec2 anchorMax() const { return anchorMax_; }
  vec2 pivot() const { return pivot_; }
  vec2 sizeDelta() const { return sizeDelta_; }  // size of the rectangle minus the size of the area between its anchors
  vec2 anchoredPosition() const { return anchoredPosition_; }
  vec3 anchoredPosition3D() const { return {anchoredPosition_, transform().localPosition().z}; }
  // offsetMin() leads from the lower left anchor to the lower left corner, offsetMax() from the upper right anchor to
  // the upper right corner.
  vec2 offsetMin() const { return anchoredPosition_ - sizeDelta_ * pivot_; }
  vec2 offsetMax() const { return anchoredPosition_ + sizeDelta_ * (1.0f - pivot_); }

  void setAnchorMin(vec2 anchor) { change(anchorMin_, anchor); }
  void setAnchorMax(vec2 anchor) { change(anchorMax_, anchor); }
  void setAnchors(vec2 min, vec2 max);
  void setPivot(vec2 pivot) { change(pivot_, pivot); }
  void setSizeDelta(vec2 size) { change(sizeDelta_, size); }
  void setAnchoredPosition(vec2 position) { change(anchoredPosition_, position); }
  void setAnchoredPosition3D(vec3 position);
  void setOffsetMin(vec2 offset);
  void setOffsetMax(vec2 offset);
  void setSize(Axis axis, float size);  // keeps the anchors

  Rect rect() const;  // in local space, with the pivot at 0
  vec2 size() const;

  // Returns the minimum and maximum corner of a box around another rectangle, in local space.
  std::pair<vec3, vec3> boundsOf(const RectTransform& other) const;

  // localPoint() and worldPoint() return where the line of sight through a pixel of the screen crosses the rectangle's
  // plane. The point can be outside of the rectangle; contains() checks that. Without a camera, `pixel` is a position
  // in the world. None if the rectangle is seen exactly edge-on or its scale is 0.
  std::optional<vec2> localPoint(vec2 pixel, const Camera* camera) const;
  std::optional<vec3> worldPoint(vec2 pixel, const Camera* camera) const;
  bool contains(vec2 pixel, const Camera* camera) const;

  void place(vec3& position, quat& rotation, vec3& scale) override;
  void onPositionSet(vec3 position) override;
  void onFieldSet() override { transform().markMoved(); }

private:
  static const MemberTable<RectTransform> kMembers;

  void change(vec2& field, vec2 value);
  vec2 anchorPoint() const;  // the object's position if anchoredPosition is 0, in the parent's space
  Rect parentRect() const;

  vec2 anchorMin_{0.5f}, anchorMax_{0.5f}, pivot_{0.5f}, sizeDelta_{100}, anchoredPosition_{0};
  vec2 size_{0};
};

// Returns where the line of a ray crosses the x-y plane of a space, in that space. The point can be behind the ray's
// origin. None if the ray is parallel to the plane, or if x or y is scaled to 0 in that space.
std::optional<vec2> pointOnPlane(const mat4& space, const Ray& ray);

}  // namespace Ostra
