#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "../pack/CityPlan.h"
#include "GameTables.h"
#include "StoredCity.h"

namespace Ostra {

// Players controlled by the service, so that a single player has neighbours to raid and rankings to climb. Bots aren't
// stored: the same id always generates the same bot. Their ids are kAbove + 1 to kAbove + kCount. Players never have
// such an id.
class BotPlayers {
public:
  // Number of bots: 100 for each level of the town hall. The bot with the lowest id has the most honour and
  // experience.
  static constexpr int32_t kCount = 1000;
  static constexpr int64_t kAbove = 1'000'000'000;

  BotPlayers(const GameTables& tables, Json newCity);

  static bool isBot(int64_t id) { return id > kAbove && id <= kAbove + kCount; }
  static int32_t hallOf(int64_t id) { return 10 - static_cast<int32_t>((id - kAbove - 1) * 10 / kCount); }
  // Returns the id of a bot with a town hall of this level, or the nearest level from 1 to 10. The same `number` always
  // selects the same bot.
  static int64_t ofHall(int32_t hall, int64_t number);
  static int32_t honourOf(int64_t id) { return static_cast<int32_t>(kCount + kAbove - id) * 4; }

  StoredCity city(int64_t id) const;

private:
  // Strength of a bot at one level of the town hall: an entry of "halls" in bots.json.
  struct BotStrength {
    int32_t heroLevel = 1, stars = 0;
    size_t guards = 1, fighters = 1;  // number of heroes that defend the city; number of heroes for raids and the arena
    size_t captains = 0;              // how many heroes lead soldiers
    int32_t defences = 1;             // the bot has the defence buildings of a city with this level of the town hall
  };

  const GameTables& tables_;
  const Json newCity_;
  std::vector<std::string> families_, names_;
  std::vector<CityPlan> cityPlans_;
  std::vector<BotStrength> strengths_;
};

}  // namespace Ostra
