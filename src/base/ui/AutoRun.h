#pragma once

#include "objects/Component.h"

namespace Ostra {

// Base of components with an animation or a timer, which runs automatically at a selectable moment, or when Play() is
// called. A copy of the component has the same settings, but isn't running and has no listeners.
class AutoPlay : public Component {
public:
  enum class PlayMoment : int32_t { None, OnAwake, OnEnable, OnStart };

  PlayMoment m_playMoment = PlayMoment::None;

  AutoPlay() = default;
  AutoPlay(const AutoPlay&) = delete;

  void onCreated() override;
  void onEnabled() override;
  void onStart() override;

  virtual void Play() {}
};

// A timer that runs once, in a loop or back and forth.
class AutoRun : public AutoPlay {
public:
  enum class Style : int32_t { Once, Loop, PingPong };

  Style m_style = Style::Once;
  bool m_reverse = false;  // plays from the end to the start
  bool m_ignoreTimeScale = false;
  float m_delay = 0;  // seconds before each repetition starts
  float m_duration = 1;

  void Play() override;
  virtual void Stop();
  virtual void Pause() { isRunning_ = false; }
  virtual void Resume() { isRunning_ = true; }
  virtual void PlayEnd();
  void SetReverse(bool reverse) { m_reverse = reverse; }

  void onFrame() override;

protected:
  virtual void OnPlayStart() {}
  virtual void OnPlayEnd() {}
  virtual void OnUpdate() {}  // called each frame, also while the timer waits for m_delay
  bool IsInverse() const { return m_reverse != isBackward_; }

  float time_ = 0;  // seconds since the start of this repetition, including the delay
  bool isPlaying_ = false;
  bool isRunning_ = false;
  bool isBackward_ = false;
};

// A timer that calls one function after its delay and another one at its end.
class AutoExecute : public AutoRun {
public:
  Callback<> startAction_, finishAction_;

  using AutoRun::Play;
  void Play(Callback<> onStart, Callback<> onFinish);

protected:
  void OnPlayStart() override { startAction_(); }
  void OnPlayEnd() override { finishAction_(); }
};

// A timer that destroys its object at its end.
class AutoDestroy : public AutoRun {
protected:
  void OnPlayEnd() override { destroy(object()); }
};

// Hides its object `DeltaTimeTime` seconds after it was shown. The name is misleading: the component never shows the
// object.
class AutoEnableGameObject : public Component {
public:
  float DeltaTimeTime = 3;

  void onEnabled() override { StartTime = 0; }
  void onFrame() override;

private:
  float StartTime = 0;
};

}  // namespace Ostra
