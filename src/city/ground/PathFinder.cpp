#include "ground/PathFinder.h"

#include <bit>

#include "ground/Ground.h"
#include "world/Log.h"

namespace Ostra::Game::AI {

namespace {

constexpr Point kDirections[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}, {1, -1}, {1, 1}, {-1, 1}, {-1, -1}};
constexpr size_t kStraight = 4;

}  // namespace

void PriorityQueueB::Push(uint32_t cell, int32_t F) {
  if (!IsFullSearch) {
    if (open_.empty())
      open_.push_back({F, cell});
    else if (open_[0].F >= F)
      open_[0] = {F, cell};
    return;
  }
  size_t place = open_.size();
  open_.push_back({F, cell});
  while (place > 0 && F < open_[(place - 1) / 2].F) {
    open_[place] = open_[(place - 1) / 2];
    place = (place - 1) / 2;
  }
  open_[place] = {F, cell};
}

uint32_t PriorityQueueB::Pop() {
  const uint32_t first = open_.front().cell;
  const Open last = open_.back();
  open_.pop_back();
  const size_t count = open_.size();
  if (count == 0) return first;
  size_t place = 0;
  for (size_t child; (child = 2 * place + 1) < count; place = child) {
    child += child + 1 < count && open_[child + 1].F < open_[child].F;
    if (last.F <= open_[child].F) break;
    open_[place] = open_[child];
  }
  open_[place] = last;
  return first;
}

PathFinderFast::PathFinderFast(const ByteMatrix* grid, IThreadTask* task, std::shared_ptr<PathCache> cache)
    : grid_(grid), task_(task), cache_(std::move(cache)) {
  if (!grid) throw Error("Grid cannot be null");
  const auto width = static_cast<uint32_t>(grid->width()), height = static_cast<uint32_t>(grid->height());
  if (!std::has_single_bit(width) || !std::has_single_bit(height))
    throw Error("Invalid Grid, size in X and Y must be power of 2");
  rowBits_ = static_cast<uint32_t>(std::countr_zero(height));
  rowMask_ = height - 1;
  nodes_.resize(size_t{width} * height);
}

void PathFinderFast::Grid(const ByteMatrix* grid) {
  if (!grid || grid->width() != grid_->width() || grid->height() != grid_->height())
    throw Error("A path finder keeps the size of its grid");
  grid_ = grid;
}

void PathFinderFast::checkTask() const {
  if (task_ && !task_->isRunning()) throw StoppedSearch();
}

// What steps cost in a search.
struct PathFinderFast::Steps {
  double diagonal;    // heavy ones, as a multiple
  double offTheLine;  // of the tie-breaker
};

// The goal, once it is reached.
template <class IsGoal>
std::optional<uint32_t> PathFinderFast::search(Point start, Point end, const Steps& steps, const IsGoal& isGoal) {
  const int32_t w = HeuristicEstimate;
  switch (Formula) {
    case HeuristicFormula::MaxDXDY:
      return search(
          start, end, steps, [w](int32_t dx, int32_t dy) { return w * std::max(dx, dy); }, isGoal);
    case HeuristicFormula::Euclidean:
      return search(
          start, end, steps,
          [w](int32_t dx, int32_t dy) { return toInt(w * std::sqrt(static_cast<double>(dx * dx + dy * dy))); }, isGoal);
    case HeuristicFormula::EuclideanNoSQR:
      return search(
          start, end, steps, [w](int32_t dx, int32_t dy) { return w * (dx * dx + dy * dy); }, isGoal);
    case HeuristicFormula::Custom1:
      return search(
          start, end, steps,
          [w](int32_t dx, int32_t dy) { return w * (dx + dy + std::abs(dx - dy) + std::min(dx, dy)); }, isGoal);
    default:
      return search(
          start, end, steps, [w](int32_t dx, int32_t dy) { return w * (dx + dy); }, isGoal);
  }
}

template <class Guess, class IsGoal>
std::optional<uint32_t> PathFinderFast::search(
    Point start, Point end, const Steps& steps, const Guess& guess, const IsGoal& isGoal) {
  if (!grid_->contains(start.x, start.y) || !grid_->contains(end.x, end.y)) return {};
  openStatus_ += 2;
  open_.IsFullSearch = SearchLimit > 2000;
  open_.Clear();

  const uint32_t openStatus = openStatus_, closedStatus = openStatus + 1;
  const uint32_t first = cellAt(start);
  nodes_[first] = {HeuristicEstimate, 0, first, openStatus};
  open_.Push(first, HeuristicEstimate);
  const size_t directions = Diagonals ? std::size(kDirections) : kStraight;
  for (int32_t closed = 0; open_.Count() > 0 && !stop_.load(std::memory_order_relaxed);) {
    checkTask();
    const uint32_t cell = open_.Pop();
    Node& node = nodes_[cell];
    if (node.status == closedStatus) continue;
    const Point at = pointOf(cell);
    if (isGoal(at)) return cell;
    if (closed > SearchLimit) return {};

    const bool cameAlongX = at.x != pointOf(node.before).x;
    for (size_t i = 0; i < directions; ++i) {
      const Point next = at + kDirections[i];
      if (!grid_->contains(next.x, next.y)) continue;
      const uint32_t nextCell = cellAt(next);  // the grid counts its places as we do
      const int32_t cost = (*grid_)[nextCell];
      if (cost == 0) continue;
      const bool isHeavy = HeavyDiagonals && i >= kStraight;
      int32_t g = node.G + (isHeavy ? static_cast<int32_t>(cost * steps.diagonal) : cost);
      const int32_t dx = std::abs(next.x - end.x), dy = std::abs(next.y - end.y);
      if (PunishChangeDirection && ((next.x != at.x && !cameAlongX) || (next.y != at.y && cameAlongX))) g += dx + dy;

      Node& reached = nodes_[nextCell];
      if (reached.status >= openStatus && reached.G <= g) continue;
      int32_t f = g + guess(dx, dy);
      if (TieBreaker) {
        const int32_t cross = std::abs((at.x - end.x) * (start.y - end.y) - (start.x - end.x) * (at.y - end.y));
        f += static_cast<int32_t>(cross * steps.offTheLine);
      }
      reached = {f, g, cell, openStatus};
      open_.Push(nextCell, f);
    }
    ++closed;
    node.status = closedStatus;
  }
  return {};
}

std::vector<PathFinderNode> PathFinderFast::wayTo(uint32_t cell) const {
  std::vector<PathFinderNode> way;
  while (true) {
    checkTask();
    const Node& node = nodes_[cell];
    const Point at = pointOf(cell), before = pointOf(node.before);
    way.push_back({node.F, node.G, 0, at.x, at.y, before.x, before.y});
    if (node.before == cell) return way;
    cell = node.before;
  }
}

std::vector<PathFinderNode> PathFinderFast::FindPath(Point start, Point end) {
  const std::lock_guard lock(mutex_);
  stop_ = stopped_ = false;
  std::vector<PathFinderNode> way;
  try {
    const auto found = search(start, end, {1.414, 1}, [&](Point at) { return at == end; });
    if (found) way = wayTo(*found);
  } catch (const StoppedSearch&) {
    way.clear();
  }
  stopped_ = true;
  return way;
}

PathCache::Matrix PathFinderFast::FindPathMatrix(Point start, Point end) {
  if (!cache_) throw Error("A search by whole cells needs a cache");
  const std::lock_guard lock(mutex_);
  stop_ = stopped_ = false;
  PathCache::Matrix matrix;
  try {
    const auto found = search(start, end, {2.41, 0.001}, [&](Point at) { return at == end || cache_->knows(at, end); });
    if (found) matrix = cache_->add(pointOf(*found), end, wayTo(*found));
  } catch (const StoppedSearch&) {
  }
  stopped_ = true;
  return matrix;
}

PathCache::PathCache() {
  constexpr int32_t kSide = Ground::kMostCells;
  constexpr int32_t kLastDear = 78;
  bodyOf_.resize(size_t{kSide} * kSide);
  std::unordered_map<uint64_t, uint16_t> known;
  for (const GridInfo& cell : ground().GridArray) {
    const IAttackable* building = cell.buildInfo.get();
    if (!building || building->GetTID() == BuildTID::Wall) continue;
    const auto [entry, isNew] = known.try_emplace(building->id(), static_cast<uint16_t>(bodies_.size() + 1));
    if (isNew) {
      Body& body = bodies_.emplace_back();
      const bool hasCells = building->GetTID() != BuildTID::GATEWALL;
      body.first = {building->A, building->B};
      if (hasCells) body.size = {building->gridW, building->gridH};
      for (const vec2 offset : building->obstacleArray) {
        const ivec2 quarter = ivec2(offset) + 2 * body.first;
        if (quarter.x >= 0 && quarter.x <= kLastDear && quarter.y >= 0 && quarter.y <= kLastDear)
          body.dear.push_back(quarter);
      }
    }
    bodyOf_[static_cast<size_t>(cell.PX * kSide + cell.PY)] = entry->second;
  }
}

PathCache::Key PathCache::keyOf(Point cell, Point goal) {
  return static_cast<Key>(((cell.x * 256 + cell.y) * 256 + goal.x) * 256 + goal.y);
}

bool PathCache::knows(Point cell, Point goal) const {
  const std::lock_guard lock(mutex_);
  return ways_.contains(keyOf(cell, goal));
}

PathCache::Matrix PathCache::add(Point cell, Point goal, const std::vector<PathFinderNode>& way) {
  constexpr int32_t kSide = 2 * Ground::kMostCells;
  const std::lock_guard lock(mutex_);
  const auto known = ways_.find(keyOf(cell, goal));
  const std::shared_ptr<Matrix> shared = known == ways_.end() ? std::make_shared<Matrix>() : known->second;
  // A copy, since others may be searching in the one that is known.
  const auto opened = *shared ? std::make_shared<ByteMatrix>(**shared) : std::make_shared<ByteMatrix>(kSide, kSide);
  for (const PathFinderNode& node : way) {
    FillMiniMatrix({node.X, node.Y}, *opened);
    const bool isStart = node.X == node.PX && node.Y == node.PY;
    if (!isStart) ways_.try_emplace(keyOf({node.X, node.Y}, goal), shared);
  }
  *shared = opened;
  return opened;
}

void PathCache::FillMiniMatrix(Point cell, ByteMatrix& miniMatrix) const {
  const uint16_t number = bodyOf_[static_cast<size_t>(cell.x * Ground::kMostCells + cell.y)];
  if (number == 0) return miniMatrix.setQuarters(cell.x, cell.y, GlobalData::emptyWeight);
  const Body& body = bodies_[number - 1u];
  for (int32_t x = std::max(body.first.x, 0); x < std::min(body.first.x + body.size.x, Ground::kMostCells); ++x)
    for (int32_t y = std::max(body.first.y, 0); y < std::min(body.first.y + body.size.y, Ground::kMostCells); ++y)
      miniMatrix.setQuarters(x, y, GlobalData::emptyWeight);
  for (const ivec2 quarter : body.dear) miniMatrix.set(quarter.x, quarter.y, GlobalData::noWalkableWeight);
}

}  // namespace Ostra::Game::AI
