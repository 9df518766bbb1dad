#pragma once

#include <cstdint>
#include <string>

#include "core/HandOver.h"

namespace Ostra {

// What the records of the player ask of the city that is held. The account answers, as only it knows that city. Read it
// as cityHandOvers().buildingLevel(BuildTID::TownHall).
struct CityHandOvers {
  HandOver<int32_t(const std::string& tid)> buildingLevel{"the level of a building", 0};  // 0: there is none
  HandOver<int64_t()> townHallId{"the id of the town hall", 0};
  HandOver<std::string(const std::string& tid)> buildingRow{
      "the row of a building"};  // its ListID; empty: there is none
};

inline CityHandOvers& cityHandOvers() { return service<CityHandOvers>(); }

}  // namespace Ostra
