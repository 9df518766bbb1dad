#pragma once

#include <optional>
#include <string>

#include "camera/CameraTemplates.h"
#include "objects/Camera.h"

namespace Ostra {

// Limits the distance of the camera and the ground that the player can see. If ZoomSpring is true, a zoom can exceed
// the limits a little, and the camera then springs back. Camera flights ignore the limits. The allowed area of the
// ground depends on the distance of the camera.
//
// Most calculations use coordinates as the viewer sees them: x is to the right, and z towards the viewer.
class CameraMoveLimit : public Component {
public:
  // Values from the template. Camera flights switch some of these values off for a while.
  bool CanMove = false, LimitRange = false, ZoomFocus = false, ZoomSpring = false, RotateX = false, RotateY = false;
  Callback<> OnAutoZoomStart, OnAutoZoomEnd;  // called when the camera starts to spring back, and when this ends
  std::string MapLayerName = "Map";           // layer of the ground

  void SetCamera(Ref<Camera> camera) { camera_ = camera; }
  void SetScene(Ref<Object> scene) { scene_ = scene; }
  // Loads the limits from this template, and moves the camera to the template's start position.
  void InitCamera(const std::string& prefabPath);
  const std::string& PrefabPath() const { return prefabPath_; }

  void Move(vec3 offset);
  void Zoom(float delta);  // above 0: moves the camera away from the ground
  void ZoomTo(float distance) { Zoom(distance - distance_); }
  void SetZooming(bool state) { isSpringing_ = state; }  // false: the camera no longer springs back
  // Call it when the player begins to zoom; the camera doesn't spring back until OnZoomEnd.
  void OnZoomStart() { isZooming_ = true; }
  void OnZoomEnd() { isZooming_ = false; }

  float GetCameraNear() const { return param_->CameraNear; }
  float GetCameraFar() const { return param_->CameraFar; }
  vec3 GetCameraFocus() const;  // returns the ground in the middle of the view; (0, 0, 0): there is no ground
  void SetCameraFocus(vec3 focus);
  // Returns the distance between the camera and the last known focus. `realtime` false: the distance when this focus
  // was set.
  float GetCameraDistance(bool realtime) const;
  vec3 GetCameraPosition() const { return cameraTransform().localPosition(); }
  vec3 GetCameraRotation() const { return cameraTransform().localAngles(); }
  const Hexagon& GetWorldMinRange() const { return nearRange_; }
  const Hexagon& GetWorldMaxRange() const { return farRange_; }
  vec3 GetScaneUp() const { return up_; }
  vec3 GetSceneRight() const { return right_; }
  vec3 GetSceneForward() const { return forward_; }

  // Turns the camera around its focus, by at most 45 degrees to each side. If ground outside the allowed area would
  // become visible, doesn't turn it.
  void TouchRotateCameraAngle(float dis);

  // Returns whether ground outside the allowed area is visible. After a zoom beyond the limits, returns false until the
  // camera has sprung back.
  bool CheckLimitRange() const;
  const Hexagon& sceneRect() const { return allowed_; }
  Hexagon screenRect() const;  // returns the visible ground; x is to the right, and z towards the viewer

  void onFrame() override;

private:
  Transform& cameraTransform() const { return camera_->transform(); }
  void LoadCameraParam(const std::string& prefabPath);
  void GenerateSceneMatrix();
  void SetCameraPosition(vec3 position);
  void UpdateCameraRotation(vec3 angles);
  bool RotateCamera();
  void UpdateLimitRange();
  Hexagon rangeAt(float distance) const;  // allowed area at this distance, in world coordinates
  void updateRange(float distance) { allowed_ = toScene(rangeAt(distance)); }
  vec3 wayBack() const;
  void moveIntoRange();
  Hexagon toScene(const Hexagon& area) const;
  float limitedDistance(float target);
  void applyFarLimit();
  vec3 GetCurZoomMoveTopPos(float distance) const;
  std::optional<float> sideBorder(
      const Hexagon& seen, vec3 Hexagon::*middle, vec3 Hexagon::*top, vec3 Hexagon::*bottom) const;
  std::optional<float> depthBorder(const Hexagon& seen, vec3 Hexagon::*left, vec3 Hexagon::*right) const;
  std::optional<vec3> groundHit(const Ray& ray) const;

  Ref<Camera> camera_;
  Ref<Object> scene_;
  Ref<CameraMoveLimitParam> param_;
  std::string prefabPath_;

  vec3 up_{0, 1, 0}, right_{1, 0, 0}, forward_{0, 0, 1};
  glm::mat3 toScene_{1}, toWorld_{1};
  vec3 focus_{0};
  float distance_ = 0;
  // If `RotateY` is true, the camera turns a little towards the point `turnTarget_`. `turnForward_` is the camera's
  // direction without this turn.
  vec3 turnTarget_{0}, turnForward_{0, 0, 1};

  Hexagon nearRange_, farRange_;  // allowed areas at the near and at the far distance, in world coordinates
  Hexagon allowed_;               // allowed area at the current distance; x is to the right, and z towards the viewer
  // Corners of the visible ground, relative to the camera. The x-axis is to the right, and the z-axis towards the
  // viewer.
  Hexagon visibleOffsets_;
  bool isZooming_ = false, isSpringing_ = false, isSpringingBack_ = false;
};

}  // namespace Ostra
