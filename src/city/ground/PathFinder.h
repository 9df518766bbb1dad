#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <unordered_map>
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

// What the searches of one state of the ground share: where buildings stand, as plain data for workers, and the ways
// that were found. Made on the main thread.
class PathCache {
public:
  PathCache();

  using Matrix = std::shared_ptr<const ByteMatrix>;
  bool knows(Point cell, Point goal) const;
  // Opens the quarters of all these cells on the way to the goal, on top of the way that is known from `cell` on.
  Matrix add(Point cell, Point goal, const std::vector<PathFinderNode>& way);
  // Those of the cell, or of the whole building on it.
  void FillMiniMatrix(Point cell, ByteMatrix& miniMatrix) const;

private:
  struct Body {
    ivec2 first{0}, size{0};
    std::vector<ivec2> dear;  // quarters that cost more
  };
  using Key = uint32_t;
  static Key keyOf(Point cell, Point goal);

  std::vector<Body> bodies_;
  std::vector<uint16_t> bodyOf_;  // by cell, counted from 1
  mutable std::mutex mutex_;
  std::unordered_map<Key, std::shared_ptr<Matrix>> ways_;  // many cells share one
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

// Finds ways over a grid of costs, in which 0 blocks a cell. The same on every machine. It may be used from workers,
// one search at a time; change settings and grid between searches only.
class PathFinderFast {
public:
  // Sides are powers of two. The caller keeps the grid; the task, if any, can be stopped meanwhile. A search by
  // FindPathMatrix needs the cache.
  explicit PathFinderFast(const ByteMatrix* grid, IThreadTask* task = nullptr, std::shared_ptr<PathCache> cache = {});

  void Grid(const ByteMatrix* grid);  // of the same size
  bool Diagonals = true;
  bool HeavyDiagonals = false;         // they cost more
  bool PunishChangeDirection = false;  // so do turns
  bool TieBreaker = false;             // prefers what is near the straight line
  HeuristicFormula Formula = HeuristicFormula::Manhattan;
  int32_t HeuristicEstimate = 2;
  int32_t SearchLimit = 2000;  // cells that are looked at. Up to 2000, the search is a greedy walk

  void FindPathStop() { stop_ = true; }
  bool Stopped() const { return stopped_; }

  // From the end to the start. Empty: there is none, or the search was stopped or grew too long.
  std::vector<PathFinderNode> FindPath(Point start, Point end);
  // On a grid of whole cells: opens their quarters along the way, for a fine search.
  PathCache::Matrix FindPathMatrix(Point start, Point end);

private:
  struct Steps;
  struct StoppedSearch {};

  template <class IsGoal>
  std::optional<uint32_t> search(Point start, Point end, const Steps& steps, const IsGoal& isGoal);
  std::vector<PathFinderNode> wayTo(uint32_t cell) const;
  template <class Guess, class IsGoal>
  std::optional<uint32_t> search(Point start, Point end, const Steps& steps, const Guess& guess, const IsGoal& isGoal);
  void checkTask() const;
  uint32_t cellAt(Point point) const {
    return static_cast<uint32_t>(point.x) << rowBits_ | static_cast<uint32_t>(point.y);
  }
  Point pointOf(uint32_t cell) const {
    return {static_cast<int32_t>(cell >> rowBits_), static_cast<int32_t>(cell & rowMask_)};
  }

  const ByteMatrix* grid_;
  IThreadTask* task_;
  std::shared_ptr<PathCache> cache_;
  uint32_t rowBits_ = 0, rowMask_ = 0;
  struct Node {
    int32_t F = 0, G = 0;
    uint32_t before = 0;  // the cell that it was reached from
    uint32_t status = 0;
  };
  std::vector<Node> nodes_;  // never cleared: their status says which search they belong to
  PriorityQueueB open_;
  uint32_t openStatus_ = 1;  // of this search's open cells; one more: closed
  std::atomic<bool> stop_ = false, stopped_ = true;
  std::mutex mutex_;
};

}  // namespace Ostra::Game::AI
