#pragma once

#include "core/Singletons.h"
#include "world/Event.h"
#include "world/FrameClock.h"

namespace Ostra {

// Reports the start of a new day while the player is logged in. Days start at midnight in UTC+8, by the server's clock.
// The report comes before the input of the frame, so that a tap right after midnight counts for the new day.
class GameTimeManager : public Singleton<GameTimeManager>, public CallbackReceiver {
public:
  GameTimeManager();

  Event<> OnNextDay;

private:
  void handleOnLoginChanged(bool isLogin);
  void check();

  WallTime lastCheckTime_;
};

}  // namespace Ostra
