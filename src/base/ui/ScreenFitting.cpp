#include "ui/ScreenFitting.h"

#include "objects/RectTransform.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

void FullResolutionScript::onCreated() {
  fit();
  following_ = screens().OnReCalculationNowResolution.add({this, &FullResolutionScript::fit});
}

void FullResolutionScript::fit() {
  RectTransform::of(object()).setSizeDelta(screens().ScreenAspectRatioInfo.NowResolution);
}

void BackgroundEnlargeMultipleScript::onCreated() {
  rawLocalScale_ = transform().localScale();
  fit();
  following_ = screens().OnReCalculationNowResolution.add({this, &BackgroundEnlargeMultipleScript::fit});
}

void BackgroundEnlargeMultipleScript::fit() {
  const AspectRatioInfo& screen = screens().ScreenAspectRatioInfo;
  const bool both = EnlType == EnlargeType::WidthAndHeight || EnlType == EnlargeType::XYZ;
  const auto factor = [&](bool grows) { return grows ? screen.EnlargeMultiple : 1; };
  transform().setLocalScale(
      rawLocalScale_ * vec3(factor(both || (EnlType == EnlargeType::Width && screen.IsEnlargeWidth)),
                           factor(both || (EnlType == EnlargeType::Height && !screen.IsEnlargeWidth)),
                           factor(EnlType == EnlargeType::XYZ)));
}

const MemberTable<FullResolutionScript> kFullResolutionScript = {};

const EnumTable<BackgroundEnlargeMultipleScript::EnlargeType> kEnlargeTypes =
    Members<BackgroundEnlargeMultipleScript::EnlargeType::WidthAndHeight,
        BackgroundEnlargeMultipleScript::EnlargeType::Width, BackgroundEnlargeMultipleScript::EnlargeType::Height,
        BackgroundEnlargeMultipleScript::EnlargeType::XYZ>{};

const MemberTable<BackgroundEnlargeMultipleScript> kBackgroundEnlargeMultipleScript =
    Members<&BackgroundEnlargeMultipleScript::EnlType>{};

}  // namespace Ostra
