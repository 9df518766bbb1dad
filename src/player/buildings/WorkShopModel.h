#pragma once

#include <map>
#include <memory>
#include <string>

#include "buildings/BuildingBuffData.h"
#include "world/Global.h"

namespace Ostra {

class ReqBaseData;
struct workTableItem;

// One job of the workshop: the jobs run one after another.
class WorkShopModel {
public:
  static Global<int32_t> WorkShopLevel;

  WorkShopModel(int64_t iD, std::string tableId, WallTime startTime, WallTime finishTime, bool isUsedBuff);

  int64_t ID = 0;
  std::string TableID;
  WallTime StartTimeStamp, FinishTimeStamp;
  const workTableItem* WorkTable = nullptr;
  std::shared_ptr<ReqBaseData> CostBaseData;  // what it makes
  bool IsUsedBuff = false;                    // a speed-up has shortened it

  bool IsCanReward(WallTime nowTime) const { return nowTime > FinishTimeStamp; }
  // Among all jobs of the player, and of all of them. See account/.
  static int32_t GetWorkingShopIndex(const std::shared_ptr<WorkShopModel>& job);  // -1: it is none of them
  static void RefreshTimeByBuff(const BuildingBuffData& buff);

  static std::shared_ptr<ReqBaseData> GetReqBaseDataByWorkTable(const workTableItem& row);
};

}  // namespace Ostra
