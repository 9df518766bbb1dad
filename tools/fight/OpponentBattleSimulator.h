#pragma once

#include <functional>
#include <map>
#include <string>

#include "values/Json.h"

namespace Ostra {

class HeadlessClient;
struct ArenaModeConfig;

// Plays a raid to its end. `match`: the data of the raid, as the service sends it.
void playRaid(const std::function<void()>& step, Json match, int32_t seed);
// Plays a battle of the arena or the drill to its end. Returns the stars of the side `own`; 0: it lost. Both sides come
// from the service.
int32_t playArenaBattle(const std::function<void()>& step, const ArenaModeConfig& mode, const Json& own,
    const Json& opponent, int32_t seed);

// Battles against opponents that the service offers to a player: cities to raid, the day's expedition, the arena and
// the drill. The results of arena and drill are sent to the service, so that the player's rank rises as usual.
class OpponentBattleSimulator {
public:
  OpponentBattleSimulator(HeadlessClient& client, int32_t seed) : client_(client), seed_(seed) {}
  // Plays the battles of one day: up to five of each kind that is unlocked. `level` is the level of the city and its
  // heroes, `heroes` the number of heroes.
  void playDay(int32_t level, int32_t heroes);
  void print() const;  // prints how often the player won, by the combat power of the opponents

private:
  // Runs `battle` and counts its result in the statistics for `where`. Returns the stars that the player won.
  int32_t fight(
      const std::string& where, const Json& own, const Json& opponent, const std::function<int32_t()>& battle);
  int32_t fightCity(const std::string& where, const Json& match);
  int32_t fightHeroes(const std::string& where, const ArenaModeConfig& mode, const Json& sides);
  void raid(), goOnExpedition(), enterArena(), drill();

  struct WinCount {
    int32_t won = 0, fought = 0;
  };
  struct ResultsByStrength {
    WinCount all, weaker, alike, stronger;
  };
  HeadlessClient& client_;
  int32_t seed_;
  std::map<std::string, ResultsByStrength> rows_;
};

}  // namespace Ostra
