#pragma once

#include "PlayerTest.h"

namespace Ostra {

// A player with a tactic and nine strong heroes, five of whom are lined up for attack.
class BattleTest : public PlayerTest {
protected:
  explicit BattleTest(const JsonObject& more = {}, std::function<void(const std::string&)> tell = {});  // that he has

  // By what two battles are compared: who fell in which step, and what was left in the end.
  using Course = std::vector<std::string>;
  static Course courseOf(const std::function<void()>& fight);
};

}  // namespace Ostra
