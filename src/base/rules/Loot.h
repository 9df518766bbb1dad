#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "values/Geometry.h"

// Computes how much gold and food a raid takes. The service sets the maximum for a city, and distributes it over the
// buildings that store or produce gold and food. During the battle, each hit on such a building takes a part of its
// share; destroying all of them takes the maximum. No player loses more than they own.
namespace Ostra::rules {

struct Loot {
  int32_t gold = 0, food = 0;
};

constexpr Loot lesser(const Loot& a, const Loot& b) {  // the smaller amount of each resource
  return {std::min(a.gold, b.gold), std::min(a.food, b.food)};
}

// Returns the maximum loot of a city: what its mines and farms produce in one hour. `buildings` are rows of the table
// buildings.
Loot maximumLoot(const auto& buildings) {
  Loot loot;
  for (const auto* const row : buildings) {
    if (row->ProducesResource == "Gold") loot.gold += row->ResourcePerHour;
    if (row->ProducesResource == "Elixir") loot.food += row->ResourcePerHour;
  }
  return loot;
}

// Returns the amount that one hit takes from a building. `full` is the building's share before the battle.
// `share` is the part of the building's health that the hit costs. The amount is rounded up, but never exceeds `left`.
inline int32_t lootOfHit(int32_t full, int32_t left, float share) {
  return std::min(left, toInt(std::ceil(static_cast<float>(full) * share)));
}

}  // namespace Ostra::rules
