#pragma once

#include "camera/CameraMoveLimit.h"

namespace Ostra {

// Moves the camera within the limits of the scene. Also finds the ground at a point of the screen.
class BoundedCamera {
public:
  Ref<Camera> TargetCamera;
  Ref<CameraMoveParam> m_param;  // settings for movements and flights

  // --- The ground at a point of the screen. None: there is no ground at this point. HighLayer: includes raised ground.
  std::optional<vec3> GetMapPosition(vec2 screenPos, bool HighLayer) const;
  std::optional<vec3> GetExploreMapPosition(vec2 screenPos, bool HighLayer) const;
  vec3 GetScreenCenter() const { return GetMapPosition(screenCenter_, false).value_or(vec3(0)); }
  float ScreenDiagonal() const { return screenDiagonal_; }

  // --- Position and direction.
  Ref<Camera> GetCamera() const { return TargetCamera; }
  vec3 GetPosition() const { return cameraTransform().position(); }
  void SetPosition(vec3 pos) { cameraTransform().setPosition(pos); }
  vec3 GetRotation() const { return cameraTransform().angles(); }
  void SetRotation(vec3 euler) { cameraTransform().setAngles(euler); }
  void LookAt(vec3 focus);  // keeps the horizon level
  void LookAt(vec3 focus, vec3 right);
  vec3 GetCameraFocus() const { return limit_->GetCameraFocus(); }
  float GetCameraDistance(bool realtime) const;
  float GetCameraDistanceZoo() const;  // returns 0 at the nearest distance, 1 at the farthest distance

  // --- Immediate moves.
  void Move(vec3 offset) { limit_->Move(offset); }
  void ExploreMove(vec3 offset) { Move(offset); }
  // Moves the camera `delta` further away from the ground. Call LastCamera first: it measures the current distance.
  void Zoom(float delta) { limit_->ZoomTo(nowDistance_ + delta); }
  void ZoomTo(float distance) { limit_->ZoomTo(distance); }
  void SetLimitZoom(bool) { limit_->SetZooming(false); }  // stops springing back after a zoom; ignores its argument
  void LastCamera();                                      // measures the distance from the camera to the ground
  // Moves the camera by `way`, and keeps the camera within its limits.
  void Shift(vec3 way);

protected:
  Transform& cameraTransform() const { return TargetCamera->transform(); }
  void measureScreen();

  Ref<CameraMoveLimit> limit_;
  vec2 screenCenter_{0};
  float nowDistance_ = 0;  // last measured distance between the camera and the ground

private:
  std::optional<vec3> groundAt(vec2 screenPos, const char* layer, bool HighLayer) const;

  float screenDiagonal_ = 0;
};

}  // namespace Ostra
