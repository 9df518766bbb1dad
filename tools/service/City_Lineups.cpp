#include <algorithm>

#include "City.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/townhall_levelsTableItem.h"
#include "values/Type.h"

namespace Ostra {

namespace {

// By the number that the requests give, and how many may stand there by the level of the town hall. The attack goes by
// the player's feats.
struct Kind {
  int32_t number;
  const char* name;
  int32_t townhall_levelsTableItem::*most;
};
constexpr Kind kKinds[] = {
    {1, "attackLineup", nullptr},
    {2, "defenseLineup1", &townhall_levelsTableItem::DefenceAllHeroNum},
    {4, "arenaDefenseLineup", &townhall_levelsTableItem::ArenaNum},
};

const Kind& kindOf(int32_t number) {
  const auto kind = std::ranges::find(kKinds, number, &Kind::number);
  if (kind == std::end(kKinds)) throw Refusal("There is no lineup {}", number);
  return *kind;
}

// Each hero says of himself in which lineups he stands.
void tellHeroes(JsonArray& things, int32_t number, const rules::Lineup& lineup) {
  const char* const status = number == 1 ? "attackStatus" : number == 2 ? "defense1Status" : "arenaStatus";
  for (Json& each : things)
    if (Json* const heroes = each.as_object().if_contains("heros"))
      for (Json& hero : heroes->as_array())
        hero.as_object()[status] =
            std::ranges::count(lineup, hero.at("instanceId").to_number<int64_t>(), &GameData::LineupHero::heroId);
}

}  // namespace

JsonObject& City::hero(int64_t id) {
  for (Json& each : things())
    if (Json* const heroes = each.as_object().if_contains("heros"))
      for (Json& hero : heroes->as_array())
        if (hero.at("instanceId").to_number<int64_t>() == id) {
          completeHero(hero.as_object());
          return hero.as_object();
        }
  throw Refusal("The player has no hero {}", id);
}

size_t City::mostAttackers() {
  const auto* const feat = tables_.get<Feat_levelTableItem>().find(std::to_string(featLevel()));
  return feat ? static_cast<size_t>(feat->AttackHeroNum) : 0;
}

void City::changeLineup(int32_t number, const std::function<void(rules::Lineup&)>& change) {
  const Kind& kind = kindOf(number);
  Json& kept = city_[kind.name].as_object()["lineupHeros"];
  rules::Lineup lineup;
  Reading reading(kind.name);
  Ops<rules::Lineup>::read(kept, lineup, reading);
  const size_t before = lineup.size();
  change(lineup);
  const auto* const hall = tables_.get<townhall_levelsTableItem>().find(std::to_string(townHallLevel()));
  const size_t most = !kind.most ? mostAttackers() : hall ? static_cast<size_t>(hall->*kind.most) : 0;
  if (lineup.size() > before && lineup.size() > most)
    throw Refusal("{} heroes are too many for {}", lineup.size(), kind.name);
  rules::sortLineup(lineup);
  kept = Ops<rules::Lineup>::write(lineup);
  tellHeroes(things(), number, lineup);
}

void City::lineUp(const C2S_Hanger_Add_Lineup& asked) {
  hero(asked.heroId);
  changeLineup(asked.lineup, [&](rules::Lineup& lineup) {
    rules::addTo(lineup, {.attackIndex = asked.attackIndex, .heroId = asked.heroId, .pos = {asked.x, asked.y}});
  });
}

void City::relieve(const C2S_Hanger_Update_Lineup& asked) {
  hero(asked.upHeroId);
  changeLineup(asked.lineup, [&](rules::Lineup& lineup) { rules::relieve(lineup, asked.downHeroId, asked.upHeroId); });
}

void City::exchange(const C2S_Hanger_Replace_Lineup& asked) {
  changeLineup(asked.lineup, [&](rules::Lineup& lineup) {
    if (asked.otherHeroId < 1)
      rules::moveIn(lineup, asked.heroId, {asked.x, asked.y}, asked.attackIndex);
    else
      rules::exchange(lineup, asked.heroId, asked.otherHeroId);
  });
}

void City::standDown(const C2S_Hanger_Remove_Lineup& asked) {
  changeLineup(asked.lineup, [&](rules::Lineup& lineup) { rules::removeFrom(lineup, asked.heroId); });
}

// The heroes of the highest levels attack.
void City::lineUpAll(const C2S_Hanger_OneClick_Lineup&) {
  std::vector<const JsonObject*> heroes;
  for (const Json& each : things())
    if (const Json* const here = each.as_object().if_contains("heros"))
      for (const Json& hero : here->as_array()) heroes.push_back(&hero.as_object());
  std::ranges::stable_sort(heroes, std::greater(), [](const JsonObject* hero) { return levelOf(*hero); });
  const size_t most = mostAttackers();
  changeLineup(1, [&](rules::Lineup& lineup) {
    lineup.clear();
    for (size_t i = 0; i < std::min(heroes.size(), most); ++i)
      lineup.push_back(
          {.attackIndex = static_cast<int32_t>(i + 1), .heroId = heroes[i]->at("instanceId").to_number<int64_t>()});
  });
  data_ = JsonObject();
  for (const Kind& kind : kKinds) data_.as_object()[kind.name] = city_[kind.name];
}

}  // namespace Ostra
