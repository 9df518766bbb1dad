#include "ground/FreeUnitPositionFinder.h"

#include <algorithm>

#include "ground/Footprint.h"
#include "ground/GridQueries.h"
#include "state/BattleHooks.h"

// FreeUnitPositionFinder: counts units on cells, and finds attack points and free positions.
namespace Ostra {

namespace {

constexpr int32_t kFull = 100;  // result of GetGridCharCount outside the grid, so that no unit is placed there

using Ring = ivec2[8];  // steps to 8 cells around a cell, clockwise, starting with +y
constexpr Ring kTwoAway = {{0, 2}, {2, 2}, {2, 0}, {2, -2}, {0, -2}, {-2, -2}, {-2, 0}, {-2, 2}};
constexpr Ring kNeighbours = {{0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}};

// If no unit is on the cell at `from`, returns this cell, else a free cell nearby. If all cells nearby are occupied,
// returns the cell at `from` anyway. If `a` is 2, first searches cells that are two cells away.
template <class HasRoom, class IsFree>
ivec2 nearestFreeCell(vec3 from, int32_t a, const HasRoom& hasRoom, const IsFree& isFree) {
  constexpr float kFarthest = 1'000'000;  // no ground is that large
  const vec3 within = glm::clamp(from, -kFarthest, kFarthest);
  const ivec2 start(toInt(within.x), toInt(within.z));
  if (hasRoom(start)) return start;
  if (a == 2)
    for (const ivec2 step : kTwoAway)
      if (isFree(start + step)) return start + step;
  for (const ivec2 step : kNeighbours)
    if (isFree(start + step)) return start + step;
  return start;
}

int32_t unitsInField(ivec2 cell) {
  if (cell.x < 0 || cell.x >= Ground::kMostCells || cell.y < 0 || cell.y >= Ground::kMostCells) return kFull;
  return battleHooks().unitsInField(cell.x, cell.y);
}

// Returns a random position near `from`. The distance is roughly between `dis` / 3 and `dis` / 2.
vec3 randomWalkTarget(vec3 from, float dis, Random& random) {
  const bool isRight = random.whole(0, 2) == 1;
  const float depth = dis / 3 + random.fraction() * (dis * 0.5f - dis / 3);
  const bool isAhead = random.whole(0, 2) == 1;
  return from + vec3(isRight ? 0.5f : -0.5f, 0, isAhead ? depth : -depth);
}

vec3 horizontalDirection(vec3 direction) {
  direction.y = 0;
  const float length = glm::length(direction);
  return length > 1e-5f ? direction / length : vec3(0);
}

}  // namespace

void FreeUnitPositionFinder::GridInfoChangeCount(int32_t gx, int32_t gy, int32_t tV, int32_t, int32_t) {
  Ground& ground = Ostra::ground();
  GridInfo* cell = ground.GridArray.find(gx, gy);
  if (!cell) return;
  if (tV >= 1) {
    ground.setWeight(*cell, GlobalData::wallWeight);
    ++cell->CharCount;
  } else if (tV < 0 && cell->CharCount > 0 && --cell->CharCount == 0) {
    ground.setWeight(*cell, GlobalData::emptyWeight);
  }
}

int32_t FreeUnitPositionFinder::GetGridCharCount(int32_t gx, int32_t gy) {
  const GridInfo* cell = ground().GridArray.find(gx, gy);
  return cell ? cell->CharCount : kFull;
}

namespace {

// Finds a free cell from which the attacker can hit the target, usually the nearest one. Begins on the side of the
// target that faces the attacker. All positions are game coordinates.
struct AttackPositionSearch {
  // No: the attacker can't attack from this cell, or the cell was already rated. Best: the nearest cell so far from
  // which the attacker can attack. Worse: the attacker can attack from this cell, but a nearer cell is known.
  enum class CellRating { No, Best, Worse };

  vec3 target{0}, attacker{0}, left{0};
  float reach = 0, blockSize = 0;
  float best = std::numeric_limits<float>::max();  // squared distance from the attacker
  const GridInfo* cell = nullptr;

  CellRating checkCell(vec3 point) {
    const int32_t x = toInt(point.x), y = toInt(point.z);
    const GridInfo* here = ground().GridArray.find(x, y);
    if (!here) return CellRating::No;
    auto searched = ground().searched[static_cast<size_t>(x * Ground::kMostCells + y)];
    if (searched) return CellRating::No;
    searched = true;

    const vec3 place(x, here->gridHeight, y);
    const bool isInside = std::abs(place.x - target.x) <= blockSize && std::abs(place.z - target.z) <= blockSize;
    if (isInside || here->CharCount != 0 || here->IsObstacle) return CellRating::No;
    const vec3 toTarget = target - place, toAttacker = place - attacker;
    if (glm::dot(toTarget, toTarget) > reach * reach) return CellRating::No;
    const float distance = glm::dot(toAttacker, toAttacker);
    if (distance >= best) return CellRating::Worse;
    best = distance;
    cell = here;
    return CellRating::Best;
  }

  // Searches one line of cells, from its middle to both ends. If the attacker can attack from the cell in the middle,
  // returns true: then the whole search can end.
  bool searchRow(vec3 middle) {
    if (checkCell(middle) != CellRating::No) return true;
    // After a cell with the rating Worse, the search doesn't continue on that side: all further cells there are even
    // farther from the attacker.
    bool isLeftOpen = true, isRightOpen = true;
    for (float f = 1; f <= reach && (isLeftOpen || isRightOpen); f += GridQueries::halfGridUnit) {
      const CellRating atLeft = isLeftOpen ? checkCell(middle + left * f) : CellRating::No;
      const CellRating atRight = isRightOpen ? checkCell(middle - left * f) : CellRating::No;
      if (atRight == CellRating::Best || atLeft == CellRating::Best) break;
      if (atLeft == CellRating::Worse) isLeftOpen = false;
      if (atRight == CellRating::Worse) isRightOpen = false;
    }
    return false;
  }
};

}  // namespace

vec2 FreeUnitPositionFinder::GetAttackPoint(const IFightingUnit& baseObj, const IFightingUnit& trooperInfo, float) {
  const vec3 from = trooperInfo.place(), to = baseObj.place(), d = from - to;
  const float reach = baseObj.radius() + trooperInfo.range() - 0.5f;
  if (glm::dot(d, d) <= reach * reach) return {from.x, from.z};

  AttackPositionSearch search;
  ground().searched.reset();
  const vec3 target = GridQueries::GetGridPos(to - GridQueries::mimiVector), ahead = horizontalDirection(d);
  const int32_t cx = GridQueries::FloatToInt(target.x), cz = GridQueries::FloatToInt(target.z);
  search.target = vec3(cx, GridQueries::GetGridCellHeight(static_cast<float>(cx), static_cast<float>(cz)), cz);
  search.attacker = GridQueries::GetGridPos(from - GridQueries::mimiVector);
  search.left = {-ahead.z, 0, ahead.x};
  search.reach = reach;
  search.blockSize = baseObj.radius();
  for (float f = reach; f >= -reach; f -= 1)
    if (search.searchRow(search.target + ahead * f)) break;

  if (search.cell) return GridQueries::GameToWorldCoordinate(vec2(search.cell->PX, search.cell->PY));
  if (const Ref<IAttackable> building = baseObj.building()) return GetRandAttackPoint(*building, trooperInfo);
  const vec3 next = baseObj.nextPlace() - GridQueries::mimiVector;
  return {next.x, next.z};
}

vec2 FreeUnitPositionFinder::GetRandAttackPoint(const IAttackable& buildInfo, const IFightingUnit& trooperInfo) {
  struct NeighbourCell {
    ivec2 step;
    vec2 offset;
  };
  static constexpr NeighbourCell kSides[] = {
      {{0, 1}, {0, 0.5f}}, {{-1, 0}, {-0.5f, 0}}, {{0, -1}, {0, -0.5f}}, {{1, 0}, {0.5f, 0}}};
  const vec3 position = trooperInfo.place();
  const vec2 trooper = GridQueries::WorldToGameCoordinate({position.x, position.z});
  const auto& minis = ground().MiniArray;
  vec2 best(0);
  float bestDistance = std::numeric_limits<float>::max();
  for (const ivec2 offset : Footprint::outline(buildInfo.gridW, buildInfo.gridH)) {
    const ivec2 at = 2 * ivec2(buildInfo.A, buildInfo.B) + offset;
    const auto isFree = [&](const NeighbourCell& side) {
      const MiniGridInfo* mini = minis.find(at.x + side.step.x, at.y + side.step.y);
      return mini && !mini->IsObstacle && mini->gridInfo->gridType != PassGridType::NOTPASS;
    };
    const NeighbourCell* side = std::find_if(std::begin(kSides), std::end(kSides), isFree);
    if (side == std::end(kSides)) continue;
    const vec2 place = vec2(at) * 0.5f + side->offset, way = place - trooper;
    if (glm::dot(way, way) >= bestDistance) continue;
    bestDistance = glm::dot(way, way);
    best = place;
  }
  return GridQueries::GameToWorldCoordinate(best);
}

vec3 FreeUnitPositionFinder::FindNearPosCanPut(vec3 pos, int32_t a) {
  const auto& cells = ground().GridArray;
  const ivec2 found = nearestFreeCell(
      GridQueries::GetGridPos(pos), a, [](ivec2 at) { return GetGridCharCount(at.x, at.y) < 1; },
      [&](ivec2 at) {
        const GridInfo* cell = cells.find(at.x, at.y);
        return cell && cell->CharCount < 1 && !cell->IsObstacle;
      });
  const GridInfo* cell = cells.find(found.x, found.y);
  return vec3(found.x, cell ? cell->gridHeight : 0, found.y) + GridQueries::mimiVector +
         ground().MapCenter->transform.position();
}

vec3 FreeUnitPositionFinder::FindNearPosOutCityCanPut(vec3 pos, int32_t a) {
  const auto hasRoom = [](ivec2 at) { return unitsInField(at) < 1; };
  const ivec2 found = nearestFreeCell(pos - ground().OutSideMapCenter, a, hasRoom, hasRoom);
  return vec3(found.x, 0, found.y) + ground().OutSideMapCenter;
}

vec3 FreeUnitPositionFinder::FindPos(float x, float y, float w, float h, Random& random) {
  constexpr float kTooWide = 5;
  w = std::clamp(w, 0.f, kTooWide);  // adding 1 to a huge float doesn't change it, so the loops would never end
  h = std::clamp(h, 0.f, kTooWide);
  for (; w < kTooWide; ++w, ++h) {
    for (float i = 0; i < w; ++i) {
      for (float j = 0; j < h; ++j) {
        const GridInfo* cell = GridQueries::WorldCoordinateToGridInfo({x - w * 0.5f + i, y - h * 0.5f + j});
        if (!cell) continue;
        if (!cell->buildInfo) {
          if (cell->gridType == PassGridType::CANPASS || cell->gridType == PassGridType::CANPUT)
            return vec3(cell->PX, 0, cell->PY) + vec3(0.5f, 0, 0.5f) + ground().MapCenter->transform.position();
        } else if (cell->buildInfo->gridW > 1 && cell->buildInfo->gridH > 1) {
          int32_t slot = 0;
          return Footprint::GetBuildUnitRandPos(*cell->buildInfo, slot, random) + vec3(0.01f, 0, 0.01f);
        }
      }
    }
  }
  return vec3(0);
}

vec3 FreeUnitPositionFinder::FindOutCityPos(float x, float y, float w, float h) {
  if (w == 5) return vec3(0);
  return {x + w * 0.5f + 0.5f, 0, y + h * 0.5f + 0.5f};
}

vec3 FreeUnitPositionFinder::FindWalkPos(vec3 from, float dis, Random& random) {
  const vec3 target = randomWalkTarget(from, dis, random);
  const vec3 found = FindPos(target.x, target.z, 1, 1, random);
  return found == vec3(0) ? from : found;
}

vec3 FreeUnitPositionFinder::FindOutCityWalkPos(vec3 from, float dis, Random& random) {
  const vec3 target = randomWalkTarget(from, dis, random);
  return FindOutCityPos(target.x, target.z, 1, 1);
}

namespace {

// Collects the free quarter cells in a band along the direction `ahead`.
struct FreeQuarterCellSearch {
  vec2 start, ahead, right;
  float length, width;

  void collect() const {
    for (float k = 0; k < 2 * length + 1; ++k) {
      const vec2 middle = start + ahead * (0.5f * k);
      addIfFree(middle);
      for (float j = 0; j < width + 1; ++j) {
        const vec2 aside = right * (0.5f * j);
        if (isInCells(middle + aside)) {
          // If there is no quarter cell at this point, also skips the one on the other side of `middle`.
          if (!quarterAt(middle + aside)) continue;
          addIfFree(middle + aside);
        }
        addIfFree(middle - aside);
      }
    }
  }

private:
  static bool isInCells(vec2 point) {
    return GridQueries::FloatToInt(point.x) >= 0 && GridQueries::FloatToInt(point.y) >= 0;
  }
  static MiniGridInfo* quarterAt(vec2 point) {
    if (point.x < 0 || point.y < 0) return nullptr;
    return ground().MiniArray.find(GridQueries::FloatToInt(2 * point.x), GridQueries::FloatToInt(2 * point.y));
  }
  static void addIfFree(vec2 point) {
    MiniGridInfo* quarter = quarterAt(point);
    if (!quarter) return;
    const int32_t x = GridQueries::FloatToInt(point.x), y = GridQueries::FloatToInt(point.y);
    if (!GridQueries::IsValidGrid(x, y, quarter->AA, quarter->BB, false)) return;
    auto searched = ground().searched[static_cast<size_t>(quarter->AA * 2 * Ground::kMostCells + quarter->BB)];
    if (searched) return;
    searched = true;
    ground().tempListGrid.push_back(quarter);
  }
};

}  // namespace

const std::vector<MiniGridInfo*>& FreeUnitPositionFinder::FindNearGrid(
    vec3 pos, float range, int32_t type, vec3 forward, vec3 right) {
  ground().tempListGrid.clear();
  ground().searched.reset();
  const vec2 game = GridQueries::WorldToGameCoordinate({pos.x, pos.z});
  const vec3 side = horizontalDirection(right), ahead = horizontalDirection(forward);
  const auto collect = [&](float direction, float length) {
    FreeQuarterCellSearch{vec2(GridQueries::FloatToInt(game.x), GridQueries::FloatToInt(game.y)),
        vec2(ahead.x, ahead.z) * direction, {side.x, side.z}, length, range}
        .collect();
  };
  if (type == 1) {
    collect(1, range * 0.5f);
    collect(-1, range * 0.5f);
  } else if (type == 2 || type == 3) {
    collect(type == 2 ? 1 : -1, range);
  }
  return ground().tempListGrid;
}

}  // namespace Ostra
