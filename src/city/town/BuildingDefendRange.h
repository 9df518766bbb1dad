#pragma once

#include "drawing/Renderer.h"
#include "town/BuildingInfo.h"

namespace Ostra {

// Shows the range of a building or a hero as a ring on the ground. This is the attack range of a building, or the
// distance at which a hero notices attackers. Each layer of the ring is at one height, and is visible only on cells of
// that height.
class BuildingDefendRange : public Component {
public:
  Ref<Object> MaxRange0, MaxRange1, MaxRange2;  // rings for the maximum range, one for each height: 0, 3 and 6
  Ref<Object> MinRange0, MinRange1, MinRange2;  // rings for the minimum range
  float max_attackRange = 0, min_attackRange = 0;

  void ShowDefendRange(bool isTrue, Ref<BuildingInfo> info);  // shows nothing for a building that doesn't attack
  void SetDefendRange(Ref<BuildingInfo> info);

  void onLate() override;

private:
  bool computeRange(const BuildingInfo& info);
  void follow();

  Ref<BuildingInfo> buildInfo_;
  bool isCrossLayer_ = false;
};

}  // namespace Ostra
