#pragma once

#include "canvas/PointerEvent.h"
#include "canvas/TemplateBoundEvent.h"
#include "objects/RectTransform.h"

namespace Ostra {

// Base of scroll bars and sliders. The player drags their handle along an area.
class SliderBase : public Component, public PointerDownHandler, public DragHandler {
public:
  enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

  Direction direction = Direction::LeftToRight;
  Ref<RectTransform> handleRect;  // its parent is the area in which it moves
  TemplateBoundEvent<float> onValueChanged;

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

protected:
  SliderBase() = default;
  // Moves the centre of the handle to this position, as a fraction of the area in which it moves.
  virtual void moveHandle(float middle) = 0;
  virtual float handleMiddle() const = 0;
  // Stretches a rectangle over a part of its parent, along the slider's direction. `from` and `to` are fractions of the
  // parent's length.
  void stretch(Ref<RectTransform> rect, float from, float to) const;

private:
  std::optional<float> positionOf(vec2 pixel) const;
  // Distance from the handle's centre to the pointer, as a fraction of the area in which the handle moves.
  float grabbedAt_ = 0;
};

// Shows and sets which part of a longer content is visible.
class ScrollBar : public SliderBase {
public:
  bool hidesWhenFull = false;  // true: the scroll bar is deactivated while the whole content is visible

  float value() const { return value_; }  // returns exactly the value that was set, even if it isn't between 0 and 1
  void setValue(float value);
  float size() const { return size_; }  // fraction of the content that is visible
  void setSize(float size);

  void onEnabled() override { show(); }
  void onFieldSet() override { show(); }

private:
  static const MemberTable<ScrollBar, SliderBase> kMembers;

  void moveHandle(float middle) override;
  float handleMiddle() const override;
  void show() const;
  float shownSize() const;

  float value_ = 0, size_ = 0.2f;
};

// Selects a number from a range.
class Slider : public SliderBase {
public:
  float minValue = 0, maxValue = 1;
  bool wholeNumbers = false;
  Ref<RectTransform> fillRect;  // filled bar from the start of the slider to the value

  float value() const { return value_; }
  void setValue(float value);

  void onEnabled() override { show(); }
  void onFieldSet() override { show(); }

private:
  static const MemberTable<Slider, SliderBase> kMembers;

  void moveHandle(float middle) override;
  float handleMiddle() const override;
  void show() const;

  float value_ = 0;
};

}  // namespace Ostra
