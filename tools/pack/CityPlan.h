#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "tables/TableProvider.h"

// A city from a text file: content/cities/NAME.txt. It has lines such as these:
//   Tower 11 20          a building or decoration on a cell
//   Wall 12-19 20        one on each cell of a range
//   Tower 11 20 3-       only from level 3 of the town hall or the stage on; "-4": only up to level 4
//   Hero 21 20           the position of a defender
//   map Map2 pve_Map2    the city is a stage on this map
// In a player's city the tables limit the number and level of buildings, so a file lists them in the order in which a
// city grows. In a stage all buildings have the level of the stage.
class CityPlan {
public:
  struct PlacedObject {
    std::string codename;
    int32_t level = 1, x = 0, y = 0;
    int line = 0;  // line of the file, for error messages
  };
  struct City {
    std::vector<PlacedObject> things, heroes;
  };

  explicit CityPlan(const std::filesystem::path& file);  // throws if a line has an invalid place or range of levels

  // Returns a player's city with a town hall of this level.
  City at(int32_t hall, const Ostra::TableProvider& tables) const;

  std::string map = "Map1", grid = "map_grid_01";
  City stage(int32_t level) const;  // returns the buildings and heroes of a stage; all have this level

private:
  struct PlannedObject {
    std::string what;
    int32_t x = 0, y = 0;
    int32_t from = 1, to = 99;  // lowest and highest level of a city that has this object
    int line = 0;
  };
  std::vector<PlannedObject> places_;
};
