#pragma once

#include "objects/Component.h"

namespace Ostra::GameBattle {

// Pushes a model back a little, where nobody fights yet: in a fight Legs::HitBack does.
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
