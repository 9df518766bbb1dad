#pragma once

#include <vector>

#include "objects/Component.h"
#include "values/Geometry.h"

namespace Ostra {

class CameraMove;

// Shows one object from one side for a short time, or turns the camera around the ground in the middle of the view.
// CameraShots::PlayFeature uses this class.
class CameraFeatureAnim : public Component {
public:
  // Pause: keeps the current view.
  enum class FeatureType : int32_t { None, Right, Left, Back, Forward, Rotate, Pause };

  // Settings for one kind of view. `pos` and `offset` rotate with the shown object.
  struct Setting {
    FeatureType type = FeatureType::None;
    vec3 pos{0};  // position of the camera, relative to the point at which it looks
    vec3 rotation{0};
    vec3 offset{0};              // point that the camera looks at, relative to the shown object
    float angle = 0;             // degrees of the turn
    float angleSpeed = 0;        // degrees per second; 0: the turn takes the `time` of PlayAnim
    bool useRotation = false;    // true: camera angles = angles of the shown object + `rotation`
    bool relativeAngle = false;  // true: ignores `angle`, and computes the turn from the current view
  };

  void SetCamera(Ref<CameraMove> camera) { cameraMove_ = camera; }
  const Setting* GetSetting(FeatureType type) const;  // null: there is no view of this type
  void DelayExecute(float time, Callback<> action);  // runs `action` after `time` seconds, regardless of the time scale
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

// The settings for all types of views, from a template.
class CameraFeatureSetting : public Component {
public:
  std::vector<CameraFeatureAnim::Setting> settings;
};

}  // namespace Ostra
