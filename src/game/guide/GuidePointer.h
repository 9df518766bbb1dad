#pragma once

#include "guide/HollowOut.h"

namespace Ostra {

// A frame and a hand that point at a control or an object, and follow it. The parent must fill the screen.
class GuidePointer : public Component {
public:
  static constexpr const char* kField = "Field";  // name for a free place in a battle, where a hero can be placed

  Ref<Image> Image_Hand;          // its fingertip is at the upper left corner of the image
  Ref<RectTransform> Rect_Words;  // text beside the control and the hand; may be null
  bool AreWordsAbove = false;     // places the text above the control, for texts about something below the control
  Ref<HollowOutMask> Mask;        // darkens the rest of the screen; may be null

  Event<> OnTap;  // the player has touched the shown place

  // Shows the last of these controls that can be touched now, and returns its position in the list, from 1. The names
  // are paths such as "Panel_Shop/Button_Take". If a window covers all of them, shows the button that closes the
  // window, and returns kWayOut. If there is nothing to show, returns 0.
  int32_t Show(const std::vector<std::string>& things);
  static constexpr int32_t kWayOut = -1;

  static bool IsInReach(const std::string& thing);

  void ShowThing(Ref<Object> thing);  // a control, or an object in the scene
  using Place = std::optional<std::pair<vec2, vec2>>;
  // Returns the lower left and the upper right corner, in the parent's space. none: the object can't be shown.
  Place placeOf(const Object& thing) const;

  void onCreated() override;
  void onFrame() override;

private:
  Place around(vec2 pixel) const;
  Place findField();
  void PointAt(vec2 low, vec2 high);
  void layOutWords(vec2 low, vec2 high, vec2 corner) const;

  Ref<Object> shown_;
  bool isField_ = false;
  // IsControl_: shown_ is hidden while it can't be touched. isWayOut_: shown_ is the button that closes a window.
  bool isControl_ = false, isWayOut_ = false;
  std::optional<vec2> field_;                  // last free place in the battle, in pixels
};

}  // namespace Ostra
