#pragma once

#include "values/Geometry.h"

namespace Ostra {

// How large a screen is in the units of the design: one side keeps its length, the other is stretched. Beyond the
// widest and the narrowest shape allowed it counts as one of these.
class AspectRatioInfo {
public:
  AspectRatioInfo(vec2 maxAspectRatio, vec2 minAspectRatio, vec2 standardResolution);

  vec2 MaxAspectRatio, MinAspectRatio;  // width to height
  vec2 StandardResolution;
  float MaxAspectRatioValue, MinAspectRatioValue, StandardAspectRatioValue;

  vec2 NowResolution;
  float NowAspectRatioValue;
  float EnlargeMultiple = 1;   // of the stretched side
  bool IsEnlargeWidth = true;  // the height is kept

  void CalculationNowResolution(vec2 screenResolution);  // in pixels
  static float ratioValue(vec2 aspectRatio) { return aspectRatio.x / aspectRatio.y; }
};

}  // namespace Ostra
