#pragma once

#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// Shows how a segment of a gate wall collapses.
class GateWallObject : public FighterPart {
public:
  void OnDieEnter() override;
  void OnDieOver() override;

private:
  static Routine removeAfter(Ref<Object> broken, float time);
};

}  // namespace Ostra::GameBattle
