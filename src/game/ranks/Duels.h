#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

// Attacks on other players' cities that bring honour but no loot.
struct Duels {
  static int32_t triesLeft();  // duels that the player can still fight today; 0: none, or duels aren't unlocked yet
  static int32_t honour();     // honour for a victory with three stars
  // Attacks an opponent from the list RankKind::Rival. If the town hall was upgraded since the list was requested,
  // requests a new list instead.
  static void challenge(int64_t player);

  // Visits a city. `from` is the id of the screen that opens again when the player returns home.
  static void visit(int64_t player, const std::string& from);
  // Visits a city for a mission of the world map. When the player returns home, the map opens at this mission. So far,
  // no screen calls this function.
  static void visitFor(const std::string& mission, int64_t player);
  static int64_t host();    // id of the last visited player; 0: none
  static bool canAttack();  // true: the player may attack the visited city
  static void attack();
};

}  // namespace Ostra
