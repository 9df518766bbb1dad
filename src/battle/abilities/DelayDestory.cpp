#include "abilities/DelayDestory.h"

#include "assets/PoolManager.h"

namespace Ostra::GameLib::KvUnit {

// The routine ends with an object that went back earlier: the next one to show it begins anew.
void DelayDestory::Run(float time) {
  if (object().activeInTree() && !going_) going_ = start(goBack(time));
}

Routine DelayDestory::goBack(float time) {
  co_await seconds(time);
  PoolInstantiater::UnSpawn(true, object());
}

const Described<DelayDestory> kDelayDestory = {};

}  // namespace Ostra::GameLib::KvUnit
