#pragma once

#include <memory>
#include <string>
#include <vector>

#include "buildings/BuildingData.h"
#include "values/NotNull.h"
#include "viewmodels/Offer.h"

// What the city offers the player to build and to improve, ready to be shown.
namespace Ostra {

struct CityViewModel {
  static Offer upgrade(const NotNull<BuildingData>& record);         // without a name: it is the last level
  static std::vector<Offer> buildings(const std::string& category);  // "Resource", "Function", "Defense"
  static std::vector<Offer> decorations();

  static DisplayItem details(const NotNull<BuildingData>& record);  // of a building as it stands

  // What a grown-up building can become, in the order of its choices, from 1 on.
  static std::vector<Offer> reforms(const NotNull<BuildingData>& record);
  static void reform(const NotNull<BuildingData>& record, int32_t choice);

  // `left`: 0 when it is whole.
  static Work repair(const NotNull<BuildingData>& gate);
  static void finishRepair(const NotNull<BuildingData>& gate);

  static void startUpgrade(const NotNull<BuildingData>& record);
  static void stopWork(const NotNull<BuildingData>& record);
  static void place(const std::string& tid, bool isDecoration);  // a new one, which the player puts somewhere
};

}  // namespace Ostra
