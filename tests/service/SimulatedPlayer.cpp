#include "SimulatedPlayer.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "net/messages/Battles.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "net/messages/MessageTable.h"
#include "rules/Buildings.h"
#include "rules/Prices.h"
#include "service/requests/Buildings.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/SpellTableItem.h"
#include "tables/StageTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/townhall_levelsTableItem.h"

namespace Ostra {

using namespace std::chrono_literals;
using std::chrono::minutes;

static constexpr Cities::Player kMe{9, 1};

// Sets a fixed seed, so that each run gives the same results.
static Json withLuck(Json newCity) {
  constexpr int64_t kLuck = 1;
  newCity.as_object()["secrets"] = {{"seed", kLuck}, {"isForeseen", true}};
  return newCity;
}

static constexpr minutes kMorning = 8h, kNoon = 12h + 30min, kEvening = 18h + 30min, kNight = 22h;

SimulatedPlayer::SimulatedPlayer(
    const GameTables& tables, const Json& newCity, const WinningLevels& strengths, const Habits& habits)
    : tables_(tables),
      cities_(tables, withLuck(newCity), database_),
      city_(newCity.as_object()),
      begun_(now_ + kEvening),
      strengths_(strengths),
      habits_(habits) {}

// --- The player's days.

// The player begins in the evening and stays for two hours. Later visits take 20 minutes.
void SimulatedPlayer::day() {
  today = {};
  const WallTime midnight = now_;
  for (const minutes time :
      habits_.visits == 1 ? std::vector{kEvening} : std::vector{kMorning, kNoon, kEvening, kNight})
    if (midnight + time >= begun_) {
      now_ = midnight + time;
      visit(now_ == begun_ ? 120min : 20min);
    }
  now_ = midnight + 24h;
}

void SimulatedPlayer::visit(minutes length) {
  constexpr minutes kWait = 2min;
  ask("1", {});
  WallTime grown;
  for (const WallTime end = now_ + length; now_ < end;) {
    const int done = today.built + today.upgraded;
    finishWork();
    if (now_ - grown >= 10min) {
      collect();
      growStronger();
      placeNewBuildings();
      grown = now_;
    }
    build();
    if (playNextStage() || raid()) continue;
    if (today.built + today.upgraded == done && timePlayed() < 1h) waited += kWait;
    now_ += kWait;
  }
}

SimulatedPlayer::Progress SimulatedPlayer::progress() {
  std::vector<int> levels = heroLevels();
  levels.resize(std::min<size_t>(levels.size(), static_cast<size_t>(maxHeroes())));
  return {levelOf(*find("TownHall")), levelOf(city_),
      std::accumulate(levels.begin(), levels.end(), 0) / static_cast<int>(levels.size()), stage_};
}

int SimulatedPlayer::maxHeroes() {
  const int rank = number(city_[field::kWho], key::kRank);
  return tables_.get<Feat_levelTableItem>().find(std::to_string(rank))->AttackHeroNum;
}

// --- Requests. Many are sent without checking their conditions: the service refuses what isn't possible.

bool SimulatedPlayer::ask(std::string_view message, std::vector<std::string> parameters, int64_t id) try {
  cities_.answer(kMe, {message, id, now_, "", std::move(parameters)});
  city_ = cities_.get(kMe);
  return true;
} catch (const Refusal&) {
  return false;
}

template <class Request>
bool SimulatedPlayer::send(const Request& request, int64_t id) {
  return ask(messageOf(typeOf<Request>()).type, writeParameters(typeOf<Request>(), &request), id);
}

JsonObject* SimulatedPlayer::find(std::string_view name) {
  for (Json& thing : things())
    if (nameOf(thing.as_object()) == name) return &thing.as_object();
  return nullptr;
}

std::vector<int> SimulatedPlayer::heroLevels() {
  std::vector<int> levels;
  for (const Json& hero : heroes()) levels.push_back(levelOf(hero));
  std::ranges::sort(levels, std::greater());
  return levels;
}

const buildingsTableItem* SimulatedPlayer::rowOf(std::string_view name, int level) const {
  return tables_.get<buildingsTableItem>().find(fmt::format("{}{}", name, level));
}

bool SimulatedPlayer::canPay(std::string_view prices) {
  return std::ranges::all_of(rules::pricesOf(tables_, prices), [this](const rules::Price& price) {
    if (price.type == "Gold") return price.num <= number(city_, field::kGold);
    return price.type != "Elixir" || price.num <= number(city_, field::kFood);
  });
}

bool SimulatedPlayer::isOpen(const buildingsTableItem& row) {
  return !rules::missingRequirements(
      row, {levelOf(*find("TownHall")), levelOf(city_), number(city_[field::kWho], key::kRank)});
}

// --- The city.

std::vector<int64_t> SimulatedPlayer::idsOf(const char* task) {
  std::vector<int64_t> ids;
  for (Json& thing : things())
    if (taskOf(thing.as_object(), task)) ids.push_back(idOf(thing));
  return ids;
}

void SimulatedPlayer::collect() {
  constexpr int32_t kAll = 2'000'000'000;
  for (const int64_t mine : idsOf("TaskProduce")) send(C2S_Collect_Resource{mine, kAll, 0});
}

void SimulatedPlayer::finishWork() {
  for (const int64_t id : idsOf("TaskBuilding"))
    // If the work isn't over, tries to finish it with gems. In the last minutes this is free for most buildings.
    if (!send(C2S_Building_Complete{id, 0})) send(C2S_Building_Complete_Gem{id, 0, 0});
}

std::vector<SimulatedPlayer::PossibleUpgrade> SimulatedPlayer::possibleUpgrades() {
  static constexpr std::string_view kFirst[] = {"TownHall", "GoldMine", "OilWell", "GoldVault", "OilTank", "TrainHero",
      "Draft", "TechLab", "Work", "Altar", "Gate", "Market"};
  std::vector<PossibleUpgrade> upgrades;
  for (const Json& each : things()) {
    const JsonObject& thing = each.as_object();
    const auto* const row = rowOf(nameOf(thing), levelOf(thing) + 1);
    if (!row || !isOpen(*row) || taskOf(const_cast<JsonObject&>(thing), "TaskBuilding")) continue;
    int64_t cost = 0;
    for (const rules::Price& price : rules::pricesOf(tables_, row->BuildCostReq)) cost += price.num;
    upgrades.push_back({std::ranges::find(kFirst, nameOf(thing)) - kFirst, cost, idOf(thing), row});
  }
  std::ranges::stable_sort(
      upgrades, {}, [](const PossibleUpgrade& upgrade) { return std::pair(upgrade.place, upgrade.cost); });
  return upgrades;
}

// While the player saves for the town hall, they upgrade only buildings that cost little in comparison.
void SimulatedPlayer::build() {
  constexpr int kLittle = 10;
  int64_t saved = 0;
  for (const PossibleUpgrade& upgrade : possibleUpgrades()) {
    if (saved > 0 && upgrade.cost * kLittle > saved) continue;
    if (canPay(upgrade.row->BuildCostReq)) {
      if (!send(C2S_Building_Upgrade{0, upgrade.row->Level}, upgrade.id)) continue;
      ++today.upgraded;
      if (upgrade.row->BuildingCodenameClient == "TownHall") halls[upgrade.row->Level] = timePlayed();
      continue;
    }
    if (upgrade.row->BuildingCodenameClient == "TownHall") saved = upgrade.cost;
    for (const rules::Price& price : rules::pricesOf(tables_, upgrade.row->BuildCostReq)) {
      today.lackedGold += price.type == "Gold" && price.num > held("gold");
      today.lackedFood += price.type == "Elixir" && price.num > held("food");
    }
  }
  isSaving_ = saved > 0;
}

// Builds new buildings as near to the middle as there is space.
void SimulatedPlayer::placeNewBuildings() {
  constexpr int kMiddle = 22;
  const auto* const limits = tables_.get<townhall_levelsTableItem>().find(std::to_string(levelOf(*find("TownHall"))));
  for (const buildingsTableItem& row : tables_.get<buildingsTableItem>()) {
    if (!rules::isInShop(row) || !isOpen(row)) continue;
    const auto count = std::ranges::count_if(things(), [&](const Json& thing) {
      const auto* const other = rowOf(nameOf(thing.as_object()), 1);
      return other && other->NumType == row.NumType;
    });
    if (count >= rules::mostBuildings(limits, row.NumType) || !canPay(row.BuildCostReq)) continue;
    const std::string codename(row.BuildingCodenameClient);
    const int64_t id = city_.at(field::kLongValues).at(key::kNewestThing).to_number<int64_t>() + 1;
    StoredCity copy = city_;
    const City::Request nothing;
    City city(cities_, tables_, copy, nothing);
    JsonObject wanted = {{"codename", codename}, {"level", 1}};
    bool isPlaced = false;
    for (int& far = searchRadius_[codename]; far < kMiddle && !isPlaced; far += !isPlaced)
      for (int x = kMiddle - far; x <= kMiddle + far && !isPlaced; ++x)
        for (int y = kMiddle - far; y <= kMiddle + far && !isPlaced; ++y)
          if (std::max(std::abs(x - kMiddle), std::abs(y - kMiddle)) == far) try {
              place(city, wanted, x, y);
              isPlaced = true;
              today.built += send(C2S_Building_Create{codename, id, x, y, -1});
            } catch (const Refusal&) {
            }
  }
}

// --- Heroes, official ranks, tactics, workshop, soldiers.

void SimulatedPlayer::growStronger() {
  for (const HeroRecruitKind kind : {HeroRecruitKind::Normal, HeroRecruitKind::Large})
    send(C2S_Trainhero_Train_Hero{kind, 1});
  while (trainOne()) {
  }
  send(C2S_Hanger_OneClick_Lineup{});
  send(C2S_USEREXINFO_UPGRADE{});
  send(C2S_USEREXINFO_REWARD_GET{"1"});
  study();
  while (send(C2S_WORK_GET_REWARD{})) {
  }
  while (!isSaving_ && number(city_, field::kFood) > 5000 && send(C2S_Work_Start{"Work_5", 1})) {  // produces souls
  }
  send(C2S_Unit_Draft_Reward{});
  for (const char* const kind : {"3", "2", "1"})
    if (send(C2S_Unit_Draft{kind})) break;
}

void SimulatedPlayer::study() {
  const JsonObject* const lab = find("TechLab");
  if (!lab) return;
  const std::string studied = textIn(*lab, key::kStudiedTactic);
  if (!studied.empty() && !send(C2S_Upgrade_Spell_Complete{studied})) return;
  std::set<std::string_view> tactics;
  for (const SpellTableItem& tactic : tables_.get<SpellTableItem>()) tactics.insert(tactic.ClientCodename);
  for (const std::string_view tactic : tactics)
    if (send(C2S_Upgrade_Spell_Start{std::string(tactic)})) break;
}

bool SimulatedPlayer::trainOne() {  // upgrades one of the six best heroes, if possible the weakest
  std::vector<std::pair<int, int64_t>> best;
  for (const Json& hero : heroes()) best.emplace_back(levelOf(hero), idOf(hero));
  std::ranges::sort(best, std::greater());
  best.resize(std::min<size_t>(best.size(), 6));
  std::ranges::sort(best);
  return std::ranges::any_of(best, [this](const auto& hero) {
    return send(C2S_Trainhero_Train_Hero_Upgrade{hero.second, 1}) ||
           send(C2S_Trainhero_Train_Hero_Advanced{hero.second});
  });
}

// --- Battles.

// Returns the level that heroes need to win half of their battles at a stage or in raids such as "raid_2", and their
// part of the loot; none: the player's heroes are too weak.
std::optional<WinningLevels::LevelAndLootPercent> SimulatedPlayer::strongEnoughFor(const std::string& where) {
  const int heroes = std::min(maxHeroes(), static_cast<int>(heroLevels().size()));
  const WinningLevels::LevelAndLootPercent requirement = strengths_.against(where, heroes);
  return progress().heroes >= requirement.level ? std::optional(requirement) : std::nullopt;
}

// Plays the next stage. If the heroes are too weak or the service refuses it, repeats one of the last four stages. Each
// stage has a daily limit.
bool SimulatedPlayer::playNextStage() {
  constexpr int kBack = 4;
  const auto rows = tables_.get<StageTableItem>();
  const StageTableItem* const next = rows.begin() + stage_;
  const bool isNext = next != rows.end() && !next->Mission.empty() && strongEnoughFor(next->ListID.str());
  const StageTableItem* stage = isNext ? next : next - 1;
  while (stage >= rows.begin() && !send(C2S_PVE_Init{stage->ListID.str()}))
    if (--stage < next - kBack) return false;
  if (stage < rows.begin()) return false;
  now_ += 90s;
  if (!send(C2S_PVE_Result{3})) throw Error("The service refused a victory at the stage {}", stage->ListID.view());
  ++today.won;
  if (stage == next) stages[++stage_] = timePlayed();
  return true;
}

bool SimulatedPlayer::raid() {
  const auto globals = tables_.get<globalsTableItem>();
  if (!habits_.isRaider ||
      !rules::priceOfRaid(number(groupIn(city_, field::kCounts), key::kRaidsToday), globals).empty())
    return false;
  const auto requirement = strongEnoughFor(fmt::format("raid_{}", levelOf(*find("TownHall"))));
  if (!requirement || !send(C2S_Search_opponents{"0", 0})) return false;
  const FoundOpponent met = StoredCity(city_).serverOnly.met;
  if (met.id == 0) return false;  // the search found no city
  const auto tell = [&](int state, const std::string& text) {
    return send(C2S_Battle_Log{state, writeJson(JsonObject{{"cmds", JsonArray{{{"testData", text}}}}})});
  };
  constexpr int kBegins = 0, kEnds = 4;
  if (!tell(kBegins, "")) return false;
  now_ += 150s;
  const std::string result = fmt::format("cityResult:1,cityStars:1,honour:0,frames:0,won:1,gold:{},food:{},50,0,0,0",
      met.gold * requirement->percent / 100, met.food * requirement->percent / 100);
  if (!tell(kEnds, result)) throw Error("The service refused a victory in a raid");
  ++today.raids;
  return true;
}

}  // namespace Ostra
