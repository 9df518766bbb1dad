#pragma once

#include <cstdint>
#include <string_view>

#include "tables/buildingsTableItem.h"

// Which buildings a player can build and move. The other conditions for building are in Requirements.h.
namespace Ostra::rules {

constexpr std::string_view kGate = "Gate";

// Returns true if the shop sells the building. It sells only level 1.
inline bool isInShop(const buildingsTableItem& row) { return row.Level == 1 && row.IsShop; }
// Returns true for the buildings of the shop and for the gate. The player builds the gate in place of its ruin.
inline bool canBeBuilt(const buildingsTableItem& row) {
  return isInShop(row) || (row.Level == 1 && row.BuildingCodenameClient == kGate);
}

// Returns false for obstacles and for parts of the city wall. `codeName` is the building's code name.
constexpr bool canBeMoved(std::string_view codeName, bool isObstacle) {
  return !isObstacle && codeName != kGate && codeName != "GateWall" && codeName != "GateRuin";
}

constexpr int32_t kRefund = 50;  // percent of the price that is refunded when the player cancels work on a building

}  // namespace Ostra::rules
