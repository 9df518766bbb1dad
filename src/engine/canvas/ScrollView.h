#pragma once

#include "canvas/LayoutPart.h"
#include "canvas/PointerEvent.h"
#include "canvas/SliderBase.h"
#include "canvas/TemplateBoundEvent.h"

namespace Ostra {

// Shows a part of larger content. The player scrolls by dragging, with the mouse wheel or with scroll bars.
class ScrollView : public Component,
                   public BeforeDragHandler,
                   public BeginDragHandler,
                   public EndDragHandler,
                   public DragHandler,
                   public ScrollHandler,
                   public LayoutPart {
public:
  enum class MovementType {
    Unrestricted,
    Elastic,  // the content can be dragged beyond its ends and springs back
    Clamped
  };

  Ref<RectTransform> content;
  Ref<RectTransform> viewport;  // null: the rectangle of this object
  bool horizontal = true, vertical = true;
  MovementType movementType = MovementType::Elastic;
  float elasticity = 0.1f;  // springing back takes about three times this many seconds
  bool inertia = true;
  float decelerationRate = 0.135f;                        // fraction of the speed that remains after a second
  float scrollSensitivity = 60;                           // units per notch of the wheel
  Ref<ScrollBar> horizontalScrollbar, verticalScrollbar;  // show and set the scroll position
  vec2 velocity{0};                                       // units per second

  // Raised at most once per frame, after the content was scrolled or the size of the content or view has changed. Not
  // raised for movements that listeners cause.
  TemplateBoundEvent<vec2> onValueChanged;

  // Returns the scroll position for each axis. 0: the left or lower end of the content is visible. 1: the right or
  // upper end is visible. Below 0 or above 1: the content is beyond an end, e.g. during a drag.
  vec2 normalizedPosition() const;
  void setNormalizedPosition(Axis axis, float position);
  void stopMovement() { velocity = vec2(0); }

  const RectTransform& view() const;

  // Touching the content stops its movement. Such a touch doesn't click: the player can't aim at moving buttons.
  void OnBeforeDrag(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  // The content follows the pointer from the position at which the drag started.
  void OnDrag(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override;
  void onEnabled() override;
  void onLate() override;
  void onDisabled() override;
  void arrange() override;
  // Updates the scroll bars. Raises onValueChanged if the content was moved, or if the content or the view was resized.
  // Returns whether the event was raised.
  bool notify();

protected:
  // Moves the content, but only in directions in which it can be scrolled.
  virtual void setContentPosition(vec2 anchoredPosition);
  // For derived views that move the content during a drag, e.g. to reuse rows. The drag continues from the new
  // position.
  void shiftDrag(vec2 by) { contentStart_ += by; }
  // The lower left and the upper right corner of a rectangle.
  struct Bounds {
    vec2 low{0}, high{0};
  };
  // For derived views whose content is only a part of the whole list. Returns the length of the missing part on each
  // side: `low` is for the left and the lower side, `high` for the right and the upper side.
  virtual Bounds beyondContent() const { return {}; }

private:
  Bounds viewBounds() const;
  Bounds contentBounds() const;  // in the view's space, at least as large as the view
  vec2 overscrollCorrection(vec2 moved = vec2(0)) const;
  std::optional<vec2> pointInView(vec2 pixel) const;
  // If the scroll bar was moved, scrolls the content. `last` is the value that this view last gave the bar.
  void applyScrollBar(Ref<ScrollBar> bar, Axis axis, float& last);
  void updateScrollBar(Ref<ScrollBar> bar, Axis axis, float& last) const;

  bool dragging_ = false;
  vec2 pointerStart_{0}, contentStart_{0};
  vec2 lastPosition_{0};  // the content's position at the last call of notify()
  Bounds lastContent_, lastView_;
  bool notified_ = false;
  vec2 barValues_{-1};  // values that were last written to the scroll bars
};

}  // namespace Ostra
