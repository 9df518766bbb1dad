#pragma once

#include <memory>
#include <string>

#include "ground/IAttackable.h"
#include "values/Geometry.h"

namespace Ostra {

class GridInfo;
struct IBuilding;

enum class PassGridType : int32_t {
  CANPUT = -3,   // walkable, and troops are dropped here
  NOTPASS = -1,  // blocked
  CANPASS = 0,
  STAIR = 1,     // leads from one height to another; no troops are dropped here
  HIGHWALL = 2,  // an obstacle; units that jump walls cross it cheaply
};

// "12@7": how cells are named in texts.
std::string gridKey(int32_t x, int32_t y);

// A quarter of a cell: ways are found, and troops placed, at this resolution.
class MiniGridInfo {
public:
  int32_t AA = 0, BB = 0;
  bool IsObstacle = false;
  GridInfo* gridInfo = nullptr;  // its cell

  vec2 GridPosition() const { return {static_cast<float>(AA) * 0.5f, static_cast<float>(BB) * 0.5f}; }
  std::string key() const { return gridKey(AA, BB); }
};

// What grids of any kind know of a cell.
struct IGridInfo {
  int32_t PX = 0, PY = 0;
  IBuilding* Building = nullptr;

  int32_t PosX() const { return PX; }
  int32_t PosY() const { return PY; }
};

// One cell of the ground. Those of the grid live until the next map; one outside of it belongs to who asked for it.
// Each has a cache line of its own, since units touch them with every step.
class alignas(64) GridInfo : public IGridInfo {
public:
  PassGridType gridType = PassGridType::NOTPASS;
  int32_t gridHeight = 0;  // 0 to 10
  int32_t cost = 0;        // of a step onto it
  int32_t CharCount = 0;   // units of a battle that stand here
  bool IsAllowTroop = false;
  bool IsObstacle = false;
  bool isBuild = false;  // a building stands here
  bool IsMoved = false;
  vec2 GridPosition{0};
  Ref<IAttackable> buildInfo;  // what stands here

  // Its quarters; none outside the grid.
  MiniGridInfo* leftdown() const { return quarter(0, 0); }
  MiniGridInfo* leftup() const { return quarter(0, 1); }
  MiniGridInfo* rightdown() const { return quarter(1, 0); }
  MiniGridInfo* rightup() const { return quarter(1, 1); }

  std::string key() const { return gridKey(PX, PY); }
  // Of what stands here; empty when nothing does.
  std::string buildInfoTid() const { return buildInfo ? buildInfo->GetTID() : std::string(); }
  std::string buildInfoTidLevel() const {
    return buildInfo && buildInfo->data ? buildInfo->data->tid_level : std::string();
  }
  std::string buildingKey() const { return buildInfo ? buildInfo->object().name : std::string(); }

  // The layer that its height belongs to: 0, 3 or 6.
  int32_t GetGridHeightLevel() const { return gridHeight == 6 ? 6 : gridHeight < 3 ? 0 : 3; }

private:
  MiniGridInfo* quarter(int32_t right, int32_t up) const;
};

// All cells of a grid, in one piece of memory.
template <class T>
class CellArray {
public:
  CellArray() = default;

  // Takes a new size. Memory that nobody shares is used again, and its cells keep what was in them.
  void resize(int32_t width, int32_t height) {
    const size_t count = static_cast<size_t>(width) * static_cast<size_t>(height);
    if (count > room_ || cells_.use_count() != 1) {
      cells_ = std::make_shared<T[]>(count);
      room_ = count;
    }
    width_ = width;
    height_ = height;
  }

  int32_t width() const { return width_; }
  int32_t height() const { return height_; }
  bool contains(int32_t x, int32_t y) const {
    return static_cast<uint32_t>(x) < static_cast<uint32_t>(width_) &&
           static_cast<uint32_t>(y) < static_cast<uint32_t>(height_);
  }
  T& operator()(int32_t x, int32_t y) const { return cells_[static_cast<std::ptrdiff_t>(x) * height_ + y]; }
  // None outside.
  T* find(int32_t x, int32_t y) const { return contains(x, y) ? &(*this)(x, y) : nullptr; }
  // Keeps all of them alive, whatever map comes next.
  std::shared_ptr<T> share(int32_t x, int32_t y) const { return {cells_, &(*this)(x, y)}; }

  T* begin() const { return cells_.get(); }
  T* end() const { return cells_.get() + static_cast<std::ptrdiff_t>(width_) * height_; }

private:
  std::shared_ptr<T[]> cells_;
  size_t room_ = 0;
  int32_t width_ = 0, height_ = 0;
};

}  // namespace Ostra
