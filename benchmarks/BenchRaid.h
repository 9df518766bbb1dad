#pragma once

#include "BenchmarkedClient.h"
#include "units/BaseObject.h"

namespace Ostra::bench {

// A raid on a city that the service finds. The heroes lead soldiers of three kinds.
struct BenchRaid {
  using Camp = GameBattle::BaseObject::Camp;

  // Returns the attacker's city as JSON. Its town hall has the highest level, so the service offers the largest cities.
  static std::string attackersCity();
  static void begin(BenchmarkedClient& benchClient);         // runs until the first step of the battle
  static vec3 gate();                                        // the position where heroes are deployed
  static void send(size_t soldiers, Camp side, vec3 place);  // spawns soldiers
};

}  // namespace Ostra::bench
