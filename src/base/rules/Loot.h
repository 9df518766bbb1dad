#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "values/Geometry.h"

// How much a raid takes. The service says what lies open in a city. The battle takes it from the stores blow by blow,
// and who razes the city has it all. In the end nobody loses more than he has.
namespace Ostra::rules {

struct Loot {
  int32_t gold = 0, food = 0;
};

constexpr Loot lesser(const Loot& a, const Loot& b) {  // of each the smaller amount
  return {std::min(a.gold, b.gold), std::min(a.food, b.food)};
}

// As much as the city's mines make in an hour. `buildings` are rows of the table.
Loot openLoot(const auto& buildings) {
  Loot loot;
  for (const auto* const row : buildings) {
    if (row->ProducesResource == "Gold") loot.gold += row->ResourcePerHour;
    if (row->ProducesResource == "Elixir") loot.food += row->ResourcePerHour;
  }
  return loot;
}

// Of a store that held `full` in the beginning, a blow that costs it this share of its strength takes the same share,
// rounded up, as long as anything is left.
inline int32_t takenFromStore(int32_t full, int32_t left, float share) {
  return std::min(left, toInt(std::ceil(static_cast<float>(full) * share)));
}

}  // namespace Ostra::rules
