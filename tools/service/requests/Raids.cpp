#include "Raids.h"

#include <algorithm>

#include "../Cities.h"
#include "../Handlers.h"
#include "../Match.h"
#include "../RequestParser.h"
#include "Battles.h"
#include "Feats.h"
#include "Heroes.h"
#include "Tasks.h"
#include "net/messages/BattleLog.h"
#include "net/messages/Battles.h"
#include "net/messages/ServerRecords.h"
#include "rules/Days.h"
#include "rules/Loot.h"
#include "rules/Prices.h"
#include "rules/Production.h"
#include "tables/ItemTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/townhall_levelsTableItem.h"

// Raids on other cities. The client reports the result. The service refuses impossible stars and loot, and corrects
// other numbers that are too high.
namespace Ostra {

namespace {

// --- The search for an opponent. `met` stores the opponent until the raid begins.

// Reads the ids of opponents that this series of searches has already found, such as "12,1000000007"; "0": none.
std::vector<int64_t> idsIn(std::string_view text) {
  std::vector<int64_t> ids;
  while (!text.empty()) {
    const std::string_view id = text.substr(0, text.find(','));
    text.remove_prefix(std::min(text.size(), id.size() + 1));
    ids.push_back(PlayerId::read(id));
  }
  return ids;
}

// Limits the loot to what the defender owns. The loot from a bot isn't limited.
Loot limitedToOwned(const Loot& loot, const City& defender) {
  if (BotPlayers::isBot(defender.id)) return loot;
  return rules::lesser(loot, {number(defender.stored, field::kGold), number(defender.stored, field::kFood)});
}

Loot lootOf(City& defender) {
  std::vector<const buildingsTableItem*> buildings;
  for (const Json& each : defender.things())
    if (const auto* const row = defender.findRow(nameOf(each), levelOf(each))) buildings.push_back(row);
  return limitedToOwned(rules::maximumLoot(buildings), defender);
}

// Returns how many buildings, heroes and soldiers the defender can lose at most. All soldiers are summoned during the
// battle, by heroes and by some buildings.
MaximumDefenderLosses maximumDefenderLossesOf(City& defender, const JsonObject& match) {
  constexpr int32_t kSummonedEach = 200;  // limit for the soldiers that a hero or building summons in a raid
  const auto heroes = static_cast<int32_t>(match.at("oppHeros").as_array().size());
  const auto summoners = std::ranges::count_if(defender.things(), [&](const Json& each) {
    const auto* const row = defender.findRow(nameOf(each), levelOf(each));
    return row && !row->Summon.empty();
  });
  return {.buildings = static_cast<int32_t>(defender.things().size()),
      .heroes = heroes,
      .soldiers = (heroes + static_cast<int32_t>(summoners)) * kSummonedEach};
}

// Returns the end of the city's last shield.
WallTime shieldEndOf(City& city) {
  WallTime end;
  for (const Json& buff : listIn(city.stored, field::kBuffs))
    if (nameOf(buff) == "Shield") end = std::max(end, endOf(buff));
  return end;
}
bool isShielded(City& city) { return shieldEndOf(city) > city.now; }

JsonObject prepareMatch(City& city, City& defender, std::string_view report = "", int32_t percentOfLoot = 100) {
  const Loot open = lootOf(defender), loot{open.gold * percentOfLoot / 100, open.food * percentOfLoot / 100};
  city.stored.serverOnly.lastMet = defender.id;
  JsonObject match = matchOf(city, defender, loot);
  city.stored.serverOnly.met = {.id = defender.id,
      .time = city.now,
      .gold = loot.gold,
      .food = loot.food,
      .report = std::string(report),
      .shieldEnd = shieldEndOf(defender),
      .foes = maximumDefenderLossesOf(defender, match)};
  return match;
}

// Begins the replay of a raid with the match that the attacker has got: the defender may have changed the lineup since.
int64_t beginReplay(City& city, JsonObject match) {
  const JsonObject self = arenaSideOf(city, field::kAttackers);
  for (const auto& [key, from] : {std::pair("name", "cityName"), std::pair("level", "cityLevel"),
           std::pair("head", "head"), std::pair("title", "title")})
    match[key] = self.at(from);
  match[key::kAttackersHonour] = city.honour();
  match[key::kAttackersClan] = city.clan();
  match[key::kActivityTitle] = "";
  return city.cities.replays.begin(city.id, match);
}

// Returns the match against an opponent from a search or for a revenge.
Json meet(City& city, int64_t opponent, std::string_view report = "") {
  StoredCity theirs = city.cities.cityOf(opponent);
  City defender = city.otherCity(theirs, opponent);
  JsonObject match = prepareMatch(city, defender, report);
  if (!BotPlayers::isBot(opponent))  // bots don't watch replays
    city.stored.serverOnly.met.raid = beginReplay(city, match);
  return match;
}

// Returns the strongest camp for a player of this level: a row of PVE_LEVEL with buildings. Other rows have
// only heroes, and nothing to plunder. null: there is none.
const PVE_LEVELTableItem* campFor(const City& city) {
  constexpr int32_t kHeroesOnly = 0;
  const PVE_LEVELTableItem* found = nullptr;
  for (const PVE_LEVELTableItem& level : city.tables.get<PVE_LEVELTableItem>())
    if (level.level_type != kHeroesOnly && level.Lowestlevel <= city.level()) found = &level;
  return found;
}

Json beginCampBattle(City& city, const PVE_LEVELTableItem& camp) {
  beginBattle(
      city, {.mode = "level", .target = camp.ListID, .loot = {camp.gold_limit, camp.food_limit}, .canSurprise = true});
  return {{"stageCodename", camp.ListID.view()}};
}

Json search(City& city, const C2S_Search_opponents& asked) {
  std::vector<int64_t> met = idsIn(asked.ignored);
  const bool isCamp = isFighting(city, "level");                     // the last search found a camp
  const bool isNext = isCamp || city.stored.serverOnly.met.id != 0;  // the player searches again without returning home
  const bool isPaid = isNext || met != std::vector<int64_t>{0};      // only the first search of a series is free
  if (const auto last = city.stored.serverOnly.lastMet) met.push_back(*last);
  const int64_t found = city.cities.findOpponent(city, met, std::clamp(asked.direction, -1, 1));
  if (found == 0) return Json();  // the player pays nothing, and can still attack the last opponent
  leaveBattle(city);
  if (isPaid) {
    const townhall_levelsTableItem* const hall = city.hallRow();
    const auto cost = static_cast<float>(hall ? hall->AttackCost : 0);
    const int32_t price = rules::applyModifier(cost, city.modifierOf("LootConsume"));
    city.pay({{"Res", "Gold", price}});
  }
  // Free searches don't count. Otherwise the player could find camps for nothing, by returning home after each search.
  const int32_t searches = city.global("RAID_SEARCHES_TO_STAGE");
  if (isPaid && searches > 0 && ++city.stored.serverOnly.searches % searches == 0)
    if (const PVE_LEVELTableItem* const camp = campFor(city)) return beginCampBattle(city, *camp);
  return meet(city, found);
}

struct RevengeRefusal : Refusal {  // after this refusal the client shows a message, and doesn't return to the login
  explicit RevengeRefusal(std::string_view report) : Refusal("Revenge for the report {} isn't possible", report) {
    status = -5;
  }
};

JsonObject* reportOf(City& city, std::string_view id) {
  for (Json& report : listIn(city.stored, field::kReports))
    if (textIn(report, key::kEntryId) == id) return &report.as_object();
  return nullptr;
}

constexpr int32_t kRevengeOpen = 0,
                  kRevengeTaken = 2;  // values of "revenge" in a report: still possible, already taken

Json revenge(City& city, const C2S_Revenge& asked) {
  const JsonObject* const report = reportOf(city, asked.raidVOId);
  if (!report || report->at(key::kRevenge) != kRevengeOpen) throw RevengeRefusal(asked.raidVOId);
  return meet(city, report->at(key::kAttackerId).to_number<int64_t>(), asked.raidVOId);
}

Json surprise(City& city, const C2S_Sneak_Raid& asked) {
  const auto* const item = city.tables.get<ItemTableItem>().find(asked.listID);
  FoundOpponent& met = city.stored.serverOnly.met;
  // The player tries a surprise attack while viewing the opponent's city. A raid hasn't begun for the service then, so
  // `met` stores the result. Duels and other attacks have begun, so unfinishedBattle() stores it.
  std::optional<int32_t>& tried = met.id != 0 ? met.surprise : unfinishedBattle(city).surprise;
  if (!item || item->SneakAttackSuccessRate <= 0 || tried != kUntried)
    throw Refusal("The item '{}' can't be used for a surprise attack now", asked.listID);
  city.pay({{"Ite", asked.listID, 1}});
  const bool isSurprised = city.randomNumbers().belowOne() < static_cast<double>(item->SneakAttackSuccessRate);
  tried = isSurprised ? kSurprised : kSeen;
  return Json(isSurprised ? "1" : "0");
}

// --- The raid, as the client reports it.

// The result of a raid, such as "cityResult:1,cityStars:3,...". ValueIndex has the indices of its values.
struct RaidResult {
  enum ValueIndex { kStars = 1, kHonour = 2, kGold = 5, kFood = 6, kDestroyed = 7, kBuildings, kHeroes, kSoldiers };
  std::vector<int32_t> values;
  int32_t operator[](ValueIndex place) const { return values.at(place); }

  // A lost raid without any damage.
  explicit RaidResult(int32_t lostHonour) : values(kSoldiers + 1) { values[kHonour] = -lostHonour; }
  explicit RaidResult(std::string_view line) {
    if (std::ranges::count(line, ',') < kSoldiers) throw Refusal("The result of the raid is incomplete");
    while (values.size() <= kSoldiers) {  // the service doesn't need the values after that
      const std::string_view each = line.substr(0, line.find(','));
      line.remove_prefix(std::min(line.size(), each.size() + 1));
      values.push_back(readNumber<int32_t>(each.substr(each.find(':') + 1), "A value in the result of the raid"));
    }
    constexpr int32_t kMost = 10'000;  // maximum of each of these numbers: far more than a city has
    for (const ValueIndex counted : {kDestroyed, kBuildings, kHeroes, kSoldiers})
      if (values[counted] < 0 || values[counted] > kMost)
        throw Refusal("A raid can't destroy {} things or units", values[counted]);
  }

  // Limits the values for records and reports to what is possible. The service computes the honour itself.
  void correct(int32_t honour, const MaximumDefenderLosses& foes) {
    const auto cut = [&](ValueIndex place, int32_t most) { values[place] = std::min(values[place], most); };
    values[kHonour] = honour;
    cut(kDestroyed, 100);  // the percentage of destroyed buildings is at most 100
    cut(kBuildings, foes.buildings);
    cut(kHeroes, foes.heroes);
    cut(kSoldiers, foes.soldiers);
  }
};

void beginRaid(City& city) {
  ServerOnlyPlayerData& serverOnly = city.stored.serverOnly;
  const FoundOpponent met = std::exchange(serverOnly.met, {});
  // Maximum time between the search and the start of a raid. After that, a raid on another player gives no loot.
  // Usually the client starts the attack much earlier, but not if the device was in sleep mode.
  constexpr auto kAtMost = std::chrono::minutes(10);
  if (met.id == 0) throw Refusal("The player has no opponent for a raid");
  const Loot loot{met.gold, met.food};
  const std::string price =
      rules::priceOfRaid(jsonInteger<int32_t>(triesOf(city, "raid")), city.tables.get<globalsTableItem>());
  beginBattle(city, {.mode = "raid",
                        .target = std::to_string(met.id),
                        .price = price.empty() ? City::Prices() : city.prices(price),
                        .tries = "raid",
                        .honour = city.global("RAID_HONOR_FAIL"),
                        .loot = loot});
  endShield(city);
  if (JsonObject* const report = reportOf(city, met.report)) (*report)[key::kRevenge] = kRevengeTaken;
  serverOnly.raid = met.raid;
  serverOnly.isTooLate = city.now - met.time > kAtMost;
  serverOnly.isSurprise = met.surprise == kSurprised;
  serverOnly.shieldEnd = met.shieldEnd;
  serverOnly.foes = met.foes;
}

// Adds a raid to the list that counts raids by their stars.
void countStars(JsonArray& byStars, int32_t stars) {
  for (Json& each : byStars)
    if (each.at(key::kWonStars) == stars) return void(addTo(each.as_object(), key::kCount));
  byStars.push_back({{key::kWonStars, stars}, {key::kCount, 1}});
}

// Adds a raid to the numbers in a player's record. `raids` and `byStars` are those of the attacks or of the defences.
void countRaid(JsonObject& record, JsonKey raids, JsonKey byStars, int32_t stars) {
  addTo(record, raids);
  countStars(listIn(record, byStars), stars);
  record[key::kFights] = rules::changed(number(record, key::kAttacks), number(record, key::kDefences));
}

void updateRecord(City& city, const RaidResult& outcome) {
  JsonObject& record = groupIn(city.stored, field::kRecord);
  const auto most = [&](JsonKey name, int32_t value) { record[name] = std::max(number(record, name), value); };
  const bool hasWon = outcome[RaidResult::kStars] > 0;
  countRaid(record, key::kAttacks, key::kAttacksByStars, outcome[RaidResult::kStars]);
  if (!hasWon) record[key::kVictoriesInARow] = 0;
  most(key::kMostVictoriesInARow, hasWon ? addTo(record, key::kVictoriesInARow) : 0);
  addTo(record, key::kDestroyedBuildings, outcome[RaidResult::kBuildings]);
  addTo(record, key::kKilledHeroes, outcome[RaidResult::kHeroes]);
  addTo(record, key::kKilledSoldiers, outcome[RaidResult::kSoldiers]);
  addTo(record, key::kAllGold, outcome[RaidResult::kGold]);
  addTo(record, key::kAllFood, outcome[RaidResult::kFood]);
  most(key::kMostGold, outcome[RaidResult::kGold]);
  most(key::kMostFood, outcome[RaidResult::kFood]);
}

// If the attacker has destroyed buildings without a successful surprise attack, the gate is broken, and its repair
// starts, unless one is already running. Returns the end of the current or last repair in ms; 0: the gate was never
// broken.
int64_t breakGate(City& defender, const RaidResult& outcome, bool isSurprised) {
  for (Json& each : defender.things()) {
    JsonObject& gate = each.as_object();
    if (nameOf(gate) != "Gate") continue;
    if (outcome[RaidResult::kDestroyed] > 0 && !isSurprised && defender.isOver(endOf(gate)))
      gate[key::kEndTime] =
          toMs(defender.now + std::chrono::seconds(defender.row("Gate", levelOf(gate)).GateRecoverTime));
    return gate[key::kEndTime].to_number<int64_t>();
  }
  return 0;
}

// Changes the defender's honour, which can't fall below 0. Returns the actual change.
int32_t changeHonour(City& defender, int32_t change) {
  change = std::max(change, -defender.honour());
  defender.gain({{"Honor", "Honor", std::max(change, 0)}});
  defender.pay({{"Honor", "Honor", std::max(-change, 0)}});
  return change;
}

// Returns the report that the defender can read. It also identifies the replay, and allows a revenge. `honour`: change
// of the defender's honour.
JsonObject makeReport(City& attacker, int64_t raid, const RaidResult& outcome, const Loot& loot, int32_t honour) {
  JsonArray heroes;
  for (const Json& hero : headsOf(fightersOf(attacker, field::kAttackers)))
    heroes.push_back({{"codeName", hero.at(key::kCodename)}, {"advanceCount", hero.at(key::kAdvance)},
        {"level", hero.at(key::kLevel)}, {"tupoCount", hero.at(key::kBreakthroughs)}});
  return {{"time", toMs(attacker.now)}, {"id", std::to_string(raid)}, {"attackerId", attacker.id},
      {"attackerName", attacker.stored.at(field::kName)}, {"attackerLevel", attacker.level()},
      {"attackerHonor", attacker.honour()}, {"title", attacker.title()}, {"activityTitle", ""},
      {"head", attacker.stored[field::kWho].at(key::kHead)},
      {"res", {{{"type", "Gold"}, {"num", loot.gold}}, {{"type", "Elixir"}, {"num", loot.food}}}},
      {"sneakSucceed", attacker.stored.serverOnly.isSurprise ? "true" : "false"}, {"gateStar", 0},
      {"gateRewardHonor", 0}, {"buidingScore", outcome[RaidResult::kDestroyed]}, {"star", outcome[RaidResult::kStars]},
      {"rewardHonor", -honour}, {"heros", heroes}, {key::kRevenge, kRevengeOpen},
      {"replayVersion", attacker.global("BATTLE_REPLAY_DEF_VERSION")}};
}

// Adds a report. If there are too many then, removes the oldest ones and their replays.
void addReport(City& defender, const JsonObject& report) {
  JsonArray& reports = listIn(defender.stored, field::kReports);
  reports.insert(reports.begin(), report);
  while (reports.size() > static_cast<size_t>(defender.global("BATTLE_LOG_NUM"))) {
    defender.cities.replays.forget(PlayerId::read(textIn(reports.back(), key::kEntryId)));
    reports.pop_back();
  }
}

// The defender loses the loot, and the honour that the attacker wins. If the attacker has lost, the defender wins
// honour. In both cases, the city is then protected for some time.
void applyToDefender(City& attacker, City& defender, int64_t raid, const RaidResult& outcome, const Loot& loot) {
  const Loot lost = limitedToOwned(loot, defender);
  defender.pay({{"Res", "Gold", lost.gold}, {"Res", "Elixir", lost.food}});
  const int32_t honour = changeHonour(defender, -outcome[RaidResult::kHonour]);
  RaidLoss& recent = defender.recentLoss();
  recent = {attacker.now, recent.gold + lost.gold, recent.food + lost.food, recent.honour + std::max(-honour, 0)};
  countRaid(
      groupIn(defender.stored, field::kRecord), key::kDefences, key::kDefencesByStars, outcome[RaidResult::kStars]);
  const int64_t gateEnd = breakGate(defender, outcome, attacker.stored.serverOnly.isSurprise);
  const int64_t shieldEnd = toMs(attacker.now + std::chrono::hours(attacker.global("RAID_SHIELD_HOURS")));
  giveBuff(defender, "Buff_Shield", shieldEnd);

  const JsonObject report = makeReport(attacker, raid, outcome, loot, honour);
  addReport(defender, report);
  JsonObject news = TypeConverter<GameModel::ProtocolStructure::MyCityStatus>::write(
      {.attackName = jsonText(attacker.stored.at(field::kName)),
          .attackTime = toMs(attacker.now),
          .gateEndTime = gateEnd,
          .gold = loot.gold,
          .oil = loot.food,
          .sheild = shieldEnd,
          .userId = attacker.id})
                        .as_object();
  news[key::kReport] = report;
  defender.tell("S2C_City_Attacked", news);
}

Json finishRaid(City& city, const std::string& result) {
  RaidResult outcome(result);
  const int32_t stars = outcome[RaidResult::kStars];
  Loot loot{outcome[RaidResult::kGold], outcome[RaidResult::kFood]};
  const int64_t defender = PlayerId::read(endBattle(city, "raid", stars, loot).target);
  const City::Prices honour = forStars({{"Honor", "Honor", city.global("RAID_HONOR_WIN")}}, stars);
  outcome.correct(stars > 0 ? honour[0].num : -city.global("RAID_HONOR_FAIL"), city.stored.serverOnly.foes);

  // There is no loot if the raid began too long after the search, because the defender may have spent the gold. There
  // is none either if another raid has ended meanwhile, because the defender has a new shield then. Bots always lose
  // the loot: they don't spend gold, and have no new shields.
  bool isTooLate = false;
  if (!BotPlayers::isBot(defender)) {
    StoredCity theirs = city.cities.cityOf(defender);
    City other = city.otherCity(theirs, defender);
    isTooLate = city.stored.serverOnly.isTooLate ||
                (isShielded(other) && shieldEndOf(other) > city.stored.serverOnly.shieldEnd);
    loot = limitedToOwned(loot, other);
  }
  if (isTooLate) loot = {};
  outcome.values[RaidResult::kGold] = loot.gold;
  outcome.values[RaidResult::kFood] = loot.food;

  updateRecord(city, outcome);

  City::Prices won = {{"Res", "Gold", loot.gold}, {"Res", "Elixir", loot.food}};
  if (stars > 0) {
    won.push_back(honour[0]);
    countBountyAction(city, BountyAction::WinRaid);
    const int32_t wins = city.global("RAID_WINS_TO_SPOIL");
    if (wins > 0 && ++city.stored.serverOnly.raidsWon % wins == 0) won.push_back({"Spo", "Spo_1", 1});
  }
  const Loot more = lootBonus(city, loot);
  const City::Prices bonus = {{"Res", "Gold", more.gold}, {"Res", "Elixir", more.food}};
  city.gain(won);
  city.gain(bonus);
  const int32_t experience = stars * city.global("FIGHT_MASTERY_EXP");
  addFightExperience(city, experience);
  if (const std::optional<int64_t> raid = city.stored.serverOnly.raid) {
    if (isTooLate) {
      city.cities.replays.forget(*raid);
    } else {
      city.cities.replays.finish(*raid);
      city.cities.visit(city, defender, [&](City& theirs) { applyToDefender(city, theirs, *raid, outcome, loot); });
    }
  }
  return {{"honor", stars > 0 ? honour[0].num : city.global("RAID_HONOR_FAIL")}, {"reqs", City::listed(won)},
      {"spoilReqs", JsonArray()}, {"openSpoil", JsonArray()}, {"battleAchievement", JsonArray()},
      {"buffReqs", City::listed(bonus)}, {"heroMasteryExp", experience}};
}

enum { kBegins, kAtTheGate, kGateEnds, kInTheCity, kEnds };

JsonArray listOf(const Json& told, const char* name) {
  constexpr size_t kMost = 300;  // maximum length of a list in a message
  const Json* const list = told.as_object().if_contains(name);
  if (!list) return {};
  if (list->as_array().size() > kMost)
    throw Refusal(
        "The list '{1}' in a message of a raid has {0} entries, which is too many", list->as_array().size(), name);
  return list->get_array();
}

// The client sends the log of a raid in several messages. Only the last one gets a reply: the result of the raid.
std::optional<Json> handleRaidLog(City& city, const C2S_Battle_Log& asked) {
  if (asked.state == kBegins) beginRaid(city);
  if (asked.state != kEnds && !isFighting(city, "raid")) return {};  // a message that arrives late
  const Json told = parseJson(asked.log, "a battle log");
  for (const char* const who : {"cmdHeros", "cmdGateHeros"})
    for (const Json& hero : listOf(told, who)) city.hero(hero.at("uid").to_number<int64_t>());
  std::vector<std::string> texts;
  for (const Json& text : listOf(told, "cmds")) texts.push_back(jsonText(text.at("testData")));
  if (const std::optional<int64_t> raid = city.stored.serverOnly.raid)
    city.cities.replays.add(*raid, asked.state <= kGateEnds ? Replays::kGate : Replays::kCity, texts);
  return asked.state == kEnds ? std::optional(finishRaid(city, texts.empty() ? "" : texts.back())) : std::nullopt;
}

const Handlers kRaids = {search, revenge, surprise, handleRaidLog};

}  // namespace

void breakOffRaid(City& city, int64_t defender) {
  city.tellAfterReturn("S2C_Raid_Broken_Off", city.cities.cityOf(defender).at(field::kName));
  const RaidResult lost(city.global("RAID_HONOR_FAIL"));
  updateRecord(city, lost);
  const std::optional<int64_t> raid = city.stored.serverOnly.raid;
  if (!raid) return;
  city.cities.replays.finish(*raid);
  city.cities.visit(city, defender, [&](City& theirs) { applyToDefender(city, theirs, *raid, lost, {}); });
}

// --- Raids on absent players.

std::optional<BotRaid> findDueRaid(City& city) {
  const auto isPast = [&](WallTime time, const char* hours) {
    return city.now - time >= std::chrono::hours(city.global(hours));
  };
  const WallTime last = city.stored.serverOnly.time;
  if (last == WallTime() || isShielded(city) || !isPast(last, "RAID_AWAY_HOURS") ||
      !isPast(fromMs(city.stored.at(field::kFounded)), "RAID_PEACE_HOURS"))
    return {};
  BotRaid raid{.bot = BotPlayers::ofHall(city.hallLevel(), city.id + rules::dayOf(city.now))};
  raid.stored = city.cities.cityOf(raid.bot);
  City bot = city.otherCity(raid.stored, raid.bot);
  // The city defends itself as the player left it, with the buffs that were active then. They protect an absent player:
  // at the login, all that last no longer than RAID_AWAY_HOURS have ended.
  StoredCity left = city.cities.cityOf(city.id);
  const City::Request departure{.time = last};
  City defender(city.cities, city.tables, left, departure, city.id);
  raid.match = prepareMatch(bot, defender, "", city.global("RAID_AWAY_PERCENT"));
  return raid;
}

void endRaid(Cities& cities, BotRaid raid, const JsonArray& log, WallTime now) {
  const auto asBot = [&](WallTime time, const auto& act) {
    const City::Request request{.time = time};
    City bot(cities, cities.tables(), raid.stored, request, raid.bot);
    act(bot);
  };
  const auto tell = [&](int32_t state, std::span<const Json> texts, WallTime time) {
    JsonArray cmds;
    for (const Json& text : texts) cmds.push_back({{"testData", text}});
    asBot(time, [&](City& bot) { handleRaidLog(bot, {state, writeJson(JsonObject{{"cmds", cmds}})}); });
  };
  const std::span<const Json> texts(log.data(), log.size());
  if (texts.size() < 3) throw Error("A bot's raid has {} log entries instead of at least 3", texts.size());
  // The simulation can be much faster than a real raid. So the raid gets a start that is at least 3 minutes ago.
  const WallTime begun = std::min(raid.stored.serverOnly.met.time, now - std::chrono::minutes(3));
  asBot(begun, [&](City& bot) { bot.stored.serverOnly.met.raid = beginReplay(bot, raid.match); });
  tell(kBegins, texts.first(1), begun);
  tell(kInTheCity, texts.subspan(1, 1), begun);
  tell(kEnds, texts.subspan(2), now);
}
}  // namespace Ostra
