#include "../Ranks.h"

#include <algorithm>

#include "../WebHandlers.h"
#include "../requests/Activities.h"
#include "rules/Days.h"
#include "rules/Duels.h"

// Rankings.
namespace Ostra {

namespace {

// Returns the rankings after an update of the player who asks. The rows of other players are from their last return
// home.
Ranks& currentRanks(const WebCall& call) {
  Ranks& ranks = call.cities.ranks;
  if (call.cities.has(PlayerId::of(call.player())))
    call.inCity([&](City& city) -> Json {
      ranks.keep(city);
      return nullptr;
    });
  return ranks;
}

template <Ranks::Score kBy>
Json best(const WebCall& call) {
  return currentRanks(call).list(kBy, call.player());
}

// Returns the ranking of the weekly event. param1 is the event's number in the client's lists. Returns an empty list if
// that event isn't running.
Json byActivity(const WebCall& call) {
  constexpr int64_t kFirst = 5;
  const std::string_view event = WeekEvent::ofWeek(rules::weekOf(call.now));
  const int64_t place = std::ranges::find(WeekEvent::kAll, event) - WeekEvent::kAll.begin();
  const bool isOn = call.text("param1") == std::to_string(kFirst + place);
  return isOn ? currentRanks(call).eventList(call.player(), call.now) : JsonArray();
}

// Returns the first 100 places of the arena. Below them it adds the player's own place and up to ten places that the
// player may challenge, spread evenly over the allowed range.
Json onTheLadder(const WebCall& call) {
  constexpr int64_t kBest = 100, kBeside = 5;
  Ranks& ranks = currentRanks(call);
  const Ladder ladder = call.cities.ladder(call.player(), 0);
  std::vector<int64_t> places;
  for (int64_t place = 1; place <= kBest; ++place) places.push_back(place);
  const int64_t own = ladder.find(call.player());
  const auto [first, last] = rules::placesToChallenge(own);
  for (int64_t i = -kBeside; own > 0 && i <= kBeside; ++i)
    if (const int64_t place = own + i * ((i < 0 ? own - first : last - own) / kBeside); place > kBest)
      places.push_back(place);
  JsonArray rows;
  for (const int64_t place : places) {
    const int64_t id = ladder.at(place);
    if (id == 0) continue;
    JsonObject row = ranks.cardOf(id);
    row["ranking"] = row["index"] = place;
    // Other rankings show the lineup for raids. This ranking shows the lineup for the arena.
    if (const Json* const fighters = row.if_contains("arena")) row["heros"] = *fighters;
    rows.push_back(std::move(row));
  }
  return rows;
}

// Returns opponents for duels, as rows of the honour ranking.
Json rivals(const WebCall& call) {
  constexpr size_t kRivals = 5;
  return call.inCity([&](City& city) -> Json {
    std::vector<int64_t> met;
    JsonArray rows;
    while (met.size() < kRivals) {
      const int64_t id = call.cities.neighbourOf(city, met, 0);
      if (id == 0) break;
      met.push_back(id);
      rows.push_back(call.cities.ranks.rowOf(id, Ranks::kHonour));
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
