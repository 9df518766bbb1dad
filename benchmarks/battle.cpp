#include "../tests/battle/fighters/SiegeTest.h"
#include "Bench.h"

namespace Ostra::bench {
namespace {

using GameBattle::Fighter, GameBattle::SiegeTest;

constexpr int32_t kSoldiers = 200, kBuildings = 300, kSide = 64;

// An attack on a city in which no unit dies, so that all units keep fighting.
class Siege : public SiegeTest {
public:
  Siege() {
    constexpr const char* kRaiders[] = {"Uni_daodun1", "Uni_gongshou1", "Uni_qibing1", "Uni_chongche1", "Uni_yiguan1"};
    constexpr const char* kKinds[] = {
        "TID_BUILDING_TUNTIAN", "TID_BUILDING_OILTANK", "TID_BUILDING_JIANTA", "TID_BUILDING_OILTANK"};
    constexpr int32_t kInARow = 20, kCells = 3, kFirst = 16;
    draw(std::vector(kSide, std::string(kSide, '.')));
    for (int32_t i = 0; i < kBuildings; ++i)
      last(building(kKinds[i % std::size(kKinds)], 1, {kFirst + i / kInARow * kCells, 1 + i % kInARow * kCells}));
    for (int32_t i = 0; i < kSoldiers; ++i) {
      const bool defends = i % 4 == 0;
      last(soldier(kRaiders[i / 4 % std::size(kRaiders)], defends ? Camp::Enemy : Camp::Self,
          {defends ? 14 : 4 + i / 40, 4 + i % 40 * 1.4f}));
    }
  }

  void TestBody() override {
    using Clock = std::chrono::steady_clock;
    constexpr int kUntilTheyMeet = 600, kMeasured = 6000;
    steps(repetitions(kUntilTheyMeet));
    Clock::duration all{0};
    const int measured = repetitions(kMeasured);
    for (int i = 0; i < measured; ++i) {
      frames(1, 1 / 30.0);  // the engine's part of the frame isn't measured
      const Clock::time_point begun = Clock::now();
      scene.onFixedUpdate();
      all += Clock::now() - begun;
    }
    const double milliseconds = std::chrono::duration<double, std::milli>(all).count();
    printResult("step_of_200_soldiers_and_300_buildings", milliseconds / measured, "ms", 0.15);
  }

private:
  static void last(const Ref<Fighter>& who) {
    constexpr float kForever = 1e6f;
    who->SetProperty("MaxHP", kForever);
    who->SetProperty("HP", kForever);
  }
};

const BenchmarkSuite kBattle("battle", [] { Siege().TestBody(); });

}  // namespace
}  // namespace Ostra::bench
