#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "tables/TableProvider.h"

// The next upgrade of a hero, a soldier or a piece of equipment: its price and conditions. The client shows it as an
// offer, the service checks it.
namespace Ostra::rules {

struct Price {
  std::string catalog, type;  // kind and id of an item, such as "Ite" and "Ite_miji"
  int32_t num = 0;
};
// Returns the prices in a row of the table req.
std::vector<Price> pricesOf(const TableProvider& tables, std::string_view reqListID);

struct UpgradeTerms {
  std::vector<Price> price;
  int32_t masteryExperience = 0;  // experience that the hero itself pays, in addition to `price`
  int32_t cityLevel = 0;          // required level of the player
  int32_t level = 0, stars = 0;   // required level and stars of the hero, soldier or piece of equipment
  float chance = 1;               // probability of success, 0 to 1; a failed upgrade must be paid, too

  bool isOpen(int32_t playersLevel, int32_t ownLevel, int32_t ownStars) const {
    return playersLevel >= cityLevel && ownLevel >= level && ownStars >= stars;
  }
};
using NextUpgrade = std::optional<UpgradeTerms>;  // none: the upgrade isn't possible

}  // namespace Ostra::rules
