#pragma once

#include "scenes/GameSceneBase.h"

namespace Ostra {

enum class BattleStage : int32_t { OutCastle, Castle };
enum class BattleType : int32_t { None, PVP, PVE };

// What is played in the present scene.
struct SceneKind {
  static KvLib::GameSceneType scene_status();
  static bool IsBattleScene();
  static BattleStage CurBattleStage();
  static BattleType CurBattleType();
  static bool IsStageOfHeroes();  // nothing is besieged there
  static bool IsPlunderScene();
  static bool IsCityScene();  // one in which buildings are placed: the city and its editors
};

}  // namespace Ostra
