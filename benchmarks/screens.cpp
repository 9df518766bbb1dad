#include <malloc.h>

#include <algorithm>

#include "Bench.h"
#include "BenchmarkedClient.h"
#include "boot/ScreenViewer.h"
#include "hotscript/HotScriptManager.h"
#include "resources/Resources.h"
#include "ui/UIManager.h"

namespace Ostra::bench {
namespace {

double usedMemory() {  // in MB
  HotScriptManager::Instance().FreeUnused();
  return static_cast<double>(mallinfo2().uordblks) / (1 << 20);
}

class ScreenOf300Objects : public KvLib::BaseWidget {};

// A hundred cards, each with a frame, an icon and a name.
std::shared_ptr<Template> makeScreen() {
  std::string cards;
  for (int i = 0; i < 100; ++i)
    cards += fmt::format(R"({}{{"name": "Card{}", "components": [{{"type": "Image"}}], "children": [
        {{"name": "Icon", "components": [{{"type": "Image"}}]}},
        {{"name": "Name", "components": [{{"type": "Text", "text": "弓箭手"}}]}}]}})",
        i ? "," : "", i);
  const std::string text =
      R"({"name": "ScreenOf300Objects",
      "components": [{"type": "RectTransform"}, {"type": "bench::ScreenOf300Objects"}], "children": [)" +
      cards + "]}";
  return Template::read("ScreenOf300Objects", parseJson(text, "ScreenOf300Objects"));
}

// Measures how much the screen manager adds to creating the objects: the canvas, the sorting order, the hooks and the
// events.
void measureScreenManager() {
  KvLib::UIManager& manager = KvLib::UIManager::Instance();
  const auto original = makeScreen();
  manager.Screens.get = [&](const std::string&) { return original; };
  constexpr bool kAtOnce = false, kMaskStays = false;
  UIIDAttributeManager::Instance().Fill(
      {{"ScreenOf300Objects", UIIDAttribute(UILayerType::WindowLayer, UIStyleType::Panel, kAtOnce, kMaskStays)}});
  const Ref<Object> canvas = makeObject("Canvas");
  canvas->add<Canvas>();
  const auto frame = [] { World::current().step(0.01); };  // runs a frame, which frees destroyed objects
  ratio(
      "open_300_objects_to_instantiate", 1.5,
      [&] {
        manager.Show("ScreenOf300Objects");
        manager.Close("ScreenOf300Objects");
        frame();
      },
      [&] {
        destroy(instantiate(*original, canvas));
        frame();
      });
}

// A city with a hundred heroes, soldiers and pieces of equipment. Its screens are opened again and again.
std::string richCity() {
  constexpr int kEach = 100, kTavern = 10002;
  const std::vector<std::string> kinds = {"Her_yunque", "Her_tiechui", "Her_liehuo", "Her_baizhi", "Her_shizhu"};
  JsonArray heroes, pieces, soldiers;
  for (int64_t id = 1; id <= kEach; ++id) {
    heroes.push_back({{"instanceId", id}, {"codeName", kinds[id % kinds.size()]}, {"level", 10}});
    pieces.push_back({{"instanceId", kEach + id}, {"codeName", "Equ_tiejian"}, {"level", 1}, {"advanceCount", 0},
        {"speciality", JsonArray()}});
    soldiers.push_back({{"instanceId", 2 * kEach + id}, {"codeName", "Uni_daodun"}, {"level", 1}, {"isLock", 0},
        {"speciality", JsonArray()}});
  }
  return writeJson(JsonObject{{"level", 12}, {"equipments", pieces}, {"units", soldiers},
      {"instances", JsonArray{{{"instanceId", kTavern}, {"heros", heroes}}}},
      {"attackLineup", {{"lineupHeros", JsonArray()}, {"spells", JsonArray()}}}});
}

void measureEachScreen() {
  constexpr const char* kOffered[] = {"Dialog_Bag", "Dialog_BattleSkillUI", "Dialog_ExplorerUI", "Dialog_HeroListUI",
      "Dialog_SearchEnemy", "Dialog_Settings", "Dialog_SoldierListUI", "Panel_Altar", "Panel_BattleReport",
      "Panel_Draft", "Panel_Duel", "Panel_Feat", "Panel_NormalShop", "Panel_RandomTask", "Panel_Rank", "Panel_ReCharge",
      "Panel_RecruitUI", "Panel_Shop", "Panel_SoldierEvolution", "Panel_Spoil", "Panel_UserArmor", "Panel_WorkShop",
      "Panel_WorldMap", "Dialog_BuildingInfoUI", "Dialog_BuildingUpgrade", "Dialog_EquipmentInfoUI",
      "Dialog_EquipmentListUI", "Dialog_HeroDetailInfoUI", "Dialog_HeroFateInfo", "Dialog_HeroGrowth",
      "Dialog_HeroLevelupInfo", "Dialog_SoldierInfoUI", "Panel_Arena", "Panel_Performing"};
  const std::vector<double> found = BenchmarkedClient::inSeparateProcess([&] {
    constexpr int kTimes = 100, kFrames = 3;
    BenchmarkedClient benchClient(richCity());
    benchClient.logIn();
    benchClient.enterCity();
    auto& screens = KvLib::UIManager::Instance();
    const auto open = [&](const char* id) {
      const double before = benchClient.processorTime();
      viewScreen(id, {});
      for (int i = 0; i < kFrames; ++i) benchClient.step();
      const double seconds = benchClient.processorTime() - before;
      screens.Close(id);
      for (int i = 0; i < kFrames; ++i) benchClient.step();
      return seconds;
    };
    std::vector<double> seconds;
    for (const char* const id : kOffered) seconds.push_back(open(id));  // the first opening also reads the files
    const auto openAll = [&](int times) {
      for (int i = 0; i < repetitions(times); ++i)
        for (const char* const id : kOffered) open(id);
    };
    openAll(kTimes / 10);  // fills the caches
    const double before = usedMemory();
    openAll(kTimes);
    return std::vector{median(seconds), std::ranges::max(seconds), usedMemory() - before};
  });
  printResult("processor_time_to_open_a_screen", found[0] * 1000, "ms", 30);
  printResult("processor_time_to_open_the_slowest", found[1] * 1000, "ms", 100);
  printResult("memory_that_a_hundred_openings_of_each_leave", found[2], "MB", 1);
}

const BenchmarkSuite kScreens("screens", [] {
  {
    const World world;
    service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
    KvLib::UIManager::Instance().Init();
    measureScreenManager();
  }
  measureEachScreen();
});

}  // namespace

const MemberTable<ScreenOf300Objects, KvLib::BaseWidget> kScreenOf300Objects = {};

}  // namespace Ostra::bench
