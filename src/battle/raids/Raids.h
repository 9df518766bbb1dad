#pragma once

#include "match/BattleSceneParam.h"

namespace Ostra {

// Starts raids and their replays.
struct Raids {
  static void start();  // call it at start-up; registers the functions that the city calls

  // Searches for an opponent. `direction` 0: in the player's honour section; 1 or -1: in the next higher or lower one.
  static void Search(int32_t direction = 0);
  static void SearchAgain(int32_t direction = 0);  // during a raid; excludes all opponents since the last Search
  static void SearchBeside(int32_t direction);     // searches in the next section, after a search without a result
  static void Revenge(const std::string& raidId, bool force, int32_t gems);

  static bool IsSurprised();  // whether the surprise attack on the current opponent succeeded
  static void Attack();       // starts the battle or the replay that is open

  static void StartPVPByJson(const Json& match, BattleModeType mode);
  static bool CanReplay();  // whether the battle that has just ended can be replayed
  // `rootName`: a raid on this device; empty: the battle that has just ended.
  static void Replay(const std::string& rootName);
  static void ReplayReport(const Json& report);    // a report of the service, with the keys "exInfo" and "cityInfo"
  static void Watch(const std::string& reportId);  // an attack on the player's city; the service stores the replay
};

}  // namespace Ostra
