#include "ground/PathFinder.h"

#include <bit>
#include <cmath>

#include "ground/Ground.h"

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
  const OpenListEntry last = open_.back();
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

PathFinderFast::PathFinderFast(const ByteMatrix* grid) : grid_(grid) {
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
    throw Error("The new grid of a path finder must have the size of the old one");
  grid_ = grid;
}

bool PathFinderFast::beginStep() {
  if (!task) return true;
  task->beginStep();
  return task->isRunning();
}

template <class IsGoal>
std::optional<uint32_t> PathFinderFast::search(Point start, Point end, const IsGoal& isGoal) {
  const int32_t w = HeuristicEstimate;
  const auto searchBy = [&](const auto& guess) { return search(start, end, isGoal, guess); };
  switch (Formula) {
    case HeuristicFormula::MaxDXDY: return searchBy([w](int32_t dx, int32_t dy) { return w * std::max(dx, dy); });
    case HeuristicFormula::Euclidean:
      return searchBy(
          [w](int32_t dx, int32_t dy) { return toInt(w * std::sqrt(static_cast<double>(dx * dx + dy * dy))); });
    case HeuristicFormula::EuclideanNoSQR:
      return searchBy([w](int32_t dx, int32_t dy) { return w * (dx * dx + dy * dy); });
    case HeuristicFormula::Custom1:
      return searchBy([w](int32_t dx, int32_t dy) { return w * (dx + dy + std::abs(dx - dy) + std::min(dx, dy)); });
    default: return searchBy([w](int32_t dx, int32_t dy) { return w * (dx + dy); });
  }
}

template <class IsGoal, class Guess>
std::optional<uint32_t> PathFinderFast::search(Point start, Point end, const IsGoal& isGoal, const Guess& guess) {
  constexpr double kDiagonal = 1.414;  // factor for the cost of diagonal steps, if HeavyDiagonals is set
  if (!grid_->contains(start.x, start.y) || !grid_->contains(end.x, end.y)) return {};
  openStatus_ += 2;
  open_.IsFullSearch = SearchLimit > 2000;
  open_.Clear();

  const uint32_t openStatus = openStatus_, closedStatus = openStatus + 1;
  const uint32_t first = cellAt(start);
  nodes_[first] = {HeuristicEstimate, 0, first, openStatus};
  open_.Push(first, HeuristicEstimate);
  const size_t directions = Diagonals ? std::size(kDirections) : kStraight;
  for (int32_t closed = 0; open_.Count() > 0 && beginStep();) {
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
      const uint32_t nextCell = cellAt(next);  // index of the cell in the grid and in `nodes_`
      const int32_t cost = (*grid_)[nextCell];
      if (cost == 0) continue;
      const bool isHeavy = HeavyDiagonals && i >= kStraight;
      int32_t g = node.G + (isHeavy ? static_cast<int32_t>(cost * kDiagonal) : cost);
      const int32_t dx = std::abs(next.x - end.x), dy = std::abs(next.y - end.y);
      if (PunishChangeDirection && ((next.x != at.x && !cameAlongX) || (next.y != at.y && cameAlongX))) g += dx + dy;

      Node& reached = nodes_[nextCell];
      if (reached.status >= openStatus && reached.G <= g) continue;
      int32_t f = g + guess(dx, dy);
      if (TieBreaker) f += std::abs((at.x - end.x) * (start.y - end.y) - (start.x - end.x) * (at.y - end.y));
      reached = {f, g, cell, openStatus};
      open_.Push(nextCell, f);
    }
    ++closed;
    node.status = closedStatus;
  }
  return {};
}

std::vector<PathFinderNode> PathFinderFast::pathTo(std::optional<uint32_t> cell) const {
  std::vector<PathFinderNode> way;
  while (cell) {
    const Node& node = nodes_[*cell];
    const Point at = pointOf(*cell), before = pointOf(node.before);
    way.push_back({node.F, node.G, 0, at.x, at.y, before.x, before.y});
    if (node.before == cell) break;
    cell = node.before;
  }
  return way;
}

std::vector<PathFinderNode> PathFinderFast::FindPath(Point start, Point end) {
  return pathTo(search(start, end, [end](Point at) { return at == end; }));
}

std::vector<uint32_t> PathFinderFast::FindAll(Point goal) {
  search(goal, goal, [](Point) { return false; }, [](int32_t, int32_t) { return 0; });
  std::vector<uint32_t> next(nodes_.size(), kNowhere);
  for (size_t cell = 0; cell < nodes_.size(); ++cell)
    if (nodes_[cell].status >= openStatus_) next[cell] = nodes_[cell].before;
  return next;
}

}  // namespace Ostra::Game::AI
