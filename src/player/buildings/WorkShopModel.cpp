#include "buildings/WorkShopModel.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "state/PlayerDataReset.h"
#include "state/ReqsData.h"
#include "tables/ExcelData.h"
#include "tables/reqTableItem.h"
#include "tables/workTableItem.h"

namespace Ostra {

Global<int32_t> WorkShopModel::WorkShopLevel{1};
const PlayerDataReset kWorkshop({.clear = [] { *WorkShopModel::WorkShopLevel = 1; }});

WorkShopModel::WorkShopModel(int64_t iD, std::string tableId, WallTime startTime, WallTime finishTime, bool isUsedBuff)
    : ID(iD),
      TableID(std::move(tableId)),
      StartTimeStamp(startTime),
      FinishTimeStamp(finishTime),
      WorkTable(ExcelData::GetworkTableItem(TableID)),
      IsUsedBuff(isUsedBuff) {
  if (WorkTable) CostBaseData = GetReqBaseDataByWorkTable(*WorkTable);
}

std::shared_ptr<ReqBaseData> WorkShopModel::GetReqBaseDataByWorkTable(const workTableItem& row) {
  const reqTableItem* const product = ExcelData::GetreqTableItem(row.OutPutReq);
  if (!product) return nullptr;
  return std::make_shared<ReqBaseData>(
      product->GetResCatalogByIndex(0), product->GetResTypeByIndex(0), product->GetResNumByIndex(0));
}

const MemberTable<WorkShopModel> kWorkShopModel = {
    Members<&WorkShopModel::WorkShopLevel, &WorkShopModel::ID, &WorkShopModel::TableID, &WorkShopModel::StartTimeStamp,
        &WorkShopModel::FinishTimeStamp, &WorkShopModel::WorkTable, &WorkShopModel::CostBaseData,
        &WorkShopModel::IsUsedBuff, &WorkShopModel::IsCanReward, &WorkShopModel::GetWorkingShopIndex,
        &WorkShopModel::RefreshTimeByBuff, &WorkShopModel::canShorten, &WorkShopModel::GetReqBaseDataByWorkTable>{},
    {"Of", &made<WorkShopModel, int64_t, std::string, WallTime, WallTime, bool>},
};

}  // namespace Ostra
