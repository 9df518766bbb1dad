#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/Json.h"
#include "values/OrderedMap.h"

namespace Ostra {

// What the player has won in one level.
struct MapDataVo {
  std::string pveLevelId;
  int32_t star = 0;
  int64_t battleTime = 0;  // when he fought there last: milliseconds since 1970 in UTC
};
struct PveDataStore {
  OrderedMap<std::string, MapDataVo> MapDataDic;
};

// The levels outside the city, rows of PVE_LEVEL: how far the player is, as each login says.
class PveData : public Singleton<PveData> {
public:
  void InitPveMapData(const Json& city);

  const PveDataStore& PveDataStores() const { return pveDataStore_; }
  int32_t starsOf(std::string_view level) const;
  bool IsLevelOver(const std::string& level) const;  // it has all the stars that it needs
  static int32_t GetLevelEndStar(const std::string& level);

  // Of a battle that was just won. ReqList then names what its new stars bring.
  void SetLevelStar(const std::string& level, int32_t stars);
  std::vector<std::string> ReqList;

private:
  PveDataStore pveDataStore_;
};

}  // namespace Ostra
