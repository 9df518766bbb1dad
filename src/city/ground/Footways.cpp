#include "ground/Footways.h"

#include "ground/Footprint.h"
#include "ground/GameSceneHelper.h"
#include "rules/Stairs.h"

namespace Ostra {

namespace {

constexpr int32_t kSide = 2 * Ground::kMostCells;
constexpr uint8_t kStep = 5;         // a step across costs 7
constexpr size_t kLeastCorners = 8;  // what is smaller is no place for people

vec2 placeOf(ivec2 corner) { return vec2(corner) * 0.5f; }

// Of the slope that lies over the steps, at a place on the cell or on its edge.
float slopeOf(const GridInfo& cell, float x) {
  if (cell.gridType != PassGridType::STAIR) return static_cast<float>(cell.gridHeight);
  return rules::stairFoot(cell.gridHeight) + rules::kStairClimb * (x - static_cast<float>(cell.PX));
}

float topOf(vec2 place) {
  const GridInfo* const cell = GameSceneHelper::GameCoordinateToGridInfo(place);
  if (!cell) return 0;
  if (cell->gridType != PassGridType::STAIR) return static_cast<float>(cell->gridHeight);
  const int32_t step = toInt((place.x - static_cast<float>(cell->PX)) * rules::kStepsOfACell);
  return rules::stairStep(cell->gridHeight, std::clamp(step, 0, rules::kStepsOfACell - 1));
}

// 1 where nobody walks.
ByteMatrix blockedQuarters() {
  const Ground& ground = Ostra::ground();
  ByteMatrix blocked(kSide, kSide, 1);
  for (const MiniGridInfo& quarter : ground.MiniArray) {
    const PassGridType type = quarter.gridInfo->gridType;
    const bool isWall = type == PassGridType::NOTPASS || type == PassGridType::HIGHWALL;
    blocked.set(quarter.AA, quarter.BB, isWall || quarter.IsObstacle);
  }
  // Of bodies the ground knows the outline only.
  for (const GridInfo& cell : ground.GridArray) {
    const Ref<IAttackable>& building = cell.buildInfo;
    if (!building || !building->data || building->GetTID() == BuildTID::ShenJiang) continue;
    if (building->A != cell.PX || building->B != cell.PY) continue;
    const Footprint::Body body = Footprint::bodyOf(*building);
    for (int32_t x = body.corner.x; x < body.corner.x + body.size.x; ++x)
      for (int32_t y = body.corner.y; y < body.corner.y + body.size.y; ++y)
        if (blocked.contains(x, y)) blocked.set(x, y, 1);
  }
  return blocked;
}

// Whether the ground around a corner meets there at one height.
bool isEven(ivec2 corner) {
  const auto& cells = ground().GridArray;
  const auto heightFrom = [&](ivec2 quarter) {
    return slopeOf(cells(quarter.x / 2, quarter.y / 2), placeOf(corner).x);
  };
  const float height = heightFrom(corner);
  for (const ivec2 step : {ivec2(1, 0), ivec2(0, 1), ivec2(1, 1)})
    if (std::abs(heightFrom(corner - step) - height) > 0.01f) return false;
  return true;
}

}  // namespace

Footways& Footways::current() {
  Footways& ways = service<Footways>();
  if (!ways.finder_ || ways.version_ != globalData().changes()) ways.make();
  return ways;
}

void Footways::make() {
  version_ = globalData().changes();
  const ByteMatrix blocked = blockedQuarters();
  open_ = ByteMatrix(kSide, kSide);
  for (int32_t x = 1; x < ground().MiniGrid_X; ++x)
    for (int32_t y = 1; y < ground().MiniGrid_Y; ++y) {
      const bool isFree = !blocked(x, y) && !blocked(x - 1, y) && !blocked(x, y - 1) && !blocked(x - 1, y - 1);
      if (isFree && isEven({x, y})) open_.set(x, y, kStep);
    }
  closeNooks();
  if (finder_) return finder_->Grid(&open_);
  finder_ = std::make_unique<Game::AI::PathFinderFast>(&open_);
  finder_->SearchLimit = kSide * kSide;
  finder_->HeavyDiagonals = true;
  finder_->Formula = Game::AI::HeuristicFormula::MaxDXDY;
  finder_->HeuristicEstimate = kStep;
}

// Numbers the areas that are connected, and closes those in which nobody could take a few steps.
void Footways::closeNooks() {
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

bool Footways::canStand(vec2 place) const {
  const ivec2 low = glm::floor(2.0f * place), high = glm::ceil(2.0f * place);
  return isOpen(low) || isOpen(high) || isOpen({low.x, high.y}) || isOpen({high.x, low.y});
}

std::optional<ivec2> Footways::near(vec2 place) const {
  const ivec2 middle = glm::clamp(ivec2(glm::round(2.0f * place)), ivec2(0), ivec2(kSide - 1));
  std::optional<ivec2> best;
  float bestDistance = std::numeric_limits<float>::max();
  const auto look = [&](ivec2 corner) {
    const vec2 way = placeOf(corner) - place;
    if (!isOpen(corner) || glm::dot(way, way) >= bestDistance) return;
    bestDistance = glm::dot(way, way);
    best = corner;
  };
  // Ring by ring. One further out may still be nearer than the corner of this one.
  for (int32_t ring = 0, end = kSide; ring < end; ++ring) {
    for (int32_t i = -ring; i <= ring; ++i)
      for (const ivec2 step : {ivec2(i, -ring), ivec2(i, ring), ivec2(-ring, i), ivec2(ring, i)}) look(middle + step);
    if (best && end == kSide) end = ring + ring / 2 + 2;
  }
  return best;
}

bool Footways::isClear(vec2 from, vec2 to) const {
  constexpr float kLook = 0.2f;  // so often, in cells
  const int32_t looks = std::max(toInt(std::ceil(glm::distance(from, to) / kLook)), 1);
  for (int32_t i = 0; i <= looks; ++i) {
    const vec2 place = 2.0f * glm::mix(from, to, static_cast<float>(i) / static_cast<float>(looks));
    const ivec2 low = glm::floor(place), high = glm::ceil(place);
    if (!isOpen(low) || !isOpen(high) || !isOpen({low.x, high.y}) || !isOpen({high.x, low.y})) return false;
  }
  return true;
}

std::vector<vec2> Footways::way(vec2 from, vec2 to) {
  const std::optional<ivec2> start = near(from), end = near(to);
  if (!start || !end || !areConnected(*start, *end)) return {};
  std::vector<vec2> corners;
  for (const Game::AI::PathFinderNode& node : finder_->FindPath(*end, *start))
    corners.push_back(placeOf({node.X, node.Y}));

  // Only where it has to turn.
  std::vector<vec2> turns;
  vec2 at = from;
  for (size_t i = 0; i < corners.size(); ++i) {
    while (i + 1 < corners.size() && isClear(at, corners[i + 1])) ++i;
    if (corners[i] == at) continue;
    at = corners[i];
    turns.push_back(at);
  }
  return turns;
}

vec2 Footways::goOn(vec2 at, std::vector<vec2>& turns, float distance) {
  while (distance > 0 && !turns.empty()) {
    const vec2 way = turns.back() - at;
    const float length = glm::length(way);
    at = length > distance ? at + way * (distance / length) : turns.back();
    distance -= length;
    if (distance >= 0) turns.pop_back();
  }
  return at;
}

std::optional<ivec2> Footways::any(int32_t height, Random& random) const {
  std::vector<ivec2> there, elsewhere;
  for (int32_t x = 0; x < ground().MiniGrid_X; ++x)
    for (int32_t y = 0; y < ground().MiniGrid_Y; ++y)
      if (isOpen({x, y})) (ground().GridArray(x / 2, y / 2).gridHeight == height ? there : elsewhere).push_back({x, y});
  const std::vector<ivec2>& corners = there.empty() ? elsewhere : there;
  if (corners.empty()) return std::nullopt;
  return corners[static_cast<size_t>(random.whole(0, static_cast<int32_t>(corners.size())))];
}

// Feet leave a step just before the next one.
float Footways::heightAt(vec2 place) {
  constexpr float kStepLength = 1.0f / rules::kStepsOfACell, kReach = 0.4f * kStepLength;
  const float next = std::ceil(place.x / kStepLength) * kStepLength, left = next - place.x;
  const float height = topOf(place);
  if (left >= kReach) return height;
  return glm::mix(height, std::max(topOf({next + 0.01f, place.y}), height), 1 - left / kReach);
}

}  // namespace Ostra
