#pragma once

#include <memory>
#include <string>

#include "town/BuildEditStateFloorScript.h"
#include "town/BuildingInfo.h"

namespace Ostra {

// Creates and removes the objects of buildings, obstacles and decorations on the ground of the loaded scene.
struct BuildingObjects {
  using Record = std::shared_ptr<BuildingData>;
  static constexpr const char* kBrokenGate = "TID_BUILDING_CHENGMEN_03_posun";  // model of the broken gate

  // Creates the object for a record in Ground::BuildingList. `is_building`: the building also takes its cells. If the
  // model is missing, logs that and returns null.
  static Ref<BuildingInfo> CreateBuilding(const Record& data, bool is_building);

  // Create new buildings, which the player places. Empty `baseKey`: in the middle of the screen. `guid` 0: a new id.
  // They return the id. If the tables lack the building, they report that and return 0.
  static int64_t CreateBuilding(const std::string& tid, const std::string& baseKey, int64_t guid);
  static int64_t CreateMonsterBuilding(const std::string& listId, const std::string& baseKey, int64_t guid);
  static int64_t CreateObstacle(const std::string& tid, const std::string& baseKey, int64_t guid);
  static int64_t CreateDecorate(const std::string& tid, const std::string& baseKey, int64_t guid);

  // Removes a building from the list and from its cells. The object now belongs to the caller.
  static Ref<BuildingInfo> RemoveBuilding(int64_t guid);
  static void discard(Ref<BuildingInfo> building);      // the same, but also destroys the object
  static int64_t GetHeroBuildingId(int64_t hero_guid);  // 0: the hero has no altar
  static Ref<BuildingInfo> Get(int64_t guid);

  static void moveTo(BuildingInfo& building, std::shared_ptr<GridInfo> cell);
  static void putBack(BuildingInfo& building);                      // to the place in its record
  static void PlaceBeforeGate(BuildingInfo& altar);                 // if its hero defends there
  static void PlaceBeforeGate(BuildingInfo& altar, int32_t index);  // below 1: the altar isn't before the gate

  static void InitBuildingComponent(BuildingInfo& building);  // adds the controls for scaffolding, signs and effects
  static void checkBuildBuff(const Record& data);             // shows the effects of its active buffs
  // The floor below an object that is being placed. It is visible only in scenes where buildings can be placed.
  static void ShowBuildEditStateFloor(Ref<Object> target, int32_t gridW, int32_t gridH, BuildGridColor color);
};

}  // namespace Ostra
