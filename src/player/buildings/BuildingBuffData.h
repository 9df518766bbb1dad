#pragma once

#include <string>

#include "world/FrameClock.h"

namespace Ostra {

// A timed buff on one building, which the player has bought.
struct BuildingBuffData {
  std::string ListID;    // id of the buff in the table item_buff; empty: the buff is unknown
  std::string BuffType;  // a building has at most one buff of each type
  WallTime StartTime, EndTime;
  std::string CostReq;
  float BuffRate = 0;  // 0.5: producers make 50 % more, jobs of the workshop take 50 % less time
  std::string Effect;
  std::string Scope;
  std::string LoopEffectsName;

  BuildingBuffData() = default;
  BuildingBuffData(const std::string& id, WallTime nowTime);

  bool IsStillWork() const;
};

}  // namespace Ostra
