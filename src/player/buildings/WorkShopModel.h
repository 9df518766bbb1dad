#pragma once

#include <map>
#include <memory>
#include <string>

#include "buildings/BuildingBuffData.h"
#include "world/Global.h"

namespace Ostra {

class ReqBaseData;
struct workTableItem;

// One job of the workshop. The jobs run one after another.
class WorkShopModel {
public:
  static Global<int32_t> WorkShopLevel;

  WorkShopModel(int64_t iD, std::string tableId, WallTime startTime, WallTime finishTime, bool isUsedBuff);

  int64_t ID = 0;
  std::string TableID;
  WallTime StartTimeStamp, FinishTimeStamp;
  const workTableItem* WorkTable = nullptr;
  std::shared_ptr<ReqBaseData> CostBaseData;  // what the job produces (not its cost)
  bool IsUsedBuff = false;                    // a speed-up has shortened this job

  bool IsCanReward(WallTime nowTime) const { return nowTime > FinishTimeStamp; }
  // Returns the job's position among all jobs of the player, from 0; -1: not found. This function and the next two are
  // implemented in account/.
  static int32_t GetWorkingShopIndex(const std::shared_ptr<WorkShopModel>& job);
  static void RefreshTimeByBuff(const BuildingBuffData& buff);  // shortens all jobs that no speed-up has shortened yet
  static bool canShorten(WallTime now);                         // whether there is such a job, and it is unfinished

  static std::shared_ptr<ReqBaseData> GetReqBaseDataByWorkTable(const workTableItem& row);
};

}  // namespace Ostra
