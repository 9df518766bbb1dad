#include "../Match.h"
#include "../WebHandlers.h"
#include "../requests/Home.h"

// Data of a player that other players can see.
namespace Ostra {

namespace {

Json city(const WebCall& call) {
  return call.inCity([](City& city) -> Json { return shownToOthers(city); });
}
Json heroes(const WebCall& call) {
  return call.inCity([](City& city) -> Json { return fightersOf(city, field::kAttackers); });
}
Json record(const WebCall& call) {
  return call.inCity([](City& city) -> Json { return groupIn(city.kept, field::kRecord); });
}

Json raid(const WebCall& call) {
  const Json kept = call.cities.replays.find(call.player());
  return kept.is_null() ? Json(JsonObject()) : kept;
}

const WebHandlers kVisits = {
    {"visitPlayer", &city},
    {"visitPlayerHeros", &heroes},
    {"visitRecord", &record},
    {"getBattleLog", &raid},
};

}  // namespace
}  // namespace Ostra
