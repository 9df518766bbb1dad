#include "rules/Duels.h"
#include "../Cities.h"
#include "../Handlers.h"
#include "../Match.h"
#include "Battles.h"
#include "net/messages/Battles.h"
#include "rules/Days.h"

// Attacks on other cities without loot: duels and expeditions.
namespace Ostra {

namespace {

Json matchWith(City& city, int64_t opponent) {
  StoredCity theirs = city.cities.cityOf(opponent);
  City defender = city.otherCity(theirs, opponent);
  return matchOf(city, defender, {});
}

// The most stars that the player has won today, by the opponent's id.
std::map<std::string, int32_t>& starsOf(City& city) { return city.stored.serverOnly.duelStars; }

City::Prices honourOf(City& city) { return {{"Honor", "Honor", city.global("RAID_HONOR_WIN")}}; }

}  // namespace

void forgetDuels(City& city) { starsOf(city).clear(); }

// --- Duels for honour, against opponents that aren't much weaker.

Json enterDuel(City& city, const std::string& against) {
  const int64_t opponent = PlayerId::read(against);
  StoredCity theirs = city.cities.cityOf(opponent);
  if (!rules::mayDuel({city.id, city.hallLevel()}, {opponent, city.otherCity(theirs, opponent).hallLevel()}))
    throw Refusal("Player {} can't be challenged", against);
  beginBattle(city, {.mode = "duel",
                        .target = std::to_string(opponent),
                        .tries = "duel",
                        .triesADay = city.global("DUEL_DAILY_TIMES"),
                        .honour = city.global("RAID_HONOR_FAIL"),
                        .canSurprise = true});
  Json match = matchWith(city, opponent);
  match.as_object()[key::kArmourStars] = starsOf(city)[std::to_string(opponent)];
  return match;
}

// --- The expedition: attacks on several cities, one after another. The cities change each day.

Json enterExpedition(City& city, const std::string&) {
  const int32_t passed = number(city.stored, field::kExpedition);
  if (passed >= city.global("EXPEDITION_CITIES")) throw Refusal("Today's expedition is finished");
  // The cities' town halls start one level below the player's town hall, and end one level above it, if these levels
  // exist.
  const int32_t harder = passed * 3 / city.global("EXPEDITION_CITIES") - 1;
  const int64_t opponent = BotPlayers::ofHall(city.hallLevel() + harder, city.id + rules::dayOf(city.now) + passed);
  // The target is the number of the city, from 1.
  beginBattle(city, {.mode = "expedition", .target = std::to_string(passed + 1), .canSurprise = true});
  return matchWith(city, opponent);
}

namespace {

void leaveDuel(City& city, int32_t stars) {
  const UnfinishedBattle duel = endBattle(city, "duel", stars);
  if (isOfToday(city, duel)) {
    int32_t& most = starsOf(city)[duel.target];
    most = std::max(stars, most);
  }
  city.gain(forStars(honourOf(city), stars));
}
void leaveCityBattle(City& city, const C2S_UserBattle_Attack_Result& asked) { leaveDuel(city, asked.star); }
void leaveDuelBattle(City& city, const C2S_BattleCityPvp_Result& asked) { leaveDuel(city, asked.star); }

void leaveExpedition(City& city, const C2S_Expedition_Attack_Result& asked) {
  const UnfinishedBattle battle = endBattle(city, "expedition", asked.star);
  if (asked.star == 0) return;
  if (isOfToday(city, battle)) city.stored[field::kExpedition] = jsonInteger<int32_t>(Json(battle.target));
  city.gain("req_win_expedition_" + battle.target);
}

const Handlers kDuels = {leaveCityBattle, leaveDuelBattle, leaveExpedition};

}  // namespace
}  // namespace Ostra
