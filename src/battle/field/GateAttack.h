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
// skip it.
class GateAttack {
public:
  void StartAttackGate();
  void UpdateAttackGate();  // call it in each step
  void SkipAttackGate();

  static void GateBreakOver();  // ends the attack: the front of the wall is in ruins, and units can pass

private:
  Routine breakGate();
  Routine throwAtGate(vec3 from, vec3 gate);
  void CreateAttackGateBullet(vec3 from, vec3 target);
  void AttackGateBulletOver();
  vec3 stray();

  std::vector<std::shared_ptr<AttackGateBullet>> bullet_list;  // in flight
  Random random_;  // separate, because stones that are only visual mustn't change the random numbers of the fight
};

}  // namespace GameBattle

}  // namespace Ostra
