#include "canvas/ScrollView.h"

#include <glm/gtc/matrix_transform.hpp>

#include "canvas/CanvasUpdater.h"
#include "canvas/EventSystem.h"
#include "world/Global.h"

namespace Ostra {

namespace {

// Returns how far the content moves beyond its end if the finger moves by `over`. The resistance grows with the
// distance.
float resisted(float over, float view) {
  return view <= 0 ? 0 : (1 - 1 / (std::abs(over) * 0.55f / view + 1)) * view * (over < 0 ? -1.0f : 1.0f);
}

// Returns how far a critically damped spring moves in `delta` seconds towards a point at the distance `way`. It has
// almost arrived there after three times `seconds`.
float springBack(float way, float& velocity, float seconds, float delta) {
  const float omega = 2 / std::max(seconds, 0.0001f);
  const float decay = std::exp(-omega * delta);
  const float change = -way, pull = (velocity + omega * change) * delta;
  velocity = (velocity - omega * pull) * decay;
  return way + (change + pull) * decay;
}

// Returns the matrix from the content's space to that of the view. The view's scale may be 0, e.g. while a window
// opens. So the matrix is only computed through world space if the content isn't below the view.
mat4 matrixInto(const Transform& view, const Transform& content) {
  mat4 way(1);
  for (Ref<Object> each = content.object(); each; each = each->parent()) {
    const Transform& at = each->transform;
    if (&at == &view) return way;
    way = glm::translate(mat4(1), at.localPosition()) * glm::mat4_cast(at.localRotation()) *
          glm::scale(mat4(1), at.localScale()) * way;
  }
  return glm::inverse(view.matrix()) * content.matrix();
}

}  // namespace

const RectTransform& ScrollView::view() const { return viewport ? *viewport : RectTransform::of(object()); }

ScrollView::Bounds ScrollView::viewBounds() const {
  const Rect rect = view().rect();
  return {{rect.x, rect.y}, {rect.x + rect.width, rect.y + rect.height}};
}

ScrollView::Bounds ScrollView::contentBounds() const {
  const mat4 way = matrixInto(view().transform(), content->transform());
  const Rect rect = content->rect();
  Bounds bounds{vec2(std::numeric_limits<float>::max()), vec2(std::numeric_limits<float>::lowest())};
  for (const vec2 corner : {vec2(0, 0), vec2(1, 0), vec2(0, 1), vec2(1, 1)}) {
    const vec2 point = way * vec4(rect.x + rect.width * corner.x, rect.y + rect.height * corner.y, 0, 1);
    bounds.low = glm::min(bounds.low, point);
    bounds.high = glm::max(bounds.high, point);
  }
  const Bounds beyond = beyondContent();
  bounds.low -= beyond.low;
  bounds.high += beyond.high;
  // If the content is smaller than the view, its pivot determines its position.
  const Bounds view = viewBounds();
  const vec2 missing = glm::max((view.high - view.low) - (bounds.high - bounds.low), vec2(0));
  bounds.low -= missing * content->pivot();
  bounds.high += missing * (1.0f - content->pivot());
  return bounds;
}

// Returns how far the content must move back after a move by `moved`, so that it covers the view again. 0: it still
// covers the view, or its movement isn't restricted. Directions in which it can't be scrolled are also 0.
vec2 ScrollView::overscrollCorrection(vec2 moved) const {
  if (movementType == MovementType::Unrestricted || !content) return vec2(0);
  const Bounds view = viewBounds(), inner = contentBounds();
  vec2 way(0);
  for (int axis = 0; axis < 2; ++axis) {
    if (!(axis == 0 ? horizontal : vertical)) continue;
    const float low = view.low[axis] - (inner.low[axis] + moved[axis]);
    const float high = view.high[axis] - (inner.high[axis] + moved[axis]);
    constexpr float kRounding = 0.001f;
    if (axis == 0)
      way[axis] = low < -kRounding ? low : high > kRounding ? high : 0;
    else
      way[axis] = high > kRounding ? high : low < -kRounding ? low : 0;
  }
  return way;
}

void ScrollView::setContentPosition(vec2 position) {
  const vec2 present = content->anchoredPosition();
  content->setAnchoredPosition({horizontal ? position.x : present.x, vertical ? position.y : present.y});
}

std::optional<vec2> ScrollView::pointInView(vec2 pixel) const {
  return view().localPoint(pixel, Canvas::cameraOf(object()).get());
}

void ScrollView::OnBeforeDrag(const PointerEvent& event) {
  constexpr float kVisible = 50;  // units per second; below, the content seems to stand still
  if (glm::length(velocity) > kVisible) service<EventSystem>().preventClick(event);
  stopMovement();
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
  const auto point = pointInView(event.position);
  if (!content || !point) return;
  dragging_ = true;
  pointerStart_ = *point;
  contentStart_ = content->anchoredPosition();
  velocity = vec2(0);
}

void ScrollView::OnDrag(const PointerEvent& event) {
  const auto point = pointInView(event.position);
  if (!dragging_ || !content || !point) return;
  vec2 position = contentStart_ + (*point - pointerStart_);
  const vec2 back = overscrollCorrection(position - content->anchoredPosition());
  position += back;
  if (movementType == MovementType::Elastic) {
    const vec2 size = view().size();
    position -= vec2(resisted(back.x, size.x), resisted(back.y, size.y));
  }
  setContentPosition(position);
}

void ScrollView::OnEndDrag(const PointerEvent&) { dragging_ = false; }

void ScrollView::onEnabled() {
  if (content && !notified_) lastPosition_ = content->anchoredPosition();
}

void ScrollView::onDisabled() {
  dragging_ = false;
  velocity = vec2(0);
}

void ScrollView::OnScroll(const PointerEvent& event) {
  if (!content) return;
  vec2 notches = event.scroll;
  // A plain wheel also scrolls horizontal lists.
  if (horizontal && !vertical && notches.x == 0) notches = {-notches.y, 0};
  const vec2 position = content->anchoredPosition() + vec2(notches.x, -notches.y) * scrollSensitivity;
  const vec2 back = movementType == MovementType::Unrestricted
                        ? vec2(0)
                        : overscrollCorrection(position - content->anchoredPosition());
  setContentPosition(position + back);
}

// Continues the movement after a drag and springs back from beyond the ends, also while the game is paused.
void ScrollView::onLate() {
  const float delta = World::current().clock.unscaledDelta();
  if (!content || delta <= 0) return;
  const vec2 present = content->anchoredPosition();
  if (dragging_) {
    if (inertia) velocity = glm::mix(velocity, (present - lastPosition_) / delta, std::min(delta * 10, 1.0f));
    return;
  }
  const vec2 back = overscrollCorrection();
  if (back == vec2(0) && velocity == vec2(0)) return;
  vec2 position = present;
  for (int axis = 0; axis < 2; ++axis) {
    if (movementType == MovementType::Elastic && back[axis] != 0) {
      position[axis] += springBack(back[axis], velocity[axis], elasticity, delta);
    } else if (inertia) {
      velocity[axis] *= std::pow(decelerationRate, delta);
      position[axis] += velocity[axis] * delta;
    } else {
      velocity[axis] = 0;
    }
    if (std::abs(velocity[axis]) < 1) velocity[axis] = 0;
  }
  if (movementType == MovementType::Clamped) position += overscrollCorrection(position - present);
  setContentPosition(position);
}

vec2 ScrollView::normalizedPosition() const {
  if (!content) return vec2(0);
  const Bounds view = viewBounds(), inner = contentBounds();
  const vec2 hidden = (inner.high - inner.low) - (view.high - view.low);
  vec2 position;
  for (int axis = 0; axis < 2; ++axis)
    position[axis] = hidden[axis] > 0.01f ? (view.low[axis] - inner.low[axis]) / hidden[axis]
                                          : (view.low[axis] > inner.low[axis] ? 1.0f : 0.0f);
  return position;
}

void ScrollView::setNormalizedPosition(Axis which, float position) {
  if (!content) return;
  const int axis = which == Axis::Horizontal ? 0 : 1;
  const Bounds view = viewBounds(), inner = contentBounds();
  const float hidden = (inner.high - inner.low)[axis] - (view.high - view.low)[axis];
  vec2 at = content->anchoredPosition();
  at[axis] += view.low[axis] - position * std::max(hidden, 0.0f) - inner.low[axis];
  content->setAnchoredPosition(at);
  velocity[axis] = 0;
}

void ScrollView::applyScrollBar(Ref<ScrollBar> bar, Axis axis, float& last) {
  if (bar && last >= 0 && bar->value() != last) setNormalizedPosition(axis, bar->value());
}

void ScrollView::updateScrollBar(Ref<ScrollBar> bar, Axis axis, float& last) const {
  last = -1;
  if (!bar) return;
  const int i = axis == Axis::Horizontal ? 0 : 1;
  const Bounds view = viewBounds(), inner = contentBounds();
  const float size = inner.high[i] - inner.low[i];
  bar->setSize(size > 0 ? (view.high[i] - view.low[i] - std::abs(overscrollCorrection()[i])) / size : 1);
  last = std::clamp(normalizedPosition()[i], 0.0f, 1.0f);
  bar->setValue(last);
}

void ScrollView::arrange() { service<CanvasUpdater>().notifyAfterLayout(*this); }

bool ScrollView::notify() {
  if (!content || !running()) return false;
  applyScrollBar(horizontalScrollbar, Axis::Horizontal, barValues_.x);
  applyScrollBar(verticalScrollbar, Axis::Vertical, barValues_.y);
  const auto differs = [](const Bounds& a, const Bounds& b) { return a.low != b.low || a.high != b.high; };
  const bool moved = content->anchoredPosition() != lastPosition_ ||
                     (notified_ && (differs(contentBounds(), lastContent_) || differs(viewBounds(), lastView_)));
  if (moved || !notified_) {
    updateScrollBar(horizontalScrollbar, Axis::Horizontal, barValues_.x);
    updateScrollBar(verticalScrollbar, Axis::Vertical, barValues_.y);
  }
  if (moved) onValueChanged(normalizedPosition());
  notified_ = true;
  if (isEnding() || !content) return moved;
  lastPosition_ = content->anchoredPosition();
  lastContent_ = contentBounds();
  lastView_ = viewBounds();
  return moved;
}

const EnumTable<ScrollView::MovementType> kMovementTypes = Members<ScrollView::MovementType::Unrestricted,
    ScrollView::MovementType::Elastic, ScrollView::MovementType::Clamped>{};

const MemberTable<ScrollView> kScrollView = Members<&ScrollView::content, &ScrollView::viewport,
    &ScrollView::horizontal, &ScrollView::vertical, &ScrollView::movementType, &ScrollView::elasticity,
    &ScrollView::inertia, &ScrollView::decelerationRate, &ScrollView::scrollSensitivity,
    &ScrollView::horizontalScrollbar, &ScrollView::verticalScrollbar, &ScrollView::onValueChanged>{};

}  // namespace Ostra
