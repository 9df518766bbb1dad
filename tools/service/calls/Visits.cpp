#include "../Calls.h"
#include "../Match.h"
#include "../requests/Home.h"

// Looking at others.
namespace Ostra {

namespace {

Json city(const Call& call) {
  return call.inCity([](City& city) -> Json { return shownToOthers(city); });
}
Json heroes(const Call& call) {
  return call.inCity([](City& city) -> Json { return fightersOf(city, part::kAttackers); });
}
Json record(const Call& call) {
  return call.inCity([](City& city) -> Json { return groupIn(city.kept, part::kRecord); });
}

Json raid(const Call& call) {
  const Json kept = call.cities.replays.find(call.player());
  return kept.is_null() ? Json(JsonObject()) : kept;
}

const Calls kVisits = {
    {"visitPlayer", &city},
    {"visitPlayerHeros", &heroes},
    {"visitRecord", &record},
    {"getBattleLog", &raid},
};

}  // namespace
}  // namespace Ostra
