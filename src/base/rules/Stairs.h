#pragma once

#include <cmath>
#include <cstdint>

// Geometry of stairs. Stairs lead from one terrace up to the next, along x and over two cells. Cells with the altitudes
// 1 and 2 lead to the first terrace, cells with 4 and 5 to the second.
namespace Ostra::rules {

inline constexpr int32_t kTerrace = 3;  // height difference between two terraces
inline constexpr int32_t kStepsOfACell = 4;
inline constexpr float kStairClimb = kTerrace / 2.0f;  // height difference within one cell

// Returns the height at the lower edge of a stair cell.
constexpr float stairFoot(int32_t altitude) {
  return static_cast<float>(altitude / kTerrace * kTerrace) + static_cast<float>(altitude % kTerrace - 1) * kStairClimb;
}
// Returns the height of one step in a stair cell. Steps count from 0.
constexpr float stairStep(int32_t altitude, int32_t step) {
  return stairFoot(altitude) + kStairClimb * static_cast<float>(step + 1) / kStepsOfACell;
}

}  // namespace Ostra::rules
