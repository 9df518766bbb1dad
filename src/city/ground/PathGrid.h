#pragma once

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "ground/ByteMatrix.h"
#include "ground/PathFinder.h"
#include "world/Random.h"

namespace Ostra {

// The place that a unit occupies or has reserved. Other units walk around this place if the detour is short.
struct PathBlockingUnit {
  vec2 place{0};
  float radius = 0;
};

// The grid on which units find their paths through a city. Paths lead along the corners of quarter cells. A corner is
// walkable if the four quarters around it are free and have the same height there. So units keep a distance from walls,
// and take the stairs to reach a terrace.
//
//   for (const vec2 corner : PathGrid::current().findPath(from, to)) ...
//
// All positions are game coordinates.
class PathGrid {
public:
  static PathGrid& current();        // rebuilt after a building was placed or removed
  static PathGrid& beforeTheCity();  // the empty field outside the city
  uint32_t version() const { return version_; }

  bool isOpen(ivec2 corner) const { return open_.contains(corner.x, corner.y) && open_(corner.x, corner.y) != 0; }
  bool canStand(vec2 place) const;  // at least one corner around the place is walkable
  // Returns the nearest walkable corner; none: there is no walkable corner.
  std::optional<ivec2> nearestCorner(vec2 place) const;
  // Returns whether a path leads from one corner to the other.
  bool areConnected(ivec2 a, ivec2 b) const { return isOpen(a) && isOpen(b) && areaOf(a) == areaOf(b); }
  bool isClear(vec2 from, vec2 to) const { return isClear(from, to, open_); }  // a unit can walk in a straight line

  using Crowd = std::span<const PathBlockingUnit>;
  // Returns the points at which the path turns, and its end, in walking order. Empty: there is no path, the start is
  // already the goal, or `task` has stopped the search.
  std::vector<vec2> findPath(vec2 from, vec2 to, Crowd crowd = {}, IThreadTask* task = nullptr);
  // Like `findPath`, but faster if many units walk to the same goal. Searches only near the rough paths of these units:
  // see Corridor. If a unit blocks the path, returns an empty list.
  std::vector<vec2> findPathInCorridor(vec2 from, vec2 to, Crowd crowd, IThreadTask* task = nullptr);
  // Raises the costs near the units in `crowd`, so that a search avoids these units.
  void addCrowd(ByteMatrix& costs, Crowd crowd) const;
  bool isClear(vec2 from, vec2 to, const ByteMatrix& costs) const;
  // Moves a unit along its path: returns its position after `distance` cells, and removes the turning points that it
  // has passed. The last element of `turns` is the next turning point.
  static vec2 advance(vec2 from, std::vector<vec2>& turns, float distance);

  // Returns a random walkable corner on ground of this height. If there is none, returns a walkable corner at another
  // height.
  std::optional<ivec2> randomCorner(int32_t height, Random& random) const;

  // Returns the height of a unit's feet, including the steps of stairs.
  static float heightAt(vec2 place);

private:
  vec2 placeOf(ivec2 corner) const { return vec2(corner) * 0.5f + origin_; }
  vec2 cornersTo(vec2 place) const { return 2.0f * (place - origin_); }
  void make();
  void makeField();
  void makeFinders();
  void closeSmallAreas();
  static bool isPlain(const ByteMatrix& costs, ivec2 corner);
  std::vector<Game::AI::PathFinderNode> search(
      ivec2 start, ivec2 end, const ByteMatrix& open, Crowd crowd, IThreadTask* task);
  std::vector<vec2> turnsOf(vec2 from, const std::vector<Game::AI::PathFinderNode>& way) const;
  const ByteMatrix* corridor(ivec2 start, ivec2 end);
  uint16_t areaOf(ivec2 corner) const {
    return areas_[static_cast<size_t>(corner.x) * static_cast<size_t>(open_.height()) + static_cast<size_t>(corner.y)];
  }

  uint32_t version_ = 0;
  vec2 origin_{0};               // position of the corner (0, 0)
  ByteMatrix open_;              // cost of a step to the corner; 0: not walkable
  std::vector<uint16_t> areas_;  // number of the connected area to which each corner belongs
  ByteMatrix costs_;             // costs of the last search, including units in the way
  std::unique_ptr<Game::AI::PathFinderFast> finder_;

  // The paths of all units to goals in one part of the map. To save time, these paths use only every second corner of
  // the grid in x and in y.
  struct Corridor {
    std::vector<uint32_t> next;  // index of the next corner towards the goal
    std::vector<bool> isOnPath;  // the path of at least one unit leads over this corner
    ByteMatrix corners;  // area in which paths to these goals are searched; 0: not in this area, or not walkable
  };
  ByteMatrix cells_;
  std::unique_ptr<Game::AI::PathFinderFast> cellFinder_;
  std::map<int32_t, Corridor> corridors_;  // known paths to each part of the map; key: the part's number
};

}  // namespace Ostra
