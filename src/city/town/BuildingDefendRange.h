#pragma once

#include "drawing/Renderer.h"
#include "town/BuildingInfo.h"

namespace Ostra {

// The ring on the ground that shows how far a building or the hero on an altar reaches. There is one for all. Each of
// its layers lies on the ground of one height, and shows on cells of that height alone.
class BuildingDefendRange : public Component {
public:
  Ref<Object> MaxRange0, MaxRange1, MaxRange2;  // as far as it reaches
  Ref<Object> MinRange0, MinRange1, MinRange2;  // so near it reaches nothing
  float max_attackRange = 0, min_attackRange = 0;

  void ShowDefendRange(bool isTrue, Ref<BuildingInfo> info);  // nothing shows for one that doesn't defend
  void SetDefendRange(Ref<BuildingInfo> info);

  void onLate() override;

private:
  bool readReach(const BuildingInfo& info);
  void follow();

  Ref<BuildingInfo> buildInfo_;
};

}  // namespace Ostra
