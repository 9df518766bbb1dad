#include "KeptCity.h"

#include "values/Type.h"

namespace Ostra {

constexpr std::string_view kServerOnly = "secrets";

KeptCity::KeptCity(JsonObject all) : told_(std::move(all)) {
  constexpr size_t kMoreThanAll = 64;
  JsonObject& told = told_.get_object();
  told.reserve(told.size() + kMoreThanAll);
  const Json* const kept = told.if_contains(kServerOnly);
  if (!kept) return;
  Reading reading("a kept city's secrets");
  Ops<ServerOnlyData>::read(*kept, serverOnly, reading);
  told.erase(kServerOnly);
}

// The secrets are written behind the others: to put them among these, one would have to copy the city.
std::string KeptCity::text(std::string told) const {
  if (serverOnly == ServerOnlyData()) return told;
  told.pop_back();
  const std::string hidden = writeJson(Ops<ServerOnlyData>::write(serverOnly));
  return told + fmt::format(R"({}"{}":{}}})", this->told().empty() ? "" : ",", kServerOnly, hidden);
}

const Described<EnemyCounts> kEnemyCounts =
    Members<&EnemyCounts::buildings, &EnemyCounts::heroes, &EnemyCounts::soldiers>{};
const Described<FoundOpponent> kFoundOpponent = Members<&FoundOpponent::id, &FoundOpponent::time, &FoundOpponent::gold,
    &FoundOpponent::food, &FoundOpponent::surprise, &FoundOpponent::report, &FoundOpponent::foes>{};
const Described<OpenBattle> kOpenBattle =
    Members<&OpenBattle::mode, &OpenBattle::target, &OpenBattle::begun, &OpenBattle::price, &OpenBattle::tries,
        &OpenBattle::honour, &OpenBattle::level, &OpenBattle::gold, &OpenBattle::food, &OpenBattle::surprise>{};
const Described<ServerOnlyData> kServerOnlyData = Members<&ServerOnlyData::time, &ServerOnlyData::day,
    &ServerOnlyData::week, &ServerOnlyData::seed, &ServerOnlyData::isForeseen, &ServerOnlyData::battle,
    &ServerOnlyData::met, &ServerOnlyData::lastMet, &ServerOnlyData::searches, &ServerOnlyData::raid,
    &ServerOnlyData::isSurprise, &ServerOnlyData::isTooLate, &ServerOnlyData::foes, &ServerOnlyData::raidsWon,
    &ServerOnlyData::duelStars, &ServerOnlyData::highestFloor, &ServerOnlyData::charged>{};

}  // namespace Ostra
