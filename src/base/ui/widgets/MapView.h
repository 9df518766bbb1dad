#pragma once

#include <map>
#include <memory>
#include <string>

#include "canvas/PointerEvent.h"
#include "drawing/Renderer.h"
#include "objects/RectTransform.h"
#include "objects/Template.h"
#include "world/Event.h"

namespace Ostra {

// A map, seen from above, that fills the background of a screen. The player drags it and zooms with two fingers or the
// mouse wheel. Children of this object, e.g. signs and buttons, are placed over the map's object with the same name.
class MapView : public Component,
                public BeforeDragHandler,
                public BeginDragHandler,
                public DragHandler,
                public EndDragHandler,
                public ScrollHandler,
                public PointerClickHandler {
public:
  // The template of the map. It must contain a Camera, which should only render the map. The scene's sun is switched
  // off, so the map should have its own Sun. If a place on the map has a child "Mark", the sign of the place is shown
  // at that child.
  std::shared_ptr<Template> Land;
  vec2 Least{-20}, Most{20};  // south-west and north-east limits for the centre of the view
  float Nearest = 26, Farthest = 60, Distance = 36;
  float SignDistance = 36;  // camera distance at which signs have their normal size; they are smaller from farther away

  Event<> OnLookedAround;  // raised when the player drags the map or taps an empty place

  void LookAt(const std::string& place, bool atOnce);
  // Shows or hides an object of the map by name, e.g. clouds over a region that the player hasn't reached.
  void SetShown(const std::string& thing, bool isShown);
  // Moves the parts of an object, such as clouds, away from each other, then hides them.
  void DriftApart(const std::string& thing);
  Ref<Object> GetLand() const { return land_; }

  void OnBeforeDrag(const PointerEvent&) override { remaining_ = velocity_ = vec2(0); }
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override { fingers_.erase(event.finger); }
  void OnScroll(const PointerEvent& event) override { zoom(1 - 0.1f * event.scroll.y); }

  void OnPointerClick(const PointerEvent& event) override;

  void onEnabled() override;
  void onDisabled() override;
  void onLate() override;

private:
  Ref<Object> place(const std::string& name) const;  // returns an object of the map; null if there is none
  vec2 groundAt(vec2 pixel) const;
  void zoom(float factor);
  void updateCamera();
  void placeSigns() const;
  bool isCovered(const RectTransform& area, vec2 place) const;
  void showLowerLayers(bool isShown) const;
  void drift(float delta);

  Ref<Object> land_;
  // Objects of the map by name; if several have the same name, the first one.
  std::map<std::string, Ref<Object>> places_;
  Ref<Object> drifting_;  // the object that DriftApart() animates, such as a group of clouds
  float drifted_ = 0;     // progress of the animation of DriftApart(), from 0 to 1
  Ref<Camera> camera_;
  Ref<Sun> sceneSun_;
  std::map<int, vec2> fingers_;
  vec2 middle_{0};     // centre of the view in the map's space, without kPullToCentre
  vec2 remaining_{0};  // remaining distance to the target of LookAt
  vec2 velocity_{0};   // speed after a drag, in units per second
};

}  // namespace Ostra
