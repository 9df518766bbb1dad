#pragma once

#include <vector>

#include "objects/Component.h"
#include "values/Geometry.h"

namespace Ostra {

class CameraMove;

// Short views of one thing: from a side of it, around it, or a pause. See CameraShots::PlayFeature.
class CameraFeatureAnim : public Component {
public:
  enum class FeatureType : int32_t { None, Right, Left, Back, Forward, Rotate, Pause };

  // How a kind of view looks. Places are relative to the thing, and turn with it.
  struct Setting {
    FeatureType type = FeatureType::None;
    vec3 pos{0};  // of the camera, from what it looks at
    vec3 rotation{0};
    vec3 offset{0};              // what it looks at
    float angle = 0;             // how far it goes around
    float angleSpeed = 0;        // in degrees a second; 0: it takes all the time there is
    bool useRotation = false;    // the camera turns as the thing does, and by `rotation`
    bool relativeAngle = false;  // it goes around until it is beside the thing
  };

  void SetCamera(Ref<CameraMove> camera) { cameraMove_ = camera; }
  const Setting* GetSetting(FeatureType type) const;  // none: there is no such view
  void DelayExecute(float time, Callback<> action);   // in unscaled time
  void PlayAnim(FeatureType type, Ref<Object> target, float time, Callback<> onFinish);

  void onCreated() override;
  void onFrame() override;

private:
  void lookAtSide(const Setting& setting, const Transform& target) const;
  void goAround(const Setting& setting, const Transform& target, float time, Callback<> onFinish);

  Ref<class CameraFeatureSetting> setting_;
  Ref<CameraMove> cameraMove_;
  float timeLeft_ = 0;
  Callback<> action_;
};

class CameraFeatureSetting : public Component {
public:
  std::vector<CameraFeatureAnim::Setting> settings;
};

}  // namespace Ostra
