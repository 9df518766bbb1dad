#include "scenes/GameSceneBase.h"

#include "core/EventHelper.h"
#include "core/RunTimer.h"

namespace Ostra::KvLib {

void GameSceneBase::Load() {
  if (isLoad_) return;
  load();
  isLoad_ = true;
  EventHelper::Do(OnLoadFinished, *this);
  RunTimer::Instance().OnUpdate += {this, &GameSceneBase::onUpdate};
  RunTimer::Instance().OnUpdate += {this, &GameSceneBase::onFixedUpdate};
}

void GameSceneBase::Exit() {
  if (!isLoad_) return;
  RunTimer::Instance().OnUpdate -= {this, &GameSceneBase::onUpdate};
  RunTimer::Instance().OnUpdate -= {this, &GameSceneBase::onFixedUpdate};
  isLoad_ = false;
  exit();
}

using enum GameSceneType;
const DescribedEnum<GameSceneAfterAnimEndCameraAnimType> kCameraAnimType =
    Members<GameSceneAfterAnimEndCameraAnimType::None, GameSceneAfterAnimEndCameraAnimType::Normal>{};

const DescribedEnum<GameSceneType> kGameSceneType =
    Members<None, GameStartScene, LoginScene, PlayerScene, InternalScene, MapGridEditScene, PveEditor, ClanScene,
        EditScene, Arena, PerformingScene, PlunderScene, PlunderRecordScene, CityBattleScene, ExpeditionScene,
        DuelBattleScene, PlunderMonsterScene, PveScene, WorldMapStagePveScene, MissionEventStagePveScene,
        ZivozideThreeArmyPveScene, EventStagePevScene, MajiaPveScene, LegionBattleScene, GuideBattleScene>{};

const Described<GameSceneBase> kGameSceneBase = {};

}  // namespace Ostra::KvLib
