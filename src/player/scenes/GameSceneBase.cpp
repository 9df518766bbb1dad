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
const DescribedEnum<GameSceneType> kGameSceneType = {
    {"None", None},
    {"GameStartScene", GameStartScene},
    {"LoginScene", LoginScene},
    {"PlayerScene", PlayerScene},
    {"InternalScene", InternalScene},
    {"MapGridEditScene", MapGridEditScene},
    {"PveEditor", PveEditor},
    {"ClanScene", ClanScene},
    {"EditScene", EditScene},
    {"Arena", Arena},
    {"PerformingScene", PerformingScene},
    {"PlunderScene", PlunderScene},
    {"PlunderRecordScene", PlunderRecordScene},
    {"CityBattleScene", CityBattleScene},
    {"ExpeditionScene", ExpeditionScene},
    {"DuelBattleScene", DuelBattleScene},
    {"PlunderMonsterScene", PlunderMonsterScene},
    {"PveScene", PveScene},
    {"WorldMapStagePveScene", WorldMapStagePveScene},
    {"MissionEventStagePveScene", MissionEventStagePveScene},
    {"ZivozideThreeArmyPveScene", ZivozideThreeArmyPveScene},
    {"EventStagePevScene", EventStagePevScene},
    {"MajiaPveScene", MajiaPveScene},
    {"LegionBattleScene", LegionBattleScene},
    {"GuideBattleScene", GuideBattleScene},
};

const Described<GameSceneBase> kGameSceneBase = {};

}  // namespace Ostra::KvLib
