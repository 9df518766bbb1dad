#include "BenchRaid.h"

#include "Bench.h"
#include "fight/Fight.h"
#include "ground/GridQueries.h"
#include "match/GameBattleHelper.h"
#include "raids/PlunderScene.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "town/PlayerScene.h"

namespace Ostra::bench {

namespace {

constexpr const char* kKinds[] = {"Uni_daodun", "Uni_gongshou", "Uni_qibing"};

}  // namespace

JsonObject BenchRaid::attackersCity(const std::vector<int32_t>& heroes, int32_t playerLevel, int32_t townHall) {
  JsonObject city = Fight::attackers(heroes, 0, kHeroes);
  city["level"] = playerLevel;
  JsonArray& buildings = city["instances"].as_array();
  buildings.push_back({{"instanceId", 10000}, {"level", townHall}});
  buildings.push_back(Fight::airship());
  return city;
}

// The models of soldiers that heroes lead are loaded before the battle.
std::string BenchRaid::cityWithSoldiers() {
  JsonObject city = attackersCity(std::vector<int32_t>(8, 60));
  JsonArray soldiers;
  for (Json& hero : city["instances"].at(0).at("heros").as_array()) {
    const int64_t id = 1 + static_cast<int64_t>(soldiers.size());
    hero.as_object()["supportUnitIds"] = {id, 0, 0, 0, 0};
    soldiers.push_back({{"instanceId", id}, {"codeName", kKinds[soldiers.size()]}, {"level", 1}, {"isLock", 0},
        {"speciality", JsonArray()}});
    if (soldiers.size() == std::size(kKinds)) break;
  }
  city["units"] = std::move(soldiers);
  return writeJson(city);
}

void BenchRaid::begin(BenchmarkedClient& benchClient) {
  benchClient.logIn();
  benchClient.enterCity();
  PlayerScene::ChangeToBattleScene(BattleModeType::PVP);
  const auto scene = [] { return KvLib::GameSceneManager::Instance().Cur<PlunderScene>(); };
  benchClient.stepUntil([&] { return scene() && scene()->IsInitOutHot; }, "an opponent");
  // Begins the raid again as one on a member of the player's clan: the client doesn't report such battles to the
  // service.
  Recorder& recorder = Recorder::Instance();
  Json match = parseJson(recorder.matchJson, "the opponent");
  match.as_object()["sameClanFlag"] = 1;
  recorder.Clear();
  recorder.matchJson = writeJson(match);
  const auto param = GameBattleHelper::FillBattleData_PVP<PlunderSceneParam>(BattleModeType::PVP, match);
  param->RandomSeed = 1;
  param->MaxBattleTime = repetitions(param->MaxBattleTime);
  Fight([&] { benchClient.step(); }).begin(std::make_shared<PlunderScene>(), param);
}

vec3 BenchRaid::gate() {
  const vec2 deploymentCell = GridQueries::GameToWorldCoordinate(Fight::oneHeroPerStep().front().place);
  return {deploymentCell.x, GridQueries::SceneHeight(), deploymentCell.y};
}

void BenchRaid::send(size_t soldiers, Camp side, vec3 place) {
  for (size_t i = 0; i < soldiers; ++i)
    GameBattle::BattleManager::Instance().AddSoldier(
        std::string(kKinds[i % std::size(kKinds)]) + "1", place + vec3(i % 10, 0, i / 10), side);
}

}  // namespace Ostra::bench
