#pragma once

#include <string>

#include "state/ReqsData.h"

namespace Ostra {

// The place where the player gets an item.
struct ItemSource {
  std::string place;      // such as "工坊"; empty: no place is known
  std::string condition;  // what the player needs first to get the item there, such as "工坊7级"; empty: nothing

  static ItemSource of(const ReqBaseData& thing);
};

}  // namespace Ostra
