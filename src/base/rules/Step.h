#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "tables/TableSource.h"

// What something of the player's needs to rise by one: a hero, a soldier, a piece of equipment. The client offers it,
// the service takes it.
namespace Ostra::rules {

struct Price {
  std::string catalog, type;  // "Ite", "Ite_miji"
  int32_t num = 0;
};
std::vector<Price> pricesOf(const TableSource& tables, std::string_view reqListID);  // of a row of the table req

struct Step {
  std::vector<Price> price;
  int32_t cityLevel = 0;         // that the player must have
  int32_t level = 0, stars = 0;  // that the thing itself must have
  float chance = 1;              // that it works. It is paid anyway

  bool isOpen(int32_t playersLevel, int32_t ownLevel, int32_t ownStars) const {
    return playersLevel >= cityLevel && ownLevel >= level && ownStars >= stars;
  }
};
using NextStep = std::optional<Step>;  // none: it is as high as it can be

}  // namespace Ostra::rules
