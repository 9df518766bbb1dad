#pragma once

#include <optional>
#include <string>

#include "camera/CameraTemplates.h"
#include "objects/Camera.h"

namespace Ostra {

// Where the camera may go. It keeps what the screen shows of the ground inside an area, which depends on how near the
// camera is; tilts and turns it on the way; and lets it go a little beyond near and far, and back.
//
// The scene's own frame serves for all this: x is to the right, and z towards the viewer.
class CameraMoveLimit : public Component {
public:
  // From the template. CameraMove switches some off for a while.
  bool CanMove = false, LimitRange = false, ZoomFocus = false, ZoomSpring = false, RotateX = false, RotateY = false;
  Callback<> OnAutoZoomStart, OnAutoZoomEnd;  // it springs back
  std::string MapLayerName = "Map";           // of the ground

  void SetCamera(Ref<Camera> camera) { camera_ = camera; }
  void SetScene(Ref<Object> scene) { scene_ = scene; }
  void InitCamera(const std::string& prefabPath);  // takes the limits and the first place from this template
  const std::string& PrefabPath() const { return prefabPath_; }

  void Move(vec3 offset);
  void Zoom(float delta);  // above 0: away
  void ZoomTo(float distance) { Zoom(distance - distance_); }
  void SetZooming(bool state) { isSpringing_ = state; }
  void OnZoomStart() { isZooming_ = true; }  // a finger holds it
  void OnZoomEnd() { isZooming_ = false; }

  float GetCameraNear() const { return param_->CameraNear; }
  float GetCameraFar() const { return param_->CameraFar; }
  vec3 GetCameraFocus() const;  // the ground in the middle of the view; zero when there is none
  void SetCameraFocus(vec3 focus);
  float GetCameraDistance(bool realtime) const;
  vec3 GetCameraPosition() const { return place().localPosition(); }
  vec3 GetCameraRotation() const { return place().localAngles(); }
  const Hexagon& GetWorldMinRange() const { return nearRange_; }
  const Hexagon& GetWorldMaxRange() const { return farRange_; }
  vec3 GetScaneUp() const { return up_; }
  vec3 GetSceneRight() const { return right_; }
  vec3 GetSceneForward() const { return forward_; }

  void TouchRotateCameraAngle(float dis);

  bool CheckLimitRange(bool only_check);  // whether something outside was to be seen, which it mends
  const Hexagon& sceneRect() const { return allowed_; }
  Hexagon screenRect() const;  // what is seen now

  void onFrame() override;

private:
  Transform& place() const { return camera_->transform(); }
  void LoadCameraParam(const std::string& prefabPath);
  void GenerateSceneMatrix();
  void SetCameraPosition(vec3 position);
  void UpdateCameraRotation(vec3 angles);
  bool RotateCamera();
  void UpdateLimitRange();
  Hexagon rangeAt(float distance) const;  // of the world
  void updateRange(float distance) { allowed_ = toScene(rangeAt(distance)); }
  Hexagon toScene(const Hexagon& area) const;
  float limitedDistance(float target);
  void lookFromFar();
  vec3 GetCurZoomMoveTopPos(float distance) const;
  std::optional<float> sideBorder(
      const Hexagon& seen, vec3 Hexagon::*middle, vec3 Hexagon::*top, vec3 Hexagon::*bottom) const;
  std::optional<float> depthBorder(const Hexagon& seen, vec3 Hexagon::*left, vec3 Hexagon::*right) const;
  std::optional<vec3> hit(const Ray& ray) const;

  Ref<Camera> camera_;
  Ref<Object> scene_;
  Ref<CameraMoveLimitParam> param_;
  std::string prefabPath_;

  vec3 up_{0, 1, 0}, right_{1, 0, 0}, forward_{0, 0, 1};
  glm::mat3 toScene_{1}, toWorld_{1};
  vec3 focus_{0};
  float distance_ = 0;
  vec3 turnTarget_{0}, turnForward_{0, 0, 1};  // what it turns towards as it goes aside

  Hexagon nearRange_, farRange_;  // of the world
  Hexagon allowed_;               // at the present distance, in the scene's frame
  Hexagon offsets_;               // from the camera to what it sees, in the scene's frame: the same while it only moves
  bool isZooming_ = false, isSpringing_ = false, isSpringingBack_ = false;
};

}  // namespace Ostra
