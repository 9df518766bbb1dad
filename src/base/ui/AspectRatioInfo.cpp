#include "ui/AspectRatioInfo.h"

#include "reflection/Type.h"

namespace Ostra {

AspectRatioInfo::AspectRatioInfo(vec2 maxAspectRatio, vec2 minAspectRatio, vec2 standardResolution)
    : MaxAspectRatio(maxAspectRatio),
      MinAspectRatio(minAspectRatio),
      StandardResolution(standardResolution),
      MaxAspectRatioValue(ratioValue(maxAspectRatio)),
      MinAspectRatioValue(ratioValue(minAspectRatio)),
      StandardAspectRatioValue(ratioValue(standardResolution)),
      NowResolution(standardResolution),
      NowAspectRatioValue(StandardAspectRatioValue) {}

void AspectRatioInfo::CalculationNowResolution(vec2 screen) {
  NowAspectRatioValue = ratioValue(screen);
  if (NowAspectRatioValue > MaxAspectRatioValue) {
    screen = MaxAspectRatio;
    NowAspectRatioValue = MaxAspectRatioValue;
  } else if (NowAspectRatioValue < MinAspectRatioValue) {
    screen = MinAspectRatio;
    NowAspectRatioValue = MinAspectRatioValue;
  }
  const vec2 standard = StandardResolution;
  IsEnlargeWidth = NowAspectRatioValue >= StandardAspectRatioValue;
  NowResolution = IsEnlargeWidth ? vec2(standard.y / screen.y * screen.x, standard.y)
                                 : vec2(standard.x, standard.x / screen.x * screen.y);
  EnlargeMultiple = IsEnlargeWidth ? NowResolution.x / standard.x : NowResolution.y / standard.y;
}

const MemberTable<AspectRatioInfo> kAspectRatioInfo =
    Members<&AspectRatioInfo::MaxAspectRatio, &AspectRatioInfo::MinAspectRatio, &AspectRatioInfo::StandardResolution,
        &AspectRatioInfo::NowResolution, &AspectRatioInfo::MaxAspectRatioValue, &AspectRatioInfo::MinAspectRatioValue,
        &AspectRatioInfo::StandardAspectRatioValue, &AspectRatioInfo::NowAspectRatioValue,
        &AspectRatioInfo::EnlargeMultiple, &AspectRatioInfo::IsEnlargeWidth>{};

}  // namespace Ostra
