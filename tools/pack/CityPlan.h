#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "tables/TableSource.h"

// A city as people draw it, content/cities/NAME.txt. Each line is a place, "Tower 11 20": what stands there, and its
// cell; "12-19" repeats it. "3-" or "-4" behind it: only from level 3 on, or until 4. "Hero" is where a defender waits.
// "map Map2 pve_Map2" makes it a stage on that map: everything stands, at the stage's level.
// They stand in the order in which a city grows: of each kind as many, and as high, as the tables allow its hall.
class CityPlan {
public:
  struct Thing {
    std::string codename;
    int32_t level = 1, x = 0, y = 0;
  };
  struct City {
    std::vector<Thing> things, heroes;
  };

  explicit CityPlan(const std::filesystem::path& file);  // throws for a line that says no place

  City at(int32_t hall, const Ostra::TableSource& tables) const;

  std::string map = "Map1", grid = "map_grid_01";
  City stage(int32_t level) const;  // all that stands there then; the level is the stage's

private:
  struct Place {
    std::string what;
    int32_t x = 0, y = 0;
    int32_t from = 1, to = 99;  // levels of the town hall
  };
  std::vector<Place> places_;
};
