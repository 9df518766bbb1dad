#pragma once

#include <memory>
#include <vector>

#include "ground/PathGrid.h"

namespace Ostra {

class IAttackable;

namespace GameBattle {

// Finds paths where no walkable path exists. These paths can jump between terraces and over high walls, and lead
// through buildings, which must be destroyed first. A fighter also uses them to jump down to a lower place if that is
// shorter.
class ObstaclePaths {
public:
  static ObstaclePaths& current();  // calculated again if a building was placed or removed

  struct Path {
    // Turning points of the path, in game coordinates. If no walkable path leads from one point to the next, the
    // fighter jumps.
    std::vector<vec2> turns;
    // The building that blocks the path. The path ends in front of it. Null: no building blocks the path.
    Ref<IAttackable> blockingBuilding;
  };
  Path find(vec2 from, vec2 to, PathGrid::Crowd crowd = {});
  // Finds a path to a lower place. It never leads through buildings.
  Path findDown(vec2 from, vec2 to, PathGrid::Crowd crowd);

private:
  void make();
  Path find(vec2 from, vec2 to, PathGrid::Crowd crowd, const ByteMatrix& costs);

  uint32_t version_ = 0;
  ByteMatrix allCosts_, downCosts_;  // costs of a step, by grid corner, as in PathGrid
  ByteMatrix costs_;                 // the same costs, increased where fighters stand
  std::unique_ptr<Game::AI::PathFinderFast> finder_;
};

}  // namespace GameBattle

}  // namespace Ostra
