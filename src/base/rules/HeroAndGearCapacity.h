#pragma once

#include <cstdint>
#include <string_view>

namespace Ostra {
struct buildingsTableItem;
struct townhall_levelsTableItem;
}  // namespace Ostra

// How many heroes, soldiers and pieces of equipment and armour a player can own. The limits apply to what the player
// makes, recruits or drafts. Rewards are always given.
namespace Ostra::rules {

struct HeroAndGearCapacity {
  const townhall_levelsTableItem* hall = nullptr;  // null: the player has no town hall
  const buildingsTableItem* tavern = nullptr;

  // Returns true if the player, who owns `held` things of a kind, can own `more`. `catalog` is "Her", "Uni", "Equ" or
  // "Arm"; other things aren't limited.
  bool hasRoom(std::string_view catalog, int32_t held, int32_t more) const;
};

}  // namespace Ostra::rules
