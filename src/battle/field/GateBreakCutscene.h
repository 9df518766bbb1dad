#pragma once

#include <memory>
#include <vector>

#include "fighters/AttackGateBullet.h"
#include "objects/Routine.h"
#include "world/Random.h"

namespace Ostra {

class CityWallCompleteScript;

namespace GameBattle {

// Shows how catapults destroy the gate and the front of the wall. Then the camera moves into the city. The player can
// skip the cutscene.
class GateBreakCutscene {
public:
  void StartAttackGate();
  void UpdateAttackGate();  // call it in each battle step
  void SkipAttackGate();

  static void GateBreakOver();  // shows the front of the wall in ruins, so that units can pass

private:
  Routine breakGate();
  Routine throwAtGate(vec3 from, vec3 gate);
  void CreateAttackGateBullet(vec3 from, vec3 target);
  void AttackGateBulletOver();
  vec3 randomOffset();

  std::vector<std::shared_ptr<AttackGateBullet>> bullet_list;  // stones that are flying
  Random random_;  // a separate generator, because purely visual stones mustn't change the random numbers of the fight
};

}  // namespace GameBattle

}  // namespace Ostra
