#include "fighters/PathsThroughObstacles.h"

#include "ground/Footprint.h"
#include "ground/Ground.h"

namespace Ostra::GameBattle {

namespace {

constexpr int32_t kSide = 2 * Ground::kMostCells;
constexpr uint8_t kStep = 5, kJump = 40, kJumpDown = 15, kBuilding = 100;

// Returns the building that contains or touches this grid corner.
Ref<IAttackable> bodyAt(ivec2 corner) {
  for (const ivec2 step : {ivec2(0, 0), ivec2(1, 0), ivec2(0, 1), ivec2(1, 1)}) {
    const ivec2 quarter = corner - step;
    const GridInfo* const cell = ground().GridArray.find(quarter.x / 2, quarter.y / 2);
    if (!cell || !cell->buildInfo || !cell->buildInfo->data) continue;
    const Footprint::UnwalkableArea body = Footprint::unwalkableAreaOf(*cell->buildInfo);
    const ivec2 inside = quarter - body.corner;
    if (inside.x >= 0 && inside.y >= 0 && inside.x < body.size.x && inside.y < body.size.y) return cell->buildInfo;
  }
  return {};
}

bool isBlocked(ivec2 corner) {
  for (const ivec2 step : {ivec2(0, 0), ivec2(1, 0), ivec2(0, 1), ivec2(1, 1)}) {
    const MiniGridInfo* const quarter = ground().MiniArray.find(corner.x - step.x, corner.y - step.y);
    if (!quarter || quarter->gridInfo->gridType == PassGridType::NOTPASS) return true;
  }
  return false;
}

}  // namespace

PathsThroughObstacles& PathsThroughObstacles::current() {
  PathsThroughObstacles& ways = service<PathsThroughObstacles>();
  if (!ways.finder_ || ways.version_ != globalData().changes()) ways.make();
  return ways;
}

void PathsThroughObstacles::make() {
  version_ = globalData().changes();
  allCosts_ = downCosts_ = ByteMatrix(kSide, kSide);
  const PathGrid& pathGrid = PathGrid::current();
  for (int32_t x = 1; x < ground().MiniGrid_X; ++x)
    for (int32_t y = 1; y < ground().MiniGrid_Y; ++y) {
      const ivec2 corner(x, y);
      const bool isOpen = pathGrid.isOpen(corner);
      if (!isOpen && isBlocked(corner)) continue;
      const bool isInBody = !isOpen && bodyAt(corner);
      allCosts_.set(x, y, isOpen ? kStep : isInBody ? kBuilding : kJump);
      downCosts_.set(x, y, isOpen ? kStep : isInBody ? 0 : kJumpDown);
    }
  if (finder_) return;
  finder_ = std::make_unique<Game::AI::PathFinderFast>(&allCosts_);
  finder_->SearchLimit = kSide * kSide;
  finder_->HeavyDiagonals = true;
  finder_->Formula = Game::AI::HeuristicFormula::MaxDXDY;
  finder_->HeuristicEstimate = kStep;
}

PathsThroughObstacles::Path PathsThroughObstacles::find(vec2 from, vec2 to, PathGrid::Crowd crowd) {
  return find(from, to, crowd, allCosts_);
}
PathsThroughObstacles::Path PathsThroughObstacles::findDown(vec2 from, vec2 to, PathGrid::Crowd crowd) {
  return find(from, to, crowd, downCosts_);
}

PathsThroughObstacles::Path PathsThroughObstacles::find(
    vec2 from, vec2 to, PathGrid::Crowd crowd, const ByteMatrix& costs) {
  const PathGrid& pathGrid = PathGrid::current();
  const std::optional<ivec2> start = pathGrid.nearestCorner(from), end = pathGrid.nearestCorner(to);
  if (!start || !end) return {};
  costs_ = costs;
  pathGrid.addCrowd(costs_, crowd);
  finder_->Grid(&costs_);
  Path way;
  vec2 at = from;
  const auto turn = [&](vec2 place) {
    if (place != at) way.turns.push_back(at = place);
  };
  std::optional<vec2> last;  // last corner that can be reached in a straight line from the previous turning point
  for (const Game::AI::PathFinderNode& node : finder_->FindPath(*end, *start)) {
    const ivec2 corner(node.X, node.Y);
    const vec2 place = vec2(corner) * 0.5f;
    if (!pathGrid.isOpen(corner)) {
      if ((way.blockingBuilding = bodyAt(corner))) break;
      continue;
    }
    if (last && !pathGrid.isClear(at, place, costs_)) turn(*last);
    last = place;
  }
  if (last) turn(*last);
  return way;
}

}  // namespace Ostra::GameBattle
