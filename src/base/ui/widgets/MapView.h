#pragma once

#include <map>
#include <memory>
#include <string>

#include "canvas/PointerEvent.h"
#include "canvas/RectTransform.h"
#include "drawing/Renderer.h"
#include "objects/Template.h"
#include "values/Event.h"

namespace Ostra {

// A land behind a screen that covers the scene, seen from above. The player pulls it about, and comes nearer with two
// fingers or the wheel. What hangs below this object stands over whatever has its name in the land: signs, buttons.
class MapView : public Component,
                public BeforeDragHandler,
                public BeginDragHandler,
                public DragHandler,
                public EndDragHandler,
                public ScrollHandler,
                public PointerClickHandler {
public:
  // With a Camera, which alone sees it, and a Sun, which shines in place of the scene's. Where a place has a "Mark",
  // its sign stands there.
  std::shared_ptr<Template> Land;
  vec2 Least{-20}, Most{20};  // how far one sees to the west and south, to the east and north
  float Nearest = 26, Farthest = 60, Distance = 36;
  float SignDistance = 36;  // from farther away, signs are smaller

  Event<> OnLookedAround;  // it was pulled, or touched where nothing is

  void LookAt(const std::string& place, bool atOnce);
  void SetShown(const std::string& thing, bool isShown);  // what only some see: clouds
  void DriftApart(const std::string& thing);              // all its parts, until it is gone
  Ref<Object> GetLand() const { return land_; }

  void OnBeforeDrag(const PointerEvent&) override { way_ = flight_ = vec2(0); }
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override { fingers_.erase(event.finger); }
  void OnScroll(const PointerEvent& event) override { comeNearer(1 - 0.1f * event.scroll.y); }

  void OnPointerClick(const PointerEvent& event) override;

  void onEnabled() override;
  void onDisabled() override;
  void onLate() override;

private:
  Ref<Object> place(const std::string& name) const;  // none when there is none
  vec2 groundAt(vec2 pixel) const;
  void comeNearer(float factor);
  void stand();
  void placeSigns() const;
  bool isCovered(const RectTransform& area, vec2 place) const;
  void showBehind(bool isShown) const;
  void drift(float delta);

  Ref<Object> land_;
  std::map<std::string, Ref<Object>> places_;  // of several with one name, the first
  Ref<Object> leaving_;                        // what drifts apart
  float drifted_ = 0;                          // of its way
  Ref<Camera> camera_;
  Ref<Sun> sceneSun_;
  std::map<int, vec2> fingers_;
  vec2 middle_{0};  // of what is seen, in the land
  vec2 way_{0};     // that is left to where it was told to look
  vec2 flight_{0};  // how fast it was pulled, in units a second
};

}  // namespace Ostra
