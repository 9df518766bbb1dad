#pragma once

#include <functional>

#include "../City.h"
#include "rules/Lineup.h"

namespace Ostra {

constexpr int32_t kAttackers = 1, kDefenders = 2, kArena = 4;  // numbers of the lineups in requests

void changeLineup(City& city, int32_t number, const std::function<void(rules::Lineup&)>& change);
// Throws a Refusal if a hero can't have this position.
void requirePosition(City& city, int32_t lineup, GameData::Pos place, int32_t index);

}  // namespace Ostra
