#pragma once

#include <algorithm>

#include "rules/Lineup.h"
#include "tables/townhall_levelsTableItem.h"

namespace Ostra::rules {

// The number of heroes that defend a city, and whether another hero can join them. `hall` is the row of the city's town
// hall; null: there is none.
struct DefendingHeroCount {
  int32_t inCity = 0, beforeGate = 0;

  static DefendingHeroCount of(const Lineup& lineup) {
    const auto before = static_cast<int32_t>(std::ranges::count_if(lineup, &isBeforeGate, &GameData::LineupHero::pos));
    return {static_cast<int32_t>(lineup.size()) - before, before};
  }

  bool hasRoom(const townhall_levelsTableItem* hall) const {
    return hall && inCity + beforeGate < hall->DefenceAllHeroNum;
  }
  // Returns true if there is room inside the city. Also checked when a hero moves in from the field before the gate.
  bool hasRoomInCity(const townhall_levelsTableItem* hall) const { return hall && inCity < hall->DefenceHeroNum; }
};

}  // namespace Ostra::rules
