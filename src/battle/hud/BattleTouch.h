#pragma once

#include "core/Singletons.h"

namespace Ostra {

// Handles touches of the field. Drags move the camera, and a tap deploys the chosen unit. Soldiers that a stage lends
// are deployed as long as the finger rests.
class BattleTouch : public SingleTon<BattleTouch> {
public:
  // Deploys the chosen unit on the ground below this pixel. If that isn't possible, returns false and shows the player
  // which places are free.
  bool DropUnit(vec2 screenPos);

  void onEnabled() override;
  void onDisabled() override;

private:
  void OnDrag(vec2 delta);
  void OnPress(bool isDown);
  void OnLongpress();
  bool isTap(vec2 place) const;

  vec2 lastPosion_{0};  // start of the touch
};

}  // namespace Ostra
