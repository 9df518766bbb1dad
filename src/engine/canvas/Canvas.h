#pragma once

#include "objects/Camera.h"

namespace Ostra {

// What graphics below it are drawn on. The topmost one fills the view of its camera at its plane distance and is
// measured in pixels, or in what its scaler makes of them. One inside another only has an order of its own.
class Canvas : public Component {
public:
  int32_t sortingLayer = 0;
  int32_t sortingOrder = 0;
  bool overrideSorting = false;  // for one inside another: else it is drawn with that

  bool isRoot() const;
  Canvas& root() const;

  // The camera that sees an object on a canvas; none when it is on none, or the canvas has no camera.
  static Ref<Camera> cameraOf(const Object& object);
  // The chosen one, else the last to draw this object's layer. None: the canvas is measured in pixels of the world.
  Ref<Camera> camera() const;
  void setCamera(Ref<Camera> camera);
  // Larger ones are further away. It sorts canvases of one sorting order, and never clips.
  float planeDistance() const { return planeDistance_; }
  // That of the topmost canvas above; what is on none counts as on the usual plane.
  static float planeDistanceOf(const Object& object);
  void setPlaneDistance(float distance);

  float scaleFactor() const;  // pixels of the screen for one unit
  // Where it stands and how large it is, in units. For its rectangle.
  vec2 fillView(vec3& position, quat& rotation, vec3& scale);
  // Camera or screen may have changed since.
  void refresh();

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
  static constexpr float kUsualDistance = 100;
  float planeDistance_ = kUsualDistance;
  View filled_;
};

// Beside a topmost canvas: how many units its view is wide and high, whatever the screen.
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
