#include "abilities/DelayDestory.h"

#include "assets/PoolManager.h"

namespace Ostra::GameLib::KvUnit {

// If the object returns to the pool earlier, the running delay is cancelled, and the next use of the object can start a
// new delay.
void DelayDestory::Run(float time) {
  if (object().activeInTree() && !returning_) returning_ = start(returnToPool(time));
}

Routine DelayDestory::returnToPool(float time) {
  co_await seconds(time);
  PoolInstantiater::UnSpawn(true, object());
}

const MemberTable<DelayDestory> kDelayDestory = {};

}  // namespace Ostra::GameLib::KvUnit
