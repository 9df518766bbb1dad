#pragma once

#include "canvas/LayoutPart.h"
#include "objects/RectTransform.h"

namespace Ostra {

// Transparency and touch settings for the graphics of an object and its descendants.
class CanvasGroup : public Component {
public:
  float alpha = 1;
  bool blocksRaycasts = true;  // false: touches pass through to the objects behind
};

// Hides the parts of graphics that are outside of its rectangle. This applies to its object and all descendants. Hidden
// parts don't receive touches.
class Mask : public Component, public LayoutPart {
public:
  void onCreated() override { RectTransform::of(object()); }
  virtual void onSizeChanged() {}  // called by the first layout, and after the size of this object has changed

  void arrange() override;

private:
  vec2 lastSize_{-1};
};

}  // namespace Ostra
