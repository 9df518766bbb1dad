#pragma once

#include "Visit.h"
#include "units/BaseObject.h"

namespace Ostra::bench {

// A lord whose heroes lead soldiers of all kinds raids a city that the service finds.
struct Raid {
  using Camp = GameBattle::BaseObject::Camp;

  static std::string lord();        // the visitor's city
  static void begin(Visit& visit);  // up to the first step of the fight
  static vec3 gate();               // where heroes come from
  static void send(size_t soldiers, Camp side, vec3 place);
};

}  // namespace Ostra::bench
