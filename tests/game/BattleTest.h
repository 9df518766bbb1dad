#pragma once

#include "PlayerTest.h"

namespace Ostra {

// Tests battles. The player "ann" has a tactic and nine strong heroes, five of them in the attack lineup.
class BattleTest : public PlayerTest {
protected:
  // `more` is merged into the player's city. `tell` gets each line of the service's log.
  explicit BattleTest(const JsonObject& more = {}, std::function<void(const std::string&)> tell = {});

  // A record of a battle, so that a test can compare two battles. It contains each death with its step, the surviving
  // units and the result.
  using Course = std::vector<std::string>;
  static Course courseOf(const std::function<void()>& fight);
};

}  // namespace Ostra
