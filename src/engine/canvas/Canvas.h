#pragma once

#include "objects/RectTransform.h"

namespace Ostra {

// A tree of graphics, such as images and texts, in front of a camera. The outermost canvas fills the camera's view. Its
// unit is a pixel, unless a CanvasScaler sets another unit. A canvas inside another canvas is a rectangle like any
// other, but can change the drawing order of its graphics.
class Canvas : public Component, public CameraCanvasPlacer {
public:
  int32_t sortingLayer = 0;
  int32_t sortingOrder = 0;
  bool overrideSorting = false;  // true: a canvas inside another one uses its own sorting layer and order

  bool isRoot() const;
  Canvas& root() const;

  // Returns the camera that shows the object's canvas; null if it isn't on a canvas or the canvas has no camera.
  static Ref<Camera> cameraOf(const Object& object);
  // Returns the assigned camera. If none is assigned, returns the camera that draws this object's layer last. Ignores
  // cameras below this canvas. Null if there is no such camera: then a pixel of the screen is one unit of the world.
  Ref<Camera> camera() const;
  void setCamera(Ref<Camera> camera);
  // Distance from the camera to the canvas. Among canvases with the same sorting layer and order, the most distant one
  // is drawn first. The near and far planes of an orthographic camera don't clip the canvas.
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
  static const MemberTable<Canvas> kMembers;

  // The values of the screen and the camera that determine the size and position of a root canvas.
  struct ViewState {
    int width = 0, height = 0;
    mat4 camera{0};
    float size = 0;  // field of view; for an orthographic camera: the negative orthographicSize
    float scale = 0;
    friend bool operator==(const ViewState&, const ViewState&) = default;
  };
  ViewState view() const;

  Ref<Camera> camera_;
  float planeDistance_ = kUsualDistance;
  ViewState filled_;  // the screen and the camera at the last refresh()
};

// Scales a canvas so that its width or height in units is the same on all screens.
class CanvasScaler : public Component {
public:
  vec2 referenceResolution() const { return referenceResolution_; }
  void setReferenceResolution(vec2 resolution);
  // 0: the canvas is as wide as the reference resolution. 1: it is as high. In between: a compromise.
  float matchWidthOrHeight() const { return matchWidthOrHeight_; }
  void setMatchWidthOrHeight(float match);

  float scaleFactor() const;

  void onFieldSet() override { transform().markMoved(); }

private:
  static const MemberTable<CanvasScaler> kMembers;

  vec2 referenceResolution_{1136, 640};
  float matchWidthOrHeight_ = 0;
};

}  // namespace Ostra
