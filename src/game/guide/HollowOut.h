#pragma once

#include "canvas/Graphic.h"
#include "canvas/Image.h"

namespace Ostra {

// Leaves a hole between four masks, on an overlay that fills the screen. The template anchors two of them to its left
// and right side, and two above and below the hole.
class HollowOutHelper : public Component {
public:
  Ref<RectTransform> Rect_HollowOut;
  Ref<Image> Image_MaskLeft, Image_MaskTop, Image_MaskRight, Image_MaskBottom;

  // In the overlay's own space, or in the world's. The masks follow a frame later, when everything is laid out.
  void SetHollowPos(float x, float y, float z, bool isLocal);
  void RefreshAllSize();

  void onStart() override { RefreshAllSize(); }
};

// One mask with a hole over a thing on any screen, which it follows.
class HollowOutMask : public Graphic {
public:
  void SetTarget(Ref<RectTransform> target);  // none: no hole
  void SetTarget(vec3 min, vec3 max);         // its corners in the mask's own space
  void RefreshView();                         // once a frame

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
