#pragma once

#include <functional>
#include <map>
#include <string>

#include "values/Json.h"

namespace Ostra {

class Player;
struct ArenaMode;

// The raid of a match, as the service gives it: to its end.
void fightForCity(const std::function<void()>& step, Json match, int32_t seed);
// One of the arena or the drill, between sides as the service gives them. Gives the stars that the first one won.
int32_t fightForPlace(
    const std::function<void()>& step, const ArenaMode& mode, const Json& own, const Json& his, int32_t seed);

// All whom the service offers to a player: cities to raid, the day's expedition, the arena, the drill. It hears who
// won, so he climbs there as players do.
class Opponents {
public:
  Opponents(Player& player, int32_t seed) : player_(player), seed_(seed) {}
  void day(int32_t level, int32_t heroes);
  void print() const;  // how often he won, by how strong their heroes seemed to be

private:
  // Gives the stars that he won.
  int32_t fight(const std::string& where, const Json& own, const Json& his, const std::function<int32_t()>& battle);
  int32_t fightCity(const std::string& where, const Json& match);
  int32_t fightHeroes(const std::string& where, const ArenaMode& mode, const Json& sides);
  void raid(), goOnExpedition(), enterArena(), drill();

  struct Count {
    int32_t won = 0, tried = 0;
  };
  struct Row {
    Count all, weaker, alike, stronger;
  };
  Player& player_;
  int32_t seed_;
  std::map<std::string, Row> rows_;
};

}  // namespace Ostra
