#pragma once

#include "canvas/RectTransform.h"

namespace Ostra {

// Holds for everything on its object and below.
class CanvasGroup : public Component {
public:
  float alpha = 1;
  bool blocksRaycasts = true;  // else touches go through to what lies behind
};

// Shows and lets touch only what lies inside its rectangle, of the graphics on its object and below.
class Mask : public Component {
public:
  void onCreated() override { RectTransform::of(object()); }
};

}  // namespace Ostra
