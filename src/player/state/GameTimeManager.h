#pragma once

#include <memory>

#include "core/CoolTimeManager.h"
#include "core/Singletons.h"
#include "world/Event.h"
#include "world/FrameClock.h"

namespace Ostra {

// Reports the start of a new day while the player is logged in. Days start at midnight in UTC+8, by the server's clock.
class GameTimeManager : public Singleton<GameTimeManager>, public CallbackReceiver {
public:
  GameTimeManager();

  Event<> OnNextDay;

private:
  void handleOnLoginChanged(bool isLogin);
  void handleOnTime(float);

  WallTime lastCheckTime_;
  std::shared_ptr<CoolTimeInfo> timer_;
};

}  // namespace Ostra
