#pragma once

#include "PlayerTest.h"

namespace Ostra {

// A player with a tactic and nine strong heroes, five of whom are lined up for attack.
class BattleTest : public PlayerTest {
protected:
  explicit BattleTest(const JsonObject& more = {}, std::function<void(const std::string&)> tell = {});  // that he has
  static vec2 freeGround();  // a pixel of the ground on which heroes may come
};

}  // namespace Ostra
