#include "buildings/BuildingBuffData.h"

#include "core/Session.h"
#include "reflection/Type.h"
#include "tables/ExcelData.h"
#include "tables/item_buffTableItem.h"

namespace Ostra {

BuildingBuffData::BuildingBuffData(const std::string& id, WallTime nowTime) {
  const item_buffTableItem* row = ExcelData::Getitem_buffTableItem(id);
  if (!row) return;
  ListID = row->ListID;
  BuffType = row->ListType;
  StartTime = nowTime;
  EndTime = nowTime + std::chrono::seconds(row->Time);
  CostReq = row->CostReq;
  BuffRate = row->BuffRate;
  Effect = row->Effect_Name;
  Scope = "Instance";
  LoopEffectsName = row->LoopEffectsName;
}

bool BuildingBuffData::IsStillWork() const { return EndTime > session().serverNow(); }

const MemberTable<BuildingBuffData> kBuildingBuffData =
    Members<&BuildingBuffData::ListID, &BuildingBuffData::BuffType, &BuildingBuffData::StartTime,
        &BuildingBuffData::EndTime, &BuildingBuffData::CostReq, &BuildingBuffData::BuffRate, &BuildingBuffData::Effect,
        &BuildingBuffData::Scope, &BuildingBuffData::LoopEffectsName, &BuildingBuffData::IsStillWork>{};

}  // namespace Ostra
