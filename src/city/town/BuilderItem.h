#pragma once

#include <memory>
#include <string>

namespace Ostra {

class HeroData;
struct buildingsTableItem;

// What the player took from a tray: a building or a decoration by its TID, or a hero for an altar. Whoever shows a tray
// gives it to BuildingBuilder::SelectBuilderItem.
struct BuilderItem {
  std::shared_ptr<HeroData> heroData;
  std::string TID;
  int64_t BuildGUID = 0;  // of a building that he has already; 0: a new one

  bool IsBuilding() const { return !heroData; }
  const buildingsTableItem* GetBuildingTable() const;
  int64_t GetKey() const;  // the hero's id, or the building's
};

}  // namespace Ostra
