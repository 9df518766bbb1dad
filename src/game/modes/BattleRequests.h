#pragma once

#include <string>

namespace Ostra {

// Battles whose opponent the service has to grant first.
struct BattleRequests {
  static void camp(const std::string& id);  // a row of PlunderStage, or the number of a find
  static void expedition();                 // to the next of today's cities
  static void duel(int64_t player);         // for honour
  static void cityBattle(int64_t player, const std::string& mission = {});  // the same, from his city; for a mission
};

}  // namespace Ostra
