#pragma once

#include "canvas/LayoutPart.h"
#include "canvas/RectTransform.h"

namespace Ostra {

// Holds for everything on its object and below.
class CanvasGroup : public Component {
public:
  float alpha = 1;
  bool blocksRaycasts = true;  // else touches go through to what lies behind
};

// Shows and lets touch only what lies inside its rectangle, of the graphics on its object and below.
class Mask : public Component, public LayoutPart {
public:
  void onCreated() override { RectTransform::of(object()); }
  virtual void onSizeChanged() {}  // told by the layout

  void arrange() override;

private:
  vec2 toldSize_{-1};
};

}  // namespace Ostra
