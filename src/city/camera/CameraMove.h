#pragma once

#include "camera/CameraGestures.h"
#include "camera/CameraShake.h"
#include "core/Singletons.h"
#include "world/Event.h"

namespace Ostra {

class CameraShots;

// The camera of the scene, available as CameraMove::Instance(). CameraGestures handles touches, and CameraShots plays
// camera flights.
//
// Screen points are in pixels. All other points are world coordinates.
class CameraMove : public SingleTon<CameraMove>, public CameraGestures {
public:
  std::string ParamPrefabPath = "CameraPrefab/CameraMoveParam";  // template that is loaded if m_param is null
  // Template with the limits; UpdateBattleStage and SwitchCamera choose it.
  std::string LimitPrefabPath = "CameraPrefab/CameraMoveLimitParam";
  std::string ShakePrefabPath = "CameraPrefab/CameraShake";

  // Raised at the beginning and at the end of two movements: CenterTarget without a time, and springing back after a
  // zoom. CenterExploreTarget raises only OnEndMove.
  static Global<Event<>> OnBeginMove, OnEndMove;
  // Raised when the camera has begun to move noticeably for any reason, and when it has rested for a while.
  static Global<Event<>> OnBeginChangePos, OnEndChangePos;
  static Global<Event<>> OnStartMoveToTargetPosition, OnFinishedMoveToTargetPosition;

  void Init(Ref<Object> mapGo);  // call it after the map is loaded
  void OnPressed(bool isDown);   // false: also skips a part of the opening shot
  const std::string& GetPrefabPath() const { return ParamPrefabPath; }

  // --- Moves that take some time.
  using BoundedCamera::ZoomTo;
  void ZoomTo(float distance, float time, Callback<> callback);
  void CenterTarget(vec3 target, Callback<> onfinishedAction);
  void CenterTarget(Ref<Object> target) { CenterTarget(target->transform.position(), {}); }
  void CenterTarget(Ref<Object> target, float time);  // follows the target and reaches it after `time` seconds
  void CenterTarget(Ref<Object> target, float time, float zoom);  // ignores `zoom`
  // Moves the camera to the target in this number of frames. 0: doesn't move it.
  void CenterExploreTarget(vec3 target, int32_t frame);
  // Moves the camera in a straight line to `target`, and turns it to the rotation `targetRot`.
  void MoveToTargetPosition(
      vec3 target, vec3 targetRot, float speed, bool limitRage, float delay, Callback<> nextAction);

  // If `duration` or `off_y` is 0, uses the value from the template.
  void PlayShakeScreen(float delayTime, float duration, float off_y);
  void StopShakeScreen() { cameraShake_->Stop(); }

  void SetCameraSpeed(int32_t speed);  // sets the speed of camera flights and of the game; 1: normal speed
  int32_t GetCameraSpeed() const { return cameraSpeed_; }
  // Doubles the speed; after 4, returns to 1.
  void SwitchCameraSpeed() { SetCameraSpeed(2 * cameraSpeed_ >= 5 ? 1 : 2 * cameraSpeed_); }

  // --- Limits.
  // Chooses and loads the limits for the current scene. Also moves the camera to its start position, or to the gate if
  // a battle begins there.
  void UpdateBattleStage();
  void ChooseCityLimits();  // sets LimitPrefabPath for the unlocked terraces of the city, without loading the template
  void ResetToDefaultCamera();                                   // returns to the start position of LimitPrefabPath
  float GetDefaultDistance() const { return defaultDistance_; }  // distance after ResetToDefaultCamera
  // Loads the camera limits from the template `build`, and zooms to the distance for placing buildings.
  void SwitchCamera(const std::string& build);
  // If `build` has changed since the last call, loads the camera limits for placing buildings. The client passes only
  // false, so nothing happens.
  void SwitchBuildCamera(bool build);
  void SwitchCameraSetting();  // moves to the next preset position; after the last preset, returns to the normal camera
  void ResetCameraSetting();
  bool IsAtPreset() const { return curCameraSettingIndex_ >= 0; }
  // These two functions load the camera limits for a part of the prologue, and let the player move the camera again.
  // SetPrologue is for part 2. SetPrologueThird is for part 4, in spite of its name; it also sets
  // BattleScene::EnableEvent to false.
  void SetPrologue();
  void SetPrologueThird();
  void LoadLimits(const std::string& name);  // loads limits without changing LimitPrefabPath
  bool IsChengmenAndAnim() const;            // true: the scene has an intact gate, and the attackers don't bypass it
  // Shows the gate at the start of a battle, and ignores touches. If no gate can be shown, tells the battle that the
  // gate is broken.
  void SetGateCameraPos();

  void onEnabled() override;
  void onDisabled() override;
  void onDestroyed() override;
  void onFrame() override;

private:
  void handleOnFullMaskChange(bool value);
  void raiseBeginMove();
  void raiseEndMove();
  void chek3DCameraPos();

  Routine moveByFrame(vec3 moveOffset, int32_t frameCount, Callback<> onfinishedAction);
  void updateZoom(float delta);
  void updateFollow(float delta);

  void loadLimitsAndRecentre();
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
