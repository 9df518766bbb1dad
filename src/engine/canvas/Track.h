#pragma once

#include "canvas/BoundEvent.h"
#include "canvas/PointerEvent.h"
#include "canvas/RectTransform.h"

namespace Ostra {

// What scroll bars and sliders have in common: something that a finger moves along an area.
class Track : public Component, public PointerDownHandler, public DragHandler {
public:
  enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

  Direction direction = Direction::LeftToRight;
  Ref<RectTransform> handleRect;  // its parent is the area that it moves in
  BoundEvent<float> onValueChanged;

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

protected:
  Track() = default;
  // The finger wants the middle of the handle here, as a part of the way.
  virtual void moveHandle(float middle) = 0;
  virtual float handleMiddle() const = 0;
  // Stretches a rectangle over a part of its parent, along the direction.
  void stretch(Ref<RectTransform> rect, float from, float to) const;

private:
  std::optional<float> placeOf(vec2 pixel) const;
  float grabbedAt_ = 0;  // from the middle of the handle to the finger
};

// Shows and sets which part of something long is seen.
class ScrollBar : public Track {
public:
  bool hidesWhenFull = false;  // its object isn't there while all is seen

  float value() const { return value_; }  // exactly as it was set
  void setValue(float value);
  float size() const { return size_; }  // of what is seen, as a part of the whole
  void setSize(float size);

  void onEnabled() override { show(); }
  void onFieldSet() override { show(); }

private:
  static const Described<ScrollBar, Track> kMembers;

  void moveHandle(float middle) override;
  float handleMiddle() const override;
  void show() const;
  float shownSize() const;

  float value_ = 0, size_ = 0.2f;
};

// A number between two others.
class Slider : public Track {
public:
  float minValue = 0, maxValue = 1;
  bool wholeNumbers = false;
  Ref<RectTransform> fillRect;  // reaches from the beginning to the value

  float value() const { return value_; }
  void setValue(float value);

  void onEnabled() override { show(); }
  void onFieldSet() override { show(); }

private:
  static const Described<Slider, Track> kMembers;

  void moveHandle(float middle) override;
  float handleMiddle() const override;
  void show() const;

  float value_ = 0;
};

}  // namespace Ostra
