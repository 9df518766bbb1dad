#pragma once

#include <memory>

#include "abilities/Mover.h"

namespace Ostra::GameBattle {

// A stone that a catapult throws at the gate. It explodes on impact. The scene doesn't update it: call Update in each
// step.
class AttackGateBullet : public std::enable_shared_from_this<AttackGateBullet> {
public:
  float height = 15, speed = 20;  // height: height of the arc in cells; speed: cells per second

  void SetBulletInfo(const std::string& name, vec3 start, vec3 target, Ref<Object> parent);
  void Update();
  void StopMove();  // removes the stone without an explosion
  bool isFlying() const { return bool(bullet_); }

private:
  void RunMover_MoveEndEvent();
  void remove();

  Ref<GameLib::KvUnit::Unit> bullet_;
  std::shared_ptr<GameLib::KvUnit::ParabolaMover> flight_;
};

}  // namespace Ostra::GameBattle
