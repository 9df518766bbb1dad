#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/HandOver.h"
#include "ground/Ground.h"

namespace Ostra {

// What the ground has made and taken away by who knows the buildings.
struct GroundHandOvers {
  using Record = std::shared_ptr<BuildingData>;

  HandOver<Ref<IAttackable>(int64_t guid)> find{"the objects that stand there"};
  // Its object; the second says whether it takes its cells, too.
  HandOver<Ref<IAttackable>(const Record& record, bool is_building)> show{"the objects of buildings"};
  // A new one: its id. `listId` is a row of the table MonsterBuild, or empty.
  HandOver<int64_t(const std::string& tid, const std::string& baseKey, int64_t guid, const std::string& listId)> create{
      "new buildings", 0};
  HandOver<int64_t(const std::string& tid, const std::string& baseKey, int64_t guid)> createObstacle{
      "new obstacles", 0};
  HandOver<int64_t(const std::string& tid, const std::string& baseKey, int64_t guid)> createDecorate{
      "new decorations", 0};
  HandOver<Ref<IAttackable>(int64_t guid)> remove{"buildings that go"};  // the object stays
};
inline GroundHandOvers& groundHandOvers() { return service<GroundHandOvers>(); }

// The buildings, obstacles and decorations that stand on the ground, as records.
struct GroundBuildings {
  static std::shared_ptr<BuildingData> GetBuildingDataByGuid(int64_t guid);
  static std::shared_ptr<BuildingData> GetBuildingByTid(std::string_view tid);

  static int64_t GetNewBuildingId() { return newIds(1); }
  static int64_t GetNewCharacterId() { return newIds(1); }
  static int64_t CurrentMillisecond();
  static int64_t newIds(int64_t count);  // the first of so many that follow each other
};

}  // namespace Ostra
