#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

// Fights for other players' cities that take nothing from them and bring honour.
struct Duels {
  static int32_t triesLeft();  // today; 0 until the player has come far enough for duels
  static int32_t honour();     // for three stars
  static void challenge(int64_t player);

  // He may look at a city first, and attack it from there. At home he finds the screen again `from` which he came.
  static void visit(int64_t player, const std::string& from);
  static void visitFor(const std::string& mission, int64_t player);  // then he comes back to it, on the map of the world
  static bool canAttack();  // the city where he is
  static void attack();
};

}  // namespace Ostra
