#include "Arena.h"

#include <algorithm>
#include <functional>

#include "../Cities.h"
#include "../Handlers.h"
#include "../Match.h"
#include "Battles.h"
#include "Tasks.h"
#include "net/messages/Battles.h"
#include "rules/Daily.h"
#include "rules/Days.h"
#include "rules/Duels.h"
#include "rules/Ranks.h"
#include "tables/heroTableItem.h"

// Battles of heroes without cities, for a place on a ladder. Each server has a permanent ladder for the arena, and a
// new ladder for the drill each week.
namespace Ostra {

namespace {

constexpr auto kLastHours = std::chrono::hours(2);  // the drill ends two hours before the week: on Sunday at 10 p.m.

RankingLadder drillLadder(City& city, int64_t season) { return city.cities.ladder(city.id, season); }

// Returns the data of both sides of a battle, with their places on the ladder.
JsonObject bothSides(
    City& city, CityDataField lineup, JsonObject opposing, int64_t opponent, const RankingLadder& ladder) {
  JsonObject own = arenaSideOf(city, lineup);
  own[key::kIndex] = ladder.find(city.id);
  opposing[key::kIndex] = ladder.find(opponent);
  return {{"selfArena", own}, {"oppArena", opposing}};
}

// Gives the player the place of a beaten opponent, if it is better than the player's own. If it is the first place, all
// online players of the server get a message.
void climb(City& city, RankingLadder& ladder, int64_t opponent, std::string_view ladderTextId) {
  const int64_t place = ladder.find(opponent);
  if (place == 0) return;
  ladder.climb(city.id, place);
  if (place == 1) city.announce("UI_News_First", city.text(ladderTextId));
}

}  // namespace

// --- The arena.

RankingLadder arenaLadder(City& city) { return city.cities.ladder(city.id, 0); }

Json enterArena(City& city, const std::string& against) {
  const RankingLadder ladder = arenaLadder(city);
  const int64_t opponent = PlayerId::read(against), ownPlace = ladder.find(city.id),
                opponentsPlace = ladder.find(opponent);
  if (opponent == 0) throw Refusal("'{}' isn't a player", against);
  if (!rules::mayChallenge(ownPlace, opponentsPlace))
    return Json();  // a battle of others has changed the ranks since the client got its list
  if (groupIn(city.stored, field::kArenaLineup)[key::kLineupHeroes].as_array().empty())
    throw Refusal("The lineup for the arena is empty");
  beginBattle(city, {.mode = "arena",
                        .target = std::to_string(opponent),
                        .tries = "arena",
                        .triesADay = city.global("ARENA_DAILY_TIMES")});
  StoredCity theirs = city.cities.cityOf(opponent);
  City other = city.otherCity(theirs, opponent);
  return bothSides(city, field::kArenaLineup, arenaSideOf(other, field::kArenaLineup), opponent, ladder);
}

namespace {

int32_t leaveArena(City& city, const C2S_Arena_Battle_Result& asked) {
  if (endBattle(city, "arena", asked.star).target != std::to_string(asked.opponent))
    throw Refusal("The battle wasn't against player {}", asked.opponent);
  countBountyAction(city, BountyAction::FightInArena);
  RankingLadder ladder = arenaLadder(city);
  if (asked.star > 0) {
    city.gain(forStars(city.prices("req_win_arena"), asked.star));
    climb(city, ladder, asked.opponent, "UI_Rank_Arena");
  }
  const auto rank = static_cast<int32_t>(ladder.find(city.id));
  Json& best = groupIn(city.stored, field::kCounts)[key::kBestArenaRank];
  if (!best.is_int64() || best == 0 || best.get_int64() > rank) best = rank;
  return rank;
}

// --- The drill. Each season sets the number of heroes and forbids some careers (types of heroes).

const PVP_Limit_BattleTableItem& seasonRules(City& city, int64_t season) {
  const auto rows = city.tables.get<PVP_Limit_BattleTableItem>();
  if (rows.empty()) throw Refusal("There is no drill, because the table PVP_Limit_Battle is empty");
  return *(rows.begin() + season % static_cast<int64_t>(rows.size()));
}

std::vector<std::string_view> forbiddenCareers(const PVP_Limit_BattleTableItem& terms, int64_t season) {
  std::vector<std::string_view> careers;
  for (std::string_view left = terms.HeroLimitCareerSet; !left.empty();) {
    careers.push_back(left.substr(0, left.find(';')));
    left.remove_prefix(std::min(left.size(), careers.back().size() + 1));
  }
  if (careers.empty()) return {};
  std::ranges::rotate(careers, careers.begin() + season % static_cast<int64_t>(careers.size()));
  careers.resize(std::min(careers.size(), static_cast<size_t>(terms.HeroLimitCareerNum)));
  return careers;
}

// Season: the lineup has a forbidden career or the wrong number of heroes, so it may have been right for another
// season.
enum class LineupFault { None, Season, Invalid };

// Checks a lineup for the drill. Its heroes must be different and in different places.
LineupFault faultIn(City& city, const JsonArray& lineup, int64_t season) {
  constexpr int32_t kPlaces = 6;  // number of places for heroes on one side of the drill's field
  const PVP_Limit_BattleTableItem& terms = seasonRules(city, season);
  const std::vector<std::string_view> forbidden = forbiddenCareers(terms, season);
  std::vector<std::string_view> kinds;
  std::vector<int32_t> places;
  LineupFault fault = std::ssize(lineup) == terms.HeroNum ? LineupFault::None : LineupFault::Season;
  for (const Json& each : lineup) {
    const int32_t place = number(each, key::kAttackIndex);
    const auto hero =
        std::ranges::find_if(city.heroes(), [&](const Json& own) { return own.at(key::kId) == each.at(key::kHeroId); });
    const auto* const kind =
        hero == city.heroes().end() ? nullptr : city.tables.get<heroTableItem>().find(nameOf(*hero));
    if (!kind || place < 1 || place > kPlaces || std::ranges::count(kinds, kind->ListID.view()) ||
        std::ranges::count(places, place))
      return LineupFault::Invalid;
    if (std::ranges::count(forbidden, std::to_string(kind->PVPLimitCareer))) fault = LineupFault::Season;
    kinds.push_back(kind->ListID);
    places.push_back(place);
  }
  return fault;
}

// Returns false if the player has no lineup for the drill, or if it breaks this week's rules.
bool isReady(City& city, int64_t season) {
  JsonObject* const chosen = city.stored[field::kDrillLineup].if_object();
  return chosen && faultIn(city, listIn(*chosen, key::kLineupHeroes), season) == LineupFault::None;
}

bool isAllowed(City& city, const Json& fighter, int64_t season) {
  const auto* const kind = city.tables.get<heroTableItem>().find(nameOf(fighter));
  const std::vector<std::string_view> forbidden = forbiddenCareers(seasonRules(city, season), season);
  return kind && std::ranges::count(forbidden, std::to_string(kind->PVPLimitCareer)) == 0;
}

// Returns a player's side in the drill. If the player has no valid lineup for the drill, the side has heroes of another
// lineup, at most as many as the season allows. Heroes with a forbidden career fight only if there are no others.
JsonObject drillSideOf(City& other, int64_t season) {
  if (isReady(other, season)) return arenaSideOf(other, field::kDrillLineup);
  JsonObject borrowed = arenaSideOf(other, field::kArenaLineup);
  if (borrowed.at(key::kHeroes).as_array().empty()) borrowed = arenaSideOf(other, field::kAttackers);
  JsonArray& heroes = listIn(borrowed, key::kHeroes);
  const auto isFit = [&](const Json& hero) { return isAllowed(other, hero, season); };
  if (std::ranges::any_of(heroes, isFit)) eraseIf(heroes, std::not_fn(isFit));
  heroes.resize(std::min(heroes.size(), static_cast<size_t>(seasonRules(other, season).HeroNum)));
  int32_t place = 0;
  for (Json& hero : heroes) hero.as_object()[key::kIndex] = ++place;
  return borrowed;
}

bool hasAllowedHeroes(City& city, int64_t id, int64_t season) {
  StoredCity theirs = city.cities.cityOf(id);
  City other = city.otherCity(theirs, id);
  const JsonObject side = drillSideOf(other, season);
  return std::ranges::any_of(
      side.at(key::kHeroes).as_array(), [&](const Json& hero) { return isAllowed(other, hero, season); });
}

// Returns a random opponent with a better place on the ladder. The maximum difference is a fifth of the player's place
// number, but at least 1: on place 100, the opponent has place 80 to 99. The first player gets the second. If `hasLost`
// is true, first tries a random place up to 200 below the player, and returns the opponent there, if there is one.
int64_t randomOpponent(City& city, RankingLadder& ladder, bool hasLost) {
  constexpr int32_t kBehind = 200;
  const int64_t own = ladder.placeOf(city.id);
  if (hasLost)
    if (const int64_t weaker = ladder.at(own + city.randomNumbers().whole(1, kBehind + 1)); weaker != 0) return weaker;
  const auto above = static_cast<int32_t>(std::max<int64_t>(own / 5, 1));
  if (own == 1) return ladder.at(2);
  int64_t place = std::max<int64_t>(own - city.randomNumbers().whole(1, above + 1), 1);
  while (ladder.at(place) == 0) --place;  // places behind those of the bots can be free
  return ladder.at(place);
}

int64_t nextOpponent(City& city, RankingLadder& ladder, int64_t season, bool hasLost = false) {
  constexpr int kLooks = 20;
  int64_t opponent = randomOpponent(city, ladder, hasLost);
  for (int i = 1; i < kLooks && !hasAllowedHeroes(city, opponent, season); ++i)
    opponent = randomOpponent(city, ladder, hasLost);
  return opponent;
}

JsonObject& drillOf(City& city) {
  JsonObject& drill = groupIn(city.stored, field::kDrill);
  const int64_t season = rules::weekOf(city.now + kLastHours);
  if (const Json* const last = drill.if_contains(key::kSeason)) {
    const int64_t before = last->to_number<int64_t>();
    if (before == season) return drill;
    const auto rank = static_cast<int32_t>(drillLadder(city, before).placeOf(city.id));
    if (rank < city.global("PVP_LIMIT_BATTLE_SHOW_LIMIT_NUM"))
      city.gain(std::string_view(rules::rankPrize(seasonRules(city, before), rank)));
  }
  RankingLadder ladder = drillLadder(city, season);
  drill = {{key::kSeason, season}, {key::kPoints, 0}, {key::kStreak, 0},
      {key::kOpponent, nextOpponent(city, ladder, season)}};
  return drill;
}

JsonObject opponentIn(City& city, const JsonObject& drill) {
  const int64_t id = drill.at(key::kOpponent).to_number<int64_t>();
  StoredCity theirs = city.cities.cityOf(id);
  City other = city.otherCity(theirs, id);
  const int64_t season = drill.at(key::kSeason).to_number<int64_t>();
  JsonObject result = drillSideOf(other, season);
  result[key::kHeroes] = headsOf(result.at(key::kHeroes).as_array());
  result[key::kIndex] = drillLadder(city, season).find(id);
  return result;
}

JsonArray bestOf(City& city, const RankingLadder& ladder) {
  constexpr int64_t kShown = 10;
  JsonArray best;
  for (int64_t place = 1; place <= kShown; ++place) {
    const JsonObject card = city.cities.ranks.cardOf(ladder.at(place));
    JsonObject row = {{"level", card.at("cityLevel")}, {"value", place}};
    for (const char* const same : {"userId", "userName", "might", "title", "activityTitle", "head"})
      row[same] = card.at(same);
    best.push_back(std::move(row));
  }
  return best;
}

Json showDrill(City& city, const C2S_ArenaRank_Get_Info&) {
  leaveBattle(city);  // the client shows the drill's screen, so the player has left any battle
  const JsonObject& drill = drillOf(city);
  const int64_t season = drill.at(key::kSeason).to_number<int64_t>();
  const auto& terms = seasonRules(city, season);
  const RankingLadder ladder = drillLadder(city, season);
  JsonArray forbidden;
  for (const std::string_view career : forbiddenCareers(terms, season)) forbidden.push_back(Json(career));
  return {{"endTime", toMs(rules::beginningOfWeek(season + 1) - kLastHours)},
      {"type", terms.ListID.number().value_or(0)},
      {"battleRankVO",
          {{"value", ladder.find(city.id)}, {"rewardValue", drill.at(key::kPoints)}, {"top", bestOf(city, ladder)}}},
      {"heroType", forbidden}, {"oppArenaSimVO", opponentIn(city, drill)},
      {"selfLineupVO", city.stored[field::kDrillLineup]}, {"winTimes", drill.at(key::kStreak)},
      {"userReward", JsonArray()}};
}

void lineUpForDrill(City& city, const C2S_ArenaRank_Set_Lineup& asked) {
  JsonArray lineup;
  for (const auto& place : asked.heroes)
    lineup.push_back({{key::kAttackIndex, place.index}, {key::kHeroId, place.heroId}, {key::kId, 0},
        {key::kPosition, {{key::kX, 0}, {key::kY, 0}}}});
  const LineupFault fault = faultIn(city, lineup, drillOf(city).at(key::kSeason).to_number<int64_t>());
  if (fault == LineupFault::Invalid) throw Refusal("The lineup for the drill has a wrong hero or place");
  if (fault == LineupFault::Season) return;  // the player sees the rules of the new season when the screen opens again
  city.stored[field::kDrillLineup] = {{key::kLineupHeroes, lineup}, {key::kUsedTactics, JsonArray()}};
}

}  // namespace

static int32_t boughtTries(City& city) { return number(groupIn(city.stored, field::kDrillTries), key::kBoughtTries); }
static int32_t triesADay(City& city) { return city.global("PVP_LIMIT_BATTLE_DAILY_FREE_TIMES") + boughtTries(city); }

Json enterDrill(City& city, const std::string&) {
  const JsonObject& drill = drillOf(city);
  const int64_t season = drill.at(key::kSeason).to_number<int64_t>();
  if (!isReady(city, season)) throw Refusal("There is no valid lineup for this week's drill");
  const int64_t opponent = drill.at(key::kOpponent).to_number<int64_t>();
  beginBattle(
      city, {.mode = "drill", .target = std::to_string(opponent), .tries = "drill", .triesADay = triesADay(city)});
  StoredCity theirs = city.cities.cityOf(opponent);
  City other = city.otherCity(theirs, opponent);
  JsonObject sides =
      bothSides(city, field::kDrillLineup, drillSideOf(other, season), opponent, drillLadder(city, season));
  sides[key::kOwnSide].as_object()[key::kWinTimes] = drill.at(key::kStreak);
  return sides;
}

namespace {

JsonObject leaveDrill(City& city, const C2S_ArenaRank_Battle_Result& asked) {
  const int64_t opponent = PlayerId::read(endBattle(city, "drill", asked.star).target);
  // The season may have ended during the battle. The result still counts for it, because drillOf() hasn't been called
  // since: that function begins the new season.
  JsonObject& drill = groupIn(city.stored, field::kDrill);
  const int64_t season = drill.at(key::kSeason).to_number<int64_t>();
  RankingLadder ladder = drillLadder(city, season);
  const int32_t streak = asked.star > 0 ? number(drill, key::kStreak) + 1 : 0;
  drill[key::kStreak] = streak;
  drill[key::kPoints] = number(drill, key::kPoints) + asked.star;
  if (asked.star > 0) {
    const auto& terms = seasonRules(city, season);
    for (int32_t i = 0; i < terms.pramCount(); ++i)
      if (terms.GetpramByIndex(i) == streak) city.gain(std::string_view(terms.Getpram_req_ByIndex(i)));
    climb(city, ladder, opponent, "UI_Drill_Title");
  }
  drill[key::kOpponent] = nextOpponent(city, ladder, season, asked.star == 0);
  return opponentIn(city, drillOf(city));
}

void buyTry(City& city, const C2S_ArenaRank_Buy&) {
  const int32_t bought = boughtTries(city),
                left = rules::triesLeft(triesADay(city), jsonInteger<int32_t>(triesOf(city, "drill")));
  if (!rules::mayBuyTry(left, bought, city.global("PVP_LIMIT_BATTLE_DAILY_BUY_TIMES")))
    throw Refusal("Attempts for the drill can't be bought now");
  city.pay("req_limit_try");
  groupIn(city.stored, field::kDrillTries)[key::kBoughtTries] = bought + 1;
}

const Handlers kArena = {leaveArena, showDrill, lineUpForDrill, leaveDrill, buyTry};

}  // namespace

void beginDrill(City& city) {
  if (!city.tables.get<PVP_Limit_BattleTableItem>().empty()) drillOf(city);
}

void quitDrill(City& city, int64_t hero) {
  JsonObject* const lineup = city.stored[field::kDrillLineup].if_object();
  if (lineup && std::ranges::any_of(listIn(*lineup, key::kLineupHeroes),
                    [&](const Json& each) { return each.at(key::kHeroId) == hero; }))
    city.stored[field::kDrillLineup] = nullptr;
}

}  // namespace Ostra
