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

const EnumTable<GameSceneAfterAnimEndCameraAnimType> kCameraAnimType =
    Members<GameSceneAfterAnimEndCameraAnimType::None, GameSceneAfterAnimEndCameraAnimType::Normal>{};

const MemberTable<GameSceneBase> kGameSceneBase = {};

}  // namespace Ostra::KvLib
