#pragma once

#include <memory>
#include <string>
#include <vector>

#include "buildings/BuildingData.h"
#include "reflection/NotNull.h"
#include "viewmodels/Offer.h"

// Buildings and decorations that the player can build, upgrade and repair, as data for screens.
namespace Ostra {

struct CityViewModel {
  static Offer upgrade(const NotNull<BuildingData>& record);  // returns the next level; empty `tid`: there is none
  static std::vector<Offer> buildings(const std::string& category);  // categories: "Resource", "Function", "Defense"
  static std::vector<Offer> decorations();

  static DisplayItem details(const NotNull<BuildingData>& record);  // name, description and icon of the current level

  // Returns the buildings into which this building can be converted at its highest level. To convert it, pass the `tid`
  // of an offer to `reform` as `choice`. This `tid` is a number from 1, not a table id.
  static std::vector<Offer> reforms(const NotNull<BuildingData>& record);
  static void reform(const NotNull<BuildingData>& record, int32_t choice);

  // Returns the progress of the gate's repair. If the gate is intact, `Work::left` is 0.
  static Work repair(const NotNull<BuildingData>& gate);
  static void finishRepair(const NotNull<BuildingData>& gate);

  static void startUpgrade(const NotNull<BuildingData>& record);
  static void stopWork(const NotNull<BuildingData>& record);
  // Creates a building or decoration; the player then moves it to its place.
  static void place(const std::string& tid, bool isDecoration);
};

}  // namespace Ostra
