#include "core/RunTimer.h"

#include "core/EventHelper.h"
#include "core/Persistent.h"
#include "core/PersistentRoot.h"

namespace Ostra {

namespace {

Global<Ref<RunTimer>> instance;

const FrameClock& engineClock() { return World::current().clock; }

}  // namespace

RunTimer& RunTimer::Instance() {
  return persistent(*instance, [] { return GameObject_DonotDestroyOnLoadScript::Instance().object().add<RunTimer>(); });
}

void RunTimer::onCreated() {
  nowTime_ = engineClock().time();
  unscaledTime_ = engineClock().unscaledTime();
}

void RunTimer::onFixedStep() {
  unscaledTime_ = engineClock().unscaledTime();
  EventHelper::Do(OnFixedUpdate);
}

void RunTimer::onFrame() {
  nowTime_ = engineClock().time();
  EventHelper::Do(OnUpdate);

  const float elapsed = nowTime_ - lastSecondMarkTime_;
  if (elapsed < 1) return;
  lastSecondMarkTime_ = nowTime_;
  EventHelper::Do(OnSecondUpdate, elapsed);
}

float RunTimer::DeltaTime() { return engineClock().delta(); }
float RunTimer::UnscaledDeltaTime() { return engineClock().unscaledDelta(); }
float RunTimer::FixedRunTime() { return engineClock().fixedTime(); }
float RunTimer::FixedDeltaTime() { return engineClock().fixedDelta(); }

const MemberTable<RunTimer> kRunTimer = Members<&RunTimer::Instance, &RunTimer::OnUpdate, &RunTimer::OnSecondUpdate,
    &RunTimer::OnFixedUpdate, &RunTimer::NowTime, &RunTimer::UnscaledTime, &RunTimer::IsUpdate, &RunTimer::DeltaTime,
    &RunTimer::UnscaledDeltaTime, &RunTimer::FixedRunTime, &RunTimer::FixedDeltaTime>{};

}  // namespace Ostra
