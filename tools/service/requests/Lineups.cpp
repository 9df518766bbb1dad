#include "Lineups.h"

#include <algorithm>
#include <set>

#include "../Handlers.h"
#include "../Match.h"
#include "Buildings.h"
#include "net/messages/Heroes.h"
#include "reflection/Type.h"
#include "rules/DefendingHeroCount.h"
#include "rules/Ground.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/townhall_levelsTableItem.h"

// The lineups for attack, defence and the arena.
namespace Ostra {

namespace {

// A type of lineup. `most` is the column with the maximum number of heroes, by the level of the town hall; null: the
// number depends on the official rank. `status` is a member of each hero: 1 if the hero is in the lineup.
struct LineupKind {
  int32_t number;
  CityDataField lineup;
  JsonKey status;
  int32_t townhall_levelsTableItem::* most;
};
constexpr LineupKind kLineupKinds[] = {
    {kAttackers, field::kAttackers, key::kIsAttacker, nullptr},
    {kDefenders, field::kDefenders, key::kIsDefender, &townhall_levelsTableItem::DefenceAllHeroNum},
    {kArena, field::kArenaLineup, key::kIsInArena, &townhall_levelsTableItem::ArenaNum},
};

size_t mostIn(City& city, const LineupKind& kind) {
  if (!kind.most) {
    const auto* const feat = city.tables.get<Feat_levelTableItem>().find(std::to_string(city.featLevel()));
    return feat ? static_cast<size_t>(feat->AttackHeroNum) : 0;
  }
  const townhall_levelsTableItem* const hall = city.hallRow();
  return hall ? static_cast<size_t>(hall->*kind.most) : 0;
}

void requireRoomInCity(City& city, rules::DefendingHeroCount defenders, const rules::DefendingHeroCount& before) {
  if (defenders.inCity <= before.inCity) return;
  --defenders.inCity;  // hasRoomInCity() needs the number of the other defenders
  if (!defenders.hasRoomInCity(city.hallRow())) throw Refusal("The city has no room for another defender");
}

}  // namespace

void changeLineup(City& city, int32_t number, const std::function<void(rules::Lineup&)>& change) {
  const auto kind = std::ranges::find(kLineupKinds, number, &LineupKind::number);
  if (kind == std::end(kLineupKinds)) throw Refusal("Unknown lineup {}", number);
  Json& stored = city.stored[kind->lineup].as_object()[key::kLineupHeroes];
  rules::Lineup lineup;
  ReadContext reading(std::string(kind->lineup.name));
  TypeConverter<rules::Lineup>::read(stored, lineup, reading);
  const rules::Lineup before = lineup;
  change(lineup);
  if (lineup.size() > before.size() && lineup.size() > mostIn(city, *kind))
    throw Refusal("{} heroes are too many for the lineup {}", lineup.size(), kind->lineup.name);
  if (number == kDefenders)
    requireRoomInCity(city, rules::DefendingHeroCount::of(lineup), rules::DefendingHeroCount::of(before));
  rules::sortLineup(lineup);
  stored = TypeConverter<rules::Lineup>::write(lineup);
  for (Json& hero : city.heroes())
    hero.as_object()[kind->status] = std::ranges::count(lineup, idOf(hero), &GameData::LineupHero::heroId);
}

// Defenders in the city need a free cell. Before the gate and in other lineups, only positions far outside the map are
// refused.
void requirePosition(City& city, int32_t lineup, GameData::Pos place, int32_t index) {
  for (const int32_t each : {place.x, place.y, index})
    if (std::abs(int64_t{each}) > rules::kFarthest)
      throw Refusal("A hero can't have the place {}, {}, {} in a lineup", place.x, place.y, index);
  if (lineup == kDefenders && !rules::isBeforeGate(place)) requireFreeCell(city, place.x, place.y);
}

namespace {

void lineUp(City& city, const C2S_Hanger_Add_Lineup& asked) {
  city.hero(asked.heroId);
  requirePosition(city, asked.lineup, {asked.x, asked.y}, asked.attackIndex);
  changeLineup(city, asked.lineup, [&](rules::Lineup& lineup) {
    rules::addTo(lineup, {.attackIndex = asked.attackIndex, .heroId = asked.heroId, .pos = {asked.x, asked.y}});
  });
}

void relieve(City& city, const C2S_Hanger_Update_Lineup& asked) {
  city.hero(asked.upHeroId);
  changeLineup(
      city, asked.lineup, [&](rules::Lineup& lineup) { rules::replaceHero(lineup, asked.downHeroId, asked.upHeroId); });
}

void exchange(City& city, const C2S_Hanger_Replace_Lineup& asked) {
  if (asked.otherHeroId < 1) requirePosition(city, asked.lineup, {asked.x, asked.y}, asked.attackIndex);
  changeLineup(city, asked.lineup, [&](rules::Lineup& lineup) {
    if (asked.otherHeroId < 1)
      rules::moveHero(lineup, asked.heroId, {asked.x, asked.y}, asked.attackIndex);
    else
      rules::swapHeroes(lineup, asked.heroId, asked.otherHeroId);
  });
}

void removeHero(City& city, const C2S_Hanger_Remove_Lineup& asked) {
  changeLineup(city, asked.lineup, [&](rules::Lineup& lineup) { rules::removeFrom(lineup, asked.heroId); });
}

// Fills the attack lineup with the strongest heroes. Further copies of the same hero only get the places that are left.
JsonObject lineUpAll(City& city, const C2S_Hanger_OneClick_Lineup&) {
  struct Candidate {
    int64_t id;
    int32_t might;
    std::string name;
    bool isCopy = false;
  };
  std::vector<Candidate> heroes;
  for (const Json& hero : city.heroes())
    heroes.push_back({idOf(hero), combatPowerOfHero(city, hero.as_object()), nameOf(hero)});
  std::ranges::stable_sort(heroes, std::greater(), &Candidate::might);
  std::set<std::string> names;
  for (Candidate& hero : heroes) hero.isCopy = !names.insert(hero.name).second;
  std::ranges::stable_sort(heroes, std::less(), &Candidate::isCopy);
  heroes.resize(std::min(heroes.size(), mostIn(city, kLineupKinds[0])));
  changeLineup(city, kAttackers, [&](rules::Lineup& lineup) {
    lineup.clear();
    for (const Candidate& hero : heroes)
      lineup.push_back({.attackIndex = static_cast<int32_t>(lineup.size() + 1), .heroId = hero.id});
  });
  JsonObject lineups;
  for (const LineupKind& kind : kLineupKinds) lineups[kind.lineup] = city.stored[kind.lineup];
  return lineups;
}

const Handlers kLineups = {lineUp, relieve, exchange, removeHero, lineUpAll};

}  // namespace
}  // namespace Ostra
