#include "Bench.h"
#include "BenchRaid.h"
#include "BenchmarkedClient.h"
#include "account/CommonMessageHandle.h"
#include "fight/Fight.h"
#include "raids/Raids.h"
#include "scenes/GameSceneManager.h"
#include "ui/UIManager.h"

namespace Ostra::bench {
namespace {

constexpr int kFramesASecond = 30;

// Finds an opponent, attacks, watches the replay, and returns to the city.
void raid(BenchmarkedClient& benchClient) {
  constexpr int kFramesAPicture = 5 * kFramesASecond;
  const auto scene = [] { return KvLib::GameSceneManager::Instance().Cur<BattleScene>(); };
  int frames = 0;
  const auto watch = [&] {
    benchClient.step();
    if (++frames % kFramesAPicture == 0) benchClient.draw();
  };
  Raids::Search();
  benchClient.stepUntil([&] { return scene() && scene()->IsInitOutHot; }, "an opponent");
  Raids::Attack();
  benchClient.stepUntil([&] { return scene()->IsInBattle; }, "the fight");
  // The service refuses a victory after less than 2 seconds, and the client may run some frames before the service
  // learns about the attack.
  constexpr int32_t kShortestFight = 10;
  scene()->MaxBattleTime = std::max(repetitions(scene()->MaxBattleTime), kShortestFight);
  Fight(watch).play(Fight::oneHeroPerStep());
  Raids::Replay({});
  benchClient.stepUntil([&] { return !battleState().isBattleOver && scene() && scene()->IsInBattle; }, "the replay");
  while (!battleState().isBattleOver) watch();
  CommonMessageHandle::Instance().SendOnC2S_Return_Home();
  benchClient.enterCity();
}

// Opens and closes nine screens of the city for an hour of game time.
void useScreensForAnHour(BenchmarkedClient& benchClient) {
  constexpr const char* kScreens[] = {"Panel_Shop", "Dialog_Bag", "Dialog_HeroListUI", "Panel_Feat", "Dialog_Settings",
      "Panel_RecruitUI", "Panel_UserArmor", "Panel_NormalShop", "Panel_WorkShop"};
  constexpr int kTimes = 40,
                kSecondsForEach = 5;  // 40 times 9 screens, each open and closed for 5 seconds, take an hour
  const auto watch = [&] {
    for (int frame = 0; frame < repetitions(kFramesASecond * kSecondsForEach); ++frame) benchClient.step();
    benchClient.draw();
  };
  auto& screens = KvLib::UIManager::Instance();
  for (int i = 0; i < repetitions(kTimes); ++i)
    for (const char* const screen : kScreens) {
      screens.Show(screen);
      watch();
      screens.Close(screen);
      watch();
    }
}

void measureEvening() {
  const std::vector<double> found = BenchmarkedClient::inSeparateProcess([] {
    BenchmarkedClient benchClient(writeJson(BenchRaid::attackersCity(std::vector<int32_t>(5, 20), 2, 1)));
    const double begin = benchClient.processorTime();
    benchClient.logIn();
    benchClient.enterCity();
    const double entered = benchClient.processorTime();

    constexpr int kSecondsToRest = 10, kSeconds = 10;
    for (int frame = 0; frame < repetitions(kFramesASecond * kSecondsToRest); ++frame) benchClient.step();
    const double rested = benchClient.processorTime();
    for (int frame = 0; frame < repetitions(kFramesASecond * kSeconds); ++frame) {
      benchClient.step();
      benchClient.draw();
    }
    const double minute = (benchClient.processorTime() - rested) * 60 / kSeconds;
    raid(benchClient);
    useScreensForAnHour(benchClient);
    return std::vector{entered - begin, minute};
  });
  printResult("processor_time_from_the_login_into_the_city", found[0], "s", 2.5);
  printResult("processor_time_a_minute_of_the_idle_city", found[1], "s", 40);
  printResult("memory_after_an_hour", found[2], "MB", 370);
}

// Measures frames while a large window is open. Then the city and the unchanged part of the interface aren't drawn
// again.
void measureOpenWindow() {
  const std::vector<double> found = BenchmarkedClient::inSeparateProcess([] {
    BenchmarkedClient benchClient("{}");
    benchClient.logIn();
    benchClient.enterCity();
    const double city = benchClient.frame();
    KvLib::UIManager::Instance().Show("Panel_RecruitUI");
    benchClient.frame();  // waits until the opening animation of the window has ended
    return std::vector{benchClient.frame() / city};
  });
  printResult("frame_with_an_open_window_to_city_frame", found[0], "x", 0.4);
}

const BenchmarkSuite kEvening("evening", [] {
  measureOpenWindow();
  measureEvening();
});

}  // namespace
}  // namespace Ostra::bench
