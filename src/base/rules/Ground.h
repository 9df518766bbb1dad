#pragma once

#include <cstdint>

// Where something may stand. What stands there already is another matter.
namespace Ostra::rules {

constexpr int32_t kFarthest = 100;  // cells from a map's corner, each way: nobody stands beyond, before the gate either

struct Cell {
  bool isOpen = false;  // false outside the map, too
  int32_t altitude = 0;
};

// On open cells that lie level: not across the edge of a terrace. `cellAt` knows the ground.
template <class CellAt>
bool isLevelGround(int32_t x, int32_t y, int32_t width, int32_t depth, const CellAt& cellAt) {
  const int32_t altitude = cellAt(x, y).altitude;
  for (int32_t i = 0; i < width; ++i)
    for (int32_t j = 0; j < depth; ++j)
      if (const Cell cell = cellAt(x + i, y + j); !cell.isOpen || cell.altitude != altitude) return false;
  return true;
}

}  // namespace Ostra::rules
