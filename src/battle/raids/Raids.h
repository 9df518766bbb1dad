#pragma once

#include "match/BattleSceneParam.h"

namespace Ostra {

// The ways into a raid, and into its replay.
struct Raids {
  static void start();  // with the client: the city knows them from then on

  // For an opponent, an equal one or of the next honour section up (1) or down (-1). Whoever was met isn't met again.
  static void Search(int32_t direction = 0);
  static void SearchAgain(int32_t direction = 0);  // from a raid: this opponent was met
  static void Revenge(const std::string& raidId, bool force, int32_t gems);

  static bool IsSurprised();  // the opponent whom he looks at now
  static void Attack();       // him; in a replay, too

  static void StartPVPByJson(const Json& match, BattleModeType mode);
  static bool CanReplay();  // the present battle, when it is over
  static void Replay(const std::string& rootName);  // from the device; empty: the battle that has just been fought
  static void ReplayReport(const Json& report);     // from the service: "exInfo", "cityInfo"
  static void Watch(const std::string& reportId);   // an attack on the own city, which the service keeps
};

}  // namespace Ostra
