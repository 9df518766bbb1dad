#pragma once

#include "camera/CameraFeatureAnim.h"
#include "camera/CameraTemplates.h"
#include "core/BezierCurve.h"
#include "core/Singletons.h"

namespace Ostra {

class CameraMove;
class CameraMoveLimit;

// Where the camera of the scene flies by itself: when a scene opens, from one part of it to another, and around things.
// The ways are data, in the template CameraMoveParam. CameraMove brings this along.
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

  // --- The opening shot of a scene. Who switches scenes prepares it while the scene is covered, and plays it then.
  static void PrepareScene(bool hasShot);              // else the camera only takes its place
  static bool PlayOpeningShot(Callback<> onFinished);  // false when there is no camera
  // Calls back when it is over, or at once when there is none; a tap skips a part.
  void StartCameraAnim(Callback<> callback);
  void StartCameraAnim(int32_t index, bool rotate);
  void StartCameraAnimEnd();
  void SkipPart();
  void SkipToGateView();
  const StartAnimData* GetStartAnimData() const;  // none: the scene has no shot
  const StartAnimData* GetAnimByWall(bool is_city, bool is_gate) const;
  bool IsStartAnimEnd() const { return startAnimEnd_; }

  // --- From one part of a scene to another, so many seconds later. Those that only scripts ask for are listed with the
  // names at the end of the .cpp.
  void SwitchFromOutToGate(float delay);
  void SwitchFromCastleToGate(float delay);
  void SwitchFromCastleToGateBrake(float delay);
  void SwitchFromGateToCastleNoAnim(float delay);
  void SwitchFromSkipToCastle(float delay);
  void SwitchFromOut2ToOut(Callback<> callback);
  void SwitchFromCityToInternal(float delay, Callback<> nextAction);
  void SwitchFromInternalToCity(float delay, Callback<> nextAction);
  void MoveToTargetPosition(
      vec3 target, vec3 targetRot, float speed, bool limitRage, float delay, Callback<> nextAction);

  // --- Along a way.
  void PlayBezier(BezierPathData path, Callback<> cb);
  void PlayBezier(int32_t index, Callback<> cb);  // of the opening shot
  void SetBezierPaths(std::vector<CameraMoveParam::BezierPath> paths) { bezierPaths_ = std::move(paths); }
  void SetBezierPath(int32_t index);
  void SetBezierPathToEnd();
  void StartBezierAnim(float time, Callback<> cb);
  void StopBezierAnim() { isOnCurve_ = false; }
  bool IsFlying() const { return isOnCurve_; }
  // Angles on the short way: each of `self` that lies more than half a circle below gets a whole one on top.
  static vec3 checkRotation(vec3 self, vec3 other);

  // --- Around what it looks at.
  void SurroundRotateCamera(float angle, float time, Callback<> callback);
  void StartSurroundRotateCamera(float angle, float time, Callback<> callback);  // without limits
  void StopSurroundRotateCamera() { isSurroundRotating_ = false; }

  // --- From straight above the scene down to where it looked. Who lets it turn calls Update in each frame.
  void InitVerticalRotateCamera();
  void VerticalRotateCamera(float time, Callback<> callback);
  void UpdateVirticalRotateCamera(float delta);

  // --- Views of one thing, without limits. The camera returns to where it was.
  void PlayFeature(FeatureInfo feature, Ref<Object> target, Callback<> onFinish);
  void PlayFeature(std::vector<FeatureInfo> features, Ref<Object> target, Callback<> onFinish);
  // Runs a motion, which is given its time and whom to call at its end.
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

  void later(float delay, Callback<> shot);
  void beginShot();
  BezierPathData fromHere(BezierPathData path) const;
  void lookAtTown();
  void flyToGate(float delay, Path path, Callback<> prepare, bool isSkipShownLater);
  template <Path path>
  void show(float delay);
  template <StartAnim anim>
  void open(float delay);
  template <Path path, const char* limits>
  void tell(float delay, Callback<> nextAction);
  void playFeatures(std::vector<FeatureInfo> features, size_t index, Ref<Object> target, Callback<> finish);

  Ref<CameraMove> camera_;
  Ref<CameraMoveLimit> limit_;
  Ref<CameraFeatureAnim> featureAnim_;

  bool isSurroundRotating_ = false, isTurningUp_ = false, isOnCurve_ = false;
  float rotateTime_ = 0, rotateMaxTime_ = 0, rotateAngle_ = 0;
  vec3 rotateFocus_{0}, rotatePos_{0};
  vec3 rotateAxis_{0}, rotateTarget_{0};  // of the turn from above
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
