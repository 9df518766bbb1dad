#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "ground/ByteMatrix.h"
#include "ground/PathFinder.h"
#include "world/Random.h"

namespace Ostra {

// Where people walk: from corner to corner of the quarters of cells. A corner is open when nobody is in the way in the
// four quarters around it, and these meet there at one height. So nobody brushes a wall, and who wants to go up to a
// terrace takes the stairs.
//
//   for (const vec2 corner : Footways::current().way(from, to)) ...
//
// All places are game coordinates.
class Footways {
public:
  static Footways& current();  // made anew when something was built or removed
  uint32_t version() const { return version_; }

  bool isOpen(ivec2 corner) const { return open_.contains(corner.x, corner.y) && open_(corner.x, corner.y) != 0; }
  bool canStand(vec2 place) const;  // one of the corners around it is open
  // The open one that is nearest; none when there is none at all.
  std::optional<ivec2> near(vec2 place) const;
  // Whether a way leads from one to the other.
  bool areConnected(ivec2 a, ivec2 b) const { return isOpen(a) && isOpen(b) && areaOf(a) == areaOf(b); }
  bool isClear(vec2 from, vec2 to) const;  // one can walk straight on

  // Where to turn, up to the open corner near the goal. Empty when no way leads there, or one is there already.
  std::vector<vec2> way(vec2 from, vec2 to);
  // Where one is who goes on so far. The next turn is the last of the list; those that he passes leave it.
  static vec2 goOn(vec2 from, std::vector<vec2>& turns, float distance);

  // An open corner on the ground of one height, as far as there is one; any other else.
  std::optional<ivec2> any(int32_t height, Random& random) const;

  // Of the ground, with the steps of stairs: where feet are.
  static float heightAt(vec2 place);

private:
  void make();
  void closeNooks();
  uint16_t areaOf(ivec2 corner) const {
    return areas_[static_cast<size_t>(corner.x) * static_cast<size_t>(open_.height()) + static_cast<size_t>(corner.y)];
  }

  uint32_t version_ = 0;
  ByteMatrix open_;              // what a step onto it costs; 0: it is closed
  std::vector<uint16_t> areas_;  // by corner: those of one area are connected
  std::unique_ptr<Game::AI::PathFinderFast> finder_;
};

}  // namespace Ostra
