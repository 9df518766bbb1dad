#pragma once

#include <vector>

#include "fighters/Fighter.h"

namespace Ostra {
class UnitVisual;
}

namespace Ostra::GameBattle {

// Keeps models from walking through each other. In a dense crowd, fighters may be so close that their models overlap.
// The models then move aside by about a cell at most, and return while they walk on. The positions of the fighters
// don't change, so the battle is the same whether it is drawn or not.
class ModelSeparation {
public:
  // Call it when the fighter has its first position. Ignores units that can't walk.
  void join(Ref<GameLib::KvUnit::Unit> unit);
  void update();  // call it once per step, after all units have moved

private:
  struct Member {
    Ref<Fighter> fighter;
    Ref<Movement> movement;
    Ref<UnitVisual> body;
  };
  struct Walker {
    const Movement* movement;
    UnitVisual* body;
    vec2 place, step;  // position of the model; movement in the last step
    float speed, radius;
    vec2 push{0};
  };
  vec2 freeOffsetFor(const Walker& newcomer) const;
  static void pushApart(Walker& one, Walker& other);
  static void stepAside(Walker& walker);

  std::vector<Member> members_;
  std::vector<Walker> walkers_;  // the models that can collide in this step
};

}  // namespace Ostra::GameBattle
