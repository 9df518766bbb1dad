#include "state/PlayerDataReset.h"

#include <vector>

#include "core/EventHelper.h"

namespace Ostra {

namespace {

// All registrations. They are added during start-up and never change afterwards.
std::vector<PlayerDataReset::Actions>& declared() {
  static std::vector<PlayerDataReset::Actions> all;
  return all;
}

void doEach(void (*PlayerDataReset::Actions::*change)()) {
  for (const PlayerDataReset::Actions& record : declared())
    if (record.*change) EventHelper::Do(Callback<>(record.*change));
}

}  // namespace

PlayerDataReset::PlayerDataReset(Actions changes) { declared().push_back(changes); }

void PlayerDataReset::ClearAll() { doEach(&Actions::clear); }
void PlayerDataReset::BeginDay() { doEach(&Actions::beginDay); }

}  // namespace Ostra
