#include "state/GameTimeManager.h"

#include <limits>

#include "core/EventHelper.h"
#include "core/Session.h"
#include "rules/Days.h"

namespace Ostra {

GameTimeManager::GameTimeManager() {
  session().onLoginChanged += Callback<bool>(this, &GameTimeManager::handleOnLoginChanged);
  if (session().isLogin()) handleOnLoginChanged(true);  // this object may be created after the login
}

void GameTimeManager::handleOnLoginChanged(bool isLogin) {
  if (!isLogin) return CoolTimeManager::Instance().RemoveCoolTimeEvent(timer_);
  if (!timer_) timer_ = std::make_shared<CoolTimeInfo>();
  lastCheckTime_ = session().serverNow();
  timer_->CoolTime = std::numeric_limits<float>::max();
  timer_->IgnoreTimeScale = true;
  timer_->OnTime = Callback<float>(this, &GameTimeManager::handleOnTime);
  CoolTimeManager::Instance().AddCoolTimeEvent(timer_);
}

void GameTimeManager::handleOnTime(float) {
  const WallTime now = session().serverNow();
  if (rules::dayOf(now) == rules::dayOf(lastCheckTime_)) return;
  lastCheckTime_ = now;
  EventHelper::Do(OnNextDay);
}

const MemberTable<GameTimeManager> kGameTimeManager =
    Members<&GameTimeManager::Instance, &GameTimeManager::OnNextDay>{};

}  // namespace Ostra
