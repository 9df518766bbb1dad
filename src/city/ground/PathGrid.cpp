#include "ground/PathGrid.h"

#include "ground/Footprint.h"
#include "ground/GridQueries.h"
#include "rules/Stairs.h"

namespace Ostra {

namespace {

constexpr int32_t kSide = 2 * Ground::kMostCells;
constexpr uint8_t kStep = 5;              // cost of a straight step from corner to corner; a diagonal step costs 7
constexpr uint8_t kNearUnit = 6 * kStep;  // cost of a step to a corner near a unit
constexpr size_t kLeastCorners = 8;       // units can't enter connected areas with fewer corners

// Returns the height of the ground at `x`, which lies on the cell or on its edge. Stairs count as a slope without
// steps.
float slopeHeightAt(const GridInfo& cell, float x) {
  if (cell.gridType != PassGridType::STAIR) return static_cast<float>(cell.gridHeight);
  return rules::stairFoot(cell.gridHeight) + rules::kStairClimb * (x - static_cast<float>(cell.PX));
}

// Returns the height of the ground. On stairs, this is the height of the step at this place.
float groundHeightAt(vec2 place) {
  const GridInfo* const cell = GridQueries::GameCoordinateToGridInfo(place);
  if (!cell) return 0;
  if (cell->gridType != PassGridType::STAIR) return static_cast<float>(cell->gridHeight);
  const int32_t step = toInt((place.x - static_cast<float>(cell->PX)) * rules::kStepsOfACell);
  return rules::stairStep(cell->gridHeight, std::clamp(step, 0, rules::kStepsOfACell - 1));
}

// Returns a matrix with 1 for each quarter cell on which units can't walk.
ByteMatrix blockedQuarters() {
  const Ground& ground = Ostra::ground();
  ByteMatrix blocked(kSide, kSide, 1);
  for (const MiniGridInfo& quarter : ground.MiniArray) {
    const PassGridType type = quarter.gridInfo->gridType;
    const bool isWall = type == PassGridType::NOTPASS || type == PassGridType::HIGHWALL;
    blocked.set(quarter.AA, quarter.BB, isWall || quarter.IsObstacle);
  }
  // The ground marks only the outline of a building as an obstacle. Here the area inside the outline is blocked, too.
  for (const GridInfo& cell : ground.GridArray) {
    const Ref<IAttackable>& building = cell.buildInfo;
    if (!building || !building->data || building->GetTID() == BuildTID::ShenJiang) continue;
    if (building->A != cell.PX || building->B != cell.PY) continue;
    const Footprint::UnwalkableArea body = Footprint::unwalkableAreaOf(*building);
    for (int32_t x = body.corner.x; x < body.corner.x + body.size.x; ++x)
      for (int32_t y = body.corner.y; y < body.corner.y + body.size.y; ++y)
        if (blocked.contains(x, y)) blocked.set(x, y, 1);
  }
  return blocked;
}

// Returns whether the ground has the same height on all sides of a corner.
bool isLevel(ivec2 corner) {
  const auto& cells = ground().GridArray;
  const auto heightFrom = [&](ivec2 quarter) {
    return slopeHeightAt(cells(quarter.x / 2, quarter.y / 2), static_cast<float>(corner.x) * 0.5f);
  };
  const float height = heightFrom(corner);
  for (const ivec2 step : {ivec2(1, 0), ivec2(0, 1), ivec2(1, 1)})
    if (std::abs(heightFrom(corner - step) - height) > 0.01f) return false;
  return true;
}

}  // namespace

PathGrid& PathGrid::current() {
  PathGrid& ways = service<PathGrid>();
  if (!ways.finder_ || ways.version_ != globalData().changes()) ways.make();
  return ways;
}

namespace {

struct PathGridOutsideCity {
  PathGrid ways;
};

}  // namespace

PathGrid& PathGrid::beforeTheCity() {
  PathGrid& ways = service<PathGridOutsideCity>().ways;
  if (!ways.finder_ || ways.version_ != globalData().changes()) ways.makeField();
  return ways;
}

void PathGrid::make() {
  version_ = globalData().changes();
  const ByteMatrix blocked = blockedQuarters();
  open_ = ByteMatrix(kSide, kSide);
  for (int32_t x = 1; x < ground().MiniGrid_X; ++x)
    for (int32_t y = 1; y < ground().MiniGrid_Y; ++y) {
      const bool isFree = !blocked(x, y) && !blocked(x - 1, y) && !blocked(x, y - 1) && !blocked(x - 1, y - 1);
      if (isFree && isLevel({x, y})) open_.set(x, y, kStep);
    }
  closeSmallAreas();
  makeFinders();
}

void PathGrid::makeField() {
  version_ = globalData().changes();
  const vec3 corner = ground().OutSideMapCenter;
  origin_ = glm::round(2.0f * GridQueries::WorldToGameCoordinate({corner.x, corner.z})) * 0.5f;
  open_ = ByteMatrix(kSide, kSide);
  for (int32_t x = 0; x < kSide; ++x)
    for (int32_t y = 0; y < kSide; ++y) {
      const vec2 place = GridQueries::GameToWorldCoordinate(placeOf({x, y}));
      if (GridQueries::IsInCenterOutSideMap({place.x, corner.y, place.y})) open_.set(x, y, kStep);
    }
  closeSmallAreas();
  makeFinders();
}

void PathGrid::makeFinders() {
  corridors_.clear();
  cells_ = ByteMatrix(kSide / 2, kSide / 2);
  for (int32_t x = 0; x < cells_.width(); ++x)
    for (int32_t y = 0; y < cells_.height(); ++y) cells_.set(x, y, open_(2 * x, 2 * y));
  const auto make = [](std::unique_ptr<Game::AI::PathFinderFast>& finder, const ByteMatrix& grid) {
    if (finder) return finder->Grid(&grid);
    finder = std::make_unique<Game::AI::PathFinderFast>(&grid);
    finder->SearchLimit = kSide * kSide;
    finder->HeavyDiagonals = true;
    finder->Formula = Game::AI::HeuristicFormula::MaxDXDY;
    finder->HeuristicEstimate = kStep;
  };
  costs_ = open_;
  make(finder_, costs_);
  make(cellFinder_, cells_);
}

// Gives each connected area of walkable corners a number. Closes areas that are too small to walk around in.
void PathGrid::closeSmallAreas() {
  areas_.assign(static_cast<size_t>(kSide * kSide), 0);
  const auto areaAt = [this](ivec2 corner) -> uint16_t& {
    return areas_[static_cast<size_t>(corner.x * kSide + corner.y)];
  };
  uint16_t last = 0;
  std::vector<ivec2> area;
  for (int32_t x = 0; x < kSide; ++x)
    for (int32_t y = 0; y < kSide; ++y) {
      if (!isOpen({x, y}) || areaAt({x, y}) != 0) continue;
      area = {{x, y}};
      areaAt({x, y}) = ++last;
      for (size_t i = 0; i < area.size(); ++i)
        for (int32_t dx = -1; dx <= 1; ++dx)
          for (int32_t dy = -1; dy <= 1; ++dy) {
            const ivec2 next = area[i] + ivec2(dx, dy);
            if (!isOpen(next) || areaAt(next) != 0) continue;
            areaAt(next) = last;
            area.push_back(next);
          }
      if (area.size() < kLeastCorners)
        for (const ivec2 corner : area) open_.set(corner.x, corner.y, 0);
    }
}

bool PathGrid::canStand(vec2 place) const {
  const vec2 at = cornersTo(place);
  const ivec2 low = glm::floor(at), high = glm::ceil(at);
  return isOpen(low) || isOpen(high) || isOpen({low.x, high.y}) || isOpen({high.x, low.y});
}

std::optional<ivec2> PathGrid::nearestCorner(vec2 place) const {
  const ivec2 middle = glm::clamp(ivec2(glm::round(cornersTo(place))), ivec2(0), ivec2(kSide - 1));
  std::optional<ivec2> best;
  float bestDistance = std::numeric_limits<float>::max();
  const auto look = [&](ivec2 corner) {
    const vec2 way = placeOf(corner) - place;
    if (!isOpen(corner) || glm::dot(way, way) >= bestDistance) return;
    bestDistance = glm::dot(way, way);
    best = corner;
  };
  // Searches ring by ring. After finding a corner, searches a few more rings, because they can contain a nearer corner.
  for (int32_t ring = 0, end = kSide; ring < end; ++ring) {
    for (int32_t i = -ring; i <= ring; ++i)
      for (const ivec2 step : {ivec2(i, -ring), ivec2(i, ring), ivec2(-ring, i), ivec2(ring, i)}) look(middle + step);
    if (best && end == kSide) end = ring + ring / 2 + 2;
  }
  return best;
}

// Returns whether a step to the corner has the normal cost: the corner is walkable, and no unit is near it.
bool PathGrid::isPlain(const ByteMatrix& costs, ivec2 corner) {
  return costs.contains(corner.x, corner.y) && costs(corner.x, corner.y) == kStep;
}

bool PathGrid::isClear(vec2 from, vec2 to, const ByteMatrix& costs) const {
  constexpr float kLook = 0.2f;  // checks the ground at this interval, in cells
  const int32_t looks = std::max(toInt(std::ceil(glm::distance(from, to) / kLook)), 1);
  for (int32_t i = 0; i <= looks; ++i) {
    const vec2 place = cornersTo(glm::mix(from, to, static_cast<float>(i) / static_cast<float>(looks)));
    const ivec2 low = glm::floor(place), high = glm::ceil(place);
    for (const ivec2 corner : {low, high, ivec2(low.x, high.y), ivec2(high.x, low.y)})
      if (!isPlain(costs, corner)) return false;
  }
  return true;
}

// --- Paths.

void PathGrid::addCrowd(ByteMatrix& costs, Crowd crowd) const {
  constexpr float kUnitRadius = 0.2f;  // radius of the passing unit, in cells
  for (const PathBlockingUnit& other : crowd) {
    const vec2 middle = cornersTo(other.place);
    const float reach = 2 * (other.radius + kUnitRadius);
    const ivec2 first = glm::ceil(middle - reach), last = glm::floor(middle + reach);
    for (int32_t x = first.x; x <= last.x; ++x)
      for (int32_t y = first.y; y <= last.y; ++y)
        if (isPlain(costs, {x, y}) && glm::distance(vec2(x, y), middle) < reach) costs.set(x, y, kNearUnit);
  }
}

std::vector<Game::AI::PathFinderNode> PathGrid::search(
    ivec2 start, ivec2 end, const ByteMatrix& open, Crowd crowd, IThreadTask* task) {
  costs_ = open;
  addCrowd(costs_, crowd);
  finder_->task = task;
  return finder_->FindPath(end, start);
}

std::vector<vec2> PathGrid::findPath(vec2 from, vec2 to, Crowd crowd, IThreadTask* task) {
  const std::optional<ivec2> start = nearestCorner(from), end = nearestCorner(to);
  if (!start || !end || !areConnected(*start, *end)) return {};
  return turnsOf(from, search(*start, *end, open_, crowd, task));
}

std::vector<vec2> PathGrid::findPathInCorridor(vec2 from, vec2 to, Crowd crowd, IThreadTask* task) {
  const std::optional<ivec2> start = nearestCorner(from), end = nearestCorner(to);
  if (!start || !end || !areConnected(*start, *end)) return {};
  const ByteMatrix* const known = corridor(*start, *end);
  if (!known || !isPlain(*known, *start) || !isPlain(*known, *end)) return {};
  const auto way = search(*start, *end, *known, crowd, task);
  const auto isFree = [this](const auto& node) { return isPlain(costs_, {node.X, node.Y}); };
  return std::ranges::all_of(way, isFree) ? turnsOf(from, way) : std::vector<vec2>();
}

// Returns the corners of the path `way` at which a unit has to turn, and its end.
std::vector<vec2> PathGrid::turnsOf(vec2 from, const std::vector<Game::AI::PathFinderNode>& way) const {
  std::vector<vec2> turns;
  vec2 at = from;
  // The first corner may lie behind the unit. If the unit can walk straight to the second corner, it does so even near
  // other units: otherwise it would first walk back.
  const size_t first = way.size() > 1 && isClear(from, placeOf({way[1].X, way[1].Y})) ? 1 : 0;
  for (size_t i = first; i < way.size(); ++i) {
    while (i + 1 < way.size() && isClear(at, placeOf({way[i + 1].X, way[i + 1].Y}), costs_)) ++i;
    const vec2 corner = placeOf({way[i].X, way[i].Y});
    if (corner == at) continue;
    at = corner;
    turns.push_back(at);
  }
  return turns;
}

// Returns the area around all known paths to the surroundings of `end`, including a path from `start`. Null: no such
// path from `start` was found.
const ByteMatrix* PathGrid::corridor(ivec2 start, ivec2 end) {
  // Paths that end in the same square of 8 x 8 grid corners share one search area. This area reaches 2 corners to each
  // side of a path.
  constexpr int32_t kNeighbourhood = 8, kBeside = 2;
  const auto cellNear = [this](ivec2 corner) -> std::optional<ivec2> {
    for (const ivec2 step : {ivec2(0, 0), ivec2(1, 0), ivec2(0, 1), ivec2(1, 1)})
      if (const ivec2 cell = (corner + step) / 2; cells_.contains(cell.x, cell.y) && cells_(cell.x, cell.y))
        return cell;
    return {};
  };
  const std::optional<ivec2> from = cellNear(start), to = cellNear(end);
  if (!from || !to) return nullptr;
  const ivec2 around = end / kNeighbourhood;
  Corridor& known = corridors_[around.x * kSide + around.y];
  const auto open = [&](ivec2 first, ivec2 last) {
    first = glm::max(first - kBeside, 0);
    last = glm::min(last + kBeside, kSide - 1);
    for (int32_t x = first.x; x <= last.x; ++x)
      for (int32_t y = first.y; y <= last.y; ++y) known.corners.set(x, y, open_(x, y));
  };
  if (known.next.empty()) {
    known = {cellFinder_->FindAll(*to), {}, ByteMatrix(kSide, kSide)};
    known.isOnPath.resize(known.next.size());
    open(around * kNeighbourhood, (around + 1) * kNeighbourhood);
  }
  const auto width = static_cast<uint32_t>(cells_.height());
  for (auto cell = static_cast<uint32_t>(from->x) * width + static_cast<uint32_t>(from->y); !known.isOnPath[cell];) {
    known.isOnPath[cell] = true;
    const ivec2 corner = 2 * ivec2(cell / width, cell % width);
    open(corner, corner);
    if (known.next[cell] == Game::AI::PathFinderFast::kNowhere) return nullptr;
    cell = known.next[cell];
  }
  return &known.corners;
}

vec2 PathGrid::advance(vec2 at, std::vector<vec2>& turns, float distance) {
  while (distance > 0 && !turns.empty()) {
    const vec2 way = turns.back() - at;
    const float length = glm::length(way);
    at = length > distance ? at + way * (distance / length) : turns.back();
    distance -= length;
    if (distance >= 0) turns.pop_back();
  }
  return at;
}

std::optional<ivec2> PathGrid::randomCorner(int32_t height, Random& random) const {
  std::vector<ivec2> there, elsewhere;
  for (int32_t x = 0; x < ground().MiniGrid_X; ++x)
    for (int32_t y = 0; y < ground().MiniGrid_Y; ++y)
      if (isOpen({x, y})) (ground().GridArray(x / 2, y / 2).gridHeight == height ? there : elsewhere).push_back({x, y});
  const std::vector<ivec2>& corners = there.empty() ? elsewhere : there;
  if (corners.empty()) return std::nullopt;
  return corners[static_cast<size_t>(random.whole(0, static_cast<int32_t>(corners.size())))];
}

// Shortly before the next step of a stair, the height rises to that step, because a unit lifts its feet there.
float PathGrid::heightAt(vec2 place) {
  constexpr float kStepLength = 1.0f / rules::kStepsOfACell, kReach = 0.4f * kStepLength;
  const float next = std::ceil(place.x / kStepLength) * kStepLength, left = next - place.x;
  const float height = groundHeightAt(place);
  if (left >= kReach) return height;
  return glm::mix(height, std::max(groundHeightAt({next + 0.01f, place.y}), height), 1 - left / kReach);
}

}  // namespace Ostra
