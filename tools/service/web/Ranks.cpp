#include "../Ranks.h"

#include <algorithm>

#include "../WebHandlers.h"
#include "../requests/Activities.h"
#include "rules/Days.h"
#include "rules/Duels.h"

// Rankings.
namespace Ostra {

namespace {

// Updates the scores of the requesting player and returns the rankings. The scores of other players are from the last
// time that they returned to the city or looked at a ranking.
Ranks& currentRanks(const WebRequest& request) {
  Ranks& ranks = request.cities.ranks;
  if (request.cities.has(PlayerId::of(request.player())))
    request.inCity([&](City& city) -> Json {
      ranks.update(city);
      return nullptr;
    });
  return ranks;
}

template <Ranks::Score kBy>
Json best(const WebRequest& request) {
  return currentRanks(request).list(kBy, request.player());
}

// Returns the ranking of the weekly event. param1 is the event's number in the client's lists. Returns an empty list if
// that event isn't running.
Json byActivity(const WebRequest& request) {
  constexpr int64_t kFirst = 5;
  const std::string_view event = WeekEvent::ofWeek(rules::weekOf(request.now));
  const int64_t place = std::ranges::find(WeekEvent::kAll, event) - WeekEvent::kAll.begin();
  const bool isOn = request.text("param1") == std::to_string(kFirst + place);
  return isOn ? currentRanks(request).eventList(request.player(), request.now) : JsonArray();
}

// Returns the first 100 places of the arena. Below them it adds the player's own place, and places that the player may
// challenge: up to five above and five below the own place, at equal distances on each side.
Json onTheLadder(const WebRequest& request) {
  constexpr int64_t kBest = 100, kBeside = 5;
  Ranks& ranks = currentRanks(request);
  const RankingLadder ladder = request.cities.ladder(request.player(), 0);
  std::vector<int64_t> places;
  for (int64_t place = 1; place <= kBest; ++place) places.push_back(place);
  const int64_t own = ladder.find(request.player());
  const auto [first, last] = rules::ranksToChallenge(own);
  for (int64_t i = -kBeside; own > 0 && i <= kBeside; ++i)
    if (const int64_t place = own + i * ((i < 0 ? own - first : last - own) / kBeside); place > kBest)
      places.push_back(place);
  JsonArray rows;
  for (const int64_t place : places) {
    const int64_t id = ladder.at(place);
    if (id == 0) continue;
    JsonObject row = ranks.cardOf(id);
    row[key::kPlaceOnLadder] = place;
    row[key::kIndex] = place;
    // Other rankings show the lineup for raids. This ranking shows the lineup for the arena. The copy is needed because
    // `row[...]` can move the members.
    if (row.contains(key::kArenaHeroes)) row[key::kHeroes] = Json(row.at(key::kArenaHeroes));
    rows.push_back(std::move(row));
  }
  return rows;
}

// Returns opponents for duels, as rows of the honour ranking.
Json rivals(const WebRequest& request) {
  constexpr size_t kRivals = 5;
  return request.inCity([&](City& city) -> Json {
    std::vector<int64_t> met;
    JsonArray rows;
    while (met.size() < kRivals) {
      const int64_t id = request.cities.findOpponent(city, met, 0);
      if (id == 0) break;
      met.push_back(id);
      rows.push_back(request.cities.ranks.rowOf(id, Ranks::kHonour));
    }
    return rows;
  });
}

const WebHandlers kRanks = {
    {"getRankList", &best<Ranks::kHonour>},
    {"getRankBattleList", &best<Ranks::kCombatPower>},
    {"getRankLevelList", &best<Ranks::kExperience>},
    {"getRankLadder", &onTheLadder},
    {"getRankActivityList", &byActivity},
    {"getAtivityRank", &rivals},
};

}  // namespace
}  // namespace Ostra
