#pragma once

#include <memory>
#include <string>

namespace Ostra {

class HeroData;
struct buildingsTableItem;

// The building, decoration or hero that the player has chosen to place next. Scripts can set
// BuildingBuilder::SelectBuilderItem to this item. For a new building, they call CreateBuildingExt instead.
struct BuilderItem {
  std::shared_ptr<HeroData> heroData;
  std::string TID;
  int64_t BuildGUID = 0;  // id of a building that the player already has

  bool IsBuilding() const { return !heroData; }
  const buildingsTableItem* GetBuildingTable() const;
  int64_t GetKey() const;  // id of the hero or of the building
};

}  // namespace Ostra
