#pragma once

#include "camera/CameraMoveLimit.h"

namespace Ostra {

// Where the camera of the scene is, what it sees of the ground, and how it goes elsewhere at once, within its limits.
class CameraView {
public:
  Ref<Camera> TargetCamera;
  Ref<CameraMoveParam> m_param;  // how it moves

  // --- The ground below a point of the screen; none beside it. HighLayer: raised ground counts, too.
  std::optional<vec3> GetMapPosition(vec2 screenPos, bool HighLayer) const;
  std::optional<vec3> GetExploreMapPosition(vec2 screenPos, bool HighLayer) const;
  vec3 GetScreenCenter() const { return GetMapPosition(screenCenter_, false).value_or(vec3(0)); }
  float ScreenDiagonal() const { return screenDiagonal_; }

  // --- Where it is.
  Ref<Camera> GetCamera() const { return TargetCamera; }
  vec3 GetPosition() const { return place().position(); }
  void SetPosition(vec3 pos) { place().setPosition(pos); }
  vec3 GetRotation() const { return place().angles(); }
  void SetRotation(vec3 euler) { place().setAngles(euler); }
  void LookAt(vec3 focus);  // with a level horizon
  void LookAt(vec3 focus, vec3 right);
  vec3 GetCameraFocus() const { return limit_->GetCameraFocus(); }
  float GetCameraDistance(bool realtime) const;
  float GetCameraDistanceZoo() const;  // 0 near, 1 far

  // --- Moves it at once.
  void Move(vec3 offset) { limit_->Move(offset); }
  void ExploreMove(vec3 offset) { Move(offset); }
  void Zoom(float delta) { limit_->ZoomTo(nowDistance_ + delta); }  // from where it was taken up
  void ZoomTo(float distance) { limit_->ZoomTo(distance); }
  void SetLimitZoom(bool) { limit_->SetZooming(false); }
  void LastCamera();     // takes up from where the camera is
  void Shift(vec3 way);  // the limits tilt it at once: else the first touch would

protected:
  Transform& place() const { return TargetCamera->transform(); }
  void measureScreen();

  Ref<CameraMoveLimit> limit_;
  vec2 screenCenter_{0};
  float nowDistance_ = 0;  // when it was taken up

private:
  std::optional<vec3> groundAt(vec2 screenPos, const char* layer, bool HighLayer) const;

  float screenDiagonal_ = 0;
};

}  // namespace Ostra
