#include "Bench.h"
#include "BenchRaid.h"
#include "fighters/BattleUnits.h"
#include "ground/Ground.h"
#include "match/BattleState.h"
#include "raids/Raids.h"
#include "record/LocalRecordModel.h"
#include "record/Recorder.h"
#include "replay/PlunderRecordScene.h"
#include "scenes/GameSceneManager.h"

namespace Ostra::bench {
namespace {

using GameBattle::battleUnits;

constexpr size_t kASide = 100;
constexpr int32_t kSteps = 180 * BattleState::kStepsASecond;

// Runs the battle to its end. Before each step, adds soldiers to a side with fewer than `kASide` fighters.
void fightOn(BenchmarkedClient& benchClient) {
  const vec3 gate = BenchRaid::gate(), hall = ground().MapCenter->transform.position();
  const auto fill = [](const auto& side, BenchRaid::Camp camp, vec3 place) {
    if (side.size() < kASide) BenchRaid::send(kASide - side.size(), camp, place);
  };
  while (!battleState().isBattleOver) {
    fill(battleUnits().Players, BenchRaid::Camp::Self, gate);
    fill(battleUnits().DefHeroAndSoldier, BenchRaid::Camp::Enemy, hall);
    benchClient.step();
  }
}

template <class Work>
double milliseconds(const Work& work) {
  std::vector<double> times;
  for (int i = 0; i < repetitions(9); ++i) {
    const auto begun = std::chrono::steady_clock::now();
    work();
    times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begun).count());
  }
  return median(times);
}

// Fights a raid and plays its replay without drawing. Returns the processor time for three minutes of the replay in
// seconds, and the times for writing and reading the record in milliseconds.
std::vector<double> replay() {
  BenchmarkedClient benchClient(BenchRaid::cityWithSoldiers());
  BenchRaid::begin(benchClient);
  fightOn(benchClient);

  Recorder& recorder = Recorder::Instance();
  const double writing = milliseconds([&] { recorder.MakeJson(); });
  const std::string mark = std::to_string(LocalRecordModel::all().front().ReportTime);
  const double reading = milliseconds([&] { recorder.LoadLocal(mark); });
  Raids::Replay(mark);
  const auto scene = [] { return KvLib::GameSceneManager::Instance().Cur<PlunderRecordScene>(); };
  benchClient.stepUntil([&] { return scene() && scene()->IsInBattle; }, "the replay");
  const double begun = benchClient.processorTime();
  while (!battleState().isBattleOver) benchClient.step();
  const double steps = static_cast<double>(battleState().Frame);
  return {(benchClient.processorTime() - begun) / steps * kSteps, writing, reading};
}

const BenchmarkSuite kReplay("replay", [] {
  const std::vector<double> found = BenchmarkedClient::inSeparateProcess(&replay);
  printResult("replay_of_three_minutes_with_200_fighters", found[0], "s", 3);
  printResult("writing_its_record", found[1], "ms", 30);
  printResult("reading_its_record", found[2], "ms", 30);
});

}  // namespace
}  // namespace Ostra::bench
