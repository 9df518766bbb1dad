#include <queue>

#include "Bench.h"
#include "ground/FreeUnitPositionFinder.h"
#include "ground/GameMapData.h"
#include "ground/PathFinder.h"
#include "ground/RectBuilder.h"

namespace Ostra::bench {
namespace {

using Game::AI::Point;
using MapGridEdit::GameMapDataInfo;
using MapGridEdit::MapGridType;

constexpr int32_t kSide = Ground::kMostCells;

void buildGround(const std::vector<GameMapDataInfo>& cells) {
  ground().resize(kSide, kSide);
  for (int32_t x = 0; x < kSide; ++x)
    for (int32_t y = 0; y < kSide; ++y) ground().buildCell(x, y, cells[static_cast<size_t>(x * kSide + y)]);
  ground().paint();
}

// Holds the data of the ground's cells in plain lists.
struct GroundArrays {
  struct Cell {
    int32_t type, height, cost, x, y, units;
  };
  std::vector<Cell> cells;
  std::vector<int32_t> quarters;

  GroundArrays() : cells(size_t{kSide} * kSide), quarters(size_t{4} * kSide * kSide) {}

  void build(const std::vector<GameMapDataInfo>& infos) {
    for (int32_t x = 0; x < kSide; ++x) {
      for (int32_t y = 0; y < kSide; ++y) {
        const auto [type, height] = infos[static_cast<size_t>(x * kSide + y)];
        cells[static_cast<size_t>(x * kSide + y)] = {type, height, type == 0 ? 1 : 100, x, y, 0};
        for (int32_t i = 0; i < 4; ++i)
          quarters[static_cast<size_t>((2 * x + i / 2) * 2 * kSide + 2 * y + i % 2)] = type;
      }
    }
  }
};

// Walls with gaps, and buildings of different sizes.
std::vector<GameMapDataInfo> city() {
  Random random(3);
  std::vector<GameMapDataInfo> cells(size_t{kSide} * kSide);
  const auto fill = [&](int32_t x, int32_t y, int32_t w, int32_t h, int32_t type) {
    for (int32_t i = x; i < std::min(x + w, kSide); ++i)
      for (int32_t j = y; j < std::min(y + h, kSide); ++j) cells[static_cast<size_t>(i * kSide + j)].type = type;
  };
  for (int i = 0; i < 130; ++i)
    fill(random.whole(1, 60), random.whole(1, 60), random.whole(1, 4), random.whole(1, 4),
        MapGridType::MAP_GRID_TYPE_BARRIER);
  for (const int32_t x : {20, 40}) {
    fill(x, 0, 1, kSide, MapGridType::MAP_GRID_TYPE_JUMP);
    fill(x - 1, x == 20 ? 50 : 8, 3, 3, MapGridType::MAP_GRID_TYPE_MOVE);
  }
  return cells;
}

// A simple A* search with a priority queue.
int32_t plainWay(const ByteMatrix& costs, Point start, Point end) {
  struct OpenListEntry {
    int32_t total;
    Point cell;
    bool operator<(const OpenListEntry& other) const { return total > other.total; }
  };
  const int32_t side = costs.width();
  const auto at = [&](Point cell) { return static_cast<size_t>(cell.x * side + cell.y); };
  std::vector<int32_t> costTo(size_t(side) * size_t(side), std::numeric_limits<int32_t>::max());
  std::vector<Point> before(costTo.size());
  std::priority_queue<OpenListEntry> open;
  costTo[at(start)] = 0;
  open.push({0, start});
  while (!open.empty()) {
    const Point cell = open.top().cell;
    open.pop();
    if (cell == end) break;
    for (int32_t x = -1; x <= 1; ++x) {
      for (int32_t y = -1; y <= 1; ++y) {
        const Point next = cell + Point(x, y);
        if (next == cell || !costs.contains(next.x, next.y) || costs(next.x, next.y) == 0) continue;
        const int32_t cost = costTo[at(cell)] + costs(next.x, next.y);
        if (cost >= costTo[at(next)]) continue;
        costTo[at(next)] = cost;
        before[at(next)] = cell;
        open.push({cost + std::max(std::abs(next.x - end.x), std::abs(next.y - end.y)), next});
      }
    }
  }
  return costTo[at(end)];
}

const BenchmarkSuite kGroundSet("ground", [] {
  const World world;
  const std::vector<GameMapDataInfo> cells = city();
  GroundArrays plain;
  ratio(
      "ground_to_plain_arrays", 15, [&] { buildGround(cells); },
      [&] {
        plain.build(cells);
        benchmark::ClobberMemory();
      });

  buildGround(cells);
  // A unit walks at random, from cell to cell.
  constexpr int kSteps = 1000;
  std::vector<Point> places = {{30, 30}};
  Random random(7);
  for (int i = 0; i < kSteps; ++i)
    places.push_back(glm::clamp(places.back() + Point(random.whole(-1, 2), random.whole(-1, 2)), Point(0), Point(63)));
  std::vector<int32_t> units(size_t{kSide} * kSide);
  ratio(
      "ground_step_to_array_writes", 8,
      [&] {
        for (size_t i = 1; i < places.size(); ++i) {
          FreeUnitPositionFinder::GridInfoChangeCount(places[i - 1].x, places[i - 1].y, -1);
          FreeUnitPositionFinder::GridInfoChangeCount(places[i].x, places[i].y, 1);
        }
      },
      [&] {
        const auto count = [&](Point place) -> int32_t& {
          return units[static_cast<size_t>(place.x * kSide + place.y)];
        };
        for (size_t i = 1; i < places.size(); ++i) {
          --count(places[i - 1]);
          ++count(places[i]);
          benchmark::ClobberMemory();
        }
      });

  ByteMatrix board(64, 64);
  for (int32_t x = 0; x < 64; ++x)
    for (int32_t y = 0; y < 64; ++y) board.set(x, y, (x + y) % 2);
  duration("ground_area_mesh", "ms", 5, [&] {
    RectBuilder builder(64, 64, 1);
    builder.SetExtendBorder(false);
    builder.SetData(board);
    benchmark::DoNotOptimize(builder.BuildTriangles(RectBuilder::SplitMode::Rect, 0));
    benchmark::DoNotOptimize(builder.BuildBorders());
  });

  Game::AI::PathFinderFast finder(&ground().mmMatrix);
  finder.SearchLimit = 2500;
  finder.HeuristicEstimate = 5;
  finder.HeavyDiagonals = finder.TieBreaker = true;
  const Point start(4, 4), end(120, 118);
  if (finder.FindPath(start, end).empty()) throw Error("There is no path through the city");
  ratio(
      "ground_way_to_plain_search", 0.5, [&] { benchmark::DoNotOptimize(finder.FindPath(start, end)); },
      [&] { benchmark::DoNotOptimize(plainWay(ground().mmMatrix, start, end)); });
});

}  // namespace
}  // namespace Ostra::bench
