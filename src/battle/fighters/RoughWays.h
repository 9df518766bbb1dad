#pragma once

#include <memory>
#include <vector>

#include "ground/Footways.h"

namespace Ostra {

class IAttackable;

namespace GameBattle {

// Ways where nobody walks: with leaps from terrace to terrace and over high walls, and through buildings, which have to
// fall first. They are looked for where no footway leads. Who stands higher than his goal leaps down, if that is
// shorter.
class RoughWays {
public:
  static RoughWays& current();  // made anew when a building has fallen

  struct Way {
    std::vector<vec2> turns;    // where no footway leads from one to the next, he leaps. Game coordinates
    Ref<IAttackable> inTheWay;  // the way ends before it
  };
  Way way(vec2 from, vec2 to, Footways::Crowd crowd = {});
  Way wayDown(vec2 from, vec2 to, Footways::Crowd crowd);  // around buildings

private:
  void make();
  Way way(vec2 from, vec2 to, Footways::Crowd crowd, const ByteMatrix& costs);

  uint32_t version_ = 0;
  ByteMatrix any_, down_;  // what steps cost, by corners, as Footways has them
  ByteMatrix costs_;       // with those who stand about
  std::unique_ptr<Game::AI::PathFinderFast> finder_;
};

}  // namespace GameBattle

}  // namespace Ostra
