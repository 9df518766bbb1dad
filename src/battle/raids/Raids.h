#pragma once

#include "match/BattleSceneParam.h"

namespace Ostra {

// Starts raids and their replays.
struct Raids {
  static void start();  // call it at start-up; registers functions with which the city starts raids and stores reports

  // Searches for an opponent. First asks whether the player gives up a running shield, and whether they pay if today's
  // free raids are used up. The players are divided into sections by their honour. `direction` 0: searches all sections
  // and prefers similar honour; 1: searches the next higher section; -1: the next lower one.
  static void Search(int32_t direction = 0);
  // Called while the player views an opponent's city; excludes all opponents since the last Search.
  static void SearchAgain(int32_t direction = 0);
  // Called after a search without a result; searches the next higher or lower section.
  static void SearchBeside(int32_t direction);
  // Attacks the attacker of the raid `raidId` in return. Asks the same questions as Search.
  static void Revenge(const std::string& raidId, bool force, int32_t gems);

  static bool IsSurprised();    // whether the surprise attack on the current opponent has succeeded
  static void ShootAtGuards();  // shows arrows that fly at the gate, for a successful surprise attack
  static void Attack();         // ends the preview of the opponent's city and starts the fight

  static void StartPVPByJson(const Json& match, BattleModeType mode);
  static bool CanReplay();  // whether there is a replay of the battle that has just ended
  // `rootName`: id of a raid that is stored on this device. Empty: replays the battle that has just ended.
  static void Replay(const std::string& rootName);
  // Replays a report of the service, which has the keys "exInfo" and "cityInfo".
  static void ReplayReport(const Json& report);
  // Replays an attack on the player's city, which the service has stored.
  static void Watch(const std::string& reportId);
};

}  // namespace Ostra
