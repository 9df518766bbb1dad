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

// Who stands about. Others walk around him, unless that is much farther.
struct UnitObstacle {
  vec2 place{0};
  float radius = 0;
};

// Where people walk: from corner to corner of the quarters of cells. A corner is open when nobody is in the way in the
// four quarters around it, and these meet there at one height. So nobody brushes a wall, and who wants to go up to a
// terrace takes the stairs.
//
//   for (const vec2 corner : PathGrid::current().way(from, to)) ...
//
// All places are game coordinates.
class PathGrid {
public:
  static PathGrid& current();        // made anew when something was built or removed
  static PathGrid& beforeTheCity();  // of the field there: nothing stands on it
  uint32_t version() const { return version_; }

  bool isOpen(ivec2 corner) const { return open_.contains(corner.x, corner.y) && open_(corner.x, corner.y) != 0; }
  bool canStand(vec2 place) const;  // one of the corners around it is open
  // The open one that is nearest; none when there is none at all.
  std::optional<ivec2> near(vec2 place) const;
  // Whether a way leads from one to the other.
  bool areConnected(ivec2 a, ivec2 b) const { return isOpen(a) && isOpen(b) && areaOf(a) == areaOf(b); }
  bool isClear(vec2 from, vec2 to) const { return isClear(from, to, open_); }  // one can walk straight on

  // Where to turn, up to the open corner near the goal. Empty when no way leads there, or one is there already.
  // Who asks may lose patience: see PathFinderFast.
  using Crowd = std::span<const UnitObstacle>;
  std::vector<vec2> way(vec2 from, vec2 to, Crowd crowd = {}, const IThreadTask* patience = nullptr);
  // The same, looked for only beside the ways that others have taken to about this goal: many go for one building.
  // Empty also when somebody is in the way there.
  std::vector<vec2> wayInCorridor(vec2 from, vec2 to, Crowd crowd, const IThreadTask* patience = nullptr);
  // For other grids of these corners: makes steps dear where somebody stands, and looks whether nobody does on a line.
  void addCrowd(ByteMatrix& costs, Crowd crowd) const;
  bool isClear(vec2 from, vec2 to, const ByteMatrix& costs) const;
  // Where one is who goes on so far. The next turn is the last of the list; those that he passes leave it.
  static vec2 goOn(vec2 from, std::vector<vec2>& turns, float distance);

  // An open corner on the ground of one height, as far as there is one; any other else.
  std::optional<ivec2> any(int32_t height, Random& random) const;

  // Of the ground, with the steps of stairs: where feet are.
  static float heightAt(vec2 place);

private:
  vec2 placeOf(ivec2 corner) const { return vec2(corner) * 0.5f + origin_; }
  vec2 cornersTo(vec2 place) const { return 2.0f * (place - origin_); }
  void make();
  void makeField();
  void makeFinders();
  void closeNooks();
  static bool isPlain(const ByteMatrix& costs, ivec2 corner);
  std::vector<Game::AI::PathFinderNode> search(
      ivec2 start, ivec2 end, const ByteMatrix& open, Crowd crowd, const IThreadTask* patience);
  std::vector<vec2> turnsOf(vec2 from, const std::vector<Game::AI::PathFinderNode>& way) const;
  const ByteMatrix* corridor(ivec2 start, ivec2 end);
  uint16_t areaOf(ivec2 corner) const {
    return areas_[static_cast<size_t>(corner.x) * static_cast<size_t>(open_.height()) + static_cast<size_t>(corner.y)];
  }

  uint32_t version_ = 0;
  vec2 origin_{0};               // of the corner (0, 0)
  ByteMatrix open_;              // what a step onto it costs; 0: it is closed
  std::vector<uint16_t> areas_;  // by corner: those of one area are connected
  ByteMatrix costs_;             // with those who stand about, of the last search
  std::unique_ptr<Game::AI::PathFinderFast> finder_;

  // By the corners of whole cells: a quarter of them.
  struct Corridor {
    std::vector<uint32_t> next;  // where one goes on from each cell
    std::vector<bool> isOpen;    // a way leads over it that somebody has taken
    ByteMatrix open;             // the corners there and beside them
  };
  ByteMatrix cells_;
  std::unique_ptr<Game::AI::PathFinderFast> rough_;
  std::map<int32_t, Corridor> corridors_;  // by the neighbourhood of the goal
};

}  // namespace Ostra
