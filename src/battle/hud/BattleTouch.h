#pragma once

#include "core/Singletons.h"

namespace Ostra {

// Handles touches of the battlefield. Dragging moves the camera, and a tap deploys the chosen unit. If a stage lends
// soldiers, they are deployed one after another as long as the finger stays down.
class BattleTouch : public SingleTon<BattleTouch> {
public:
  // Deploys the chosen unit on the ground below this pixel. If the place is blocked, marks all blocked places. Returns
  // true only if the place is in a city and free.
  bool DropUnit(vec2 screenPos);

  void onEnabled() override;
  void onDisabled() override;

private:
  void OnDrag(vec2 delta);
  void OnPress(bool isDown);
  void OnLongpress();
  bool isTap(vec2 place) const;

  vec2 lastPosion_{0};  // position at which the touch began
};

}  // namespace Ostra
