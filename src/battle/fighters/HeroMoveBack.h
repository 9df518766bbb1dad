#pragma once

#include "objects/Component.h"

namespace Ostra::GameBattle {

// Pushes a unit back before the battle has begun; not used at present. During a battle, use Movement::HitBack.
class HeroMoveBack : public Component {
public:
  float distance = 1;

  void HurtMoveBack() { isMoveBack_ = true; }
  void onFrame() override;

private:
  bool isMoveBack_ = false;
  std::optional<vec3> startPos_;
};

}  // namespace Ostra::GameBattle
