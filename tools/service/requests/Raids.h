#pragma once

#include <optional>

#include "../City.h"

namespace Ostra {

// Ends a raid without a result. The attacker gets a message, and so does the defender, unless it is a bot.
void breakOffRaid(City& city, int64_t defender);

// --- Bots raid absent players, so that a city needs its walls in single-player games, too.

// The raid of a bot on a player's city.
struct BotRaid {
  int64_t bot = 0;
  StoredCity stored;  // the bot's city
  JsonObject match;   // the data that the battle needs: see matchOf
};

std::optional<BotRaid> findDueRaid(City& city);  // called when the player logs in or returns home; none: no raid is due
// Stores the result of the raid. `log` is the log that a client would have sent.
void endRaid(Cities& cities, BotRaid raid, const JsonArray& log, WallTime now);

}  // namespace Ostra
