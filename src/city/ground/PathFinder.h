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
  int32_t X = 0, Y = 0, PX = 0, PY = 0;  // P: the cell before it
};

// How far it still is, as it is guessed. All are weighted by HeuristicEstimate.
enum class HeuristicFormula : int32_t {
  Manhattan = 1,
  MaxDXDY = 2,
  DiagonalShortCut = 3,  // the same as Manhattan
  Euclidean = 4,
  EuclideanNoSQR = 5,
  Custom1 = 6,
};

// The open cells of a search. A full one is a heap by F; else it holds one cell at most, the best that came last.
class PriorityQueueB {
public:
  bool IsFullSearch = true;
  void Push(uint32_t cell, int32_t F);
  uint32_t Pop();
  size_t Count() const { return open_.size(); }
  void Clear() { open_.clear(); }

private:
  struct Open {
    int32_t F;
    uint32_t cell;
  };
  std::vector<Open> open_;
};

// Finds ways over a grid of costs, in which 0 blocks a cell. The same on every machine.
class PathFinderFast {
public:
  explicit PathFinderFast(const ByteMatrix* grid);  // whose sides are powers of two. The caller keeps it

  void Grid(const ByteMatrix* grid);  // of the same size
  bool Diagonals = true;
  bool HeavyDiagonals = false;         // they cost more
  bool PunishChangeDirection = false;  // so do turns
  bool TieBreaker = false;             // prefers what is near the straight line
  HeuristicFormula Formula = HeuristicFormula::Manhattan;
  int32_t HeuristicEstimate = 2;
  int32_t SearchLimit = 2000;  // cells that are looked at. Up to 2000, the search is a greedy walk

  // From the end to the start. Empty: there is none, or the search grew too long or was stopped.
  std::vector<PathFinderNode> FindPath(Point start, Point end);
  // All ways to one goal: for each cell the next one, by their places in the grid. kNowhere: none leads there.
  static constexpr uint32_t kNowhere = std::numeric_limits<uint32_t>::max();
  std::vector<uint32_t> FindAll(Point goal);

  // Looked at before each cell. Once it doesn't run any more, the search ends, and finds nothing.
  const IThreadTask* task = nullptr;

private:
  // Where the search arrived.
  template <class IsGoal>
  std::optional<uint32_t> search(Point start, Point end, const IsGoal& isGoal);
  template <class IsGoal, class Guess>
  std::optional<uint32_t> search(Point start, Point end, const IsGoal& isGoal, const Guess& guess);
  std::vector<PathFinderNode> wayTo(std::optional<uint32_t> cell) const;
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
    uint32_t before = 0;  // the cell that it was reached from
    uint32_t status = 0;
  };
  std::vector<Node> nodes_;  // never cleared: their status says which search they belong to
  PriorityQueueB open_;
  uint32_t openStatus_ = 1;  // of this search's open cells; one more: closed
};

}  // namespace Ostra::Game::AI
