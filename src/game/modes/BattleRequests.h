#pragma once

#include <string>

namespace Ostra {

// Starts battles whose opponent the server must confirm first.
struct BattleRequests {
  // `id`: a row of the table PlunderStage, or the uuid of a level that was found today.
  static void camp(const std::string& id);
  static void expedition();                 // attacks the next city of today's expedition
  static void duel(int64_t player);         // attacks the player's city for honour
  // A duel that starts from a visit to the city, or for a stage of the world map.
  static void cityBattle(int64_t player, const std::string& mission = {});
};

}  // namespace Ostra
