#pragma once

#include <string>

namespace Ostra {

// Starts battles against camps and other cities. The server must allow them first, except for levels that were found
// today. `expedition` and `duel` first ask whether the player gives up a running shield.
struct BattleRequests {
  // Attacks a camp outside the city, or a level that was found there today. `id` is a row of the table PlunderStage, or
  // the uuid of the found level.
  static void camp(const std::string& id);
  static void openCamp(const std::string& id);  // opens the battle without a request
  static void expedition();                     // attacks the next city of today's expedition
  static void duel(int64_t player);             // attacks another player's city for honour
  // Like `duel`, but starts from a visit to the city, and asks nothing. `mission`: the mission of the world map for
  // which the player visits it; empty: none.
  static void cityBattle(int64_t player, const std::string& mission = {});
};

}  // namespace Ostra
