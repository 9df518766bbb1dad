#pragma once

#include <functional>

#include "../City.h"
#include "rules/Lineup.h"

namespace Ostra {

constexpr int32_t kAttackers = 1, kDefenders = 2, kArena = 4;  // as requests call the lineups

void changeLineup(City& city, int32_t number, const std::function<void(rules::Lineup&)>& change);

}  // namespace Ostra
