#include "StoredCity.h"

#include "reflection/Type.h"
#include "rules/Days.h"

namespace Ostra {

constexpr std::string_view kServerOnly = "secrets";

StoredCity::StoredCity(JsonObject all) : clientData_(std::move(all)) {
  constexpr size_t kMoreThanAll = 64;
  JsonObject& data = clientData_.get_object();
  data.reserve(data.size() + kMoreThanAll);
  const Json* const stored = data.if_contains(kServerOnly);
  if (!stored) return;
  ReadContext reading("the secrets of a stored city");
  TypeConverter<ServerOnlyPlayerData>::read(*stored, serverOnly, reading);
  data.erase(kServerOnly);
}

// Appends `serverOnly` to `client`, the city as JSON text. This is faster than adding it to a copy of the JSON object.
std::string StoredCity::text(std::string client) const {
  if (serverOnly == ServerOnlyPlayerData()) return client;
  client.pop_back();
  const std::string hidden = writeJson(TypeConverter<ServerOnlyPlayerData>::write(serverOnly));
  return client + fmt::format(R"({}"{}":{}}})", this->clientData().empty() ? "" : ",", kServerOnly, hidden);
}

namespace {

using Difference = WallTime::duration;

// A time at midnight, such as the end of an event, moves by whole days, so that it stays at midnight.
void moveBack(WallTime& time, Difference difference) {
  const bool isMidnight = time == rules::midnight(rules::dayOf(time));
  time -= isMidnight ? std::chrono::floor<std::chrono::days>(difference) : difference;
}

void moveBack(Json& value, Difference difference) {
  // Numbers from this one on are times in ms since 1970, except for the ids of players.
  constexpr int64_t kFirstTime = 1'000'000'000'000;
  if (JsonArray* const list = value.if_array()) {
    for (Json& each : *list) moveBack(each, difference);
  } else if (JsonObject* const object = value.if_object()) {
    for (auto& each : *object)
      if (!each.key().ends_with("Id") && each.key() != "opponent") moveBack(each.value(), difference);
  } else if (value.is_int64() && value.get_int64() >= kFirstTime) {
    WallTime time = fromMs(value);
    moveBack(time, difference);
    value = toMs(time);
  }
}

}  // namespace

void StoredCity::followClock(WallTime now) {
  const Difference ahead = serverOnly.time - now;
  if (ahead <= kLongestDelay) return;
  moveBack(clientData_, ahead);
  for (auto& [list, records] : serverOnly.withoutRow) moveBack(records, ahead);
  for (WallTime* const time : {&serverOnly.time, &serverOnly.battle.begun, &serverOnly.met.time, &serverOnly.lost.time})
    if (*time != WallTime()) *time -= ahead;
}

JsonObject& armourIn(StoredCity& city) {
  Json& all = city[field::kArmour];
  if (!all.is_object()) {
    const JsonObject plain = {{key::kLevel, 1}, {key::kArmourStars, 0}, {key::kPiece, 0}};
    all = {{key::kPlaces, {{"1", plain}, {"2", plain}, {"3", plain}, {"4", plain}}}, {key::kPieces, JsonArray()}};
  }
  return all.get_object();
}

const MemberTable<MaximumDefenderLosses> kEnemyCounts =
    Members<&MaximumDefenderLosses::buildings, &MaximumDefenderLosses::heroes, &MaximumDefenderLosses::soldiers>{};
const MemberTable<RaidLoss> kRaidLoss = Members<&RaidLoss::time, &RaidLoss::gold, &RaidLoss::food, &RaidLoss::honour>{};
const MemberTable<FoundOpponent> kFoundOpponent = Members<&FoundOpponent::id, &FoundOpponent::time,
    &FoundOpponent::gold, &FoundOpponent::food, &FoundOpponent::surprise, &FoundOpponent::report, &FoundOpponent::raid,
    &FoundOpponent::shieldEnd, &FoundOpponent::foes>{};
const MemberTable<UnfinishedBattle> kUnfinishedBattle =
    Members<&UnfinishedBattle::mode, &UnfinishedBattle::target, &UnfinishedBattle::begun, &UnfinishedBattle::price,
        &UnfinishedBattle::tries, &UnfinishedBattle::honour, &UnfinishedBattle::level, &UnfinishedBattle::gold,
        &UnfinishedBattle::food, &UnfinishedBattle::surprise, &UnfinishedBattle::isOfLastWeek>{};
const MemberTable<ServerOnlyPlayerData> kServerOnlyPlayerData =
    Members<&ServerOnlyPlayerData::time, &ServerOnlyPlayerData::day, &ServerOnlyPlayerData::week,
        &ServerOnlyPlayerData::seed, &ServerOnlyPlayerData::isForeseen, &ServerOnlyPlayerData::battle,
        &ServerOnlyPlayerData::met, &ServerOnlyPlayerData::lastMet, &ServerOnlyPlayerData::searches,
        &ServerOnlyPlayerData::raid, &ServerOnlyPlayerData::isSurprise, &ServerOnlyPlayerData::isTooLate,
        &ServerOnlyPlayerData::shieldEnd, &ServerOnlyPlayerData::foes, &ServerOnlyPlayerData::raidsWon,
        &ServerOnlyPlayerData::lost, &ServerOnlyPlayerData::duelStars, &ServerOnlyPlayerData::highestFloor,
        &ServerOnlyPlayerData::charged, &ServerOnlyPlayerData::closedStages, &ServerOnlyPlayerData::withoutRow>{};

}  // namespace Ostra
