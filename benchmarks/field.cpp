#include "Bench.h"
#include "BenchRaid.h"
#include "camera/CameraMove.h"
#include "field/BattleScene.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHooks.h"
#include "town/PlayerScene.h"

namespace Ostra::bench {
namespace {

// Measures the processor time from the search for an opponent to the first picture of the opponent's city.
void measureStartOfBattle() {
  const std::vector<double> found = BenchmarkedClient::inSeparateProcess([] {
    BenchmarkedClient benchClient(writeJson(BenchRaid::attackersCity({10})));
    benchClient.logIn();
    benchClient.enterCity();
    const auto battle = [] { return KvLib::GameSceneManager::Instance().Cur<BattleScene>(); };
    benchClient.longestFrame = 0;
    const double begin = benchClient.processorTime();
    PlayerScene::ChangeToBattleScene(BattleModeType::PVP);
    benchClient.stepUntil([&] { return battle() && battle()->IsLoad(); }, "another city");
    benchClient.draw();
    return std::vector{benchClient.processorTime() - begin, benchClient.longestFrame};
  });
  printResult("processor_time_into_a_battle", found[0], "s", 0.3);
  printResult("longest_frame_into_a_battle", found[1] * 1000, "ms", 40);
}

double ofThisThread(const Work& work) {  // returns processor time of this thread in seconds
  const auto now = [] {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
  };
  const double begin = now();
  work();
  return now() - begin;
}

// Spawns 30 visible soldiers at once, and measures by how much the slowest of the next ten frames takes longer than
// usual. Uses the median of several waves, because the time for software rendering varies.
void measureSpawning() {
  constexpr size_t kSoldiers = 30, kAfter = 10;  // frames after each wave spawns
  constexpr int kWaves = 5, kBefore = 31;        // frames before each wave spawns
  const std::vector<double> found = BenchmarkedClient::inSeparateProcess([] {
    BenchmarkedClient benchClient(BenchRaid::cityWithSoldiers());
    BenchRaid::begin(benchClient);
    CameraMove::Instance()->CenterTarget(BenchRaid::gate(), {});
    const auto frame = [&](size_t soldiers) {
      return ofThisThread([&] {
        BenchRaid::send(soldiers, BenchRaid::Camp::Self, BenchRaid::gate());
        benchClient.step();
        benchClient.draw();
      });
    };
    std::array<std::vector<double>, kAfter> added;
    for (int wave = 0; wave < repetitions(kWaves); ++wave) {
      std::vector<double> before;
      for (int i = 0; i < repetitions(kBefore); ++i) before.push_back(frame(0));
      for (std::vector<double>& each : added)
        each.push_back(frame(&each == &added[0] ? kSoldiers : 0) - median(before));
    }
    std::vector<double> usual;
    for (const std::vector<double>& each : added) usual.push_back(median(each));
    return std::vector{std::ranges::max(usual)};
  });
  printResult("most_that_30_soldiers_add_to_a_frame", found[0] * 1000, "ms", 8);
}

const BenchmarkSuite kField("field", [] {
  measureStartOfBattle();
  measureSpawning();
});

}  // namespace
}  // namespace Ostra::bench
