#include "../Match.h"
#include "../WebHandlers.h"
#include "../requests/Home.h"

// Data of a player that other players can see.
namespace Ostra {

namespace {

Json city(const WebRequest& request) {
  return request.inCity([](City& city) -> Json { return shownToOthers(city); });
}
Json heroes(const WebRequest& request) {
  return request.inCity([](City& city) -> Json { return fightersOf(city, field::kAttackers); });
}
Json record(const WebRequest& request) {
  return request.inCity([](City& city) -> Json { return groupIn(city.stored, field::kRecord); });
}

Json raid(const WebRequest& request) {
  const Json stored = request.cities.replays.find(request.player());
  return stored.is_null() ? Json(JsonObject()) : stored;
}

const WebHandlers kVisits = {
    {"visitPlayer", &city},
    {"visitPlayerHeros", &heroes},
    {"visitRecord", &record},
    {"getBattleLog", &raid},
};

}  // namespace
}  // namespace Ostra
