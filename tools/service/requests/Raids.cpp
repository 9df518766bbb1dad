#include <algorithm>

#include "../Cities.h"
#include "../Handlers.h"
#include "../Match.h"
#include "net/messages/Battles.h"
#include "rules/Production.h"
#include "tables/SpoilTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/townhall_levelsTableItem.h"

// Raids on other cities. What the client says of one is believed as far as an honest one could say it.
namespace Ostra {

namespace {

constexpr int32_t kMostStars = 3;

int32_t global(const City& city, const char* name) {
  return city.tables.get<globalsTableItem>().find(name)->NumberValue;
}

// Whoever was met in this series of searches: "12,1000000007", or "0" for nobody.
std::vector<int64_t> idsIn(std::string_view text) {
  std::vector<int64_t> ids;
  while (!text.empty()) {
    const std::string_view id = text.substr(0, text.find(','));
    text.remove_prefix(std::min(text.size(), id.size() + 1));
    ids.push_back(std::atoll(std::string(id).c_str()));
  }
  return ids;
}

// What lies open: as much as the mines make in an hour.
Loot lootOf(City& defender) {
  Loot loot;
  for (const Json& each : defender.things())
    if (const auto* const row = defender.findRow(nameOf(each.as_object()), levelOf(each.as_object()))) {
      if (row->ProducesResource == "Gold") loot.gold += row->ResourcePerHour;
      if (row->ProducesResource == "Elixir") loot.food += row->ResourcePerHour;
    }
  return loot;
}

Json search(City& city, const C2S_Search_opponents& asked) {
  std::vector<int64_t> met = idsIn(asked.ignored);
  if (met != std::vector<int64_t>{0}) {  // the next one costs
    const int32_t price = rules::raised(static_cast<float>(city.hallRow()->AttackCost), city.raiseOf("LootConsume"));
    city.pay({{"Res", "Gold", price}});
  }
  const Json& last = city.secrets()["lastMet"];
  if (last.is_int64()) met.push_back(last.get_int64());
  const int64_t found = city.cities.neighbourOf(city, met, std::clamp(asked.direction, -1, 1));
  if (found == 0) return nullptr;
  JsonObject theirs = city.cities.neighbour(found);
  City defender = city.beside(theirs);
  const Loot loot = lootOf(defender);
  city.secrets()["lastMet"] = found;
  city.secrets()["battle"] = {
      {"mode", "raid"}, {"opponent", found}, {"begun", 0}, {"gold", loot.gold}, {"food", loot.food}};
  return matchOf(city, defender, found, loot);
}

// "cityResult:1,cityStars:3,...": how the client says what came of it.
int32_t saidIn(std::string_view result, std::string_view name) {
  const size_t begin = result.find(fmt::format("{}:", name));
  return begin == result.npos ? 0 : std::atoi(result.data() + begin + name.size() + 1);
}

std::string resultIn(const std::string& log) {
  const Json told = parseJson(log, "a battle log");
  for (const Json& text : told.at("cmds").as_array())
    if (const std::string said = jsonText(text.at("testData")); said.starts_with("cityResult:")) return said;
  throw Refusal("A raid ends without a result");
}

Json finish(City& city, const JsonObject& battle, const std::string& result) {
  const int32_t stars = saidIn(result, "cityStars");
  const Loot loot{saidIn(result, "cityGold"), saidIn(result, "cityFood")};
  const auto fought = city.now - fromMs(battle.at("begun"));
  if (stars < 0 || stars > kMostStars || loot.gold < 0 || loot.food < 0 || loot.gold > number(battle, "gold") ||
      loot.food > number(battle, "food") || (stars > 0 && fought < std::chrono::seconds(2)))
    throw Refusal("Nobody comes back from a raid with {} stars, {} gold and {} food", stars, loot.gold, loot.food);

  const int32_t honour =
      stars > 0 ? global(city, "RAID_HONOR_WIN") * stars / kMostStars : global(city, "RAID_HONOR_FAIL");
  JsonObject& numbers = groupIn(city.kept, "propertyIntValue");
  numbers["DailyPvpTimes"] = number(numbers, "DailyPvpTimes") + 1;
  City::Prices won = {{"Res", "Gold", loot.gold}, {"Res", "Elixir", loot.food}};
  if (stars > 0) {
    won.push_back({"Honor", "Honor", honour});
    const int32_t wins = number(city.secrets(), "raidsWon") + 1;
    city.secrets()["raidsWon"] = wins;
    if (wins % global(city, "RAID_WINS_TO_SPOIL") == 0) won.push_back({"Spo", "Spo_1", 1});
  } else {
    city.pay({{"Honor", "Honor", std::min(honour, number(numbers, "Honor"))}});
  }
  const float more = city.raiseOf("LootTank").rate;
  const City::Prices bonus = {{"Res", "Gold", toInt(more * static_cast<float>(loot.gold))},
      {"Res", "Elixir", toInt(more * static_cast<float>(loot.food))}};
  const JsonArray gained = city.gain(won);
  city.gain(bonus);
  return {{"honor", honour}, {"reqs", gained}, {"spoilReqs", JsonArray()}, {"openSpoil", JsonArray()},
      {"battleAchievement", JsonArray()}, {"buffReqs", City::listed(bonus)}, {"heroMasteryExp", 0}};
}

// Only the last one is answered: the client takes any answer for the result.
std::optional<Json> hearOfRaid(City& city, const C2S_Battle_Log& asked) {
  constexpr int32_t kBegins = 0, kEnds = 4;
  JsonObject& battle = groupIn(city.secrets(), "battle");
  if (battle.empty() || battle.at("mode") != "raid") throw Refusal("There is no raid of which one could tell");
  if (asked.state == kBegins) {
    battle["begun"] = toMs(city.now);
    eraseIf(listIn(city.kept, "buffs"), [](const Json& buff) { return buff.at("codename") == "Shield"; });
  }
  if (asked.state != kEnds) return {};
  if (battle.at("begun") == 0) throw Refusal("A raid ends that never began");
  const JsonObject ended = std::exchange(battle, JsonObject());
  return finish(city, ended, resultIn(asked.log));
}

const Handlers kRaids = {search, hearOfRaid};

}  // namespace
}  // namespace Ostra
