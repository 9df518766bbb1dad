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

  // Creates the object for the data of a building. `is_building`: the building also occupies its cells. If the model is
  // missing, logs that and returns null. Also returns null for gate walls, because they are part of the map.
  static Ref<BuildingInfo> CreateBuilding(const Record& data, bool is_building);

  // Creates a new building, which the player then places, and returns its id. `baseKey` is its first cell, such as
  // "3@3"; empty: the building appears in the middle of the screen. `guid` 0: the building gets a new id. If the tables
  // have no such building, reports that and returns 0.
  static int64_t CreateBuilding(const std::string& tid, const std::string& baseKey, int64_t guid);
  static int64_t CreateMonsterBuilding(const std::string& listId, const std::string& baseKey, int64_t guid);
  static int64_t CreateObstacle(const std::string& tid, const std::string& baseKey, int64_t guid);
  static int64_t CreateDecorate(const std::string& tid, const std::string& baseKey, int64_t guid);

  // Removes a building from the ground: from Ground::BuildingList and from its cells. The returned object now belongs
  // to the caller.
  static Ref<BuildingInfo> RemoveBuilding(int64_t guid);
  static void discard(Ref<BuildingInfo> building);      // removes the building and destroys its object
  static int64_t GetHeroBuildingId(int64_t hero_guid);  // returns the id of the hero's altar; 0: the hero has no altar
  static Ref<BuildingInfo> Get(int64_t guid);

  static void moveTo(BuildingInfo& building, std::shared_ptr<GridInfo> cell);
  static void putBack(BuildingInfo& building);  // moves the building to the position in its record
  // If the altar's hero defends outside, moves the altar to its position before the gate.
  static void PlaceBeforeGate(BuildingInfo& altar);
  // Moves the altar to a hero position before the gate. `index` is the number of this position, from 1. If `index` is
  // below 1, the altar doesn't move, and has no such position any more.
  static void PlaceBeforeGate(BuildingInfo& altar, int32_t index);

  // Adds the control for the upgrade sign and the effects; in cities, also the control for the scaffolding.
  static void InitBuildingComponent(BuildingInfo& building);
  static void checkBuildBuff(const Record& data);  // shows the effects of the building's active buffs
  // Shows the floor below the selected building; `color` empty: hides it. In scenes where buildings can't be placed,
  // does nothing.
  static void ShowBuildEditStateFloor(Ref<Object> target, int32_t gridW, int32_t gridH, BuildGridColor color);
};

}  // namespace Ostra
