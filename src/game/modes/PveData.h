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
  int64_t battleTime = 0;  // time of the last battle there, in ms since 1970 in UTC
};
struct PveDataStore {
  OrderedMap<std::string, MapDataVo> MapDataDic;
};

// The player's results in the levels outside the city, which are rows of PVE_LEVEL. Each login sets them.
class PveData : public Singleton<PveData> {
public:
  void InitPveMapData(const Json& city);

  const PveDataStore& PveDataStores() const { return pveDataStore_; }
  int32_t starsOf(std::string_view level) const;
  // True: the player has won as many stars as the table PVE_LEVEL demands.
  bool IsLevelOver(const std::string& level) const;
  static int32_t GetLevelEndStar(const std::string& level);

  // Call it after a victory. Fills ReqList with the rewards for new stars, and updates the level's stars. The stars of
  // levels with `type` 2 aren't updated.
  void SetLevelStar(const std::string& level, int32_t stars);
  std::vector<std::string> ReqList;

private:
  PveDataStore pveDataStore_;
};

}  // namespace Ostra
