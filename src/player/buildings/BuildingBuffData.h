#pragma once

#include <string>

#include "world/Clock.h"

namespace Ostra {

// A timed buff on one building, bought with an item.
struct BuildingBuffData {
  std::string ListID;    // of item_buff; empty when the table has no such row
  std::string BuffType;  // a building has one of each type
  WallTime StartTime, EndTime;
  std::string CostReq;
  float BuffRate = 0;  // 0.5: half as fast again
  std::string Effect;
  std::string Scope;
  std::string LoopEffectsName;

  BuildingBuffData() = default;
  BuildingBuffData(const std::string& id, WallTime nowTime);

  bool IsStillWork() const;
};

}  // namespace Ostra
