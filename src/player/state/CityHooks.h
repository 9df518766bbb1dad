#pragma once

#include <cstdint>
#include <string>

#include "core/Hook.h"
#include "tables/TableHelper.h"

namespace Ostra {

// Functions that the player's data and the city need, and that later folders implement. Most of them return data of the
// loaded city. Example: cityHooks().buildingLevel(BuildTID::TownHall).
struct CityHooks {
  // These two functions return 0 if the city doesn't have the building.
  Hook<int32_t(const std::string& tid)> buildingLevel{"the level of a building", 0};
  Hook<int64_t(const std::string& tid)> buildingId{"the id of a building", 0};
  // Returns the ListID of the building's row in the table buildings; empty: the city doesn't have the building.
  Hook<std::string(const std::string& tid)> buildingRow{"the row of a building"};
  // The highest level of the buildings with this code name; -1: there is none.
  Hook<int32_t(const std::string& codeName)> levelByCodeName{"the level of a building by its code name", -1};

  // The number of heroes, soldiers, pieces of equipment or pieces of armour that the player has; 0 for other kinds.
  Hook<int32_t(ShowItemType kind)> heldNumber{"how many heroes and soldiers there are", 0};

  // Opens the screen or the building that a row of the table Goto names. If it is locked, tells the player why.
  Hook<void(const std::string& row)> goTo{"opening the target of a go-to button"};

  // Returns true if laws are unlocked, the player has learnt one, and none is in force.
  Hook<bool()> isFeatLawReady{"whether a feat law can be used", false};
};

inline CityHooks& cityHooks() { return service<CityHooks>(); }

}  // namespace Ostra
