#pragma once

#include "camera/CameraMoveLimit.h"
#include "camera/CameraShake.h"
#include "core/Singletons.h"
#include "values/Event.h"

namespace Ostra {

class CameraShots;

// The camera of the scene, reached as CameraMove::Instance(). Fingers move it over the ground, within the limits of the
// scene's template; CameraShots lets it fly. Who decides first what a touch is for (the city, a battle) hands it on to
// OnPressed and OnDrag.
//
// Screen points are in pixels; other points are those of the world.
class CameraMove : public SingleTon<CameraMove> {
public:
  bool CanMove_ByPlayerGuide = true;  // a guide holds the camera: only two fingers move it
  Ref<Camera> TargetCamera;
  Ref<CameraMoveParam> m_param;  // none: the one at ParamPrefabPath
  float m_zoomStep = 0.005f;     // of the distance, for each pixel
  std::string ParamPrefabPath = "CameraPrefab/CameraMoveParam";
  std::string LimitPrefabPath = "CameraPrefab/CameraMoveLimitParam";  // UpdateBattleStage chooses it
  std::string ShakePrefabPath = "CameraPrefab/CameraShake";

  static Global<Event<>> OnBeginMove, OnEndMove;            // it centres on something, or springs back
  static Global<Event<>> OnBeginChangePos, OnEndChangePos;  // whatever moves it
  static Global<Event<>> OnStartMoveToTargetPosition, OnFinishedMoveToTargetPosition;

  void Init(Ref<Object> mapGo);  // for a loaded map

  // --- Fingers and mouse.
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

  // --- The ground below a point of the screen; none beside it. HighLayer: raised ground counts, too.
  std::optional<vec3> GetMapPosition(vec2 screenPos, bool HighLayer) const;
  std::optional<vec3> GetExploreMapPosition(vec2 screenPos, bool HighLayer) const;
  vec3 GetScreenCenter() const { return GetMapPosition(screenCenter_, false).value_or(vec3(0)); }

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
  float ScreenDiagonal() const { return screenDiagonal_; }
  const std::string& GetPrefabPath() const { return ParamPrefabPath; }

  // --- Moves.
  void Move(vec3 offset) { limit_->Move(offset); }
  void ExploreMove(vec3 offset) { Move(offset); }
  void MoveTo(vec2 nextPoint);                                      // the ground under the last point comes here
  void Zoom(float delta) { limit_->ZoomTo(nowDistance_ + delta); }  // from where the touch began
  void ZoomTo(float distance) { limit_->ZoomTo(distance); }
  void ZoomTo(float distance, float time, Callback<> callback);
  void CenterTarget(vec3 target, Callback<> onfinishedAction);
  void CenterTarget(Ref<Object> target) { CenterTarget(target->transform.position(), {}); }
  void CenterTarget(Ref<Object> target, float time);  // stays on it meanwhile
  void CenterTarget(Ref<Object> target, float time, float zoom);
  void CenterExploreTarget(vec3 target, int32_t frame);
  void LastCamera();                                             // takes up from where the camera is
  void ResetToDefaultCamera();                                   // as the scene begins
  float GetDefaultDistance() const { return defaultDistance_; }  // after that
  // On a straight way; see CameraShots.
  void MoveToTargetPosition(
      vec3 target, vec3 targetRot, float speed, bool limitRage, float delay, Callback<> nextAction);
  void SetZooming(bool zooming);
  void SetZoomFocus(vec2 screenPoint) { limit_->SetZoomFocus(screenPoint); }
  void SetLimitZoom(bool) { limit_->SetZooming(false); }

  void RotateCameraAngle(float dis);  // around what it looks at, by how much `dis` has changed since RotateStop
  void RotateStop() { touch_rotate_dis = 0; }
  // These steer a camera that turns by itself when nobody touches it. This one never does.
  void RotateContinue() {}
  void SetRotateCamera(bool) {}
  void ResetRotate() {}

  void PlayShakeScreen(float delayTime, float duration, float off_y);  // 0: as the template has it
  void StopShakeScreen() { cameraShake_->Stop(); }

  void SetCameraSpeed(int32_t speed);  // of shots, and of the game
  int32_t GetCameraSpeed() const { return cameraSpeed_; }
  void SwitchCameraSpeed() { SetCameraSpeed(2 * cameraSpeed_ >= 5 ? 1 : 2 * cameraSpeed_); }

  // --- Which limits hold.
  void UpdateBattleStage();
  void SwitchCamera(const std::string& build);  // by the template's name
  void SwitchBuildCamera(bool build);
  void SwitchCameraSetting();  // the next of the preset places, and at last the normal one
  void ResetCameraSetting();
  void SetPrologue();
  void SetPrologueThird();
  void LoadLimits(const std::string& name);  // for a while: LimitPrefabPath stays
  bool IsChengmenAndAnim() const;            // the battle begins at the gate
  void SetGateCameraPos();                   // looks at it, and doesn't move

  void onEnabled() override;
  void onDisabled() override;
  void onDestroyed() override;
  void onFrame() override;

private:
  Transform& place() const { return TargetCamera->transform(); }
  void handleOnFullMaskChange(bool value);
  void tellBeginMove();
  void tellEndMove();
  std::optional<vec3> groundAt(vec2 screenPos, const char* layer, bool HighLayer) const;

  bool beginTouch(vec2 at);
  void endTouch();
  Routine moveByFrame(vec3 moveOffset, int32_t frameCount, Callback<> onfinishedAction);
  void chek3DCameraPos();
  bool canZoom() const;
  void updateZoom(float delta);
  void updateWheel(float delta);
  void measureScreen();
  void updateFollow(float delta);
  void updateGlide(float delta);

  void loadLimitsAndReturn();
  std::string limitsOfStage() const;

  Ref<Object> scene_;
  Ref<CameraMoveLimit> limit_;
  Ref<CameraShake> cameraShake_;
  Ref<CameraShots> shots_;
  vec2 screenCenter_{0};
  float screenDiagonal_ = 0;

  vec3 cameraFocus_{0};
  float nowDistance_ = 0;  // when the touch began
  float defaultDistance_ = 0;
  bool actionEnable_ = true, isDrag_ = false, isZoom_ = false, isRightPress_ = false;
  vec2 startPoint_{0}, startZoomPoint_{0};
  float gestureStartLength_ = 0;
  float touch_rotate_dis = 0;
  vec3 throw_{0}, glide_{0};            // how fast a finger moves the ground, and how fast it goes on after it
  float lastMoveAge_ = 0;               // seconds since a finger moved it
  std::optional<float> wheelDistance_;  // to which the wheel still brings it

  bool isZooming_ = false, isZoomFocus_ = false;
  float zoomTime_ = 0, zoomMaxTime_ = 0, zoomStart_ = 0, zoomEnd_ = 0;
  Callback<> zoomCallback_;
  bool isMoving_ = false;
  float moveTime_ = 0, moveMaxTime_ = 0;
  Ref<Object> centerTarget_;

  int32_t cameraSpeed_ = 1;
  bool isBuildCamera_ = false;
  int32_t curCameraSettingIndex_ = -1;

  vec3 lastCameraPos{0};
  bool changingCameraPos = false;
  float cameraStopTime = 0;
};

}  // namespace Ostra
