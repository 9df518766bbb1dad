#pragma once

#include "ground/Ground.h"
#include "town/BuildingInfo.h"

namespace Ostra {

struct buildingsTableItem;

// The walls between the terraces of a map. Each segment becomes a building, and those of terraces that nobody has
// reached yet are away.
class GateWall : public IGateWall {
public:
  Ref<BuildingInfo> GetBuildingInfo(int32_t index) const;  // none beyond the last
  void CheckGateWallUnlock();
  static void SetGateWallModel(const Object& wall, const buildingsTableItem& row);  // in place of the one it has

  void onEnabled() override;  // as maps do each time they are shown
  void onStart() override;

private:
  std::vector<Ref<BuildingInfo>> buildInfo_;  // one for each segment
};

}  // namespace Ostra
