#pragma once

#include "guide/HollowOut.h"

namespace Ostra {

// A frame and a hand that point at a control or an object, and follow it. The parent must fill the screen.
class GuidePointer : public Component {
public:
  // `Show` accepts this name instead of a path. It stands for a free position in a battle, where the player can deploy
  // a hero.
  static constexpr const char* kFreePosition = "Field";

  Ref<Image> Image_Hand;          // the tip of the finger is at the upper left corner of the image
  Ref<RectTransform> Rect_Words;  // text beside the control and the hand; may be null
  bool AreWordsAbove = false;     // places the text above the control instead of below it
  Ref<HollowOutMask> Mask;        // darkens the rest of the screen; may be null

  Event<> OnTap;  // the player has touched the control or the position that the hand points at

  // Points at the last control in `things` that can be touched now, and returns its position in the list, from 1.
  // `things` contains paths such as "Panel_Shop/Button_Take". If none of the controls can be touched, points at the
  // button that closes the window in front of them, and returns kCloseButton. If nothing can be shown, returns 0.
  int32_t Show(const std::vector<std::string>& things);
  static constexpr int32_t kCloseButton = -1;

  static bool IsInReach(const std::string& thing);  // true: the control with this path can be touched now

  void ShowThing(Ref<Object> thing);  // points at a control, or at an object in the scene
  using Box = std::pair<vec2, vec2>;  // the lower left and the upper right corner
  using Corners = std::optional<Box>;
  // Returns the lower left and the upper right corner of the control and its name, in the space of the pointer's
  // parent. For an object in the scene, they are the corners of an area around its position. none: the object has no
  // position on the screen.
  Corners cornersOf(const Object& thing) const;

  void onCreated() override;
  void onFrame() override;

private:
  // What the hand points at.
  enum class Target : int32_t {
    Thing,        // shown_, even while something covers it
    Control,      // shown_, only while it can be touched
    CloseButton,  // like Control; shown_ closes the window that covers the wanted control
    FreePosition  // freePosition_
  };

  Corners cornersAround(vec2 pixel) const;
  Corners findFreePosition();
  void PointAt(vec2 low, vec2 high);
  void layOutWords(const Box& control, const Box& hand) const;

  Target target_ = Target::Thing;
  Ref<Object> shown_;
  std::optional<vec2> freePosition_;  // where the player can deploy a hero in the battle, in pixels
};

}  // namespace Ostra
