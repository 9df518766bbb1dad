#pragma once

#include <cstdint>

namespace Ostra {

// A random number generator that gives the same numbers from the same seed on every machine. Replays depend on that.
class Random {
public:
  explicit Random(uint64_t seed = 1) : state_(seed) {}

  uint64_t bits() {  // splitmix64
    uint64_t z = state_ += 0x9E3779B97F4A7C15;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
    return z ^ (z >> 31);
  }
  // Returns a number from `from` up to, but not including, `end`. Returns `from` if the range is empty.
  int32_t whole(int32_t from, int32_t end) {
    if (end <= from) return from;
    const uint64_t span = static_cast<uint64_t>(int64_t{end} - from);
    return static_cast<int32_t>(from + static_cast<int64_t>((bits() >> 32) * span >> 32));
  }
  float fraction() { return static_cast<float>(bits() >> 40) / 16777215.0f; }  // 0 to 1, both included
  double belowOne() { return static_cast<double>(bits() >> 11) * 0x1p-53; }    // 0 included, 1 not

private:
  uint64_t state_;
};

}  // namespace Ostra
