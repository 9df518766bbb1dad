#include "ground/BuildingLookup.h"

#include <algorithm>
#include <chrono>

#include "ground/IAttackable.h"

namespace Ostra {

std::shared_ptr<BuildingData> BuildingLookup::GetBuildingDataByGuid(int64_t guid) {
  const auto* found = ground().BuildingList.find(guid);
  return found ? *found : nullptr;
}

std::shared_ptr<BuildingData> BuildingLookup::GetBuildingByTid(std::string_view tid) {
  for (const auto& [guid, building] : ground().BuildingList)
    if (building->tid == tid) return building;
  return nullptr;
}

// Uses the current time in milliseconds as the first id. If this id has already been assigned, continues after the last
// assigned id.
int64_t BuildingLookup::newIds(int64_t count) {
  int64_t& last = ground().lastId;
  const int64_t first = std::max(CurrentMillisecond(), last + 1);
  last = first + count - 1;
  return first;
}

int64_t BuildingLookup::CurrentMillisecond() {
  return std::chrono::floor<std::chrono::milliseconds>(World::current().clock.now().time_since_epoch()).count();
}

}  // namespace Ostra
