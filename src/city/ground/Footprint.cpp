#include "ground/Footprint.h"

#include "ground/Ground.h"

namespace Ostra::Footprint {

namespace {

vec3 cornerOf(const IAttackable& building) {
  return vec3(building.A, 0, building.B) + ground().MapCenter->transform.position();
}

}  // namespace

UnwalkableArea unwalkableAreaOf(const IAttackable& building) {
  const BuildingData& record = *building.data;
  ivec2 cells(record.BuildingW, record.BuildingH);
  if (building.gridW != record.gridW) std::swap(cells.x, cells.y);
  return {2 * ivec2(building.A, building.B) + ivec2(building.gridW, building.gridH) - cells, 2 * cells};
}

std::vector<ivec2> outline(int32_t width, int32_t length, int32_t indent) {
  const int32_t w = 2 * width, l = 2 * length;
  indent = std::clamp(indent, 0, std::max(std::min(w, l) / 2, 0));
  const int32_t right = w - 1 - indent, top = l - 1 - indent;
  std::vector<ivec2> points;
  for (int32_t x = indent; x <= right; ++x) points.insert(points.end(), {{x, indent}, {x, top}});
  for (int32_t y = indent + 1; y < top; ++y) points.insert(points.end(), {{indent, y}, {right, y}});
  return points;
}

int32_t GetBuildUnitCount(int32_t gridW) { return gridW * 8 - 3; }

vec3 GetBuildUnitOffset(const IAttackable& building, int32_t index) {
  const int32_t w = building.gridW, h = building.gridH, i = index;
  ivec2 halves;
  if (i < 2 * w)
    halves = {i, 0};
  else if (i < 2 * (w + h) - 1)
    halves = {2 * w - 1, i - 2 * w + 1};
  else if (i < 2 * (2 * w + h) - 2)
    halves = {4 * w + 2 * h - i - 3, 2 * h - 1};
  else
    halves = {0, 4 * (w + h) - i - 4};
  return vec3(halves.x, 0, halves.y) * 0.5f;
}

vec3 GetBuildUnitPos(const IAttackable& building, int32_t index) {
  return cornerOf(building) + GetBuildUnitOffset(building, index);
}

vec3 GetBuildUnitRandPos(const IAttackable& building, int32_t& index, Random& random) {
  if (building.gridW == 1 && building.gridH == 1) return cornerOf(building) + vec3(0.5f, 0, 0.5f);
  index = random.whole(0, 4 * (building.gridW + building.gridH) - 5);
  return GetBuildUnitPos(building, index);
}

}  // namespace Ostra::Footprint
