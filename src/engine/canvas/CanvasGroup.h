#pragma once

#include "canvas/LayoutPart.h"
#include "objects/RectTransform.h"

namespace Ostra {

// Settings for all graphics on its object and below.
class CanvasGroup : public Component {
public:
  float alpha = 1;
  bool blocksRaycasts = true;  // false: touches pass through to the objects behind
};

// Clips the graphics on its object and below to its rectangle, also for touches.
class Mask : public Component, public LayoutPart {
public:
  void onCreated() override { RectTransform::of(object()); }
  virtual void onSizeChanged() {}  // called by the layout

  void arrange() override;

private:
  vec2 lastSize_{-1};
};

}  // namespace Ostra
