#pragma once

#include "camera/CameraView.h"

namespace Ostra {

// How fingers and the mouse move the camera: a drag pulls the ground along; two fingers, the wheel and a drag with the
// right button zoom. Who decides first what a touch is for (the city, a battle) hands it on to OnPressed and OnDrag.
class CameraGestures : public CameraView {
public:
  bool CanMove_ByPlayerGuide = true;  // a guide holds the camera: only two fingers move it
  float m_zoomStep = 0.005f;          // of the distance, for each pixel

  void OnPressed(bool isDown);
  void OnDrag(vec2 delta);
  void OnPressRight(bool isDown);
  void OnGestureBegin();
  void OnGesture();
  void OnGestureEnd();
  void OnScroll(float notches);  // of the wheel
  bool ActionEnable() const { return actionEnable_; }
  void ActionEnable(bool value);  // whether touches move it
  bool IsDragging() const { return isDrag_; }
  static vec2 GetInputPos();
  static vec2 GetTouchPos();  // zero when nothing touches

  void MoveTo(vec2 nextPoint);  // the ground under the last point comes here
  void SetZooming(bool zooming);
  void RotateCameraAngle(float dis);  // around what it looks at, by how much `dis` has changed since RotateStop
  void RotateStop() { touch_rotate_dis = 0; }
  // These steer a camera that turns by itself when nobody touches it. This one never does.
  void RotateContinue() {}
  void SetRotateCamera(bool) {}
  void ResetRotate() {}

protected:
  void updateWheel(float delta, bool isFlying);
  void updateGlide(float delta);

private:
  bool beginTouch(vec2 at);
  void endTouch();
  bool canZoom() const;

  bool actionEnable_ = true, isDrag_ = false, isZoom_ = false, isRightPress_ = false;
  vec2 startPoint_{0}, startZoomPoint_{0};
  float gestureStartLength_ = 0;
  float touch_rotate_dis = 0;
  vec3 throw_{0}, glide_{0};            // how fast a finger moves the ground, and how fast it goes on after it
  float lastMoveAge_ = 0;               // seconds since a finger moved it
  std::optional<float> wheelDistance_;  // to which the wheel still brings it
};

}  // namespace Ostra
