#pragma once

#include <vector>

#include "core/Singletons.h"
#include "tables/TimeHelper.h"
#include "values/Callback.h"

namespace Ostra {

class RealTimerListener {
public:
  virtual void RealTimerUpdate(TimeSpan delta) = 0;

protected:
  ~RealTimerListener() = default;
};

// Reports the real time that has passed, about once per second, independent of the game's clocks.
class RealTimer : public Singleton<RealTimer>, public CallbackReceiver {
public:
  RealTimer();

  // A listener is called at once with a duration of 0. It must remove itself before it is destroyed.
  void AddListener(RealTimerListener* listener);
  void RemoveListener(RealTimerListener* listener);

private:
  void handleOnUpdate();

  WallTime preUpdate_;
  std::vector<RealTimerListener*> listeners_;
};

}  // namespace Ostra
