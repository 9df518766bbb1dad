#pragma once

#include <memory>
#include <vector>

#include "ground/ByteMatrix.h"
#include "ground/PathFinder.h"

namespace Ostra {

class IAttackable;

namespace GameBattle {

// Ways where nobody walks: with leaps from terrace to terrace and over high walls, and through buildings, which have to
// fall first. They are looked for only where no footway leads.
class RoughWays {
public:
  static RoughWays& current();  // made anew when a building has fallen

  struct Way {
    std::vector<vec2> turns;    // where no footway leads from one to the next, he leaps. Game coordinates
    Ref<IAttackable> inTheWay;  // the way ends before it
  };
  Way way(vec2 from, vec2 to) const;

private:
  void make();

  uint32_t version_ = 0;
  ByteMatrix cost_;  // by corners, as Footways has them
  std::unique_ptr<Game::AI::PathFinderFast> finder_;
};

}  // namespace GameBattle

}  // namespace Ostra
