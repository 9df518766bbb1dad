#pragma once

#include <optional>

#include "objects/Camera.h"

namespace Ostra {

enum class Axis { Horizontal, Vertical };

// An anchored rectangle. Its corners hang on anchors, given as parts of the parent's rectangle (0 to 1), and it stands
// where its pivot is. Whatever changes above or here, the next read tells the new place and size; setting the object's
// local position moves the rectangle, and the other way round.
class RectTransform : public Component, public TransformDriver {
public:
  // The one of an object, added when it has none.
  static RectTransform& of(Object& object);

  vec2 anchorMin() const { return anchorMin_; }
  vec2 anchorMax() const { return anchorMax_; }
  vec2 pivot() const { return pivot_; }
  vec2 sizeDelta() const { return sizeDelta_; }  // the size beyond what the anchors span
  vec2 anchoredPosition() const { return anchoredPosition_; }
  vec3 anchoredPosition3D() const { return {anchoredPosition_, transform().localPosition().z}; }
  vec2 offsetMin() const { return anchoredPosition_ - sizeDelta_ * pivot_; }  // from the lower anchor to that corner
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
  void setSize(Axis axis, float size);  // with the present anchors

  Rect rect() const;  // in its own space, where the pivot is at 0
  vec2 size() const;

  // The corners of a box around another rectangle, as seen from here: the lowest and the highest.
  std::pair<vec3, vec3> boundsOf(const RectTransform& other) const;

  // Through a camera, or in pixels when there is none. None when the rectangle is seen exactly from its side.
  std::optional<vec2> localPoint(vec2 pixel, const Camera* camera) const;
  std::optional<vec3> worldPoint(vec2 pixel, const Camera* camera) const;
  bool contains(vec2 pixel, const Camera* camera) const;

  void place(vec3& position, quat& rotation, vec3& scale) override;
  void onPositionSet(vec3 position) override;
  void onFieldSet() override { transform().markMoved(); }

private:
  static const Described<RectTransform> kMembers;

  void change(vec2& field, vec2 value);
  vec2 anchorPoint() const;  // where an anchored position of 0 is, in the parent's space
  Rect parentRect() const;

  vec2 anchorMin_{0.5f}, anchorMax_{0.5f}, pivot_{0.5f}, sizeDelta_{100}, anchoredPosition_{0};
  vec2 size_{0};
};

// Where a line meets the plane x-y of a space, in that space. None when it runs along the plane.
std::optional<vec2> pointOnPlane(const mat4& space, const Ray& ray);

}  // namespace Ostra
