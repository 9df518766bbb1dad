#include "canvas/SliderBase.h"

#include "canvas/Canvas.h"

namespace Ostra {

std::optional<float> SliderBase::positionOf(vec2 pixel) const {
  const Ref<Object> parent = handleRect ? handleRect->object().parent() : Ref<Object>();
  const RectTransform& area = RectTransform::of(parent ? *parent : object());
  const auto point = area.localPoint(pixel, Canvas::cameraOf(object()).get());
  const Rect rect = area.rect();
  if (!point || rect.width <= 0 || rect.height <= 0) return std::nullopt;
  switch (direction) {
    case Direction::LeftToRight: return (point->x - rect.x) / rect.width;
    case Direction::RightToLeft: return 1 - (point->x - rect.x) / rect.width;
    case Direction::BottomToTop: return (point->y - rect.y) / rect.height;
    case Direction::TopToBottom: return 1 - (point->y - rect.y) / rect.height;
  }
  return std::nullopt;
}

void SliderBase::OnPointerDown(const PointerEvent& event) {
  const auto place = positionOf(event.position);
  if (!place) return;
  const bool isOnHandle = handleRect && event.hit && event.hit->isBelow(handleRect->object());
  grabbedAt_ = isOnHandle ? *place - handleMiddle() : 0;
  if (!isOnHandle) moveHandle(*place);
}

void SliderBase::OnDrag(const PointerEvent& event) {
  if (const auto place = positionOf(event.position)) moveHandle(*place - grabbedAt_);
}

void SliderBase::stretch(Ref<RectTransform> rect, float from, float to) const {
  if (!rect) return;
  if (direction == Direction::RightToLeft || direction == Direction::TopToBottom)
    std::tie(from, to) = std::tuple(1 - to, 1 - from);
  const int axis = direction == Direction::LeftToRight || direction == Direction::RightToLeft ? 0 : 1;
  vec2 low = rect->anchorMin(), high = rect->anchorMax();
  low[axis] = from;
  high[axis] = to;
  rect->setAnchors(low, high);
}

// Returns the length of the handle as a fraction of the area in which it moves. The handle of a very long list isn't
// shorter than a minimum, so that players can see and touch it.
float ScrollBar::shownSize() const {
  constexpr float kShortest = 28;
  const Ref<Object> lane = handleRect ? handleRect->object().parent() : Ref<Object>();
  const vec2 room = lane ? RectTransform::of(*lane).size() : vec2(0);
  const bool lies = direction == Direction::LeftToRight || direction == Direction::RightToLeft;
  return std::max(size_, std::min(kShortest / std::max(lies ? room.x : room.y, 1.0f), 0.5f));
}

void ScrollBar::setValue(float value) {
  if (value == value_) return;
  value_ = value;
  show();
  onValueChanged(value);
}

void ScrollBar::setSize(float size) {
  size_ = std::clamp(size, 0.0f, 1.0f);
  if (hidesWhenFull) object().setActive(size_ < 0.999f);
  show();
}

void ScrollBar::moveHandle(float middle) {
  const float size = shownSize();
  if (size < 1) setValue(std::clamp((middle - size / 2) / (1 - size), 0.0f, 1.0f));
}

float ScrollBar::handleMiddle() const {
  const float size = shownSize();
  return std::clamp(value_, 0.0f, 1.0f) * (1 - size) + size / 2;
}

void ScrollBar::show() const {
  const float middle = handleMiddle(), half = shownSize() / 2;
  stretch(handleRect, middle - half, middle + half);
}

void Slider::setValue(float value) {
  value = std::clamp(value, std::min(minValue, maxValue), std::max(minValue, maxValue));
  if (wholeNumbers) value = std::round(value);
  if (value == value_) return;
  value_ = value;
  show();
  onValueChanged(value);
}

void Slider::moveHandle(float middle) { setValue(glm::mix(minValue, maxValue, std::clamp(middle, 0.0f, 1.0f))); }

float Slider::handleMiddle() const {
  return maxValue == minValue ? 0 : std::clamp((value_ - minValue) / (maxValue - minValue), 0.0f, 1.0f);
}

void Slider::show() const {
  stretch(fillRect, 0, handleMiddle());
  stretch(handleRect, handleMiddle(), handleMiddle());
}

const EnumTable<SliderBase::Direction> kDirections = Members<SliderBase::Direction::LeftToRight,
    SliderBase::Direction::RightToLeft, SliderBase::Direction::BottomToTop, SliderBase::Direction::TopToBottom>{};

const MemberTable<SliderBase> kSliderBase =
    Members<&SliderBase::direction, &SliderBase::handleRect, &SliderBase::onValueChanged>{};

const MemberTable<ScrollBar, SliderBase> ScrollBar::kMembers = {
    Members<&ScrollBar::hidesWhenFull>{},
    {"value", &ScrollBar::value_},
    {"size", &ScrollBar::size_},
    {"SetValue", &ScrollBar::setValue},
    {"SetSize", &ScrollBar::setSize},
};

const MemberTable<Slider, SliderBase> Slider::kMembers = {
    Members<&Slider::minValue, &Slider::maxValue, &Slider::wholeNumbers, &Slider::fillRect>{},
    {"value", &Slider::value_},
    {"SetValue", &Slider::setValue},
};

}  // namespace Ostra
