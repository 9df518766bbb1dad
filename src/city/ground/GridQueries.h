#pragma once

#include <memory>
#include <string>

#include "ground/Ground.h"

namespace Ostra {

// Finds the cell at a position, and checks whether buildings or units can be placed there. Positions are world
// coordinates, unless they are named game coordinates; a vec2 holds x and z. Only for the main thread.
struct GridQueries {
  static constexpr float x_unit = 1, y_unit = 1, gameGridUnit = 1, halfGridUnit = 0.5f, mimiGridUnit = 0.25f;
  static constexpr vec3 mimiVector{0.25f, 0, 0.25f};  // from a cell's corner to the centre of its first quarter

  static vec3 GetSceneCenter();
  static vec2 GetBasePoint() { return ground().basePoint; }
  static float SceneHeight();

  // Sets the cost of entering a cell. Blocked cells and high walls keep their own costs. Ignores `jumpWeight`.
  static void SetMatrix(const GridInfo& gridInfo, uint8_t weight, uint8_t jumpWeight = 0);
  static void SetMiniGridWeight(int32_t gx, int32_t gy, int32_t miniX, int32_t miniY, uint8_t w);

  // --- Positions and cells. If a position is outside the grid, functions that return a pointer return null.
  static vec2 WorldToGameCoordinate(vec2 worldCoordinate) { return worldCoordinate - ground().basePoint; }
  static vec2 GameToWorldCoordinate(vec2 gameCoordinate) { return gameCoordinate + ground().basePoint; }
  static vec2 GameCoordinateToGridKey(vec2 gameCoordinate) { return glm::floor(gameCoordinate); }
  static vec2 GameGridKeyToGameCoordinate(vec2 gameKey) { return gameKey; }
  static vec2 GameMiniGridKeyToGameCoordinate(vec2 gameKey) { return gameKey * 0.5f; }
  // Removes the fraction: 2.7 becomes 2. Corrects rounding errors of up to 0.001: 2.9995 becomes 3.
  static int32_t FloatToInt(float tx);
  static vec3 GetGridPos(vec3 worldPos);  // returns the position relative to Ground::MapCenter

  static GridInfo* GameCoordinateToGridInfo(vec2 gameCoordinate);
  static GridInfo* WorldCoordinateToGridInfo(vec2 worldCoordinate);
  static GridInfo* GetGridInfo(vec3 worldPos);
  // Returns the cell (x, y). If the grid has no such cell, returns a new cell if `autoCreate` is true, else null.
  static std::shared_ptr<GridInfo> GetGridInfo(int32_t x, int32_t y, bool autoCreate);
  // If the position is outside the grid, these two functions return a new cell.
  static std::shared_ptr<GridInfo> GetGridInfoByWorldPos(vec3 pos);
  static std::shared_ptr<GridInfo> GetCurrentGridInfo(vec2 movePosition);
  static GridInfo& WorldCoordinateFindNearestGridInfo(vec2 worldCoordinate);
  static MiniGridInfo& WorldCoordinateFindNearestMiniGridInfo(vec2 worldCoordinate);
  // Takes world coordinates, in spite of its name.
  static MiniGridInfo* GameCoordinateToMiniGridInfo(vec2 worldCoordinate);
  static MiniGridInfo* WorldCoordinateToMiniGridInfo(vec2 worldCoordinate) {
    return GameCoordinateToMiniGridInfo(worldCoordinate);
  }
  // Returns the quarter cell at this position, in spite of its name.
  static MiniGridInfo* IsFaceBuilding(vec3 facePos) { return GameCoordinateToMiniGridInfo({facePos.x, facePos.z}); }
  static vec2 GetCenterPosInMiniGrid(const MiniGridInfo& grid) { return grid.GridPosition(); }

  static int32_t GetGridCellHeight(float fX, float fY);  // takes game coordinates; returns 0 outside the grid
  static int32_t GetGridHeight(float x, float z);

  static bool IsGridInRange(int32_t x, int32_t y) {
    return ground().GridArray.contains(x, y);  // not Grid_X and Grid_Y, because scripts can change them
  }
  static bool IsGridType(int32_t x, int32_t y, PassGridType gridType);
  static bool IsInBuildArea(const GridInfo& gridInfo) { return IsGridInRange(gridInfo.PX, gridInfo.PY); }
  // Returns whether a building can stand in an area: all cells are plain ground with the same height. Ignores other
  // buildings.
  static bool IsLevelGround(int32_t x, int32_t y, int32_t gridWidth, int32_t gridHeight);
  static bool IsInCenterMap(vec3 objPos);  // returns whether the position is inside the grid of the city
  // Returns whether the position is in the field before the city. Ignores the offsets.
  static bool IsInCenterOutSideMap(vec3 objPos, int32_t offsetX = 0, int32_t offsetY = 0);

  // Keeps a dragged building on the map, except on one side, by changing `gridInfo`, the first cell of the building.
  // Does nothing for altars and in the layout editor.
  static void ValidateGridInfo(std::shared_ptr<GridInfo>& gridInfo, const IAttackable& buildingInfo);
  // Returns the cell in the centre of the screen, moved so that a building of this size fits on the grid.
  static ivec2 CellAtScreenCentre(int32_t gridWidth, int32_t gridHeight);
  // Returns the result of CellAtScreenCentre as a key, such as "12@7".
  static std::string GetBaseKey(int32_t gridWidth, int32_t gridHeight);

  // --- Positions for units.
  static bool IsCanPutGrid(vec3 pos);
  // Returns whether units can stand on this quarter of the cell (x, y). CanHighWall: high walls count as free.
  static bool IsValidGrid(int32_t x, int32_t y, int32_t miniX, int32_t miniY, bool CanHighWall);
  static bool IsInBattleArea(vec3 worldPos);  // true: inside the area where units can be deployed now
  // Returns 0 if units can be placed there, 1 if the position is too close to a building, and -1 if it is outside the
  // allowed area.
  static int32_t CheckPutSoliderStatus(vec3 position);
  static bool HasObstacleBetween(vec3 from, vec3 to);
};

}  // namespace Ostra
