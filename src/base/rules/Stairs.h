#pragma once

#include <cmath>
#include <cstdint>

// How stairs climb. They lead from one terrace up to the next, along x and over two cells; the altitude of a cell says
// which: 1 and 2 lead to the first terrace, 4 and 5 to the second.
namespace Ostra::rules {

inline constexpr int32_t kTerrace = 3;  // how much higher each is than the one below it
inline constexpr int32_t kStepsOfACell = 4;
inline constexpr float kStairClimb = kTerrace / 2.0f;  // of a cell

// Where a cell begins to climb.
constexpr float stairFoot(int32_t altitude) {
  return static_cast<float>(altitude / kTerrace * kTerrace) + static_cast<float>(altitude % kTerrace - 1) * kStairClimb;
}
// How high its steps are, counted from 0.
constexpr float stairStep(int32_t altitude, int32_t step) {
  return stairFoot(altitude) + kStairClimb * static_cast<float>(step + 1) / kStepsOfACell;
}

}  // namespace Ostra::rules
