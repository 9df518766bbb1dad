#pragma once

#include <memory>
#include <string>
#include <vector>

#include "buildings/BuildingData.h"
#include "values/NotNull.h"
#include "viewmodels/Offer.h"

// Buildings and decorations that the player can build, upgrade and repair, as data for screens.
namespace Ostra {

struct CityViewModel {
  static Offer upgrade(const NotNull<BuildingData>& record);         // empty `tid`: there is no higher level
  static std::vector<Offer> buildings(const std::string& category);  // "Resource", "Function", "Defense"
  static std::vector<Offer> decorations();

  static DisplayItem details(const NotNull<BuildingData>& record);  // name, description and icon of the current level

  // The buildings into which a building of the highest level can be converted. `choice` is their position, from 1.
  static std::vector<Offer> reforms(const NotNull<BuildingData>& record);
  static void reform(const NotNull<BuildingData>& record, int32_t choice);

  // The repair in progress. `left` is 0 if the gate is intact.
  static Work repair(const NotNull<BuildingData>& gate);
  static void finishRepair(const NotNull<BuildingData>& gate);

  static void startUpgrade(const NotNull<BuildingData>& record);
  static void stopWork(const NotNull<BuildingData>& record);
  static void place(const std::string& tid, bool isDecoration);  // creates a building that the player then positions
};

}  // namespace Ostra
