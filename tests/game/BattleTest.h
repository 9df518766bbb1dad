#pragma once

#include "PlayerTest.h"

namespace Ostra {

// Logs in a player with a tactic and nine strong heroes. Five of the heroes are in the attack lineup.
class BattleTest : public PlayerTest {
protected:
  // `more` is merged into the player's city. `tell` gets the service's log line for each request.
  explicit BattleTest(const JsonObject& more = {}, std::function<void(const std::string&)> tell = {});

  // The course of a battle, for comparing two battles: each death with its step, then the surviving units and the
  // result.
  using Course = std::vector<std::string>;
  static Course courseOf(const std::function<void()>& fight);
};

}  // namespace Ostra
