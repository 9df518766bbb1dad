#pragma once

#include "objects/Component.h"
#include "values/Callback.h"

namespace Ostra {

// The scaffolding of a building, and how its body grows and shrinks.
class BuildingBuildCtrl : public Component {
public:
  bool IsBuilding = false, IsRmoving = false;

  bool IsAnimationPlay() const { return IsBuilding || IsRmoving; }
  void PlayerLoopBuildAnimation() {}  // the scaffolding goes up, and people work on it
  void EndLoopBuild() {}              // it comes down
  void PlayerBuildAnimation() {}      // a building that stands at once
  void StopLoopBuildAnimation() {}

  Callback<> OnRemoveAnimationEnd;
  void PlayerScaleAnimationReverse() { OnRemoveAnimationEnd(); }
};

}  // namespace Ostra
