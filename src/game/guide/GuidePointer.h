#pragma once

#include "guide/HollowOut.h"

namespace Ostra {

// A frame and a hand that show one place on a screen, and stay with it. It stands below whatever fills that screen.
class GuidePointer : public Component {
public:
  static constexpr const char* kField = "Field";  // where heroes may be set down in a battle

  Ref<Image> Image_Hand;          // its finger ends in the upper left corner
  Ref<RectTransform> Rect_Words;  // beside the place, clear of the hand; may be none
  bool AreWordsAbove = false;     // where they speak of what stands below it
  Ref<HollowOutMask> Mask;        // darkens all else; may be none

  Event<> OnTap;  // somebody touched the place

  // Shows the last of these things that can be touched now, and gives its number, from 1. They are named like
  // "Panel_Shop/Button_Take", from the outside in. When a window lies over them all, it shows how that is closed:
  // kWayOut. 0: there is nothing to show.
  int32_t Show(const std::vector<std::string>& things);
  static constexpr int32_t kWayOut = -1;

  static bool IsInReach(const std::string& thing);

  void ShowThing(Ref<Object> thing);  // on a screen, or in the scene
  using Place = std::optional<std::pair<vec2, vec2>>;
  Place placeOf(const Object& thing) const;  // two corners, in the space of what it stands below

  void onCreated() override;
  void onFrame() override;

private:
  Place around(vec2 pixel) const;
  Place findField();
  void PointAt(vec2 low, vec2 high);
  void layOutWords(vec2 low, vec2 high, vec2 corner) const;

  Ref<Object> shown_;
  bool isField_ = false;
  bool isControl_ = false, isWayOut_ = false;  // which is to be tapped; and closes a window
  std::optional<vec2> field_;                  // the pixel that was found last
};

}  // namespace Ostra
