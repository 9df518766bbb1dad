#pragma once

#include "canvas/BoundEvent.h"
#include "canvas/LayoutPart.h"
#include "canvas/PointerEvent.h"
#include "canvas/Track.h"

namespace Ostra {

// A window on something larger, moved by dragging, by the wheel or by scroll bars.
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
    Elastic,  // can be pulled over its ends, and springs back
    Clamped
  };

  Ref<RectTransform> content;
  Ref<RectTransform> viewport;  // none: the rectangle of this object
  bool horizontal = true, vertical = true;
  MovementType movementType = MovementType::Elastic;
  float elasticity = 0.1f;  // about how many seconds the way back takes
  bool inertia = true;
  float decelerationRate = 0.135f;                        // what is left of the speed after a second
  float scrollSensitivity = 60;                           // units for a notch of the wheel
  Ref<ScrollBar> horizontalScrollbar, verticalScrollbar;  // follow the content and move it, until they are taken away
  vec2 velocity{0};                                       // units a second

  // Once a frame, when the content has moved in its view; not for what listeners move themselves.
  BoundEvent<vec2> onValueChanged;

  // 0 to 1 from the lower left end; beyond that when it is pulled over.
  vec2 normalizedPosition() const;
  void setNormalizedPosition(Axis axis, float position);
  void stopMovement() { velocity = vec2(0); }

  const RectTransform& view() const;

  void OnBeforeDrag(const PointerEvent&) override { stopMovement(); }  // a finger holds what was flying
  void OnBeginDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;  // the content goes to where it was when the drag began, and as far
                                                    // as the finger has moved since
  void OnScroll(const PointerEvent& event) override;
  void onEnabled() override;
  void onLate() override;
  void onDisabled() override;
  void arrange() override;
  bool notify();  // true when there was something to tell

protected:
  // All movement goes through here.
  virtual void setContentPosition(vec2 anchoredPosition);
  // For views that change what the finger holds: a drag that is under way goes on as if the content had begun there.
  void shiftDrag(vec2 by) { contentStart_ += by; }
  struct Bounds {
    vec2 low{0}, high{0};
  };
  // For views whose content is only a part of what they scroll through: how much there is on each side of it.
  virtual Bounds beyondContent() const { return {}; }

private:
  Bounds viewBounds() const;
  Bounds contentBounds() const;  // in the space of the view, at least as large as that
  vec2 wayBack(vec2 moved = vec2(0)) const;
  std::optional<vec2> pointInView(vec2 pixel) const;
  void followBar(Ref<ScrollBar> bar, Axis axis, float& last);
  void showOnBar(Ref<ScrollBar> bar, Axis axis, float& last) const;

  bool dragging_ = false;
  vec2 pointerStart_{0}, contentStart_{0};
  vec2 lastPosition_{0};  // of the content, at the last notification
  Bounds lastContent_, lastView_;
  bool notified_ = false;
  vec2 barValues_{-1};  // as this set them last
};

}  // namespace Ostra
