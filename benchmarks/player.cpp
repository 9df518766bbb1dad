#include <algorithm>
#include <chrono>

#include "Bench.h"
#include "Login.h"
#include "account/PlayerInfo.h"
#include "account/PlayerServices.h"
#include "app/Platform.h"
#include "assets/LoadAssetManager.h"
#include "heroes/HeroData.h"
#include "heroes/LineupData.h"
#include "heroes/PlayerHeroData.h"
#include "player/CityAnswer.h"
#include "scenes/TableFiles.h"
#include "state/FragmentModel.h"
#include "tables/ExcelData.h"
#include "tables/FragmentTableItem.h"
#include "world/World.h"

namespace Ostra::bench {

void loadTables() {
  service<Platform>().packageFolder = "packed";
  LoadAssetManager::Instance().LoadMode(LoadAssetMode::PackageAssetBundle);
  ExcelData::Init();
  TableFiles files;
  for (const std::string& name : ExcelData::FileNames())
    if (const TableFile file = tableFileOf(name)) files[name] = file;
  ExcelData::LoadAllLocalData(files);
}

void login(const ServerJsonPackage& reply) {
  PlayerInfo::Instance().Login(reply);
  while (!PlayerInfo::Pd().IsLogin()) World::current().step(0.02);
}

namespace {

using benchmark::DoNotOptimize;
using GameData::LineupData, GameData::LineupHero, GameData::LineupVO, GameData::PlayerHeroData;

// Returns `count` entries whose kinds alternate.
JsonArray many(int count, const std::vector<std::string>& kinds,
    const std::function<JsonObject(int id, const std::string& kind)>& make) {
  JsonArray all;
  for (int i = 0; i < count; ++i) all.push_back(make(i + 1, kinds[static_cast<size_t>(i) % kinds.size()]));
  return all;
}

// Returns the answer to a login, with `times` times 500 buildings, 300 heroes, 1,000 pieces of equipment and 2,000
// fragments.
std::string largeAnswer(int times) {
  Json city = cityAnswer();
  JsonObject& all = city.as_object();
  all["equipments"] = many(1000 * times, ExcelData::GetEquipmentDataKeys(), [](int id, const std::string& kind) {
    return JsonObject{{"instanceId", id}, {"codeName", kind}, {"level", 10}, {"advanceCount", 1},
        {"speciality", {{{"id", 1}, {"codeName", "Eff_unit_speciality_1"}, {"status", 0}}}}};
  });
  std::vector<std::string> fragments;
  for (const FragmentTableItem& row : ExcelData::GetFragmentDic())
    if (row.FragmentType == static_cast<int32_t>(FragmentType::Hero)) fragments.push_back(row.ListID);
  all["heroFragments"] = many(2000 * times, fragments,
      [](int id, const std::string& kind) { return JsonObject{{"codeName", kind}, {"num", id}}; });
  JsonArray& instances = all["instances"].as_array();
  instances[2].as_object()["heros"] =
      many(300 * times, ExcelData::GetheroDataKeys(), [](int id, const std::string& kind) {
        return JsonObject{{"instanceId", id}, {"codeName", kind}, {"level", 20}, {"advanceCount", 2}, {"exp", 5},
            {"tupoCount", 1}, {"equipmentIds", {3 * id - 2, 3 * id - 1, 3 * id}},
            {"potentialMap", {{"SecondAttack", 3}, {"MaxHP", 5}}}};
      });
  for (int i = 0; i < 500 * times; ++i)
    instances.push_back({{"pos", {{"x", i % 40}, {"y", i / 40 % 40}}}, {"codename", "GoldVault"}, {"level", 1 + i % 3},
        {"instanceId", 1000 + i}, {"num", 10}, {"taskList", JsonArray()}, {"buffs", JsonArray()}});
  return loginReply(city).GetJson();
}

void measureLogin() {
  const std::string text = largeAnswer(1);
  const ServerJsonPackage reply(text);
  // With a stopped clock, everything is loaded in one frame.
  const auto stopwatch = std::exchange(World::current().clock.stopwatch, [] { return 0.0; });
  ratio(
      "login_to_parsing", 3,
      [&] {
        PlayerInfo::Pd().SetLoginStatus(false);
        login(reply);
      },
      [&] { DoNotOptimize(parseLargeJson(text, "an answer")); });
  World::current().clock.stopwatch = stopwatch;

  std::vector<double> longest;
  const ServerJsonPackage larger(largeAnswer(10));
  for (int round = 0; round < repetitions(5); ++round) {
    PlayerInfo::Pd().SetLoginStatus(false);
    PlayerInfo::Instance().Login(larger);
    double most = 0;
    while (!PlayerInfo::Pd().IsLogin()) {
      const auto begin = std::chrono::steady_clock::now();
      World::current().step(0.02);
      most =
          std::max(most, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
    }
    longest.push_back(most);
  }
  printResult("longest_frame_of_a_login", median(longest), "ms", 14);
  PlayerInfo::Pd().SetLoginStatus(false);
  login(reply);
}

void measureHeroChanges() {
  duration("statistics_of_300_heroes", "ms", 15, [] {
    PlayerHeroData::Instance().SetNeedUpdateAllHeroBattleProperty();
    for (const auto& [id, hero] : PlayerHeroData::Instance()) DoNotOptimize(hero->BattleData());
  });

  constexpr int kPlaces = 8, kChanges = 10'000;
  std::vector<LineupHero> places;
  for (int i = 0; i < kPlaces; ++i) places.push_back({.attackIndex = i, .heroId = i + 1});
  LineupData& lineups = LineupData::Instance();
  lineups.OnUpdateByKey.clear();
  lineups.Load({BattleLineupType::Attack}, {LineupVO{std::make_shared<std::vector<LineupHero>>(places), nullptr}});
  ratio(
      "lineup_changes_to_vector", 20,
      [&] {
        for (int i = 0; i < kChanges; ++i) lineups.MoveLineup(BattleLineupType::Attack, i % kPlaces + 1, 0, 0, i % 11);
      },
      [&] {
        for (int i = 0; i < kChanges; ++i) {
          const auto moved = std::ranges::find(places, i % kPlaces + 1, &LineupHero::heroId);
          std::rotate(places.begin(), moved, moved + 1);
        }
        DoNotOptimize(places.data());
      });
}

const BenchmarkSuite kPlayer("player", [] {
  const World world;
  loadTables();
  for (const StartupStep& service : playerServices()) service.start();
  measureLogin();
  measureHeroChanges();
});

}  // namespace
}  // namespace Ostra::bench
