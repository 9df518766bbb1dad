#pragma once

#include "BenchClient.h"
#include "units/BaseObject.h"

namespace Ostra::bench {

// A raid on a city that the service finds, with heroes that lead soldiers of all kinds.
struct Raid {
  using Camp = GameBattle::BaseObject::Camp;

  static std::string bot();                     // JSON with the attacker's city
  static void begin(BenchClient& benchClient);  // up to the first step of the fight
  static vec3 gate();                           // where heroes come from
  static void send(size_t soldiers, Camp side, vec3 place);
};

}  // namespace Ostra::bench
