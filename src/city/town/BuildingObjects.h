#pragma once

#include <memory>
#include <string>

#include "town/BuildEditStateFloorScript.h"
#include "town/BuildingInfo.h"

namespace Ostra {

// Makes the objects of buildings, obstacles and decorations on the ground of the loaded scene, and takes them away.
struct BuildingObjects {
  using Record = std::shared_ptr<BuildingData>;
  static constexpr const char* kBrokenGate = "TID_BUILDING_CHENGMEN_03_posun";  // its model

  // Of a record of the ground's list. `is_building` takes its cells, too. None, and reported, when it has no model.
  static Ref<BuildingInfo> CreateBuilding(const Record& data, bool is_building);

  // New ones, which the player places. An empty baseKey stands for the middle of the screen, an id of 0 for a new one.
  // They give the id; 0, and reported, when the tables have no such thing.
  static int64_t CreateBuilding(const std::string& tid, const std::string& baseKey, int64_t guid);
  static int64_t CreateMonsterBuilding(const std::string& listId, const std::string& baseKey, int64_t guid);
  static int64_t CreateObstacle(const std::string& tid, const std::string& baseKey, int64_t guid);
  static int64_t CreateDecorate(const std::string& tid, const std::string& baseKey, int64_t guid);

  // Out of the list, and off its cells; the object is the caller's.
  static Ref<BuildingInfo> RemoveBuilding(int64_t guid);
  static void discard(Ref<BuildingInfo> building);      // the same, and its object goes
  static int64_t GetHeroBuildingId(int64_t hero_guid);  // 0: the hero has no altar
  static Ref<BuildingInfo> Get(int64_t guid);

  static void moveTo(BuildingInfo& building, std::shared_ptr<GridInfo> cell);
  static void putBack(BuildingInfo& building);                      // to where its record says
  static void PlaceBeforeGate(BuildingInfo& altar);                 // when its hero stands there
  static void PlaceBeforeGate(BuildingInfo& altar, int32_t index);  // below 1: it doesn't stand there

  static void InitBuildingComponent(BuildingInfo& building);  // adds its scaffolding, its signs and its behaviour
  static void checkBuildBuff(const Record& data);             // shows the effects of its buffs
  // Below an object that is being placed, in the scenes where one does that.
  static void ShowBuildEditStateFloor(Ref<Object> target, int32_t gridW, int32_t gridH, BuildGridColor color);
};

}  // namespace Ostra
