#pragma once

#include <benchmark/benchmark.h>

#include <functional>
#include <string>
#include <vector>

namespace Ostra::bench {

// What a figure measures: a piece of work, done once a call. Give its result to benchmark::DoNotOptimize.
using Work = std::function<void()>;

// Each prints one line. Both sides of a ratio run in turn, nine times; the median counts.
void ratio(const std::string& name, double aim, const Work& ours, const Work& peer);
void duration(const std::string& name, const std::string& unit, double aim, const Work& work);  // unit: s, ms, us or ns
void figure(const std::string& name, double value, const std::string& unit, double aim);        // measured elsewhere
double median(std::vector<double> values);

// The figures of one subject, run by `./bench NAME`. Define one at the end of the subject's file:
//
//   const Set kEngine("engine", [] { ratio("raising an event", 1.5, ...); });
struct Set {
  Set(const char* name, std::function<void()> run);
};

}  // namespace Ostra::bench
