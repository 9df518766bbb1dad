#pragma once

#include <cstdint>
#include <string_view>

#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/StageTableItem.h"
#include "tables/Table.h"

namespace Ostra::rules {

// Returns false for the first battle of a new player. It has no mission and can't be fought again.
inline bool isInCampaign(const StageTableItem& row) { return !row.Mission.empty(); }

// Returns how many of the player's heroes may fight in a stage. `Row` is the row class of any table of stages. Heroes
// that the stage lends to the player don't count.
template <class Row>
int32_t mostHeroes(const Row& row) {
  constexpr int32_t kLineup = 8;
  if constexpr (requires { row.HeroNum; })
    return row.HeroNum;
  else if constexpr (requires { row.max_combat_number; })
    return row.max_combat_number;
  else
    return kLineup;
}

// Price of a battle at one of the levels that were found outside the city today, as a row of the table req.
inline constexpr std::string_view kExploringPrice = "req_hunt_2";

// Stars that open the chests of a mission, one value per chest.
inline constexpr int32_t kChestStars[] = {5, 10, 15};

// Returns the number of a floor of the tower, from 1; 0: the stage isn't in the tower.
inline int32_t floorOf(std::string_view stage, const Table<PVE_Challenge_MissionTableItem>& tower) {
  int32_t floor = 0;
  for (const PVE_Challenge_MissionTableItem& row : tower)
    if (++floor; row.ListID == stage) return floor;
  return 0;
}

}  // namespace Ostra::rules
