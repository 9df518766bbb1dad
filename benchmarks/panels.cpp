#include <thread>
#include <unordered_set>

#include "Bench.h"
#include "Login.h"
#include "account/PlayerInfo.h"
#include "account/PlayerServices.h"
#include "assets/GameObjectPool.h"
#include "buildings/MapRawData.h"
#include "camera/CameraMove.h"
#include "core/RunTimer.h"
#include "ground/GameMapRoot.h"
#include "overlays/BuildTopUIManage.h"
#include "overlays/Panel_BloodControllerFollowObject.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "overlays/Panel_FloatTextScript.h"
#include "player/CityAnswer.h"
#include "resources/Archive.h"
#include "resources/Resources.h"
#include "scenes/GameSceneManager.h"
#include "town/BuildingBuilder.h"
#include "town/GameMapManager.h"
#include "ui/UIManager.h"
#include "ui/UIRootScript.h"

namespace Ostra::bench {
namespace {

using Kind = GameLib::KvUnit::ObjType;
using Camp = GameLib::KvUnit::UnitCamp;

constexpr int kUnits = 300, kBuildings = 300;
constexpr float kFrame = 1 / 30.0f;

class BenchCityScene : public KvLib::GameSceneBase {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::PlayerScene; }
};

void stepUntil(const std::function<bool()>& isSo, const char* what) {
  for (int i = 0; i < 10'000; ++i) {
    if (isSo()) return;
    World::current().step(kFrame);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));  // files are opened on other threads
  }
  throw Error("{} didn't appear in time", what);
}

// Enters a city with 300 buildings.
void enterCity() {
  Json answer = cityAnswer();
  JsonArray& instances = answer.as_object()["instances"].as_array();
  const char* const kinds[] = {"GoldMine", "OilWell", "GoldVault", "OilTank", "Tower", "Barrack"};
  for (int i = 0; i < kBuildings; ++i)
    instances.push_back({{"pos", {{"x", 2 * (i % 18)}, {"y", 2 * (i / 18)}}}, {"codename", kinds[i % std::size(kinds)]},
        {"level", 1}, {"instanceId", 1000 + i}, {"num", 10}, {"tmpStorageValue", 300}, {"taskList", JsonArray()},
        {"buffs", JsonArray()}});
  login(loginReply(answer));
  KvLib::GameSceneManager& scenes = KvLib::GameSceneManager::Instance();
  scenes.LoadScene2<BenchCityScene>(KvLib::GameSceneManager::AnimType::None);
  stepUntil([&] { return scenes.Status() == KvLib::LoadGameSceneStatus::LoadFinished; }, "The scene");
  bool isThere = false;
  GameMapManager::Instance().Load({.mapName = "Map1",
      .wallTextureName = "Wall1",
      .mapGridInfoName = "map_grid_01",
      .mapRawData = PlayerInfo::Instance().MapRawData(),
      .onLoadFinished = [&] { isThere = true; }});
  stepUntil([&] { return isThere; }, "The city");
  GameMapRoot::Instance()->BuildRoot->add<BuildingBuilder>();
  KvLib::UIManager::Instance().Show("Panel_BloodController");
  KvLib::UIManager::Instance().Show("Panel_FloatText");
  stepUntil([] { return bool(Panel_FloatTextScript::Instance()); }, "The panel of floating texts");
  for (int i = 0; i < 60; ++i) World::current().step(kFrame);  // until the camera is at rest
}

std::vector<Ref<Object>> makeUnits() {
  const Ref<Panel_BloodControllerScript> panel = Panel_BloodControllerScript::Instance();
  std::vector<Ref<Object>> units;
  for (int i = 0; i < kUnits; ++i) {
    const Ref<Object> unit = units.emplace_back(makeObject("Unit"));
    const vec2 place(i % 20 - 10, i / 20 - 7);
    unit->transform.setPosition(CameraMove::Instance()->GetCameraFocus() + vec3(place.x, 0, place.y) * 0.5f);
    panel->AddFollowObject(unit, Kind::Zabing, Camp::Enemy);
    panel->GetBloodUIByObj(unit)->ShowBloodUI(true);
  }
  World::current().step(kFrame);
  for (const Ref<Object>& unit : units)
    if (!panel->GetFollowObjectByObj(unit)->object().active()) throw Error("The health bar of a unit isn't visible");
  return units;
}

void measureFollowingBars(const std::vector<Ref<Object>>& units) {
  const Camera& camera = *CameraMove::Instance()->GetCamera();
  float way = 0.01f;
  const auto moveHalf = [&] {
    way = -way;
    for (int i = 0; i < kUnits; i += 2) {
      Transform& place = units[static_cast<size_t>(i)]->transform;
      place.setPosition(place.position() + vec3(way, 0, 0));
    }
  };
  ratio(
      "follow_300_units_to_projecting", 4,
      [&] {
        moveHalf();
        RunTimer::Instance().OnUpdate();
      },
      [&] {
        moveHalf();
        for (const Ref<Object>& unit : units)
          benchmark::DoNotOptimize(camera.worldToScreen(unit->transform.position() + vec3(0, 3, 0)));
      });
}

void measureBuildingBubbles() {
  const Ref<BuildTopUIManage> bubbles = GameMapRoot::Instance()->BuildRoot->add<BuildTopUIManage>();
  bubbles->RefreshBuildTopState();
  duration("refresh_300_buildings", "ms", 2, [&] { bubbles->RefreshBuildTopState(); });
}

// A battle in which each unit is hit five times per second.
void measureFloatingNumbers(const std::vector<Ref<Object>>& units) {
  const auto parts = [] {
    std::unordered_set<uint64_t> ids;
    KvLib::UIManager::Instance().GetUIRootScript()->object().walk([&](const Object& part) {
      ids.insert(part.id());
      return true;
    });
    return ids;
  };
  const Ref<Panel_FloatTextScript> texts = Panel_FloatTextScript::Instance();
  const auto before = parts();
  std::unordered_set<uint64_t> made;
  for (int frame = 0; frame < repetitions(60 * 30); ++frame) {
    for (int i = 0; i < kUnits / 6; ++i)
      texts->ShowHp(Panel_FloatTextScript::ShowType(i % 3), -i, i % 7 == 0,
          units[static_cast<size_t>(frame * 50 + i) % units.size()], {0, 3, 0});
    World::current().step(kFrame);
    for (const uint64_t id : parts())
      if (!before.contains(id)) made.insert(id);
  }
  printResult("objects_made_by_floating_numbers", static_cast<double>(made.size()), "in_60_s", 0);
}

const BenchmarkSuite kPanels("panels", [] {
  const World world;
  service<Resources>().add(Archive::open("packed/resources"));
  loadTables();
  for (const StartupStep& service : playerServices()) service.start();
  GameObjectPoolManager::Instance().Init();
  KvLib::UIManager::Instance().Init();
  enterCity();
  const std::vector<Ref<Object>> units = makeUnits();
  measureFollowingBars(units);
  measureBuildingBubbles();
  measureFloatingNumbers(units);
});

}  // namespace

const MemberTable<BenchCityScene, KvLib::GameSceneBase> kBenchCityScene = {};

}  // namespace Ostra::bench
