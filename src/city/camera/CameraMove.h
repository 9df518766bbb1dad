#pragma once

#include "camera/CameraFeatureAnim.h"
#include "camera/CameraMoveLimit.h"
#include "camera/CameraShake.h"
#include "core/BezierCurve.h"
#include "core/Singletons.h"
#include "values/Event.h"

namespace Ostra {

// The camera of the scene, reached as CameraMove::Instance(). Fingers move it over the ground, within the limits of the
// scene's template; shots fly it along prepared ways. Who decides first what a touch is for (the city, a battle) hands
// it on to OnPressed and OnDrag.
//
// Screen points are in pixels; other points are those of the world.
class CameraMove : public SingleTon<CameraMove> {
public:
  using FeatureType = CameraFeatureAnim::FeatureType;
  struct FeatureInfo {
    FeatureType type = FeatureType::None;
    float time = 0;
  };
  using BezierPathData = CameraMoveParam::BezierPathData;
  using StartAnimData = CameraMoveParam::StartAnimData;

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
  bool ActionEnable() const { return m_actionEnable; }
  void ActionEnable(bool value);  // whether touches move it
  bool IsDragging() const { return m_isDrag; }
  static vec2 GetInputPos();
  static vec2 GetTouchPos();  // zero when nothing touches

  // --- The ground below a point of the screen; none beside it. HighLayer: raised ground counts, too.
  std::optional<vec3> GetMapPosition(vec2 screenPos, bool HighLayer) const;
  std::optional<vec3> GetExploreMapPosition(vec2 screenPos, bool HighLayer) const;
  vec3 GetScreenCenter() const { return GetMapPosition(m_screenCenter, false).value_or(vec3(0)); }

  // --- Where it is.
  Ref<Camera> GetCamera() const { return TargetCamera; }
  vec3 GetPosition() const { return place().position(); }
  void SetPosition(vec3 pos) { place().setPosition(pos); }
  vec3 GetRotation() const { return place().angles(); }
  void SetRotation(vec3 euler) { place().setAngles(euler); }
  void LookAt(vec3 focus);  // with a level horizon
  void LookAt(vec3 focus, vec3 right);
  vec3 GetCameraFocus() const { return m_cameraMoveLimit->GetCameraFocus(); }
  float GetCameraDistance(bool realtime) const;
  float GetCameraDistanceZoo() const;  // 0 near, 1 far
  float ScreenDiagonal() const { return m_screenDiagonal; }
  const std::string& GetPrefabPath() const { return ParamPrefabPath; }

  // --- Moves.
  void Move(vec3 offset) { m_cameraMoveLimit->Move(offset); }
  void ExploreMove(vec3 offset) { Move(offset); }
  void MoveTo(vec2 nextPoint);  // the ground under the last point comes here
  void Zoom(float delta) { m_cameraMoveLimit->ZoomTo(m_nowDistance + delta); }  // from where the touch began
  void ZoomTo(float distance) { m_cameraMoveLimit->ZoomTo(distance); }
  void ZoomTo(float distance, float time, Callback<> callback);
  void CenterTarget(vec3 target, Callback<> onfinishedAction);
  void CenterTarget(Ref<Object> target) { CenterTarget(target->transform.position(), {}); }
  void CenterTarget(Ref<Object> target, float time);  // stays on it meanwhile
  void CenterTarget(Ref<Object> target, float time, float zoom);
  void CenterExploreTarget(vec3 target, int32_t frame);
  void LastCamera();            // takes up from where the camera is
  void ResetToDefaultCamera();  // as the scene begins
  void SetZooming(bool zooming);
  void SetZoomFocus(vec2 screenPoint) { m_cameraMoveLimit->SetZoomFocus(screenPoint); }
  void SetLimitZoom(bool) { m_cameraMoveLimit->SetZooming(false); }

  void RotateCameraAngle(float dis);  // around what it looks at, by how much `dis` has changed since RotateStop
  void RotateStop() { touch_rotate_dis = 0; }
  // These steer a camera that turns by itself when nobody touches it. This one never does.
  void RotateContinue() {}
  void SetRotateCamera(bool) {}
  void ResetRotate() {}

  void PlayShakeScreen(float delayTime, float duration, float off_y);  // 0: as the template has it
  void StopShakeScreen() { m_cameraShake->Stop(); }

  void SetCameraSpeed(int32_t speed);  // of shots, and of the game
  int32_t GetCameraSpeed() const { return m_cameraSpeed; }
  void SwitchCameraSpeed() { SetCameraSpeed(2 * m_cameraSpeed >= 5 ? 1 : 2 * m_cameraSpeed); }

  // --- Which limits hold.
  void UpdateBattleStage();
  void SwitchCamera(const std::string& build);  // by the template's name
  void SwitchBuildCamera(bool build);
  void SwitchCameraSetting();  // the next of the preset places, and at last the normal one
  void ResetCameraSetting();
  void SetPrologue();
  void SetPrologueThird();

  // --- Flying along ways.
  void PlayBezier(BezierPathData path, Callback<> cb);
  void PlayBezier(int32_t index, Callback<> cb);  // of the opening shot
  void SetBezierPaths(std::vector<CameraMoveParam::BezierPath> paths) { m_bezierPaths = std::move(paths); }
  void SetBezierPath(int32_t index);
  void SetBezierPathToEnd();
  void StartBezierAnim(float time, Callback<> cb);
  void StopBezierAnim() { m_bBezier = false; }
  void SurroundRotateCamera(float angle, float time, Callback<> callback);       // around what it looks at
  void StartSurroundRotateCamera(float angle, float time, Callback<> callback);  // without limits
  void StopSurroundRotateCamera() { m_bSurroundRotating = false; }
  // Angles on the short way: each of `self` that lies more than half a circle below gets a whole one on top.
  static vec3 checkRotation(vec3 self, vec3 other);

  void PrepareOpeningShot();  // goes to where it begins, while the scene is still covered
  // For who switches scenes: false when there is no camera.
  static bool PlayOpeningShot(Callback<> onFinished);
  // The opening shot of a scene. It calls back when it is over, or at once when there is none; a tap skips a part.
  void StartCameraAnim(Callback<> callback);
  void StartCameraAnim(int32_t index, bool rotate);
  void StartCameraAnimEnd();
  void SkipToGateView();
  const StartAnimData* GetStartAnimData() const;
  const StartAnimData* GetAnimByWall(bool is_city, bool is_gate) const;
  bool IsStartAnimEnd() const { return m_startAnimEnd; }
  bool IsChengmenAndAnim() const;  // the battle begins at the gate
  void SetGateCameraPos();

  // Shots of a scene, so many seconds later.
  void SwitchFromOutToGate(float delay);
  void SwitchFromCastleToGate(float delay);
  void SwitchFromCastleToGateBrake(float delay);
  void SwitchFromGateToCastleNoAnim(float delay);
  void SwitchFromSkipToCastle(float delay);
  void SwitchFromGateToCastle(float) {}
  void SwitchShowToCastle(float delay);
  void SwitchShowToOut(float delay);
  void SwitchFromOut2ToOut(Callback<> callback);
  void SwitchSearchToCity(float delay);
  void SwitchSearchToOut(float delay);
  void SwitchIntoMyCity_1(float delay);
  void SwitchIntoMyCity_2(float delay);
  void SwitchIntoMyCity_3(float delay);
  void SwitchIntoBattleCity_1(float delay);
  void SwitchIntoBattleCity_2(float delay);
  void SwitchIntoBattleCity_3(float delay);
  void SwitchGateIntoCity_1(float delay);
  void SwitchGateIntoCity_2(float delay);
  void SwitchGateIntoCity_3(float delay);
  void SwitchFromPrologue1To2(float delay, Callback<> nextAction);
  void SwitchFromPrologue2To2_1(float delay, Callback<> nextAction);
  void SwitchFromPrologue2To3(float delay, Callback<> nextAction);
  void SwitchFromPrologue3To4(float delay, Callback<> nextAction);
  void SwitchFromPrologue3To5(float delay, Callback<> nextAction);
  void SwitchFromPrologue5To3(float delay, Callback<> nextAction);
  void SwitchFromPrologue4ToEnd(float delay, Callback<> nextAction);
  void SwitchFromPrologueOutToIn1(float, Callback<>) {}
  void SwitchFromCityToInternal(float delay, Callback<> nextAction);
  void SwitchFromInternalToCity(float delay, Callback<> nextAction);
  void MoveToTargetPosition(
      vec3 target, vec3 targetRot, float speed, bool limitRage, float delay, Callback<> nextAction);

  // --- Views of one thing, without limits. The camera returns to where it was.
  void PlayFeature(FeatureInfo feature, Ref<Object> target, Callback<> onFinish);
  void PlayFeature(std::vector<FeatureInfo> features, Ref<Object> target, Callback<> onFinish);
  // Runs a motion, which is given its time and whom to call at its end.
  void PlayCamera(const std::function<void(float, Callback<>)>& action, float time, Callback<> callback);

  void onEnabled() override;
  void onDisabled() override;
  void onDestroyed() override;
  void onFrame() override;

private:
  using Path = BezierPathData CameraMoveParam::*;
  using StartAnim = StartAnimData CameraMoveParam::*;

  Transform& place() const { return TargetCamera->transform(); }
  void handleOnFullMaskChange(bool value);
  void tellBeginMove();
  void tellEndMove();
  std::optional<vec3> groundAt(vec2 screenPos, const char* layer, bool HighLayer) const;

  bool beginTouch(vec2 at);
  void beginPinch();
  void endTouch();
  Routine moveByFrame(vec3 moveOffset, int32_t frameCount, Callback<> onfinishedAction);
  void chek3DCameraPos();
  bool canZoom() const;
  void updateZoom(float delta);
  void updateWheel(float delta);
  void measureScreen();
  void updateFollow(float delta);
  void updateGlide(float delta);
  void updateOrbit(float delta);
  void updateBezier(float delta);
  void evaluateBezier(float t);

  void loadLimits(const std::string& path) { m_cameraMoveLimit->InitCamera(path); }
  void loadLimitsAndReturn();
  std::string limitsOfStage() const;

  void later(float delay, Callback<> shot);
  void beginShot();
  BezierPathData fromHere(BezierPathData path) const;
  void flyIn(float delay, Path path, Callback<> prepare, Callback<> atEnd);
  void flyToGate(float delay, Path path, Callback<> prepare, bool isSkipShownLater);
  void show(float delay, Path path);
  void playPrologue(float delay, Path path, const char* limits, Callback<> nextAction);
  void playStartAnim(float delay, StartAnim anim);
  Routine OpenGate();
  void playFeatures(std::vector<FeatureInfo> features, size_t index, Ref<Object> target, Callback<> finish);

  Ref<Object> m_sceneTran;
  Ref<CameraMoveLimit> m_cameraMoveLimit;
  Ref<CameraShake> m_cameraShake;
  Ref<CameraFeatureAnim> m_featureAnim;
  vec2 m_screenCenter{0};
  float m_screenDiagonal = 0;

  vec3 m_cameraFocus{0};
  float m_nowDistance = 0;  // when the touch began
  bool m_actionEnable = true, m_isDrag = false, m_isZoom = false, m_isRightPress = false;
  vec2 m_startPoint{0}, m_startZoomPoint{0};
  float m_gestureStartLength = 0;
  float touch_rotate_dis = 0;
  vec3 throw_{0}, glide_{0};            // how fast a finger moves the ground, and how fast it goes on after it
  float lastMoveAge_ = 0;               // seconds since a finger moved it
  std::optional<float> wheelDistance_;  // to which the wheel still brings it

  bool m_bZooming = false, m_bZoomFocus = false;
  float m_zoomTime = 0, m_zoomMaxTime = 0, m_zoomStart = 0, m_zoomEnd = 0;
  Callback<> m_zoomCallback;
  bool m_bMoving = false;
  float m_moveTime = 0, m_moveMaxTime = 0;
  Ref<Object> m_centerTarget;

  bool m_bSurroundRotating = false, m_bBezier = false;
  float m_rotateTime = 0, m_rotateMaxTime = 0, m_rotateAngle = 0;
  vec3 m_rotateFocus{0}, m_rotatePos{0};
  Callback<> m_rotateCallback;
  std::vector<CameraMoveParam::BezierPath> m_bezierPaths;
  int32_t m_bezierIndex = 0;
  ostra_util::BezierCurve4 m_bezier4;
  int32_t m_cameraSpeed = 1;

  bool m_startAnimEnd = false, m_startAnimPlaying = false;
  const StartAnimData* m_startAnimData = nullptr;
  int32_t m_startCameraIndex = 0;
  Callback<> m_startCameraAnimCallback;
  RoutineHandle m_openGateCoroutine;

  bool m_featureAnimPlaying = false;
  bool m_bBuildCamera = false;
  int32_t m_curCameraSettingIndex = -1;

  vec3 lastCameraPos{0};
  bool changingCameraPos = false;
  float cameraStopTime = 0;
};

}  // namespace Ostra
