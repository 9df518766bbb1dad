#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "core/ThreadRun.h"
#include "ground/ByteMatrix.h"
#include "values/Geometry.h"

namespace Ostra::Game::AI {

using Point = ivec2;

struct PathFinderNode {
  int32_t F = 0, G = 0, H = 0;
  int32_t X = 0, Y = 0, PX = 0, PY = 0;  // PX, PY: the previous cell of the path
};

// Formulas that estimate the distance from a cell to the goal. The result is multiplied by HeuristicEstimate.
enum class HeuristicFormula : int32_t {
  Manhattan = 1,
  MaxDXDY = 2,
  DiagonalShortCut = 3,  // gives the same result as Manhattan
  Euclidean = 4,
  EuclideanNoSQR = 5,
  Custom1 = 6,
};

// The cells from which a search can continue. `Pop` returns the cell with the lowest estimated cost F. If IsFullSearch
// is false, the queue keeps only this cell.
class PriorityQueueB {
public:
  bool IsFullSearch = true;
  void Push(uint32_t cell, int32_t F);
  uint32_t Pop();
  size_t Count() const { return open_.size(); }
  void Clear() { open_.clear(); }

private:
  struct OpenListEntry {
    int32_t F;
    uint32_t cell;
  };
  std::vector<OpenListEntry> open_;
};

// Finds paths on a grid of costs, in which 0 blocks a cell. The result is the same on every machine.
class PathFinderFast {
public:
  // Both sides of the grid must be powers of two; the caller keeps the grid alive.
  explicit PathFinderFast(const ByteMatrix* grid);

  void Grid(const ByteMatrix* grid);  // the new grid must have the size of the old one
  bool Diagonals = true;
  bool HeavyDiagonals = false;         // diagonal steps cost 1.414 times as much
  bool PunishChangeDirection = false;  // changes of direction cost more
  bool TieBreaker = false;             // prefers cells near the straight line from the start to the end
  HeuristicFormula Formula = HeuristicFormula::Manhattan;
  int32_t HeuristicEstimate = 2;
  // Maximum number of visited cells. With 2000 or less, the search is faster, but can miss paths: see
  // PriorityQueueB::IsFullSearch.
  int32_t SearchLimit = 2000;

  // Returns the path from the end to the start. Empty: there is no path, the search exceeded SearchLimit, or `task`
  // stopped it.
  std::vector<PathFinderNode> FindPath(Point start, Point end);
  // Finds the paths from all cells to one goal. Returns the index of the next cell for each cell. kNowhere: no path
  // leads from this cell to the goal.
  static constexpr uint32_t kNowhere = std::numeric_limits<uint32_t>::max();
  std::vector<uint32_t> FindAll(Point goal);

  // The task for which paths are searched. Each visited cell is a step. If the task is stopped, the search ends without
  // a result. Null: nothing stops it.
  IThreadTask* task = nullptr;

private:
  bool beginStep();  // false: the task was stopped
  // Searches for a cell for which `isGoal` returns true, and returns its index. None: no such cell was reached.
  template <class IsGoal>
  std::optional<uint32_t> search(Point start, Point end, const IsGoal& isGoal);
  template <class IsGoal, class Guess>
  std::optional<uint32_t> search(Point start, Point end, const IsGoal& isGoal, const Guess& guess);
  std::vector<PathFinderNode> pathTo(std::optional<uint32_t> cell) const;
  uint32_t cellAt(Point point) const {
    return static_cast<uint32_t>(point.x) << rowBits_ | static_cast<uint32_t>(point.y);
  }
  Point pointOf(uint32_t cell) const {
    return {static_cast<int32_t>(cell >> rowBits_), static_cast<int32_t>(cell & rowMask_)};
  }

  const ByteMatrix* grid_;
  uint32_t rowBits_ = 0, rowMask_ = 0;
  struct Node {
    int32_t F = 0, G = 0;
    uint32_t before = 0;  // the previous cell on the path
    uint32_t status = 0;
  };
  std::vector<Node> nodes_;  // one for each cell; nodes of older searches stay, and have a lower `status`
  PriorityQueueB open_;
  // `status` of the open cells in the current search; closed cells have the next higher number.
  uint32_t openStatus_ = 1;
};

}  // namespace Ostra::Game::AI
