#include <algorithm>
#include <chrono>
#include <cstdio>
#include <functional>
#include <map>
#include <ranges>
#include <string>
#include <vector>

#include "Bench.h"
#include "values/Error.h"

namespace Ostra::bench {

namespace {

constexpr int kRounds = 9;
// Minimum duration of a round in seconds. In shorter rounds, the precision of the clock and delays by the scheduler
// would distort the result.
constexpr double kShortestRound = 0.01;

std::map<std::string, std::vector<std::function<void()>>>& sets() {
  static std::map<std::string, std::vector<std::function<void()>>> sets;
  return sets;
}

const std::vector<std::function<void()>>& benchmarksOf(const std::string& subject) {
  if (const auto known = sets().find(subject); known != sets().end()) return known->second;
  throw Error("There are no benchmarks of the subject '{}'. The subjects are: {}", subject,
      fmt::join(std::views::keys(sets()), ", "));
}

bool& runsOnce() {
  static bool runsOnce = false;
  return runsOnce;
}

double secondsFor(const Work& work, int times) {
  const auto begin = std::chrono::steady_clock::now();
  for (int i = 0; i < times; ++i) work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

int timesForARound(const Work& work) {
  work();  // the first call isn't measured, because it fills caches
  int times = 1;
  while (!runsOnce() && secondsFor(work, times) < kShortestRound && times < 1 << 28) times *= 2;
  return times;
}

}  // namespace

int repetitions(int usual) { return runsOnce() ? 1 : usual; }

double median(std::vector<double> values) {
  std::sort(values.begin(), values.end());
  return values[values.size() / 2];
}

void printResult(const std::string& name, double value, const std::string& unit, double aim) {
  fmt::print("{} {:.3g} {} aim {:g}\n", name, value, unit, aim);
  std::fflush(stdout);
}

void ratio(const std::string& name, double aim, const Work& ours, const Work& peer) {
  const int ourTimes = timesForARound(ours), peerTimes = timesForARound(peer);
  std::vector<double> ratios;
  for (int i = 0; i < repetitions(kRounds); ++i) {
    const double our = secondsFor(ours, ourTimes) / ourTimes;
    ratios.push_back(our / (secondsFor(peer, peerTimes) / peerTimes));
  }
  printResult(name, median(ratios), "x", aim);
}

void duration(const std::string& name, const std::string& unit, double aim, const Work& work) {
  const double perSecond = unit == "s" ? 1 : unit == "ms" ? 1e3 : unit == "us" ? 1e6 : 1e9;
  const int times = timesForARound(work);
  std::vector<double> seconds;
  for (int i = 0; i < repetitions(kRounds); ++i) seconds.push_back(secondsFor(work, times) / times);
  printResult(name, median(seconds) * perSecond, unit, aim);
}

// Several files can add benchmarks to the same subject.
BenchmarkSuite::BenchmarkSuite(const char* name, std::function<void()> run) { sets()[name].push_back(std::move(run)); }

}  // namespace Ostra::bench

int main(int argc, char** argv) {
  using namespace Ostra;
  std::vector<std::string> subjects(argv + 1, argv + argc);
  bench::runsOnce() = std::erase(subjects, "--once") > 0;
  try {
    if (subjects.empty()) std::ranges::copy(std::views::keys(bench::sets()), std::back_inserter(subjects));
    for (const std::string& subject : subjects)
      for (const auto& run : bench::benchmarksOf(subject)) run();
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
