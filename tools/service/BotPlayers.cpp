#include "BotPlayers.h"

#include <algorithm>

#include "CityJson.h"
#include "Defaults.h"
#include "rules/Gear.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/exp_levelsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"
#include "world/Files.h"
#include "world/Random.h"

namespace Ostra {

namespace {

constexpr int64_t kFirstThing = 10'000, kFirstHero = 1'000'000, kFirstSoldier = 2'000'000;

template <class T>
const T& randomEntry(const std::vector<T>& of, Random& chance) {
  return of[static_cast<size_t>(chance.whole(0, static_cast<int32_t>(of.size())))];
}

std::vector<std::string> textsIn(const Json& list) {
  std::vector<std::string> texts;
  for (const Json& each : list.as_array()) texts.push_back(jsonText(each));
  return texts;
}

template <class T>
void shuffle(std::vector<T>& all, Random& chance) {
  for (size_t left = all.size(); left > 1; --left)
    std::swap(all[left - 1], all[static_cast<size_t>(chance.whole(0, static_cast<int32_t>(left)))]);
}

}  // namespace

BotPlayers::BotPlayers(const GameTables& tables, Json newCity) : tables_(tables), newCity_(std::move(newCity)) {
  const std::filesystem::path file = tables.content / "service/cities/bots.json";
  const Json said = parseJson(readFile(file).value_or(""), file.string());
  families_ = textsIn(said.at("families"));
  names_ = textsIn(said.at("names"));
  for (const std::string& name : textsIn(said.at("drawings")))
    cityPlans_.emplace_back(tables.content / "cities" / (name + ".txt"));
  for (const Json& hall : said.at("halls").as_array()) {
    const auto count = [&](const char* what) { return hall.at(what).to_number<size_t>(); };
    strengths_.push_back({.heroLevel = hall.at("heroLevel").to_number<int32_t>(),
        .stars = hall.at("stars").to_number<int32_t>(),
        .guards = count("guards"),
        .fighters = count("fighters"),
        .captains = count("captains"),
        .defences = hall.at("defences").to_number<int32_t>()});
  }
}

int64_t BotPlayers::ofHall(int32_t hall, int64_t number) {
  constexpr int64_t kAlike = kCount / 10;
  const uint64_t offset = Random(static_cast<uint64_t>(number)).bits() % kAlike;
  return kAbove + 1 + (10 - std::clamp(hall, 1, 10)) * kAlike + static_cast<int64_t>(offset);
}

namespace {

// Returns a battle record that fits the bot's honour and the level of its town hall.
JsonObject exploitsOf(int32_t honour, int32_t hall) {
  const int32_t raids = 5 + honour / 12, defences = raids / 2;
  return {{key::kFights, raids + defences}, {key::kAttacks, raids}, {key::kDefences, defences},
      {key::kMostVictoriesInARow, 2 + raids / 40}, {key::kKilledHeroes, raids * 3}, {key::kKilledSoldiers, raids * 20},
      {key::kDestroyedBuildings, raids * 9}, {key::kAllGold, raids * hall * 800}, {key::kAllFood, raids * hall * 700},
      {key::kMostGold, hall * 3000}};
}

}  // namespace

StoredCity BotPlayers::city(int64_t id) const {
  Random chance(static_cast<uint64_t>(id));
  int32_t hall = hallOf(id);
  const auto townHall = [&] { return tables_.get<buildingsTableItem>().find(fmt::format("TownHall{}", hall)); };
  while (hall > 1 && !townHall()) --hall;  // an update of the tables may have removed the highest levels
  const BotStrength& household = strengths_.at(static_cast<size_t>(hall) - 1);
  StoredCity city(newCity_.as_object());
  city[field::kName] = randomEntry(families_, chance) + randomEntry(names_, chance);
  city[field::kLevel] = townHall()->CityLevel;
  int32_t exp = 0;
  for (const exp_levelsTableItem& level : tables_.get<exp_levelsTableItem>())
    if (level.ListID.number().value_or(0) < jsonInteger<int32_t>(city[field::kLevel])) exp += level.ExpPoints;
  // Of two bots with the same level, the one with more honour also has more experience.
  city[field::kExp] = exp + static_cast<int32_t>(kCount + kAbove - id);
  city[field::kFounded] = 1;  // time of the first login: any time in the past
  JsonObject& who = groupIn(city, field::kWho);
  who[key::kHead] = std::to_string(chance.whole(1, 9));
  for (const Feat_levelTableItem& rank : tables_.get<Feat_levelTableItem>())
    if (rank.Condition_CityLevel <= jsonInteger<int32_t>(city[field::kLevel]) && rank.Condition_Honor <= honourOf(id))
      who[key::kRank] = static_cast<int32_t>(rank.ListID.number().value_or(1));
  groupIn(city, field::kCounts)[key::kHonour] = honourOf(id);
  city[field::kRecord] = exploitsOf(honourOf(id), hall);

  const CityPlan& drawing = randomEntry(cityPlans_, chance);
  CityPlan::City drawn = drawing.at(hall, tables_);
  const auto isOf = [&](std::string_view category, const CityPlan::PlacedObject& thing) {
    const auto* const row = tables_.get<buildingsTableItem>().find(thing.codename + "1");
    return row && row->ShopCategory == category;
  };
  std::vector<CityPlan::PlacedObject> weaker = drawing.at(household.defences, tables_).things;
  std::erase_if(drawn.things, [&](CityPlan::PlacedObject& thing) {
    if (!isOf("Defense", thing)) return false;
    const auto like = std::ranges::find(weaker, thing.codename, &CityPlan::PlacedObject::codename);
    if (like == weaker.end()) return true;
    thing.level = like->level;
    weaker.erase(like);
    return false;
  });
  // Shuffles the places of defence and resource buildings, so that cities with the same layout differ.
  for (const std::string_view category : {"Defense", "Resource"}) {
    std::vector<CityPlan::PlacedObject*> alike;
    for (CityPlan::PlacedObject& thing : drawn.things)
      if (isOf(category, thing)) alike.push_back(&thing);
    std::vector<std::pair<int32_t, int32_t>> places;
    for (const CityPlan::PlacedObject* const thing : alike) places.emplace_back(thing->x, thing->y);
    shuffle(places, chance);
    for (size_t i = 0; i < alike.size(); ++i) std::tie(alike[i]->x, alike[i]->y) = places[i];
  }
  JsonArray& things = listIn(city, field::kThings);
  things.clear();
  for (const CityPlan::PlacedObject& thing : drawn.things) {
    JsonObject made = {{key::kCodename, thing.codename}, {key::kLevel, thing.level},
        {key::kId, kFirstThing + static_cast<int64_t>(things.size())},
        {key::kPosition, {{key::kX, thing.x}, {key::kY, thing.y}}}};
    complete(made);
    things.push_back(std::move(made));
  }

  std::vector<const heroTableItem*> kinds;
  for (const heroTableItem& kind : tables_.get<heroTableItem>())
    if (kind.IsShow == 1) kinds.push_back(&kind);
  shuffle(kinds, chance);
  std::vector<const unitTableItem*> soldiers;
  for (const unitTableItem& kind : tables_.get<unitTableItem>())
    if (kind.RequireHeroLevel <= household.heroLevel && kind.CityLevel <= jsonInteger<int32_t>(city[field::kLevel]))
      soldiers.push_back(&kind);
  const size_t captains = soldiers.empty() ? 0 : household.captains;  // heroes that lead soldiers
  JsonArray heroes, units, lineup;
  for (size_t i = 0; i < std::min(std::max(household.guards, household.fighters), kinds.size()); ++i) {
    const int64_t hero = kFirstHero + static_cast<int64_t>(i), soldier = kFirstSoldier + static_cast<int64_t>(i);
    heroes.push_back({{key::kId, hero}, {key::kCodeName, kinds[i]->ListID.view()}, {key::kLevel, household.heroLevel},
        {key::kStars, household.stars}, {key::kSoldierSlots, {i < captains ? soldier : 0, 0, 0, 0, 0}}});
    completeHero(tables_, heroes.back().as_object());
    if (!soldiers.empty()) {
      const unitTableItem& led = *randomEntry(soldiers, chance);
      units.push_back({{key::kId, soldier}, {key::kCodeName, led.ClientName.view()}, {key::kLevel, led.Level},
          {key::kIsLocked, 0}, {key::kSpecialities, JsonArray()}});
    }
    const CityPlan::PlacedObject& post = drawn.heroes.at(i);
    lineup.push_back({{key::kAttackIndex, static_cast<int64_t>(i) + 1}, {key::kHeroId, hero}, {key::kId, 0},
        {key::kPosition, {{key::kX, post.x}, {key::kY, post.y}}}});
  }
  for (Json& thing : things)
    if (nameOf(thing) == "TrainHero") thing.as_object()[key::kHeroes] = heroes;
  city[field::kSoldiers] = units;
  for (const auto& [line, count] : {std::pair(field::kDefenders, household.guards),
           std::pair(field::kArenaLineup, household.fighters), std::pair(field::kAttackers, household.fighters)})
    groupIn(city, line)[key::kLineupHeroes] =
        JsonArray(lineup.begin(), lineup.begin() + std::min(count, lineup.size()));
  return city;
}

}  // namespace Ostra
