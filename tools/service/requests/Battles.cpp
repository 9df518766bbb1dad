#include "Battles.h"

#include <algorithm>

#include "../Handlers.h"
#include "../PlayerId.h"
#include "Activities.h"
#include "Raids.h"
#include "net/messages/Battles.h"
#include "rules/Daily.h"
#include "rules/Days.h"
#include "tables/globalsTableItem.h"

namespace Ostra {

namespace {

using KvLib::GameSceneType;
using std::chrono::seconds;

// Names of the counters of today's attempts, by type of battle. The client also counts some of them.
constexpr struct {
  std::string_view what;
  CityDataField group;
  JsonKey name;
} kCounters[] = {
    {"raid", field::kCounts, key::kRaidsToday},
    {"duel", field::kCounts, key::kDuelsToday},
    {"arena", field::kArena, key::kTimes},
    {"drill", field::kDrillTries, key::kTriesInDrill},
};

void countAttempt(City& city, std::string_view tries, int32_t more) {
  if (tries.empty()) return;
  Json& count = triesOf(city, tries);
  count = jsonInteger<int32_t>(count) + more;
}

// An attack on another city ends the attacker's shield. Before a duel or an expedition the player can look at the
// opponent's city first, and the service doesn't learn when the attack begins. So the shield ends only after such a
// battle.
void endShieldAfter(City& city, const UnfinishedBattle& battle) {
  if (battle.mode == "duel" || battle.mode == "expedition") endShield(city);
}

void loseHonour(City& city, const UnfinishedBattle& battle) {
  city.pay({{"Honor", "Honor", std::min(battle.honour, city.honour())}});
}

}  // namespace

UnfinishedBattle& unfinishedBattle(City& city) { return city.stored.serverOnly.battle; }

void endShield(City& city) {
  eraseIf(listIn(city.stored, field::kBuffs), [](const Json& buff) { return nameOf(buff) == "Shield"; });
}

Json& triesOf(City& city, std::string_view what) {
  const auto counter = std::ranges::find(kCounters, what, [](const auto& each) { return each.what; });
  Json* count = counter == std::end(kCounters) ? nullptr : &groupIn(city.stored, counter->group)[counter->name];
  for (Json& find : listIn(city.stored, field::kFinds))
    if (find.at(key::kUuid).as_string() == what) count = &find.as_object()[key::kTimes];
  if (!count) count = &groupIn(groupIn(city.stored, field::kStages), JsonKey(what))[key::kTimes];
  if (!count->is_number()) *count = 0;
  return *count;
}

void beginBattlesOfDay(City& city) {
  for (const auto& counter : kCounters) groupIn(city.stored, counter.group)[counter.name] = 0;
  groupIn(city.stored, field::kDrillTries)[key::kBoughtTries] = 0;
  for (auto& stage : groupIn(city.stored, field::kStages)) stage.value().as_object()[key::kTimes] = 0;
  city.stored[field::kExpedition] = 0;
  forgetDuels(city);
  selectFoundLevels(city);
}

void beginBattle(City& city, const Battle& battle) {
  leaveBattle(city);
  if (battle.triesADay > 0 &&
      rules::triesLeft(battle.triesADay, jsonInteger<int32_t>(triesOf(city, battle.tries))) == 0)
    throw Refusal("No attempts are left today for '{}': the limit is {} a day", battle.tries, battle.triesADay);
  const int32_t level = city.level();
  city.pay(battle.price);
  countAttempt(city, battle.tries, 1);
  JsonArray price;
  for (const rules::Price& each : battle.price) price.push_back({each.catalog, each.type, each.num});
  unfinishedBattle(city) = {.mode = std::string(battle.mode),
      .target = std::string(battle.target),
      .begun = city.now,
      .price = price,
      .tries = std::string(battle.tries),
      .honour = battle.honour,
      .level = level,
      .gold = battle.loot.gold,
      .food = battle.loot.food,
      .surprise = battle.canSurprise ? std::optional(kUntried) : std::nullopt};
  city.stored.serverOnly.met = {};  // discards the opponent from a search or for a revenge
}

void closeStage(City& city, std::string stage) {
  constexpr size_t kRemembered = 30;
  std::vector<std::string>& closed = city.stored.serverOnly.closedStages;
  if (std::ranges::count(closed, stage) > 0) return;
  if (closed.size() == kRemembered) closed.erase(closed.begin());
  closed.push_back(std::move(stage));
}

bool beginAtClosedStage(City& city, const std::string& stage, const Battle& battle) {
  if (std::erase(city.stored.serverOnly.closedStages, stage) == 0) return false;
  beginBattle(city, battle);
  unfinishedBattle(city).isOfLastWeek = true;
  return true;
}

UnfinishedBattle endBattle(City& city, std::string_view mode, int32_t stars, const Loot& taken) {
  UnfinishedBattle battle = std::exchange(unfinishedBattle(city), {});
  if (battle.mode != mode) throw Refusal("There is no battle of the mode '{}' to end", mode);
  const Loot there{battle.gold, battle.food};
  const bool isPossible = stars >= 0 && stars <= kMostStars && taken.gold >= 0 && taken.food >= 0 &&
                          taken.gold <= there.gold && taken.food <= there.food;
  // No star can be won so quickly. But an attacker that retreats immediately may have taken loot: after a successful
  // surprise attack, the heroes can appear beside a mine.
  const std::chrono::duration<double> lasted = city.now - battle.begun;
  if (!isPossible || (stars > 0 && lasted < seconds(2)))
    throw Refusal("Impossible result of a battle: {} stars, {} of {} gold and {} of {} food after {:.1f} s", stars,
        taken.gold, there.gold, taken.food, there.food, lasted.count());
  endShieldAfter(city, battle);
  if (stars == 0) loseHonour(city, battle);
  countForEvent(city, WeekEvent::kStars, stars);
  return battle;
}

Loot lootBonus(City& city, const Loot& loot) {
  const float rate = city.modifierOf("LootTank").rate;
  return {toInt(rate * static_cast<float>(loot.gold)), toInt(rate * static_cast<float>(loot.food))};
}

void leaveBattle(City& city) {
  const UnfinishedBattle battle = std::exchange(unfinishedBattle(city), {});
  if (battle.mode.empty()) return;
  const bool isRaid = battle.mode == "raid";
  if (isRaid || city.now - battle.begun >= rules::kRefundPeriod) {
    if (isRaid) breakOffRaid(city, PlayerId::read(battle.target));
    endShieldAfter(city, battle);
    return loseHonour(city, battle);
  }
  if (isOfToday(city, battle)) countAttempt(city, battle.tries, -1);
  City::Prices price;
  for (const Json& each : battle.price.as_array())
    price.push_back({jsonText(each.at(0)), jsonText(each.at(1)), jsonInteger<int32_t>(each.at(2))});
  city.refund(price, battle.level);
}

bool isFighting(City& city, std::string_view mode) { return unfinishedBattle(city).mode == mode; }

bool isOfToday(const City& city, const UnfinishedBattle& battle) {
  return !battle.isOfLastWeek && rules::dayOf(battle.begun) == rules::dayOf(city.now);
}
bool isOfThisWeek(const City& city, const UnfinishedBattle& battle) {
  return !battle.isOfLastWeek && rules::weekOf(battle.begun) == rules::weekOf(city.now);
}

City::Prices forStars(City::Prices prices, int32_t stars) {
  for (rules::Price& price : prices) price.num = price.num * stars / kMostStars;
  return prices;
}

namespace {

// Scenes of battles that begin with the general message C2S_Battle_Begin. Other battles have messages of their own.
constexpr struct {
  GameSceneType scene;
  std::string_view function;  // id of a row in the table Function_unlock
  Json (*enter)(City& city, const std::string& against);
} kScenes[] = {
    {GameSceneType::Arena, "Map_Arena", &enterArena},
    {GameSceneType::PerformingScene, "Map_Drill", &enterDrill},
    {GameSceneType::CityBattleScene, "Button_paihang", &enterDuel},
    {GameSceneType::ExpeditionScene, "Map_Expedition", &enterExpedition},
    {GameSceneType::DuelBattleScene, "Button_paihang", &enterDuel},
    {GameSceneType::PlunderMonsterScene, "Button_lueduo", &enterCamp},
};

Json enterScene(City& city, const C2S_Battle_Begin& asked) {
  const auto scene = std::ranges::find(kScenes, asked.scene, [](const auto& each) { return each.scene; });
  if (scene == std::end(kScenes))
    throw Refusal("C2S_Battle_Begin can't start a battle in the scene {}", static_cast<int32_t>(asked.scene));
  city.requireFunction(scene->function);
  return scene->enter(city, asked.against);
}

void useDrug(City& city, const C2S_Battle_Use_Drug& asked) {
  const auto* const drug = city.tables.get<globalsTableItem>().find(asked.item);
  if (!drug || !asked.item.starts_with("PVE_ITEM_") || unfinishedBattle(city).mode.empty())
    throw Refusal("The item '{}' can't be used in a battle now", asked.item);
  const std::string_view said = drug->TextValue;  // such as "req_heal_1;0.2": the price, and the share of the health
  city.pay(said.substr(0, said.find(';')));
}

const Handlers kBattles = {enterScene, useDrug};

}  // namespace
}  // namespace Ostra
