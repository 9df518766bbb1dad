#include "MadeUpPlayer.h"

#include <algorithm>
#include <numeric>
#include <set>

#include "net/messages/Battles.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "net/messages/MessageTable.h"
#include "service/requests/Buildings.h"
#include "tables/SpellTableItem.h"
#include "tables/StageTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/townhall_levelsTableItem.h"

namespace Ostra {

using namespace std::chrono_literals;
using std::chrono::minutes;

static constexpr Cities::Player kMe{9, 1};

// The same luck in each run.
static Json withLuck(Json newCity) {
  constexpr int64_t kLuck = 1;
  newCity.as_object()["secrets"] = {{"seed", kLuck}, {"isForeseen", true}};
  return newCity;
}

MadeUpPlayer::MadeUpPlayer(const GameTables& tables, const Json& newCity)
    : tables_(tables), cities_(tables, withLuck(newCity), store_), city_(newCity.as_object()) {}

// ---- His days

void MadeUpPlayer::day(int visits, int battles) {
  static constexpr minutes kMorning = 8h, kNoon = 12h + 30min, kEvening = 18h + 30min, kNight = 22h;
  today = {};
  const WallTime midnight = now_;
  for (const minutes time : visits == 1 ? std::vector{kEvening} : std::vector{kMorning, kNoon, kEvening, kNight}) {
    now_ = midnight + time;
    visit(std::exchange(isNew_, false) ? 120min : 20min, battles);
  }
  now_ = midnight + 24h;
}

void MadeUpPlayer::visit(minutes length, int battles) {
  ask("1", {});
  const WallTime begun = now_;
  for (int step = 0; now_ - begun < length; ++step) {
    finishWork();
    if (step % 5 == 0) collect();
    build();
    if (step % 5 == 0) growStronger();
    if (step % 30 == 0)
      for (int i = 0; i < battles; ++i) fight();
    now_ = std::max(now_, begun + (step + 1) * 2min);
  }
}

MadeUpPlayer::Standing MadeUpPlayer::standing() {
  const std::vector<int> levels = heroLevels();
  return {levelOf(*find("TownHall")), levelOf(city_), levels[std::min<size_t>(levels.size(), 6) - 1],
      static_cast<int>(stage_)};
}

// ---- What he asks. He tries whatever he may want

bool MadeUpPlayer::ask(std::string_view message, std::vector<std::string> parameters, int64_t id) try {
  cities_.answer(kMe, {message, id, now_, "", std::move(parameters)});
  city_ = cities_.get(kMe);
  return true;
} catch (const Refusal&) {
  return false;
}

template <class Request>
bool MadeUpPlayer::send(const Request& request, int64_t id) {
  return ask(messageOf(typeOf<Request>()).type, writeParameters(typeOf<Request>(), &request), id);
}

JsonObject* MadeUpPlayer::find(std::string_view name) {
  for (Json& thing : things())
    if (nameOf(thing.as_object()) == name) return &thing.as_object();
  return nullptr;
}

std::vector<int> MadeUpPlayer::heroLevels() {
  std::vector<int> levels;
  for (const Json& hero : heroes()) levels.push_back(levelOf(hero.as_object()));
  std::ranges::sort(levels, std::greater());
  return levels;
}

const buildingsTableItem* MadeUpPlayer::rowOf(std::string_view name, int level) const {
  return tables_.get<buildingsTableItem>().find(fmt::format("{}{}", name, level));
}

bool MadeUpPlayer::canPay(std::string_view prices) {
  return std::ranges::all_of(rules::pricesOf(tables_, prices), [this](const rules::Price& price) {
    if (price.type == "Gold") return price.num <= number(city_, "gold");
    return price.type != "Elixir" || price.num <= number(city_, "food");
  });
}

bool MadeUpPlayer::isOpen(const buildingsTableItem& row) {
  return !rules::lacks(
      row, {levelOf(*find("TownHall")), levelOf(city_), number(city_["userExInfoVO"].as_object(), "featLevel")});
}

// ---- The city

std::vector<int64_t> MadeUpPlayer::idsOf(const char* task) {
  std::vector<int64_t> ids;
  for (Json& thing : things())
    if (taskOf(thing.as_object(), task)) ids.push_back(thing.at("instanceId").to_number<int64_t>());
  return ids;
}

void MadeUpPlayer::collect() {
  constexpr int32_t kAll = 2'000'000'000;
  for (const int64_t mine : idsOf("TaskProduce")) send(C2S_Collect_Resource{mine, kAll, 0});
}

void MadeUpPlayer::finishWork() {
  for (const int64_t id : idsOf("TaskBuilding"))
    if (!send(C2S_Building_Complete{id, 0})) send(C2S_Building_Complete_Gem{id, 0, 0});  // the last minutes are free
}

void MadeUpPlayer::build() {
  static constexpr std::string_view kFirst[] = {"TownHall", "GoldMine", "OilWell", "GoldVault", "OilTank", "TrainHero",
      "Draft", "TechLab", "Work", "Altar", "Gate", "Market"};
  struct Wish {
    int64_t place, cost, id;
    const buildingsTableItem* row;
  };
  std::vector<Wish> wishes;
  for (const Json& each : things()) {
    const JsonObject& thing = each.as_object();
    const auto* const row = rowOf(nameOf(thing), levelOf(thing) + 1);
    if (!row || !isOpen(*row)) continue;
    int64_t cost = 0;
    for (const rules::Price& price : rules::pricesOf(tables_, row->BuildCostReq)) cost += price.num;
    wishes.push_back(
        {std::ranges::find(kFirst, nameOf(thing)) - kFirst, cost, thing.at("instanceId").to_number<int64_t>(), row});
  }
  std::ranges::stable_sort(wishes, {}, [](const Wish& wish) { return std::pair(wish.place, wish.cost); });
  for (const Wish& wish : wishes)
    if (canPay(wish.row->BuildCostReq) && send(C2S_Building_Upgrade{0, wish.row->Level}, wish.id)) ++today.raised;
  placeNewBuildings();
}

// As near to the middle as there is room.
void MadeUpPlayer::placeNewBuildings() {
  constexpr int kMiddle = 22;
  const auto* const limits = tables_.get<townhall_levelsTableItem>().find(std::to_string(levelOf(*find("TownHall"))));
  for (const buildingsTableItem& row : tables_.get<buildingsTableItem>()) {
    if (!row.IsShop || row.Level != 1 || !isOpen(row)) continue;
    const auto count = std::ranges::count_if(things(), [&](const Json& thing) {
      const auto* const other = rowOf(nameOf(thing.as_object()), 1);
      return other && other->NumType == row.NumType;
    });
    if (count >= rules::mostBuildings(limits, row.NumType) || !canPay(row.BuildCostReq)) continue;
    const std::string codename(row.BuildingCodenameClient);
    const int64_t id = city_.at("propertyLongValue").at("Max_Instance_ID").to_number<int64_t>() + 1;
    JsonObject copy = city_;
    const City::Request nothing;
    City city(cities_, tables_, copy, nothing);
    JsonObject wanted = {{"codename", codename}, {"level", 1}};
    for (int far = 0, isPlaced = false; far < kMiddle && !isPlaced; ++far)
      for (int x = kMiddle - far; x <= kMiddle + far && !isPlaced; ++x)
        for (int y = kMiddle - far; y <= kMiddle + far && !isPlaced; ++y)
          if (std::max(std::abs(x - kMiddle), std::abs(y - kMiddle)) == far) try {
              place(city, wanted, x, y);
              isPlaced = true;
              if (send(C2S_Building_Create{codename, id, x, y, -1})) ++today.built;
            } catch (const Refusal&) {
            }
  }
}

// ---- Heroes, feats, tactics, workshop, soldiers

void MadeUpPlayer::growStronger() {
  for (const HeroRecruitKind kind : {HeroRecruitKind::Normal, HeroRecruitKind::Large})
    send(C2S_Trainhero_Train_Hero{kind, 1});
  while (trainOne()) {
  }
  send(C2S_USEREXINFO_UPGRADE{});
  send(C2S_USEREXINFO_REWARD_GET{"1"});
  study();
  while (send(C2S_WORK_GET_REWARD{})) {
  }
  while (number(city_, "food") > 5000 && send(C2S_Work_Start{"Work_5", 1})) {  // souls
  }
  send(C2S_Unit_Draft_Reward{});
  for (const char* const kind : {"3", "2", "1"})
    if (send(C2S_Unit_Draft{kind})) break;
}

void MadeUpPlayer::study() {
  const JsonObject* const lab = find("TechLab");
  if (!lab) return;
  const std::string studied = jsonText(lab->at("levelUpCodeName"));
  if (!studied.empty() && !send(C2S_Upgrade_Spell_Complete{studied})) return;
  std::set<std::string_view> tactics;
  for (const SpellTableItem& tactic : tables_.get<SpellTableItem>()) tactics.insert(tactic.ClientCodename);
  for (const std::string_view tactic : tactics)
    if (send(C2S_Upgrade_Spell_Start{std::string(tactic)})) break;
}

bool MadeUpPlayer::trainOne() {  // the weakest of the best six
  std::vector<std::pair<int, int64_t>> best;
  for (const Json& hero : heroes())
    best.emplace_back(levelOf(hero.as_object()), hero.at("instanceId").to_number<int64_t>());
  std::ranges::sort(best, std::greater());
  best.resize(std::min<size_t>(best.size(), 6));
  std::ranges::sort(best);
  return std::ranges::any_of(best, [this](const auto& hero) {
    return send(C2S_Trainhero_Train_Hero_Upgrade{hero.second, 1}) ||
           send(C2S_Trainhero_Train_Hero_Advanced{hero.second});
  });
}

// ---- Battles: the next stage, when his best five are as strong as its defenders; else the last one again. Everybody
// wins the first mission.

void MadeUpPlayer::fight() {
  std::vector<int> levels = heroLevels();
  levels.resize(std::min<size_t>(levels.size(), 5));
  const int strength = std::accumulate(levels.begin(), levels.end(), 0) / static_cast<int>(levels.size());
  const auto stages = tables_.get<StageTableItem>();
  const auto levelAt = [&](size_t stage) { return (stages.begin() + static_cast<int64_t>(stage))->Level; };
  constexpr size_t kFirstMission = 5;
  const bool isNext = stage_ < kFirstMission || (stage_ < stages.size() && levelAt(stage_) <= strength);
  const StageTableItem& stage = *(stages.begin() + static_cast<int64_t>(isNext ? stage_ : stage_ - 1));
  if (!send(C2S_PVE_Init{std::string(stage.ListID)})) return;
  now_ += 90s;
  if (!send(C2S_PVE_Result{3})) throw Error("A won battle isn't believed: {}", stage.ListID.view());
  ++today.won;
  stage_ += isNext;
}

}  // namespace Ostra
