#include "Bench.h"
#include "BenchmarkedClient.h"

namespace Ostra::bench {
namespace {

constexpr int kRecords = 400;

// A city that is full of buildings, trees and rocks.
std::string fullCity() {
  constexpr const char* kKinds[] = {"GoldMine", "OilWell", "Tree", "Tower", "Rock", "Barrack", "Tree", "Work"};
  constexpr int kColumns = 20, kCellsBetween = 3;
  JsonArray things;
  for (int i = 0; i < kRecords; ++i)
    things.push_back({{"codename", kKinds[i % std::size(kKinds)]},
        {"pos", {{"x", kCellsBetween * (i % kColumns)}, {"y", kCellsBetween * (i / kColumns)}}}});
  return writeJson(JsonObject{{"level", 12}, {"instances", things}});
}

void measureFullCity() {
  const std::vector<double> found = BenchmarkedClient::inSeparateProcess([] {
    BenchmarkedClient benchClient(fullCity());
    benchClient.logIn();
    benchClient.longestFrame = 0;
    const double begin = benchClient.processorTime();
    benchClient.enterCity();
    return std::vector{benchClient.processorTime() - begin, benchClient.longestFrame};
  });
  printResult("processor_time_into_a_full_city", found[0], "s", 1.5);
  printResult("longest_frame_into_a_full_city", found[1] * 1000, "ms", 40);
  printResult("memory_in_a_full_city", found[2], "MB", 350);
}

const BenchmarkSuite kEnter("enter", &measureFullCity);

}  // namespace
}  // namespace Ostra::bench
