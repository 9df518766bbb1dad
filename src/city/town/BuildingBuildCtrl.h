#pragma once

#include "objects/Component.h"
#include "values/Callback.h"

namespace Ostra {

class BuildingInfo;
class UTweenScale;

// How a building comes and goes: scaffolding with people at work, and a body that grows and shrinks. It stands beside
// the body, scaled to its footprint.
class BuildingBuildCtrl : public Component {
public:
  Ref<UTweenScale> Scale;  // of the body
  vec3 buildScale{1};      // what it grows to

  bool IsLoopBuilding = false;  // the scaffolding stands
  bool IsBuilding = false;      // its end is under way
  bool IsRmoving = false;

  Callback<> OnScaleAnimationEnd, OnRemoveAnimationEnd, OnAnimationOver;

  bool IsAnimationPlay() const { return IsBuilding || IsRmoving; }
  bool IsLoopAnimationPlay() const { return IsLoopBuilding; }
  void SetBuildState(bool state) { IsBuilding = state; }

  void PlayerLoopBuildAnimation();  // the scaffolding goes up, and stays
  void PlayerLoopBuild();           // it is up already
  void EndLoopBuild();              // it comes down, and the building is there
  void PlayerBuildAnimation();      // work that is done at once
  void SkipEnd();                   // the player wants the building itself
  void StopLoopBuildAnimation();    // the player thought better of it
  void PlayerScaleAnimationReverse();

  void onCreated() override;

private:
  friend struct BuildingBuildCtrlTable;

  bool checkBuild();
  void show(Ref<Object>& animation, const char* name);
  void removeScaffolding();
  void grow();
  void onScaled();
  void OnPlayAudio();
  void OnBuildAnimationEnd();
  void OnBuildAnimationOver();
  void endWork();

  Ref<Object> body_;  // the sibling "Build"
  Ref<Object> animation_, loopStart_, loop_, loopEnd_;
};

}  // namespace Ostra
