#pragma once

#include "ground/Ground.h"
#include "town/BuildingInfo.h"

namespace Ostra {

struct buildingsTableItem;

// The walls between the terraces of a map. Each segment is a building. Segments of locked terraces are hidden.
class GateWall : public IGateWall {
public:
  Ref<BuildingInfo> GetBuildingInfo(int32_t index) const;  // null: there is no such segment
  void CheckGateWallUnlock();
  static void SetGateWallModel(const Object& wall, const buildingsTableItem& row);

  void onEnabled() override;  // called each time the map is shown
  void onStart() override;

private:
  std::vector<Ref<BuildingInfo>> buildInfo_;  // one for each segment
};

}  // namespace Ostra
