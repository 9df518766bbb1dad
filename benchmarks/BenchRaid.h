#pragma once

#include "BenchmarkedClient.h"
#include "units/BaseObject.h"

namespace Ostra::bench {

// A raid on a city that the service finds.
struct BenchRaid {
  using Camp = GameBattle::BaseObject::Camp;

  // Returns a player's city as JSON. The player can raid other cities, and their heroes have the levels `heroes`. The
  // level of the town hall decides how large the opponents' cities are; 10 is the highest.
  static JsonObject attackersCity(const std::vector<int32_t>& heroes, int32_t playerLevel = 60, int32_t townHall = 10);
  static std::string cityWithSoldiers();  // an attacker's city with eight heroes; three of them lead soldiers
  static void begin(BenchmarkedClient& benchClient);         // runs until the battle has started
  static vec3 gate();                                        // the position where heroes are deployed
  static void send(size_t soldiers, Camp side, vec3 place);  // spawns soldiers
};

}  // namespace Ostra::bench
