#pragma once

#include "values/Geometry.h"

namespace Ostra {

// The size of the screen in design units. One side has the same length as in the design, the other side is longer.
// Aspect ratios beyond the allowed range are clamped.
class AspectRatioInfo {
public:
  AspectRatioInfo(vec2 maxAspectRatio, vec2 minAspectRatio, vec2 standardResolution);

  vec2 MaxAspectRatio, MinAspectRatio;  // the allowed range, each as width and height: 4, 3 is 4:3
  vec2 StandardResolution;
  float MaxAspectRatioValue, MinAspectRatioValue, StandardAspectRatioValue;

  vec2 NowResolution;
  float NowAspectRatioValue;
  float EnlargeMultiple = 1;   // length of the enlarged side divided by its length in the design
  bool IsEnlargeWidth = true;  // true: the width is enlarged, and the height is the same as in the design

  void CalculationNowResolution(vec2 screenResolution);  // sets NowResolution; `screenResolution` is in pixels
  static float ratioValue(vec2 aspectRatio) { return aspectRatio.x / aspectRatio.y; }
};

}  // namespace Ostra
