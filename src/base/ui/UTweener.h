#pragma once

#include <memory>
#include <vector>

#include "canvas/Image.h"
#include "canvas/TemplateBoundEvent.h"
#include "drawing/Renderer.h"
#include "ui/AutoRun.h"

namespace Ostra {

// Base of components that animate a value. See the classes below.
class UTweener : public AutoRun {
public:
  Curve curve;                      // easing curve; empty: linear
  TemplateBoundEvent<> onFinished;  // raised at the end, unless the animation repeats

  void Play() override { Play(false); }
  virtual void Play(bool reset);
  virtual void ResetToBeginning() {}
  virtual void ResetToEnd() {}

  float GetTime() const { return time_; }
  void SetTime(float time) { time_ = time; }
  bool GetBackward() const { return isBackward_; }
  void SetBackward(bool backward) { isBackward_ = backward; }
  // Shows the state at a progress from 0 to 1, without playing the animation.
  void Sample(float part) { OnUpdate(curve.keys.empty() ? part : curve.at(part)); }

  using Tweeners = std::vector<Ref<UTweener>>;
  static Ref<UTweener> MaxTweener(const Tweeners& tweeners);  // the tweener that ends last, including its delay
  static void PlayTweener(const Tweeners& tweeners, bool resetToBeginning);
  static void StopTweener(const Tweeners& tweeners, bool resetToEnd);

protected:
  virtual void OnUpdate(float percent) {}
  void OnUpdate() final;
  void OnPlayEnd() override;
};

// Animates a value, such as a position, between `from` and `to`.
template <class Value>
class UTweenBetween : public UTweener {
public:
  Value from, to;

  void Play() override;
  using UTweener::Play;
  void ResetToBeginning() override { set(from); }
  void ResetToEnd() override { set(to); }
  void onCreated() override;

protected:
  struct AutoResets {
    // `onPlay`: Play() calls ResetToBeginning(). `onPlayStart`: ResetToBeginning() is called after the delay.
    bool onPlay, onPlayStart;
    // Adds a listener to UTweener::onFinished that calls ResetToEnd(). Assigning a callback to onFinished removes it.
    bool onFinished;
  };
  UTweenBetween(Value both, AutoResets resets) : from(both), to(both), autoResets_(resets) {}

  virtual void findTarget() {}  // if no target is set, uses the tweener's own object
  virtual void set(Value value) = 0;
  void OnUpdate(float percent) override;
  void OnPlayStart() override;

private:
  const AutoResets autoResets_;
};

class UTweenAlpha : public UTweenBetween<float> {
public:
  std::vector<Ref<Graphic>> m_graphics;
  std::vector<Ref<SpriteRenderer>> m_sprites;

  UTweenAlpha() : UTweenBetween(1, {.onPlay = true, .onPlayStart = false, .onFinished = true}) {}
  virtual void SetAlpha(float alpha);
  float GetAlpha() const { return alpha_; }

protected:
  void findTarget() override;
  void set(float alpha) override { SetAlpha(alpha); }

private:
  float alpha_ = 0;
};

// Animates the visible fraction of an image.
class UTweenImage : public UTweenBetween<float> {
public:
  Ref<Image> image;

  UTweenImage() : UTweenBetween(1, {.onPlay = false, .onPlayStart = true, .onFinished = true}) {}
  virtual void SetValue(float value);

protected:
  void findTarget() override;
  void set(float value) override { SetValue(value); }
};

// Animates the width or height of a rectangle.
class UTweenWidthOrHeight : public UTweenBetween<float> {
public:
  Ref<RectTransform> m_transform;

protected:
  explicit UTweenWidthOrHeight(Axis side)
      : UTweenBetween(0, {.onPlay = false, .onPlayStart = true, .onFinished = false}), side_(side) {}
  void findTarget() override;
  void set(float length) override;

private:
  const Axis side_;
};

class UTweenHight : public UTweenWidthOrHeight {
public:
  UTweenHight() : UTweenWidthOrHeight(Axis::Vertical) {}
  void SetHight(float hight) { set(hight); }
};

class UTweenWidth : public UTweenWidthOrHeight {
public:
  UTweenWidth() : UTweenWidthOrHeight(Axis::Horizontal) {}
  void SetWidth(float width) { set(width); }
};

// Base of animations of position, rotation and scale.
class UTweenTransform : public UTweenBetween<vec3> {
public:
  Ref<Object> m_transform;

protected:
  using UTweenBetween::UTweenBetween;
  void findTarget() override;
};

class UTweenPosition : public UTweenTransform {
public:
  bool m_local = false;

  UTweenPosition() : UTweenTransform(vec3(0), {.onPlay = true, .onPlayStart = true, .onFinished = true}) {}
  virtual void SetPosition(vec3 position);
  void ResetToBeginning() override { SetPosition(m_reverse ? to : from); }
  void ResetToEnd() override { SetPosition(m_reverse ? from : to); }

protected:
  void set(vec3 position) override { SetPosition(position); }
};

class UTweenRotation : public UTweenTransform {
public:
  bool m_local = false;

  UTweenRotation() : UTweenTransform(vec3(0), {.onPlay = true, .onPlayStart = false, .onFinished = true}) {}
  virtual void SetRotation(vec3 euler);

protected:
  void set(vec3 euler) override { SetRotation(euler); }
  void OnPlayEnd() override;
};

class UTweenScale : public UTweenTransform {
public:
  UTweenScale() : UTweenTransform(vec3(0), {.onPlay = true, .onPlayStart = false, .onFinished = true}) {}
  virtual void SetScale(vec3 scale);

protected:
  void set(vec3 scale) override { SetScale(scale); }
};

// Synchronises other tweeners with its own timer.
class UTweenGroup : public UTweener {
public:
  Tweeners TweenrList;

  void ClearAll() { TweenrList.clear(); }
  void AddTweener(Ref<UTweener> tween) { TweenrList.push_back(tween); }
  void Remove(Ref<UTweener> tween);

  void onCreated() override;

protected:
  void OnUpdate(float percent) override;
};

}  // namespace Ostra
