#pragma once

#include <memory>
#include <string>

#include "ground/IAttackable.h"
#include "values/Geometry.h"

namespace Ostra {

class GridInfo;
struct IBuilding;

enum class PassGridType : int32_t {
  CANPUT = -3,   // walkable; marked for the deployment of troops
  NOTPASS = -1,  // blocked
  CANPASS = 0,   // walkable
  STAIR = 1,     // connects two heights; no troops can be deployed here
  HIGHWALL = 2,  // high wall; only some units can jump over it
};

// Returns the key of a cell, such as "12@7".
std::string gridKey(int32_t x, int32_t y);

// A quarter of a cell. Path finding and placing troops use this resolution.
class MiniGridInfo {
public:
  int32_t AA = 0, BB = 0;  // position in the grid of quarter cells; a quarter cell is half a cell wide
  bool IsObstacle = false;
  GridInfo* gridInfo = nullptr;  // the cell that contains this quarter

  vec2 GridPosition() const { return {static_cast<float>(AA) * 0.5f, static_cast<float>(BB) * 0.5f}; }
  std::string key() const { return gridKey(AA, BB); }
};

// A cell of any kind of grid. GridInfo is a cell of the ground: there, `buildInfo` is the building, not `Building`.
struct IGridInfo {
  int32_t PX = 0, PY = 0;
  IBuilding* Building = nullptr;

  int32_t PosX() const { return PX; }
  int32_t PosY() const { return PY; }
};

// A cell of the ground. The cells of the grid stay valid until the map is unloaded. Each cell has its own cache line,
// because units read cells very often.
class alignas(64) GridInfo : public IGridInfo {
public:
  PassGridType gridType = PassGridType::NOTPASS;
  int32_t gridHeight = 0;  // height of the ground, 0 to 10
  int32_t cost = 0;        // cost of entering the cell; path finding doesn't use it: see Ground::mmMatrix and PathGrid
  int32_t CharCount = 0;   // number of battle units that stand on the cell or are walking to it
  bool IsAllowTroop = false;
  bool IsObstacle = false;
  bool isBuild = false;  // a building stands on the cell, or the cell is outside the grid
  vec2 GridPosition{0};
  Ref<IAttackable> buildInfo;  // building, obstacle or decoration on the cell; null: none

  // The four quarters of the cell; null outside the grid.
  MiniGridInfo* leftdown() const { return quarter(0, 0); }
  MiniGridInfo* leftup() const { return quarter(0, 1); }
  MiniGridInfo* rightdown() const { return quarter(1, 0); }
  MiniGridInfo* rightup() const { return quarter(1, 1); }

  std::string key() const { return gridKey(PX, PY); }
  // These functions return the type of the building on the cell, its type with its level, and the name of its object.
  // Empty: there is no building on the cell.
  std::string buildInfoTid() const { return buildInfo ? buildInfo->GetTID() : std::string(); }
  std::string buildInfoTidLevel() const {
    return buildInfo && buildInfo->data ? buildInfo->data->tid_level : std::string();
  }
  std::string buildingKey() const { return buildInfo ? buildInfo->object().name : std::string(); }

  // Returns the height of the layer to which the cell belongs: 0, 3 or 6.
  int32_t GetGridHeightLevel() const { return gridHeight == 6 ? 6 : gridHeight < 3 ? 0 : 3; }

private:
  MiniGridInfo* quarter(int32_t right, int32_t up) const;
};

// All cells of a grid in one block of memory.
template <class T>
class CellArray {
public:
  CellArray() = default;

  // Changes the size of the grid. The cells can still have their old contents, because the memory is reused if
  // possible.
  void resize(int32_t width, int32_t height) {
    const size_t count = static_cast<size_t>(width) * static_cast<size_t>(height);
    if (count > capacity_ || cells_.use_count() != 1) {
      cells_ = std::make_shared<T[]>(count);
      capacity_ = count;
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
  // Returns the cell (x, y); null: it is outside the grid.
  T* find(int32_t x, int32_t y) const { return contains(x, y) ? &(*this)(x, y) : nullptr; }
  // Returns a pointer to a cell. While this pointer exists, all cells stay in memory, even after the next map is
  // loaded.
  std::shared_ptr<T> share(int32_t x, int32_t y) const { return {cells_, &(*this)(x, y)}; }

  T* begin() const { return cells_.get(); }
  T* end() const { return cells_.get() + static_cast<std::ptrdiff_t>(width_) * height_; }

private:
  std::shared_ptr<T[]> cells_;
  size_t capacity_ = 0;
  int32_t width_ = 0, height_ = 0;
};

}  // namespace Ostra
