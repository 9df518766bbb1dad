#pragma once

#include <optional>

#include "../City.h"

namespace Ostra {

void breakOffRaid(City& city, int64_t defender);  // both hear of it

// --- Who plays alone is raided, too, while he is away: so his walls are of use.

// The raid of a bot on a player's city.
struct BotRaid {
  int64_t bot = 0;
  KeptCity kept;     // the bot's city
  JsonObject match;  // what the fight must know
};

std::optional<BotRaid> raidMeanwhile(City& city);  // called when the player logs in; none: no raid is due
// What came of it, as a client would have told it.
void endRaid(Cities& cities, BotRaid raid, const JsonArray& log, WallTime now);

}  // namespace Ostra
