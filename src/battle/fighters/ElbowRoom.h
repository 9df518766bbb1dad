#pragma once

#include <vector>

#include "fighters/Fighter.h"

namespace Ostra {
class UnitBody;
}

namespace Ostra::GameBattle {

// Nobody is seen to walk through anybody. Where a crowd leaves no room to go around each other, fighters pass so near
// by that their models would meet. These step aside then, less than a cell, and come back as they walk on. The places
// of the fighters stay as they are, so that a fight goes on the same whether somebody looks or not.
class ElbowRoom {
public:
  void join(Ref<GameLib::KvUnit::Unit> unit);  // who stands where he shall; others than walkers are left out
  void make();                                 // each step, when all have moved

private:
  struct Member {
    Ref<Fighter> who;
    Ref<Legs> legs;
    Ref<UnitBody> body;
  };
  struct Walker {
    const Legs* legs;
    UnitBody* body;
    vec2 place, step;  // of his model; what he went in this step
    float speed, radius;
    vec2 push{0};
  };
  vec2 roomFor(const Walker& newcomer) const;
  static void part(Walker& one, Walker& other);
  static void stepAside(Walker& walker);

  std::vector<Member> members_;
  std::vector<Walker> walkers_;  // of the last step, and who has come since
};

}  // namespace Ostra::GameBattle
