#include "../Calls.h"
#include "../Match.h"
#include "../requests/Home.h"

// Looking at others.
namespace Ostra {

namespace {

template <class Work>
Json withCity(const Call& call, const Work& work) {
  JsonObject kept = call.cities.neighbour(call.player());
  const City::Request nothing{.time = call.now};
  City city(call.cities, call.cities.tables(), kept, nothing, call.player());
  return work(city);
}

Json city(const Call& call) {
  return withCity(call, [](City& city) -> Json { return {{"data", {{"city", shownToOthers(city)}}}}; });
}
Json heroes(const Call& call) {
  return withCity(call, [](City& city) -> Json { return fightersOf(city, "attackLineup"); });
}
Json record(const Call& call) {
  return withCity(call, [](City& city) -> Json { return groupIn(city.kept, "record"); });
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
