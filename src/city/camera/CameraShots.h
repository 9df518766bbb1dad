#pragma once

#include "camera/CameraFeatureAnim.h"
#include "camera/CameraTemplates.h"
#include "core/BezierCurve.h"
#include "core/Singletons.h"

namespace Ostra {

class CameraMove;
class CameraMoveLimit;

// Plays camera flights, such as the opening shot of a scene or a turn around the middle of the view. The paths are data
// in the template CameraMoveParam. CameraMove adds this component.
class CameraShots : public SingleTon<CameraShots> {
public:
  using FeatureType = CameraFeatureAnim::FeatureType;
  struct FeatureInfo {
    FeatureType type = FeatureType::None;
    float time = 0;
  };
  using BezierPathData = CameraMoveParam::BezierPathData;
  using StartAnimData = CameraMoveParam::StartAnimData;

  void Init(CameraMove& camera);

  // --- The opening shot of a scene. Call PrepareScene while the loading screen still covers the scene, and
  // PlayOpeningShot afterwards.
  static void PrepareScene(bool hasShot);              // false: places the camera without preparing an opening shot
  static bool PlayOpeningShot(Callback<> onFinished);  // returns false if there is no camera
  // Plays the opening shot, and then calls `callback`. If the scene has no opening shot, calls `callback` immediately.
  void StartCameraAnim(Callback<> callback);
  void StartCameraAnim(int32_t index, bool rotate);
  void StartCameraAnimEnd();
  void SkipPart();  // if the opening shot plays, skips to its next part
  void SkipToGateView();
  const StartAnimData* GetStartAnimData() const;  // null: the scene has no opening shot
  enum class CityShot { OwnCity, FromGate, AttackedCity };
  // Returns the opening shot for the number of unlocked terraces. FromGate is the flight from the gate into an attacked
  // city. Null: no terrace is unlocked.
  const StartAnimData* GetAnimByWall(CityShot shot) const;
  bool IsStartAnimEnd() const { return startAnimEnd_; }

  // --- Flights between the parts of a scene; `delay` is in seconds. Flights that only scripts use are listed by name
  // at the end of the .cpp.
  void SwitchFromOutToGate(float delay);
  void SwitchFromCastleToGate(float delay);
  void SwitchFromCastleToGateBrake(float delay);
  void SwitchFromGateToCastleNoAnim(float delay);
  void SwitchFromGateToCastle(float) {}                         // does nothing
  void SwitchFromPrologueOutToIn1(float, const Callback<>&) {}  // does nothing
  void SwitchFromSkipToCastle(float delay);
  void SwitchFromOut2ToOut(Callback<> callback);
  void SwitchFromCityToInternal(float delay, Callback<> nextAction);
  void SwitchFromInternalToCity(float delay, Callback<> nextAction);
  void MoveToTargetPosition(
      vec3 target, vec3 targetRot, float speed, bool limitRage, float delay, Callback<> nextAction);

  // --- Flights along a path.
  void PlayBezier(BezierPathData path, Callback<> cb);
  void PlayBezier(int32_t index, Callback<> cb);  // plays one part of the opening shot
  void SetBezierPaths(std::vector<CameraMoveParam::BezierPath> paths) { bezierPaths_ = std::move(paths); }
  void SetBezierPath(int32_t index);
  void SetBezierPathToEnd();                        // moves the camera to the end of the last path
  void StartBezierAnim(float time, Callback<> cb);  // ignores `time`, because each path has its own time
  void StopBezierAnim() { isOnCurve_ = false; }
  bool IsFlying() const { return isOnCurve_; }
  // Returns `self` with 360 degrees added to some angles, so that the camera takes the shorter turn between `self` and
  // `other`.
  static vec3 checkRotation(vec3 self, vec3 other);

  // --- Turns around the focus.
  void SurroundRotateCamera(float angle, float time, Callback<> callback);
  // Like SurroundRotateCamera, but switches the limits of the camera off until the turn ends.
  void StartSurroundRotateCamera(float angle, float time, Callback<> callback);
  void StopSurroundRotateCamera() { isSurroundRotating_ = false; }

  // A flight that begins straight above the scene and ends at the start position of the camera. Call
  // UpdateVirticalRotateCamera in each frame.
  void InitVerticalRotateCamera();
  void VerticalRotateCamera(float time, Callback<> callback);
  void UpdateVirticalRotateCamera(float delta);

  // --- Views of one object, without limits. Afterwards the camera returns to its previous position.
  void PlayFeature(FeatureInfo feature, Ref<Object> target, Callback<> onFinish);
  void PlayFeature(std::vector<FeatureInfo> features, Ref<Object> target, Callback<> onFinish);
  // Lets `action` move the camera anywhere, even outside the allowed area. `action` must call its second argument when
  // the movement is finished.
  void PlayCamera(const std::function<void(float, Callback<>)>& action, float time, Callback<> callback);

  void onFrame() override;

private:
  friend struct CameraShotsMembers;
  using Path = BezierPathData CameraMoveParam::*;
  using StartAnim = StartAnimData CameraMoveParam::*;

  const CameraMoveParam& param() const;
  void updateOrbit(float delta);
  void turnAround(vec3 center, float angle);
  void updateBezier(float delta);
  void evaluateBezier(float t);
  void prepare(bool hasShot);
  Routine OpenGate();

  void callAfter(float delay, Callback<> shot);
  void beginShot();
  BezierPathData startingAtCamera(BezierPathData path) const;
  void flyToGate(float delay, Path path, Callback<> prepare, bool isSkipShownLater);
  template <Path path>
  void playPath(float delay);
  template <StartAnim anim>
  void playOpening(float delay);
  template <Path path, const char* limits>
  void playPrologue(float delay, Callback<> nextAction);
  void playFeatures(std::vector<FeatureInfo> features, size_t index, Ref<Object> target, Callback<> finish);

  Ref<CameraMove> camera_;
  Ref<CameraMoveLimit> limit_;
  Ref<CameraFeatureAnim> featureAnim_;

  bool isSurroundRotating_ = false, isTurningUp_ = false, isOnCurve_ = false;
  float rotateTime_ = 0, rotateMaxTime_ = 0, rotateAngle_ = 0;
  vec3 rotateFocus_{0}, rotatePos_{0};
  // For VerticalRotateCamera: axis of the turn, and the point that the camera looks at in the end.
  vec3 rotateAxis_{0}, rotateTarget_{0};
  Callback<> rotateCallback_;
  std::vector<CameraMoveParam::BezierPath> bezierPaths_;
  int32_t bezierIndex_ = 0;
  ostra_util::BezierCurve4 bezier4_;

  bool startAnimEnd_ = false, startAnimPlaying_ = false;
  const StartAnimData* startAnimData_ = nullptr;
  int32_t startCameraIndex_ = 0;
  Callback<> startCameraAnimCallback_;
  RoutineHandle openGateCoroutine_;

  bool featureAnimPlaying_ = false;
};

}  // namespace Ostra
