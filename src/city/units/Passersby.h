#pragma once

#include <vector>

#include "animation/Animator.h"
#include "world/Random.h"

namespace Ostra {

// People who only pass by: they belong to the scenery, and nobody touches or counts them. Each child walks somewhere,
// stays a while, and goes on. They are at home while there is a battle.
class Passersby : public Component {
public:
  float speed = 0.7f;  // cells a second

  void onStart() override;
  void onFrame() override;

private:
  struct Walker {
    Ref<Object> body;
    Ref<Animator> legs;
    vec2 place{-1};           // nowhere yet
    std::vector<vec2> turns;  // still to come, the next one last
    float pause = 0;          // seconds
  };
  void walk(Walker& walker);
  void chooseGoal(Walker& walker);

  std::vector<Walker> walkers_;
  Random random_;
  uint32_t knownGround_ = 0;
};

}  // namespace Ostra
