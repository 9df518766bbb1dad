#pragma once

#include "objects/Component.h"
#include "values/Callback.h"

namespace Ostra {

class BuildingInfo;
class UTweenScale;

// Plays the construction and the removal of a building. People work on a scaffolding, and the model of the building
// grows or shrinks.
class BuildingBuildCtrl : public Component {
public:
  Ref<UTweenScale> Scale;  // tween for the size of the building's model
  vec3 buildScale{1};      // full size of the building's model

  bool IsLoopBuilding = false;  // the building has a scaffolding, or the animation that removes it is running
  bool IsBuilding = false;      // the animation at the end of the work is running
  bool IsRmoving = false;       // the building is shrinking, because it is being removed

  Callback<> OnScaleAnimationEnd, OnRemoveAnimationEnd, OnAnimationOver;

  bool IsAnimationPlay() const { return IsBuilding || IsRmoving; }
  bool IsLoopAnimationPlay() const { return IsLoopBuilding; }
  void SetBuildState(bool state) { IsBuilding = state; }

  void PlayerLoopBuildAnimation();     // shows how the scaffolding is built; it stays until the end of the work
  void PlayerLoopBuild();              // shows the finished scaffolding immediately
  void EndLoopBuild();                 // removes the scaffolding and shows the building
  void PlayerBuildAnimation();         // plays a short construction, for work without waiting time
  void StopLoopBuildAnimation();       // removes the scaffolding, because the player cancelled the work
  void PlayerScaleAnimationReverse();  // shrinks the building before it is removed

  void onCreated() override;

private:
  friend struct BuildingBuildCtrlMembers;

  bool checkBuild();
  void showAnimation(Ref<Object>& animation, const char* name);
  void removeScaffolding();
  void grow();
  void onScaled();
  void OnPlayAudio();
  void OnBuildAnimationEnd();
  void OnBuildAnimationOver();
  void endWork();

  Ref<Object> body_;  // the building's model, which is the object "Build" beside this object
  Ref<Object> animation_, loopStart_, loop_, loopEnd_;
};

}  // namespace Ostra
