#pragma once

#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// On a segment of a gate wall: how it breaks.
class GateWallObject : public FighterPart {
public:
  void OnDieEnter() override;
  void OnDieOver() override;

private:
  static Routine removeAfter(Ref<Object> broken, float time);
};

}  // namespace Ostra::GameBattle
