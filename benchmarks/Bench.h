#pragma once

#include <benchmark/benchmark.h>

#include <functional>
#include <string>
#include <vector>

namespace Ostra::bench {

// The code to be measured. Each call runs it once. Pass its result to benchmark::DoNotOptimize: otherwise the compiler
// may remove the code.
using Work = std::function<void()>;

// ratio() and duration() print a line with a name, a result and its target value `aim`. ratio() measures how many times
// longer `ours` takes than `peer`, the code for comparison. It runs both in turn in nine rounds, and prints the median.
void ratio(const std::string& name, double aim, const Work& ours, const Work& peer);
void duration(const std::string& name, const std::string& unit, double aim, const Work& work);  // unit: s, ms, us or ns
// Prints a value that was measured elsewhere.
void printResult(const std::string& name, double value, const std::string& unit, double aim);
double median(std::vector<double> values);
// Returns how often a benchmark repeats something: `usual`, or 1 with the option --once. With that option the results
// mean nothing: it only checks that the benchmarks run to their end.
int repetitions(int usual);

// The benchmarks of one subject, run by `./bench NAME`. Define it at the end of the subject's file:
//
//   const BenchmarkSuite kEngine("engine", [] { ratio("event_to_function", 1.5, ...); });
struct BenchmarkSuite {
  BenchmarkSuite(const char* name, std::function<void()> run);
};

}  // namespace Ostra::bench
