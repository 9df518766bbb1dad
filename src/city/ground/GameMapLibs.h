#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ground/ByteMatrix.h"
#include "ground/GridInfo.h"

// Grids of square cells on which buildings stand, and functions to query them. Unused: scenes use Ground instead.
namespace Ostra {

struct IGridRect;

struct IBuilding {
  int64_t GUID = 0;
  IGridInfo* GridInfo = nullptr;  // first cell of the building
  IGridRect* GridRect = nullptr;
  int32_t SizeW = 0, SizeH = 0;
  int32_t ID = 0, Level = 0;
};

struct IGameMap {
  std::string MapName;
  std::vector<IGridRect*> GridRect;
  Ref<Object> MapGameObject;
};

struct IGridRect {
  Ref<Object> GridGameObject;
  IGameMap* GameMap = nullptr;
  int32_t SizeW = 0, SizeH = 0;
  std::vector<IGridInfo*> MapGrids;  // ordered by x, then by y; null: the grid has a gap there

  IGridInfo* cell(int32_t x, int32_t y) const {
    return MapGrids[static_cast<size_t>(x) * static_cast<size_t>(SizeH) + static_cast<size_t>(y)];
  }
};

namespace GameMapLibs {

using VisitCell = std::function<void(IGridInfo* cell, int32_t x, int32_t y)>;

// Returns whether the cell (x, z) belongs to the building. Also returns true for the next cells behind its right edge
// (highest x) and its top edge (highest z).
bool IsInBuilding(const IBuilding* building, int32_t x, int32_t z);
bool CanPlaceBuild(int32_t posX, int32_t posY, int32_t sizeW, int32_t sizeH, const IGridRect& rect);
bool CanPlaceBuild(const IBuilding& build, const IGridRect& rect);
void EachAroundBuilding(const IBuilding& building, const VisitCell& fn);  // visits the adjacent cells, without corners
void EachGrid(const IGridRect& gridRect, const std::function<void(IGridInfo*)>& fn);
ByteMatrix GetGridHoldArray(const IGridRect& gridRect);              // 1: a building stands on the cell
inline vec3 Convert2GamePos(float x, float y) { return {y, 0, x}; }  // swaps x and y

}  // namespace GameMapLibs

}  // namespace Ostra
