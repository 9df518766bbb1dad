#include "heroes/BuildingAddress.h"

#include "reflection/Type.h"
#include "state/CityHooks.h"
#include "tables/ExcelData.h"
#include "tables/buildingsTableItem.h"

namespace Ostra {

namespace {

BuildingAddress addressOf(const std::string& tid) {
  const std::string rowId = cityHooks().buildingRow(tid);
  const buildingsTableItem* const row = rowId.empty() ? nullptr : ExcelData::GetbuildingsTableItem(rowId);
  return {row ? row->Group.str() : "", cityHooks().buildingId(tid)};
}

}  // namespace

BuildingAddress BuildingAddress::townHall() { return addressOf("TID_BUILDING_TOWNHALL"); }
BuildingAddress BuildingAddress::heroTraining() { return addressOf("TID_BUILDING_JIUGUAN"); }
BuildingAddress BuildingAddress::techLab() { return {"TechLab", cityHooks().buildingId("TID_BUILDING_KEJISUO")}; }

const MemberTable<BuildingAddress> kBuildingAddress = Members<&BuildingAddress::townHall,
    &BuildingAddress::heroTraining, &BuildingAddress::techLab, &BuildingAddress::group, &BuildingAddress::id>{};

}  // namespace Ostra
