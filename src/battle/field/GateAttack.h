#pragma once

#include <memory>
#include <vector>

#include "fighters/AttackGateBullet.h"
#include "objects/Routine.h"
#include "world/Random.h"

namespace Ostra {

class CityWallCompleteScript;

namespace GameBattle {

// Catapults open the city: they break the gate, and the front of the wall. Then the camera goes on into the city. The
// player may skip it.
class GateAttack {
public:
  void StartAttackGate();
  void UpdateAttackGate();  // each step
  void SkipAttackGate();

  static void GateBreakOver();  // the way is open: the wall's front lies in ruins

private:
  Routine breakGate();
  Routine throwAtGate(vec3 from, vec3 gate);
  void CreateAttackGateBullet(vec3 from, vec3 target);
  void AttackGateBulletOver();
  vec3 stray();

  std::vector<std::shared_ptr<AttackGateBullet>> bullet_list;  // in flight
  Random random_;                                              // of its own: what isn't seen doesn't change the fight
};

}  // namespace GameBattle

}  // namespace Ostra
