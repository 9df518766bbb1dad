#pragma once

#include "BenchClient.h"
#include "units/BaseObject.h"

namespace Ostra::bench {

// A bot whose heroes lead soldiers of all kinds raids a city that the service finds.
struct Raid {
  using Camp = GameBattle::BaseObject::Camp;

  static std::string bot();                     // the visitor's city
  static void begin(BenchClient& benchClient);  // up to the first step of the fight
  static vec3 gate();                           // where heroes come from
  static void send(size_t soldiers, Camp side, vec3 place);
};

}  // namespace Ostra::bench
