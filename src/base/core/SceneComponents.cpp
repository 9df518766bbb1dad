#include "core/SceneComponents.h"

#include "app/Application.h"
#include "app/Input.h"
#include "core/EventHelper.h"

namespace Ostra {

void Delay::onStart() {
  object().setActive(false);
  callLater("show", delayTime);
}

void DelayDestory::onStart() { start(destroyLater()); }

Routine DelayDestory::destroyLater() {
  co_await seconds(DelayTime);
  Object& own = object();
  own.setActive(false);
  destroy(Ref<Object>(own));
}

void DelayHideObj::onStart() { start(switchLater()); }

Routine DelayHideObj::switchLater() {
  co_await seconds(DelayTime);
  object().setActive(isShow);
}

void GameObjectEventListener::onDestroyed() { EventHelper::Do(OnGameObjectDestroy, Ref<Object>(object())); }

void TimeScaleScript::onFrame() {
  const auto& held = service<Input>().held;
  if (!held.contains(Key::LeftShift)) return;
  if (held.contains(Key::Escape)) service<Application>().quit();

  for (int digit = 9; digit >= 0; --digit) {
    if (!held.contains(static_cast<Key>(static_cast<int>(Key::Keypad0) + digit))) continue;
    const auto scale = static_cast<float>(digit);
    return World::current().clock.setTimeScale(held.contains(Key::KeypadPeriod) ? scale / 10 : scale);
  }
}

const Described<Delay> kDelay = {{"delayTime", &Delay::delayTime}, {"show", &Delay::show}};
const Described<DelayDestory> kDelayDestory = {{"DelayTime", &DelayDestory::DelayTime}};
const Described<DelayHideObj> kDelayHideObj = {
    {"DelayTime", &DelayHideObj::DelayTime},
    {"isShow", &DelayHideObj::isShow},
};
const Described<GameObjectEventListener> kGameObjectEventListener = {};
const Described<TimeScaleScript> kTimeScaleScript = {};

}  // namespace Ostra
