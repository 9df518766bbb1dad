#pragma once

#include <memory>
#include <vector>

#include "ground/PathGrid.h"

namespace Ostra {

class IAttackable;

namespace GameBattle {

// Finds paths where no walkable path leads: with jumps between terraces and over high walls, and through buildings,
// which must be destroyed first. A fighter also uses them to jump down to a lower place, if that is shorter.
class ObstaclePaths {
public:
  static ObstaclePaths& current();  // rebuilt when a building was placed or removed

  struct Way {
    // Turns of the path, in game coordinates. If no walkable path leads from one to the next, the fighter jumps.
    std::vector<vec2> turns;
    // The building that blocks the way. The path ends before it. Null: no building is in the way.
    Ref<IAttackable> inTheWay;
  };
  Way way(vec2 from, vec2 to, PathGrid::Crowd crowd = {});
  // For targets that are lower; the path never leads through buildings.
  Way wayDown(vec2 from, vec2 to, PathGrid::Crowd crowd);

private:
  void make();
  Way way(vec2 from, vec2 to, PathGrid::Crowd crowd, const ByteMatrix& costs);

  uint32_t version_ = 0;
  ByteMatrix any_, down_;  // costs of a step by corner, as in PathGrid
  ByteMatrix costs_;       // the same costs, with standing fighters added
  std::unique_ptr<Game::AI::PathFinderFast> finder_;
};

}  // namespace GameBattle

}  // namespace Ostra
