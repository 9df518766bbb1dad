#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/Json.h"
#include "values/OrderedMap.h"

namespace Ostra {

// The player's result in one level.
struct MapDataVo {
  std::string pveLevelId;
  int32_t star = 0;
  int64_t battleTime = 0;  // time of the last battle in this level, in ms since 1970 in UTC
};
struct PveDataStore {
  OrderedMap<std::string, MapDataVo> MapDataDic;
};

// The player's results in the levels outside the city, which are rows of PVE_LEVEL. A visited city has no results, so
// the player's own stay during a visit.
class PveData : public Singleton<PveData> {
public:
  void InitPveMapData(const Json& city);
  void Clear() { pveDataStore_ = {}; }

  const PveDataStore& PveDataStores() const { return pveDataStore_; }
  int32_t starsOf(std::string_view level) const;
  // Returns true if the player has fought in the level and won enough stars. The column `end` of PVE_LEVEL says how
  // many are needed.
  bool IsLevelOver(const std::string& level) const;
  static int32_t GetLevelEndStar(const std::string& level);

  // For scripts, after a victory. Fills ReqList with the rewards for stars that the player hadn't won before. Then
  // saves `stars` as the result in this level, even if the old result was better. Levels with `type` 2 keep the old
  // result. Ignores levels that the player has never fought in.
  void SetLevelStar(const std::string& level, int32_t stars);
  std::vector<std::string> ReqList;

private:
  PveDataStore pveDataStore_;
};

}  // namespace Ostra
