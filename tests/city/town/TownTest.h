#pragma once

#include "../ground/GroundTest.h"
#include "ground/BuildingLookup.h"
#include "ground/GridQueries.h"
#include "town/BuildingInfo.h"

namespace Ostra {

// Real buildings of the town on the ground of a GroundTest.
class TownTest : public GroundTest {
protected:
  using Building = Ref<BuildingInfo>;

  Building make(int32_t w, int32_t h, const char* tid = "Well") {
    const auto record = std::make_shared<BuildingData>();
    record->tid = tid;
    record->gridW = w;
    record->gridH = h;
    record->BuildingW = std::max(w - 1, 1);
    record->BuildingH = std::max(h - 1, 1);
    record->Guid = BuildingLookup::GetNewBuildingId();
    const Building building = makeObject("Building")->add<BuildingInfo>();
    building->GUID = record->Guid;
    building->SetData(record);
    building->SetGridSize(w, h, BuildingDirection::Front);
    ground().BuildingList[record->Guid] = record;
    return building;
  }

  static void dragTo(BuildingInfo& building, int32_t x, int32_t y) {
    building.gridInfo = GridQueries::GetGridInfo(x, y, true);
    building.transform().setPosition(at(static_cast<float>(x), static_cast<float>(y)) - vec3(0.5f, 0, 0.5f));
  }
  static void put(BuildingInfo& building, int32_t x, int32_t y) {
    dragTo(building, x, y);
    building.setBuilding();
  }
};

}  // namespace Ostra
