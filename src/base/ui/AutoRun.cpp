#include "ui/AutoRun.h"

#include "world/World.h"

namespace Ostra {

void AutoPlay::onCreated() {
  if (m_playMoment == PlayMoment::OnAwake) Play();
}

void AutoPlay::onEnabled() {
  if (m_playMoment == PlayMoment::OnEnable) Play();
}

void AutoPlay::onStart() {
  if (m_playMoment == PlayMoment::OnStart) Play();
}

void AutoRun::Play() {
  time_ = 0;
  isPlaying_ = false;
  isRunning_ = true;
  isBackward_ = false;
  setEnabled(true);
  if (m_delay >= 0.00001f) return;
  isPlaying_ = true;
  OnPlayStart();
}

void AutoRun::Stop() {
  isPlaying_ = false;
  isRunning_ = false;
  // A component that plays whenever its object is activated must stay enabled. Otherwise onEnabled wouldn't be called.
  if (m_playMoment != PlayMoment::OnEnable) setEnabled(false);
}

void AutoRun::PlayEnd() {
  OnPlayEnd();
  Stop();
}

void AutoRun::onFrame() {
  if (!isRunning_) return;
  const FrameClock& clock = World::current().clock;
  time_ += m_ignoreTimeScale ? clock.unscaledDelta() : clock.delta();
  if (!isPlaying_ && time_ >= m_delay) {
    isPlaying_ = true;
    OnPlayStart();
  }
  OnUpdate();
  if (time_ < m_delay + m_duration) return;
  if (m_style == Style::Once) return PlayEnd();
  time_ = 0;
  if (m_style == Style::PingPong) isBackward_ = !isBackward_;
}

void AutoExecute::Play(Callback<> onStart, Callback<> onFinish) {
  startAction_ = std::move(onStart);
  finishAction_ = std::move(onFinish);
  AutoRun::Play();
}

void AutoEnableGameObject::onFrame() {
  StartTime += World::current().clock.delta();
  if (StartTime > DeltaTimeTime) object().setActive(false);
}

const EnumTable<AutoPlay::PlayMoment> kPlayMoments = Members<AutoPlay::PlayMoment::None, AutoPlay::PlayMoment::OnAwake,
    AutoPlay::PlayMoment::OnEnable, AutoPlay::PlayMoment::OnStart>{};

const MemberTable<AutoPlay> kAutoPlay = Members<&AutoPlay::m_playMoment, &AutoPlay::Play>{};

const EnumTable<AutoRun::Style> kStyles =
    Members<AutoRun::Style::Once, AutoRun::Style::Loop, AutoRun::Style::PingPong>{};

const MemberTable<AutoRun, AutoPlay> kAutoRun = Members<&AutoRun::m_style, &AutoRun::m_reverse,
    &AutoRun::m_ignoreTimeScale, &AutoRun::m_delay, &AutoRun::m_duration, &AutoRun::Stop, &AutoRun::Pause,
    &AutoRun::Resume, &AutoRun::PlayEnd, &AutoRun::SetReverse>{};

const MemberTable<AutoExecute, AutoRun> kAutoExecute = {};
const MemberTable<AutoDestroy, AutoRun> kAutoDestroy = {};
const MemberTable<AutoEnableGameObject> kAutoEnableGameObject = Members<&AutoEnableGameObject::DeltaTimeTime>{};

}  // namespace Ostra
