#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "tables/TableSource.h"

// A city from a text file: content/cities/NAME.txt. A line such as "Tower 11 20" places a building or decoration on a
// cell. "12-19" repeats it along a range of cells. Levels of the town hall may follow: "3-" is from level 3 on, "-4" up
// to level 4. "Hero" is the position of a defender. "map Map2 pve_Map2" makes the city a stage on that map. In a
// player's city the tables limit the number and level of buildings, so a file lists them in the order in which a city
// grows. In a stage all buildings have the level of the stage.
class CityPlan {
public:
  struct Thing {
    std::string codename;
    int32_t level = 1, x = 0, y = 0;
  };
  struct City {
    std::vector<Thing> things, heroes;
  };

  explicit CityPlan(const std::filesystem::path& file);  // throws if a line has no valid place

  // Returns a player's city with a town hall of this level.
  City at(int32_t hall, const Ostra::TableSource& tables) const;

  std::string map = "Map1", grid = "map_grid_01";
  City stage(int32_t level) const;  // returns the buildings and heroes of a stage; all have this level

private:
  struct PlannedThing {
    std::string what;
    int32_t x = 0, y = 0;
    int32_t from = 1, to = 99;  // levels of the town hall or the stage at which it exists
  };
  std::vector<PlannedThing> places_;
};
