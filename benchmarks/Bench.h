#pragma once

#include <benchmark/benchmark.h>

#include <functional>
#include <string>
#include <vector>

namespace Ostra::bench {

// The measured code, run once per call. Pass its result to benchmark::DoNotOptimize, so that the compiler keeps it.
using Work = std::function<void()>;

// Each function prints one line. `aim` is the target value. ratio() runs `ours` and `peer` alternately, nine times
// each, and uses the medians.
void ratio(const std::string& name, double aim, const Work& ours, const Work& peer);
void duration(const std::string& name, const std::string& unit, double aim, const Work& work);  // unit: s, ms, us or ns
// Prints a value that was measured elsewhere.
void figure(const std::string& name, double value, const std::string& unit, double aim);
double median(std::vector<double> values);

// The benchmarks of one subject, run by `./bench NAME`. Define it at the end of the subject's file:
//
//   const Suite kEngine("engine", [] { ratio("raising an event", 1.5, ...); });
struct Suite {
  Suite(const char* name, std::function<void()> run);
};

}  // namespace Ostra::bench
