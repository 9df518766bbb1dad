#include "state/PlayerRecord.h"

#include <vector>

#include "core/EventHelper.h"

namespace Ostra {

namespace {

// Filled during start-up and constant afterwards.
std::vector<PlayerRecord::Changes>& declared() {
  static std::vector<PlayerRecord::Changes> all;
  return all;
}

void doEach(void (*PlayerRecord::Changes::*change)()) {
  for (const PlayerRecord::Changes& record : declared())
    if (record.*change) EventHelper::Do(Callback<>(record.*change));
}

}  // namespace

PlayerRecord::PlayerRecord(Changes changes) { declared().push_back(changes); }

void PlayerRecord::ClearAll() { doEach(&Changes::clear); }
void PlayerRecord::BeginDay() { doEach(&Changes::beginDay); }

}  // namespace Ostra
