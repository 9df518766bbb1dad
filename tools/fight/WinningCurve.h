#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

namespace Ostra {

// Learns from battles how the chance to win depends on the heroes' level. The chance follows a logistic curve: there
// are many possible curves, and each battle makes those more likely that predict its result. So a battle at one level
// also says something about all others, and few battles are enough.
class WinningCurve {
public:
  static constexpr int32_t kMostLevel = 60;

  WinningCurve() {
    for (const double slope : {0.2, 0.3, 0.45, 0.7, 1.0, 1.5})
      for (double half = -10; half <= kMostLevel; half += 0.5) curves_.push_back({half, slope});
  }

  void learn(int32_t level, bool isWon) {
    double sum = 0;
    for (Curve& curve : curves_) {
      const double chance = 1 / (1 + std::exp((curve.half - level) * curve.slope));
      sum += curve.likelihood *= isWon ? chance : 1 - chance;
    }
    for (Curve& curve : curves_) curve.likelihood /= sum;
  }

  // Returns the level at which the heroes win this share of their battles, from 1 to kMostLevel.
  int32_t levelFor(double share) const { return static_cast<int32_t>(std::lround(estimate(share).level)); }

  // Returns true if more battles would hardly change this level.
  bool isSureOf(double share) const { return estimate(share).deviation < 0.4; }

private:
  struct Curve {
    double half;   // level at which the heroes win half of their battles
    double slope;  // the higher, the faster the chance rises with the level
    double likelihood = 1;
  };

  struct Estimate {
    double level, deviation;  // deviation: standard deviation of the level
  };
  Estimate estimate(double share) const {
    double sum = 0, levels = 0, squares = 0;
    for (const Curve& curve : curves_) {
      const double level = std::clamp(curve.half + std::log(share / (1 - share)) / curve.slope, 1., 1. * kMostLevel);
      sum += curve.likelihood;
      levels += curve.likelihood * level;
      squares += curve.likelihood * level * level;
    }
    const double mean = levels / sum;
    return {mean, std::sqrt(std::max(squares / sum - mean * mean, 0.))};
  }

  std::vector<Curve> curves_;
};

}  // namespace Ostra
