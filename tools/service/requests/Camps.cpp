#include <algorithm>

#include "../Handlers.h"
#include "Battles.h"
#include "Heroes.h"
#include "Stages.h"
#include "net/messages/Battles.h"
#include "rules/Stages.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/PlunderStageTableItem.h"

// Camps outside the cities, and levels that the player can explore, three each day.
namespace Ostra {

Json enterCamp(City& city, const std::string& id) {
  const auto* const camp = city.tables.get<PlunderStageTableItem>().find(id);
  if (!camp) throw Refusal("Unknown camp '{}'", id);
  city.require(*camp);
  beginBattle(city, {.mode = "camp",
                        .target = id,
                        .price = city.prices(camp->CostReq),
                        .loot = {camp->MineGoldNum + camp->VaultGoldNum, camp->MineElixirNum + camp->VaultElixirNum}});
  return nullptr;  // the client has the opponents in its tables
}

namespace {

std::optional<Json> handleCampLog(City& city, const C2S_Explore_Stage_Log& asked) {
  constexpr int32_t kEnds = 2;
  if (asked.type != kEnds) return {};
  const std::string id = endBattle(city, "camp", asked.star, {asked.gold, asked.food}).target;
  const auto* const camp = city.tables.get<PlunderStageTableItem>().find(id);
  const int32_t honour = asked.star > 0 ? camp->GetHonorStarByIndex(asked.star - 1) : 0;
  const Loot more = lootBonus(city, {asked.gold, asked.food});
  const City::Prices won = {{"Res", "Gold", asked.gold + more.gold}, {"Res", "Elixir", asked.food + more.food}};
  city.gain(won);
  city.gain({{"Honor", "Honor", honour}});
  const int32_t experience = asked.star * city.global("FIGHT_MASTERY_EXP");
  addFightExperience(city, experience);
  return JsonObject{{"type", kEnds}, {"honor", honour}, {"addReqVOs", City::listed(won)}, {"addMasteryExp", experience},
      {"spoilReqs", JsonArray()}, {"reqs", JsonArray()}, {"openSpoil", JsonArray()}};
}

// --- Levels that the player can fight once, for exploring points.

// Returns the name of a found level in ServerOnlyPlayerData::closedStages.
std::string closedName(std::string_view uuid, std::string_view event) { return fmt::format("{} {}", uuid, event); }

void enterFoundLevel(City& city, const C2S_Explore_Event_Start& asked) {
  Battle battle{.mode = "find", .target = asked.event, .price = city.prices(rules::kExploringPrice)};
  if (beginAtClosedStage(city, closedName(asked.uuid, asked.event), battle)) return;
  if (std::ranges::none_of(listIn(city.stored, field::kFinds), [&](const Json& each) {
        return each.at(key::kUuid).as_string() == asked.uuid && each.at(key::kEvent).as_string() == asked.event;
      }))
    throw Refusal("The level '{}' isn't one of those that the player has found today", asked.event);
  battle.tries = asked.uuid;
  battle.triesADay = 1;
  beginBattle(city, battle);
}

// The battle may have begun yesterday, so it isn't compared with today's found levels.
void leaveFoundLevel(City& city, const C2S_Explore_Event_End& asked) {
  if (endBattle(city, "find", asked.star).target != asked.id)
    throw Refusal("The battle wasn't at the place '{}' outside the city", asked.id);
  City::Prices prizes;
  const auto* const level = city.tables.get<PVE_LEVELTableItem>().find(asked.id);
  for (int32_t star = 0; star < asked.star; ++star)
    for (const rules::Price& each : city.prices(level->Getstar_award_ByIndex(star))) prizes.push_back(each);
  city.gain(prizes);
}

const Handlers kCamps = {handleCampLog, enterFoundLevel, leaveFoundLevel};

}  // namespace

void selectFoundLevels(City& city) {
  constexpr size_t kADay = 3;
  for (const Json& find : listIn(city.stored, field::kFinds))
    if (find.at(key::kTimes) == 0) closeStage(city, closedName(textIn(find, key::kUuid), textIn(find, key::kEvent)));
  std::vector<std::string_view> known;
  for (const PVE_LEVELTableItem& level : city.tables.get<PVE_LEVELTableItem>())
    if (level.Lowestlevel <= city.level()) known.push_back(level.ListID);
  JsonArray& finds = city.stored[field::kFinds].emplace_array();
  if (known.empty()) return;
  Random chance = city.randomNumbers();
  const size_t first = known.size() - std::min(known.size(), kADay);  // the hardest levels are at the end
  for (size_t i = 0; i < kADay; ++i)
    finds.push_back({{key::kUuid, std::to_string(chance.whole(1, 1'000'000'000))},
        {key::kEvent, known[first + i % known.size()]}, {key::kTimes, 0}});
  city.tell("C2S_Explore_Push", finds);
}

}  // namespace Ostra
