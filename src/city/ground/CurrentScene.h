#pragma once

#include "scenes/GameSceneBase.h"

namespace Ostra {

enum class BattleStage : int32_t { OutCastle, Castle };  // OutCastle: the field of the arena and of the drill
enum class BattleType : int32_t { None, PVP, PVE };

// Tells which kind of scene is loaded, such as a raid, a stage or the city.
struct CurrentScene {
  static KvLib::GameSceneType scene_status();
  static bool IsBattleScene();
  static BattleStage CurBattleStage();
  static BattleType CurBattleType();
  static bool IsStageOfHeroes();  // a PVE stage with a battle between heroes instead of an attack on a city
  static bool IsPlunderScene();   // a raid on a player or a camp, in which the attacker takes loot
  static bool IsCityScene();      // a city outside battles, or the editor of layouts or stages
};

}  // namespace Ostra
