#pragma once

#include <cstdint>
#include <vector>

#include "world/Random.h"

namespace Ostra::GenUtil::Util {

class Utility {
public:
  static constexpr float FLOAT_PRECISION = 1e-7f;
  static constexpr double DOUBLE_PRECISION = 1e-15;

  static bool IsEqualZero(float value) { return value > -FLOAT_PRECISION && value < FLOAT_PRECISION; }
  static bool IsEqualZero(double value) { return value > -DOUBLE_PRECISION && value < DOUBLE_PRECISION; }
  static bool IsEqual(float a, float b) { return IsEqualZero(a - b); }
  static bool IsEqual(double a, double b) { return IsEqualZero(a - b); }

  static int64_t GenLongGUID();  // a random id of 64 bits

  // Merges equal elements. For each later element that equals an earlier one, calls `merge(earlier, later)` and removes
  // the later one.
  template <class T, class Equal, class Merge>
  static void MergeList(std::vector<T>& list, const Equal& equal, const Merge& merge) {
    for (size_t i = 0; i < list.size(); ++i) {
      for (size_t j = list.size(); --j > i;) {
        if (!equal(list[i], list[j])) continue;
        merge(list[i], list[j]);
        list.erase(list.begin() + static_cast<std::ptrdiff_t>(j));
      }
    }
  }

  template <class T>
  static void RandomOrder(std::vector<T>& list, Random& random) {
    for (size_t i = list.size(); i-- > 0;)
      std::swap(list[i], list[static_cast<size_t>(random.whole(0, static_cast<int32_t>(i) + 1))]);
  }
};

}  // namespace Ostra::GenUtil::Util
