#include "state/GameTimeManager.h"

#include "core/EventHelper.h"
#include "core/Session.h"
#include "rules/Days.h"
#include "world/World.h"

namespace Ostra {

GameTimeManager::GameTimeManager() {
  session().onLoginChanged += Callback<bool>(this, &GameTimeManager::handleOnLoginChanged);
  World::current().at(Stage::Begin) += Callback<>(this, &GameTimeManager::check);
  if (session().isLogin()) handleOnLoginChanged(true);  // this object may be created after the login
}

void GameTimeManager::handleOnLoginChanged(bool isLogin) {
  if (isLogin) lastCheckTime_ = session().serverNow();
}

void GameTimeManager::check() {
  const bool isPaused = World::current().clock.timeScale() == 0;  // then the day begins after the pause, like timers
  const WallTime now = session().serverNow();
  if (isPaused || !session().isLogin() || rules::dayOf(now) == rules::dayOf(lastCheckTime_)) return;
  lastCheckTime_ = now;
  EventHelper::Do(OnNextDay);
}

const MemberTable<GameTimeManager> kGameTimeManager =
    Members<&GameTimeManager::Instance, &GameTimeManager::OnNextDay>{};

}  // namespace Ostra
