#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/Hook.h"
#include "ground/Ground.h"

namespace Ostra {

// Functions that the code in `ground/` calls. The code in `town/` implements them, because only it knows the classes of
// buildings.
struct GroundHooks {
  using Record = std::shared_ptr<BuildingData>;

  Hook<Ref<IAttackable>(int64_t guid)> find{"finding the objects of buildings"};
  // Creates the object of a building. `is_building`: the building also occupies its cells.
  Hook<Ref<IAttackable>(const Record& record, bool is_building)> show{"creating the objects of buildings"};
  // Creates a building and returns its id. `listId`: id of a row of the table MonsterBuild, or empty.
  Hook<int64_t(const std::string& tid, const std::string& baseKey, int64_t guid, const std::string& listId)> create{
      "creating buildings", 0};
  Hook<int64_t(const std::string& tid, const std::string& baseKey, int64_t guid)> createObstacle{
      "creating obstacles", 0};
  Hook<int64_t(const std::string& tid, const std::string& baseKey, int64_t guid)> createDecorate{
      "creating decorations", 0};
  // Removes the building from the ground; its object stays.
  Hook<Ref<IAttackable>(int64_t guid)> remove{"removing buildings"};
};
inline GroundHooks& groundHooks() { return service<GroundHooks>(); }

// Finds the data of the buildings, obstacles and decorations on the ground, and creates ids for new ones.
struct BuildingLookup {
  static std::shared_ptr<BuildingData> GetBuildingDataByGuid(int64_t guid);
  static std::shared_ptr<BuildingData> GetBuildingByTid(std::string_view tid);

  static int64_t GetNewBuildingId() { return newIds(1); }
  static int64_t GetNewCharacterId() { return newIds(1); }
  static int64_t CurrentMillisecond();
  static int64_t newIds(int64_t count);  // returns the first of `count` consecutive ids
};

}  // namespace Ostra
