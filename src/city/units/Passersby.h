#pragma once

#include <vector>

#include "animation/Animator.h"
#include "world/Random.h"

namespace Ostra {

// Pedestrians that are only scenery. They can't be selected and don't count as units. Each child walks to a random
// place, pauses, and walks on. In scenes with a battle, the pedestrians are hidden.
class Passersby : public Component {
public:
  float speed = 0.7f;  // cells per second

  void onStart() override;
  void onFrame() override;

private:
  struct Walker {
    Ref<Object> body;
    Ref<Animator> legs;
    vec2 place{-1};           // x -1: the pedestrian has no position yet
    std::vector<vec2> turns;  // remaining turning points of the path; the last element is the next point
    float pause = 0;          // seconds until the pedestrian walks on
  };
  void walk(Walker& walker);
  void chooseGoal(Walker& walker);

  std::vector<Walker> walkers_;
  Random random_;
  uint32_t knownGridVersion_ = 0;  // version of the PathGrid in the last frame
};

}  // namespace Ostra
