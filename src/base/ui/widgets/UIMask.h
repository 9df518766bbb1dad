#pragma once

#include "canvas/CanvasGroup.h"

namespace Ostra::WEFT {

// A mask that also clips particles. Their material must use the shader WEFT/ParticleMask. It hides everything outside
// of the area that the mask writes to the material. If the material is also used elsewhere, it is clipped there, too.
class UIMask : public Mask {
public:
  Ref<RectTransform> leftBottom, rightTop;  // the corners of the mask; created if they are null

  void RefreshRange() { isDirty_ = true; }  // the next onLate() updates the clipped area
  void RefreshParticleRange();
  Ref<RectTransform> CreateChild(const std::string& name, vec2 anchorMin, vec2 anchorMax);

  void onStart() override;
  void onLate() override;
  void onSizeChanged() override { RefreshRange(); }

private:
  Ref<RectTransform> corner(const std::string& name, vec2 anchor);
  vec4 range() const;  // the clipped area in world space: left, bottom, right, top

  bool isDirty_ = false;
  vec4 written_{0};
};

}  // namespace Ostra::WEFT
