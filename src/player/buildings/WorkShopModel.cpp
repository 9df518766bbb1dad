#include "buildings/WorkShopModel.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "state/ReqsData.h"
#include "tables/ExcelData.h"
#include "tables/reqTableItem.h"
#include "tables/workTableItem.h"

namespace Ostra {

Global<int32_t> WorkShopModel::WorkShopLevel{1};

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

void WorkShopModel::RefreshTimeByBuff(const BuildingBuffData& buff, const Works& works, WallTime now) {
  std::vector<std::shared_ptr<WorkShopModel>> jobs;
  for (const auto& [place, job] : works) jobs.push_back(job);
  std::ranges::stable_sort(jobs, {}, &WorkShopModel::StartTimeStamp);

  const float rest = 1 - buff.BuffRate;
  const WorkShopModel* before = nullptr;
  for (const auto& job : jobs) {
    const auto duration = job->FinishTimeStamp - job->StartTimeStamp;
    if (before) job->StartTimeStamp = before->FinishTimeStamp;
    const WallTime begin = before ? job->StartTimeStamp : now;  // of what can still be shortened
    if (std::exchange(job->IsUsedBuff, true)) {
      if (before) job->FinishTimeStamp = job->StartTimeStamp + duration;
    } else {
      const auto left = before && job->WorkTable ? std::chrono::duration<double>(job->WorkTable->Time)
                                                 : std::chrono::duration<double>(job->FinishTimeStamp - begin);
      job->FinishTimeStamp = begin + std::chrono::duration_cast<WallTime::duration>(left * rest);
    }
    before = job.get();
  }
}

const Described<WorkShopModel> kWorkShopModel = Members<&WorkShopModel::WorkShopLevel, &WorkShopModel::ID,
    &WorkShopModel::TableID, &WorkShopModel::StartTimeStamp, &WorkShopModel::FinishTimeStamp, &WorkShopModel::WorkTable,
    &WorkShopModel::CostBaseData, &WorkShopModel::IsUsedBuff, &WorkShopModel::IsCanReward,
    &WorkShopModel::GetWorkingShopIndex, taking<const BuildingBuffData&>(&WorkShopModel::RefreshTimeByBuff),
    taking<const BuildingBuffData&, const WorkShopModel::Works&, WallTime>(&WorkShopModel::RefreshTimeByBuff),
    &WorkShopModel::GetReqBaseDataByWorkTable>{};

}  // namespace Ostra
