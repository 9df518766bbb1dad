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

// Tells how much time really passed, about once a second, whatever the game's clocks do.
class RealTimer : public Singleton<RealTimer>, public Bindable {
public:
  RealTimer();

  // Who listens takes itself off before it goes. It hears a span of 0 at once.
  void AddListener(RealTimerListener* listener);
  void RemoveListener(RealTimerListener* listener);

private:
  void handleOnUpdate();

  WallTime preUpdate_;
  std::vector<RealTimerListener*> listeners_;
};

}  // namespace Ostra
