#pragma once

#include "camera/BoundedCamera.h"

namespace Ostra {

// Moves the camera by touches and the mouse. The city and the battle call OnPressed and OnDrag for touches that are
// meant for the camera.
class CameraGestures : public BoundedCamera {
public:
  // For tutorials. False: camera flights pause. The player can't move the camera, but can zoom with two fingers.
  bool CanMove_ByPlayerGuide = true;
  float m_zoomStep = 0.005f;  // change of the camera's distance for each pixel

  void OnPressed(bool isDown);
  void OnDrag(vec2 delta);
  void OnPressRight(bool isDown);
  void OnGestureBegin();
  void OnGesture();
  void OnGestureEnd();
  void OnScroll(float notches);  // zooms by this number of notches of the mouse wheel; above 0: the camera comes nearer
  bool ActionEnable() const { return actionEnable_; }
  void ActionEnable(bool value);  // false: ignores touches and the mouse wheel
  bool IsDragging() const { return isDrag_; }
  static vec2 GetInputPos();
  static vec2 GetTouchPos();  // (0, 0): nothing touches the screen

  void MoveTo(vec2 nextPoint);  // moves the ground from the previous touch point to this one
  void SetZooming(bool zooming);
  // Turns the camera around its focus while a finger moves. `dis` is the distance that the finger has moved since the
  // start of the touch. RotateStop resets this distance to 0; each new touch calls it.
  void RotateCameraAngle(float dis);
  void RotateStop() { touch_rotate_dis = 0; }
  // These functions do nothing, because the camera never turns by itself.
  void RotateContinue() {}
  void SetRotateCamera(bool) {}
  void ResetRotate() {}

protected:
  void updateWheel(float delta, bool isFlying);

private:
  bool beginTouch(vec2 at);
  void endTouch();
  bool canZoom() const;

  bool actionEnable_ = true, isDrag_ = false, isZoom_ = false, isRightPress_ = false;
  vec2 startPoint_{0}, startZoomPoint_{0};
  float gestureStartLength_ = 0;
  float touch_rotate_dis = 0;
  std::optional<float> wheelDistance_;  // target distance of the wheel's zoom
};

}  // namespace Ostra
