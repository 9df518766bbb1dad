#pragma once

#include "scenes/GameSceneBase.h"

namespace Ostra {

enum class BattleStage : int32_t { OutCastle, Castle };  // OutCastle: a battle in the open, without a city
enum class BattleType : int32_t { None, PVP, PVE };

// Tells which kind of scene is loaded, such as a raid, a stage or the city.
struct CurrentScene {
  static KvLib::GameSceneType scene_status();
  static bool IsBattleScene();
  static BattleStage CurBattleStage();
  static BattleType CurBattleType();
  static bool IsStageOfHeroes();  // a PVE stage without a siege, in which only heroes fight
  static bool IsPlunderScene();   // a raid, in which the attacker takes loot
  static bool IsCityScene();      // buildings can be placed: the city and its editors
};

}  // namespace Ostra
