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
class PathsThroughObstacles {
public:
  // Returns the paths for the current city; updates them if a building was placed or removed.
  static PathsThroughObstacles& current();

  struct Path {
    // Turning points of the path, in game coordinates. If the straight line from one point to the next isn't walkable,
    // the fighter jumps.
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
  // Costs of a step to each grid corner. `downCosts_`: for paths to a lower place; `allCosts_`: for other paths.
  ByteMatrix allCosts_, downCosts_;
  ByteMatrix costs_;  // costs of the current search, increased where other fighters stand
  std::unique_ptr<Game::AI::PathFinderFast> finder_;
};

}  // namespace GameBattle

}  // namespace Ostra
