#pragma once

#include "PlayerTest.h"

namespace Ostra {

// A player with a tactic, and five strong heroes who are lined up for attack.
class BattleTest : public PlayerTest {
protected:
  explicit BattleTest(const JsonObject& more = {});  // that he has
  static vec2 freeGround();                          // a pixel of the ground on which heroes may come
};

}  // namespace Ostra
