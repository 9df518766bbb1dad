#pragma once

#include "objects/Component.h"

namespace Ostra {

// Something that plays, by itself at a chosen moment or when told. A copy has the same settings, but neither the state
// of a run nor those who listen.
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

// A clock that runs once, in circles, or to and fro. While it stands still it costs no frame.
class AutoRun : public AutoPlay {
public:
  enum class Style : int32_t { Once, Loop, PingPong };

  Style m_style = Style::Once;
  bool m_reverse = false;  // from the end to the beginning
  bool m_ignoreTimeScale = false;
  float m_delay = 0;  // before each round, too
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
  virtual void OnUpdate() {}  // each frame, during the delay too
  bool IsInverse() const { return m_reverse != isBackward_; }

  float time_ = 0;  // since this round began, its delay included
  bool isPlaying_ = false;
  bool isRunning_ = false;
  bool isBackward_ = false;
};

// Calls back when the delay is over and when the run ends.
class AutoExecute : public AutoRun {
public:
  Callback<> startAction_, finishAction_;

  using AutoRun::Play;
  void Play(Callback<> onStart, Callback<> onFinish);

protected:
  void OnPlayStart() override { startAction_(); }
  void OnPlayEnd() override { finishAction_(); }
};

// Destroys its object when the run ends.
class AutoDestroy : public AutoRun {
protected:
  void OnPlayEnd() override { destroy(object()); }
};

// Hides its object so many seconds after it was shown.
class AutoEnableGameObject : public Component {
public:
  float DeltaTimeTime = 3;

  void onEnabled() override { StartTime = 0; }
  void onFrame() override;

private:
  float StartTime = 0;
};

}  // namespace Ostra
