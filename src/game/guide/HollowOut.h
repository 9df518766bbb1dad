#pragma once

#include "canvas/Graphic.h"
#include "canvas/Image.h"

namespace Ostra {

// Darkens the screen except for a rectangular hole, with four masks around it. The template anchors two masks to the
// left and right side of the overlay, and two above and below the hole.
class HollowOutHelper : public Component {
public:
  Ref<RectTransform> Rect_HollowOut;
  Ref<Image> Image_MaskLeft, Image_MaskTop, Image_MaskRight, Image_MaskBottom;

  // Moves the hole. `isLocal` true: the position is in the overlay's own space; false: in world space. The masks follow
  // one frame later, after the layout.
  void SetHollowPos(float x, float y, float z, bool isLocal);
  void RefreshAllSize();

  void onStart() override { RefreshAllSize(); }
};

// A single mask with a hole over a control on any screen. The hole follows the control.
class HollowOutMask : public Graphic {
public:
  void SetTarget(Ref<RectTransform> target);  // null: no hole
  void SetTarget(vec3 min, vec3 max);         // `min` and `max` are corners of the hole, in the mask's own space
  // Updates the position of the hole in this mask. onFrame and SetTarget call it; other calls have no effect.
  void RefreshView();

  void onFrame() override;

protected:
  std::shared_ptr<const Texture> drawnTexture() const override { return {}; }
  bool updateLook() override { return update(look_, {color, rect(), targetMin_, targetMax_}); }
  void fill(CanvasVertices& vertices) override;

private:
  Ref<RectTransform> target_;
  vec3 targetMin_{0}, targetMax_{0};
  bool canRefresh_ = true, follows_ = false;
  std::tuple<Color, Rect, vec3, vec3> look_;
};

}  // namespace Ostra
