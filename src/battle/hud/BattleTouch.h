#pragma once

#include "core/Singletons.h"

namespace Ostra {

// Fingers on the field: they move the camera, and a tap sets down whoever was chosen. Where soldiers are lent, they
// keep coming while the finger rests.
class BattleTouch : public SingleTon<BattleTouch> {
public:
  // The chosen one comes to the ground below this pixel. False, and the player sees where he may come: not there.
  bool DropUnit(vec2 screenPos);

  void onEnabled() override;
  void onDisabled() override;

private:
  void OnDrag(vec2 delta);
  void OnPress(bool isDown);
  void OnLongpress();
  bool isTap(vec2 place) const;

  vec2 lastPosion_{0};  // where the finger came down
};

}  // namespace Ostra
