#pragma once

#include "camera/BoundedCamera.h"

namespace Ostra {

// Moves the camera by touches and the mouse. When the player drags, the ground follows the finger. Two fingers, the
// wheel and a drag with the right button zoom. The city and the battle decide first whether a touch is meant for the
// camera. If so, they pass it to OnPressed and OnDrag.
class CameraGestures : public BoundedCamera {
public:
  // False: a tutorial controls the camera, and the player can zoom only with two fingers.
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
  void ActionEnable(bool value);  // false: ignores touches
  bool IsDragging() const { return isDrag_; }
  static vec2 GetInputPos();
  static vec2 GetTouchPos();  // (0, 0): nothing touches the screen

  void MoveTo(vec2 nextPoint);  // moves the ground from the previous touch point to this one
  void SetZooming(bool zooming);
  // Turns the camera around its focus while a finger moves. `dis` is the distance that the finger has moved since the
  // start of the touch. Call RotateStop at the end of the touch.
  void RotateCameraAngle(float dis);
  void RotateStop() { touch_rotate_dis = 0; }
  // For a camera that turns by itself while the player doesn't touch it. This camera never does that, so these
  // functions do nothing.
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
  vec3 dragSpeed_{0}, glideSpeed_{0};   // speed of the ground while a finger moves it; speed after the finger is lifted
  float timeSinceMove_ = 0;             // seconds since a finger moved the ground
  std::optional<float> wheelDistance_;  // target distance of the wheel's zoom
};

}  // namespace Ostra
