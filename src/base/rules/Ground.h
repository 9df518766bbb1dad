#pragma once

#include <cstdint>

// Checks whether the terrain can be built on. Existing buildings are checked elsewhere.
namespace Ostra::rules {

// Maximum distance of a position from the corner of a map, in cells along each axis. The field before the gate is
// included.
constexpr int32_t kFarthest = 100;

struct TerrainCell {
  bool isOpen = false;  // true: the terrain can be built on; false outside the map
  int32_t altitude = 0;
};

// Returns true if all cells are open and have the same altitude. `cellAt(x, y)` returns a TerrainCell.
template <class CellAt>
bool isLevelGround(int32_t x, int32_t y, int32_t width, int32_t depth, const CellAt& cellAt) {
  const int32_t altitude = cellAt(x, y).altitude;
  for (int32_t i = 0; i < width; ++i)
    for (int32_t j = 0; j < depth; ++j)
      if (const TerrainCell cell = cellAt(x + i, y + j); !cell.isOpen || cell.altitude != altitude) return false;
  return true;
}

}  // namespace Ostra::rules
