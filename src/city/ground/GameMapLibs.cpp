#include "ground/GameMapLibs.h"

namespace Ostra::GameMapLibs {

bool IsInBuilding(const IBuilding* building, int32_t x, int32_t z) {
  if (!building || !building->GridInfo) return false;
  const IGridInfo& first = *building->GridInfo;
  return x >= first.PX && x <= first.PX + building->SizeW && z >= first.PY && z <= first.PY + building->SizeH;
}

bool CanPlaceBuild(int32_t posX, int32_t posY, int32_t sizeW, int32_t sizeH, const IGridRect& rect) {
  if (posX < 0 || posY < 0 || posX + sizeW > rect.SizeW || posY + sizeH > rect.SizeH) return false;
  for (int32_t x = posX; x < posX + sizeW; ++x)
    for (int32_t y = posY; y < posY + sizeH; ++y)
      if (const IGridInfo* cell = rect.cell(x, y); cell && cell->Building) return false;
  return true;
}

bool CanPlaceBuild(const IBuilding& build, const IGridRect& rect) {
  return CanPlaceBuild(build.GridInfo->PX, build.GridInfo->PY, build.SizeW, build.SizeH, rect);
}

void EachAroundBuilding(const IBuilding& building, const VisitCell& fn) {
  const IGridRect& rect = *building.GridRect;
  const int32_t px = building.GridInfo->PX, py = building.GridInfo->PY;
  const auto visit = [&](int32_t x, int32_t y) {
    if (x >= 0 && x < rect.SizeW && y >= 0 && y < rect.SizeH) fn(rect.cell(x, y), x, y);
  };
  for (int32_t i = 0; i < building.SizeW; ++i) {
    visit(px + i, py - 1);
    visit(px + i, py + building.SizeH);
  }
  for (int32_t i = 0; i < building.SizeH; ++i) {
    visit(px - 1, py + i);
    visit(px + building.SizeW, py + i);
  }
}

void EachGrid(const IGridRect& gridRect, const std::function<void(IGridInfo*)>& fn) {
  if (!fn) return;
  for (IGridInfo* cell : gridRect.MapGrids) fn(cell);
}

ByteMatrix GetGridHoldArray(const IGridRect& gridRect) {
  ByteMatrix held(gridRect.SizeW, gridRect.SizeH);
  EachGrid(gridRect, [&](const IGridInfo* cell) {
    if (cell && cell->Building) held.set(cell->PX, cell->PY, 1);
  });
  return held;
}

}  // namespace Ostra::GameMapLibs
