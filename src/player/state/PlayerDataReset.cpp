#include "state/PlayerDataReset.h"

#include <vector>

#include "core/EventHelper.h"

namespace Ostra {

namespace {

// The actions of all PlayerDataReset objects. The list only grows while the client starts.
std::vector<PlayerDataReset::Actions>& registrations() {
  static std::vector<PlayerDataReset::Actions> all;
  return all;
}

void callAll(void (*PlayerDataReset::Actions::*change)()) {
  for (const PlayerDataReset::Actions& record : registrations())
    if (record.*change) EventHelper::Do(Callback<>(record.*change));
}

}  // namespace

PlayerDataReset::PlayerDataReset(Actions changes) { registrations().push_back(changes); }

void PlayerDataReset::ClearAll() { callAll(&Actions::clear); }
void PlayerDataReset::BeginDay() { callAll(&Actions::beginDay); }

}  // namespace Ostra
