#pragma once

#include "objects/RectTransform.h"

namespace Ostra {

// The root of a tree of graphics. A root canvas fills the view of its camera at the plane distance. Its unit is a
// pixel, unless a CanvasScaler sets another unit. A canvas inside another canvas only has its own sorting order.
class Canvas : public Component, public ViewPlane {
public:
  int32_t sortingLayer = 0;
  int32_t sortingOrder = 0;
  bool overrideSorting = false;  // for a canvas inside another canvas: uses its own sorting values

  bool isRoot() const;
  Canvas& root() const;

  // Returns the camera that shows the object's canvas; null if it isn't on a canvas or the canvas has no camera.
  static Ref<Camera> cameraOf(const Object& object);
  // Returns the assigned camera, or the last camera to draw this object's layer. If there is none, returns null, and a
  // pixel of the canvas is one unit of the world.
  Ref<Camera> camera() const;
  void setCamera(Ref<Camera> camera);
  // Sorts canvases with the same sorting order: a larger distance is further back. The near and far planes don't clip
  // the canvas.
  float planeDistance() const { return planeDistance_; }
  void setPlaneDistance(float distance);

  float scaleFactor() const;  // screen pixels per unit
  // Updates the size and position if the camera or the screen has changed. Called every frame.
  void refresh();

  std::optional<vec2> fillView(vec3& position, quat& rotation, vec3& scale) override;
  float distance() const override { return root().planeDistance_; }

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;
  void onFieldSet() override { transform().markMoved(); }

private:
  static const Described<Canvas> kMembers;

  struct View {
    int width = 0, height = 0;
    mat4 camera{0};
    float size = 0;
    float scale = 0;
    friend bool operator==(const View&, const View&) = default;
  };
  View view() const;

  Ref<Camera> camera_;
  float planeDistance_ = kUsualDistance;
  View filled_;
};

// Gives the view of a root canvas a size in units that doesn't depend on the screen.
class CanvasScaler : public Component {
public:
  vec2 referenceResolution() const { return referenceResolution_; }
  void setReferenceResolution(vec2 resolution);
  float matchWidthOrHeight() const { return matchWidthOrHeight_; }  // 0 keeps the width, 1 the height
  void setMatchWidthOrHeight(float match);

  float scaleFactor() const;

  void onFieldSet() override { transform().markMoved(); }

private:
  static const Described<CanvasScaler> kMembers;

  vec2 referenceResolution_{1136, 640};
  float matchWidthOrHeight_ = 0;
};

}  // namespace Ostra
