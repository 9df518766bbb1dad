#include "fight/RandomRaid.h"

#include "match/GameBattleHelper.h"
#include "record/Recorder.h"
#include "service/Cities.h"
#include "service/Match.h"
#include "tables/ExcelData.h"
#include "tables/buildingsTableItem.h"
#include "world/Random.h"

namespace Ostra {

namespace {

// Converts some towers. Bots don't do that.
void convertTowers(JsonArray& buildings, Random& random) {
  for (Json& building : buildings) {
    const std::string row = fmt::format("{}{}", jsonText(building.at("c")), building.at("l").as_int64());
    const buildingsTableItem* const tower = ExcelData::GetbuildingsDic().find(row);
    std::vector<std::string> kinds;
    for (int32_t i = 0; tower && i < tower->ChangeToCount(); ++i)
      if (!tower->GetChangeToByIndex(i).empty()) kinds.emplace_back(tower->GetChangeToByIndex(i));
    if (!kinds.empty() && random.whole(0, 2) == 0)
      building.as_object()["c"] = kinds[static_cast<size_t>(random.whole(0, static_cast<int32_t>(kinds.size())))];
  }
}

// Adds random advantages that players can have and bots don't have: talents, laws, awakened heroes, more soldiers for a
// hero, converted towers and artefacts.
void invest(JsonObject& match, Random& random) {
  constexpr const char* kBuffs[] = {
      "Buff_Feat_UnitHP_3", "Buff_Feat_UnitAttack_3", "Buff_Feat_BuildingAttack_3", "Buff_Feat_Law_war_3"};
  constexpr int32_t kAwakenings = 5, kRelics = 18, kTroops = 3;
  for (const char* const side : {"buffs", "oppBuffs"})
    for (const char* const buff : kBuffs)
      if (random.whole(0, 2) == 0) match[side].as_array().push_back(buff);
  for (const char* const side : {"heros", "oppHeros"})
    for (Json& hero : match[side].as_array()) {
      hero.as_object()["awakenCount"] = random.whole(0, 2) * random.whole(1, kAwakenings + 1);
      JsonArray& troops = hero.at("supportUnits").as_array();
      if (!troops.empty()) troops.resize(static_cast<size_t>(random.whole(1, kTroops + 1)), Json(troops[0]));
    }
  JsonArray& buildings = match["oppCity"].at("instances").as_array();
  convertTowers(buildings, random);
  for (Json& building : buildings)
    if (building.at("c") == "Shenqi") building.as_object()["shenqiId"] = std::to_string(random.whole(1, kRelics + 1));
}

// Returns a match between a bot's city and the heroes of another bot that is about as strong.
Json matchByChance(Cities& cities, Random& random) {
  constexpr const char* kTactics[] = {
      "Spe_huojian", "Spe_zhiliao", "Spe_hanliu", "Spe_zhangu", "Spe_dizhen", "Spe_yinshen"};
  constexpr int32_t kHighest = 10, kMostLoot = 50'000;
  const int32_t hall = random.whole(1, kHighest + 1);
  const auto bot = [&](int32_t level) { return BotPlayers::ofHall(level, static_cast<int64_t>(random.bits() >> 1)); };
  const int64_t attacker = bot(std::min(hall + 1, kHighest)), defender = bot(hall);
  StoredCity attackerCity = cities.cityOf(attacker), defenderCity = cities.cityOf(defender);
  const City::Request nothing;
  City from(cities, cities.tables(), attackerCity, nothing, attacker),
      to(cities, cities.tables(), defenderCity, nothing, defender);
  JsonObject match = matchOf(from, to, {random.whole(0, kMostLoot), random.whole(0, kMostLoot)});
  JsonArray& spells = match["spells"].as_array();
  const bool hasTactics = random.whole(0, 2) == 0;
  for (const char* const tactic : kTactics)
    if (hasTactics && random.whole(0, 2) == 0) spells.push_back({{"codeName", tactic}, {"level", random.whole(1, 6)}});
  invest(match, random);
  // Marks the raid as a clan battle, because the client doesn't report clan battles to the service.
  match["sameClanFlag"] = 1;
  return match;
}

}  // namespace

RandomRaid::RandomRaid(Cities& cities, int32_t number) : seed(number) {
  Random random(static_cast<uint64_t>(number));
  match = matchByChance(cities, random);
  for (size_t hero = 0; hero < match.at("heros").as_array().size(); ++hero)
    if (hero == 0 || random.whole(0, 3) > 0)
      deployments.push_back({random.whole(1, kLatest), hero,
          {static_cast<float>(random.whole(5, 24)), static_cast<float>(random.whole(3, 37))}});
  points = random.whole(0, 20);
  isByHand = random.whole(0, 2) == 0;
}

void RandomRaid::begin(const std::function<void()>& step) const {
  Recorder::Instance().Clear();
  Recorder::Instance().matchJson = writeJson(match);
  const auto param = GameBattleHelper::FillBattleData_PVP<PlunderSceneParam>(BattleModeType::PVP, match);
  param->RandomSeed = seed;
  param->StrategyPoint = points;
  Fight(step).begin(std::make_shared<PlunderScene>(), param, isByHand);
}

void RandomRaid::reread() {
  Recorder& recorder = Recorder::Instance();
  recorder.RecordStringReset();
  const std::string start = recorder.StartString();
  const std::vector<std::string> gate{start},
      city{"incityStatFlag" + start, recorder.RecordString(), recorder.RandomRecordString(), recorder.CityEndString()};
  recorder.Clear();
  recorder.LoadServer(gate, true);
  recorder.LoadServer(city, false);
}

}  // namespace Ostra
