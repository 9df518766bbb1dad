#pragma once

#include "camera/CameraGestures.h"
#include "camera/CameraShake.h"
#include "core/Singletons.h"
#include "values/Event.h"

namespace Ostra {

class CameraShots;

// The camera of the scene, reached as CameraMove::Instance(). Fingers move it over the ground, see CameraGestures,
// within the limits of the scene's template; CameraShots lets it fly. What can be asked of it at any time is in
// CameraView.
//
// Screen points are in pixels; other points are those of the world.
class CameraMove : public SingleTon<CameraMove>, public CameraGestures {
public:
  std::string ParamPrefabPath = "CameraPrefab/CameraMoveParam";       // of m_param, if there is none
  std::string LimitPrefabPath = "CameraPrefab/CameraMoveLimitParam";  // UpdateBattleStage chooses it
  std::string ShakePrefabPath = "CameraPrefab/CameraShake";

  static Global<Event<>> OnBeginMove, OnEndMove;            // it centres on something, or springs back
  static Global<Event<>> OnBeginChangePos, OnEndChangePos;  // whatever moves it
  static Global<Event<>> OnStartMoveToTargetPosition, OnFinishedMoveToTargetPosition;

  void Init(Ref<Object> mapGo);  // for a loaded map
  const std::string& GetPrefabPath() const { return ParamPrefabPath; }

  // --- Moves that take their time.
  using CameraView::ZoomTo;
  void ZoomTo(float distance, float time, Callback<> callback);
  void CenterTarget(vec3 target, Callback<> onfinishedAction);
  void CenterTarget(Ref<Object> target) { CenterTarget(target->transform.position(), {}); }
  void CenterTarget(Ref<Object> target, float time);  // stays on it meanwhile
  void CenterTarget(Ref<Object> target, float time, float zoom);
  void CenterExploreTarget(vec3 target, int32_t frame);
  // On a straight way; see CameraShots.
  void MoveToTargetPosition(
      vec3 target, vec3 targetRot, float speed, bool limitRage, float delay, Callback<> nextAction);

  void PlayShakeScreen(float delayTime, float duration, float off_y);  // 0: as the template has it
  void StopShakeScreen() { cameraShake_->Stop(); }

  void SetCameraSpeed(int32_t speed);  // of shots, and of the game
  int32_t GetCameraSpeed() const { return cameraSpeed_; }
  void SwitchCameraSpeed() { SetCameraSpeed(2 * cameraSpeed_ >= 5 ? 1 : 2 * cameraSpeed_); }

  // --- Which limits hold.
  void UpdateBattleStage();
  void ResetToDefaultCamera();                                   // as the scene begins
  float GetDefaultDistance() const { return defaultDistance_; }  // after that
  void SwitchCamera(const std::string& build);                   // by the template's name
  void SwitchBuildCamera(bool build);
  void SwitchCameraSetting();  // the next of the preset places, and at last the normal one
  void ResetCameraSetting();
  bool IsAtPreset() const { return curCameraSettingIndex_ >= 0; }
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
  void handleOnFullMaskChange(bool value);
  void tellBeginMove();
  void tellEndMove();
  void chek3DCameraPos();

  Routine moveByFrame(vec3 moveOffset, int32_t frameCount, Callback<> onfinishedAction);
  void updateZoom(float delta);
  void updateFollow(float delta);

  void loadLimitsAndReturn();
  std::string limitsOfStage() const;

  Ref<CameraShake> cameraShake_;
  Ref<CameraShots> shots_;
  float defaultDistance_ = 0;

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
