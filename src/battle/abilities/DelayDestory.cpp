#include "abilities/DelayDestory.h"

#include "assets/PoolManager.h"

namespace Ostra::GameLib::KvUnit {

// If the object returns to the pool earlier, the routine ends with it. The next use of the object can then start a new
// delay.
void DelayDestory::Run(float time) {
  if (object().activeInTree() && !going_) going_ = start(goBack(time));
}

Routine DelayDestory::goBack(float time) {
  co_await seconds(time);
  PoolInstantiater::UnSpawn(true, object());
}

const Described<DelayDestory> kDelayDestory = {};

}  // namespace Ostra::GameLib::KvUnit
