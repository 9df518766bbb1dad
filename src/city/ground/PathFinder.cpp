#include "ground/PathFinder.h"

#include <bit>

#include "ground/Ground.h"
#include "world/Log.h"

namespace Ostra::Game::AI {

namespace {

constexpr Point kDirections[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}, {1, -1}, {1, 1}, {-1, 1}, {-1, -1}};
constexpr size_t kStraight = 4;

}  // namespace

void PriorityQueueB::Push(uint32_t cell) {
  if (!IsFullSearch) {
    if (cells_.empty())
      cells_.push_back(cell);
    else if (cost(0) >= nodes_[cell].F)
      cells_[0] = cell;
    return;
  }
  const int32_t f = nodes_[cell].F;
  size_t place = cells_.size();
  cells_.push_back(cell);
  while (place > 0 && f < cost((place - 1) / 2)) {
    cells_[place] = cells_[(place - 1) / 2];
    place = (place - 1) / 2;
  }
  cells_[place] = cell;
}

uint32_t PriorityQueueB::Pop() {
  const uint32_t first = cells_.front();
  const uint32_t last = cells_.back();
  cells_.pop_back();
  if (cells_.empty()) return first;
  const int32_t f = nodes_[last].F;
  size_t place = 0;
  for (size_t child; (child = 2 * place + 1) < cells_.size(); place = child) {
    if (child + 1 < cells_.size() && cost(child + 1) < cost(child)) ++child;
    if (f <= cost(child)) break;
    cells_[place] = cells_[child];
  }
  cells_[place] = last;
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

int32_t PathFinderFast::guess(Point cell, Point end) const {
  const int32_t dx = std::abs(cell.x - end.x), dy = std::abs(cell.y - end.y), w = HeuristicEstimate;
  switch (Formula) {
    case HeuristicFormula::MaxDXDY: return w * std::max(dx, dy);
    case HeuristicFormula::Euclidean: return toInt(w * std::sqrt(static_cast<double>(dx * dx + dy * dy)));
    case HeuristicFormula::EuclideanNoSQR: return w * (dx * dx + dy * dy);
    case HeuristicFormula::Custom1: return w * (dx + dy + std::abs(dx - dy) + std::min(dx, dy));
    default: return w * (dx + dy);
  }
}

// What steps cost in a search.
struct PathFinderFast::Steps {
  double diagonal;    // heavy ones, as a multiple
  double offTheLine;  // of the tie-breaker
};

// The goal, once it is reached.
template <class IsGoal>
std::optional<uint32_t> PathFinderFast::search(Point start, Point end, const Steps& steps, const IsGoal& isGoal) {
  if (!grid_->contains(start.x, start.y) || !grid_->contains(end.x, end.y)) return {};
  openStatus_ += 2;
  closedStatus_ += 2;
  open_.IsFullSearch = SearchLimit > 2000;
  open_.Clear();

  const auto first = static_cast<uint32_t>(cellAt(start));
  nodes_[first] = {HeuristicEstimate, 0, static_cast<uint16_t>(start.x), static_cast<uint16_t>(start.y), openStatus_};
  open_.Push(first);
  const size_t directions = Diagonals ? std::size(kDirections) : kStraight;
  for (int32_t closed = 0; open_.Count() > 0 && !stop_;) {
    checkTask();
    const uint32_t cell = open_.Pop();
    PathFinderNodeFast& node = nodes_[cell];
    if (node.Status == closedStatus_) continue;
    const Point at = pointOf(cell);
    if (isGoal(cell, at)) return cell;
    if (closed > SearchLimit) return {};

    const bool cameAlongX = at.x != node.PX;
    for (size_t i = 0; i < directions; ++i) {
      const Point next = at + kDirections[i];
      if (!grid_->contains(next.x, next.y)) continue;
      const int32_t cost = (*grid_)(next.x, next.y);
      if (cost == 0) continue;
      const bool isHeavy = HeavyDiagonals && i >= kStraight;
      int32_t g = node.G + (isHeavy ? static_cast<int32_t>(cost * steps.diagonal) : cost);
      if (PunishChangeDirection && ((next.x != at.x && !cameAlongX) || (next.y != at.y && cameAlongX)))
        g += std::abs(next.x - end.x) + std::abs(next.y - end.y);

      const uint32_t nextCell = cellAt(next);
      PathFinderNodeFast& reached = nodes_[nextCell];
      if (reached.Status >= openStatus_ && reached.G <= g) continue;
      int32_t h = guess(next, end);
      if (TieBreaker) {
        const int32_t cross = std::abs((at.x - end.x) * (start.y - end.y) - (start.x - end.x) * (at.y - end.y));
        h += static_cast<int32_t>(cross * steps.offTheLine);
      }
      reached = {g + h, g, static_cast<uint16_t>(at.x), static_cast<uint16_t>(at.y), openStatus_};
      open_.Push(nextCell);
    }
    ++closed;
    node.Status = closedStatus_;
  }
  return {};
}

std::vector<PathFinderNode> PathFinderFast::wayTo(uint32_t cell) const {
  std::vector<PathFinderNode> way;
  while (true) {
    checkTask();
    const PathFinderNodeFast& node = nodes_[cell];
    const Point at = pointOf(cell), before(node.PX, node.PY);
    way.push_back({node.F, node.G, 0, at.x, at.y, before.x, before.y});
    if (at == before) return way;
    cell = cellAt(before);
  }
}

std::vector<PathFinderNode> PathFinderFast::FindPath(Point start, Point end) {
  const std::lock_guard lock(mutex_);
  stop_ = stopped_ = false;
  std::vector<PathFinderNode> way;
  try {
    const auto found = search(start, end, {1.414, 1}, [&](uint32_t, Point at) { return at == end; });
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
    const auto found =
        search(start, end, {2.41, 0.001}, [&](uint32_t, Point at) { return at == end || cache_->knows(at, end); });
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
