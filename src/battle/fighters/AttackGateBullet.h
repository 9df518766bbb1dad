#pragma once

#include <memory>

#include "abilities/Mover.h"

namespace Ostra::GameBattle {

// A stone that a catapult throws at the gate. It flies by itself, and bursts where it hits.
class AttackGateBullet : public std::enable_shared_from_this<AttackGateBullet> {
public:
  float height = 15, speed = 20;  // of its arc, and a second

  void SetBulletInfo(const std::string& name, vec3 start, vec3 target, Ref<Object> parent);
  void Update();    // each step
  void StopMove();  // it is taken away, and nothing bursts
  bool isFlying() const { return bool(bullet_); }

private:
  void RunMover_MoveEndEvent();
  void remove();

  Ref<GameLib::KvUnit::Unit> bullet_;
  std::shared_ptr<GameLib::KvUnit::ParabolaMover> flight_;
};

}  // namespace Ostra::GameBattle
