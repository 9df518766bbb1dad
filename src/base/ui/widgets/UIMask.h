#pragma once

#include "canvas/CanvasGroup.h"

namespace Ostra::WEFT {

// A mask that clips particles too: their shaders leave out what lies outside a range of the world, which this writes
// into their materials. Whoever shares such a material elsewhere is clipped there as well.
class UIMask : public Mask {
public:
  Ref<RectTransform> leftBottom, rightTop;  // its corners; made when there are none

  void RefreshRange() { isDirty_ = true; }  // later in this frame, once
  void RefreshParticleRange();
  Ref<RectTransform> CreateChild(const std::string& name, vec2 anchorMin, vec2 anchorMax);

  void onStart() override;
  void onLate() override;
  void onSizeChanged() override { RefreshRange(); }

private:
  Ref<RectTransform> corner(const std::string& name, vec2 anchor);
  vec4 range() const;  // of the world: left, lower, right and upper end

  bool isDirty_ = false;
  vec4 written_{0};
};

}  // namespace Ostra::WEFT
