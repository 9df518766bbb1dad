#include "camera/CameraFeatureAnim.h"

#include "camera/CameraMove.h"
#include "camera/CameraShots.h"
#include "core/EventHelper.h"
#include "core/LogConsole.h"
#include "core/OstraUtil.h"

namespace Ostra {

void CameraFeatureAnim::onCreated() {
  setting_ = OstraUtil::CreateObject<CameraFeatureSetting>("CameraPrefab/CameraFeatureSetting", object(), false);
}

const CameraFeatureAnim::Setting* CameraFeatureAnim::GetSetting(FeatureType type) const {
  if (setting_)
    for (const Setting& setting : setting_->settings)
      if (setting.type == type) return &setting;
  EditorLog::Log("CameraFeatureAnim Setting not found, type = ", static_cast<int>(type));
  return nullptr;
}

void CameraFeatureAnim::DelayExecute(float time, Callback<> action) {
  timeLeft_ = time;
  action_ = std::move(action);
}

void CameraFeatureAnim::onFrame() {
  if (!action_) return;
  timeLeft_ -= World::current().clock.unscaledDelta();
  if (timeLeft_ <= 0) EventHelper::Do(std::exchange(action_, {}));
}

void CameraFeatureAnim::PlayAnim(FeatureType type, Ref<Object> target, float time, Callback<> onFinish) {
  const Setting* setting = GetSetting(type);
  if (!setting || type == FeatureType::None) return onFinish();
  if (type == FeatureType::Rotate) return goAround(*setting, target->transform, time, std::move(onFinish));
  if (type != FeatureType::Pause) lookAtSide(*setting, target->transform);
  DelayExecute(time, std::move(onFinish));
}

void CameraFeatureAnim::lookAtSide(const Setting& setting, const Transform& target) const {
  const vec3 focus = target.position() + target.directionToWorld(setting.offset);
  cameraMove_->SetPosition(focus + target.directionToWorld(setting.pos));
  if (setting.useRotation) return cameraMove_->SetRotation(target.angles() + setting.rotation);
  const auto rightOfView = [&] {
    switch (setting.type) {
      case FeatureType::Right: return target.forward();
      case FeatureType::Left: return -target.forward();
      case FeatureType::Back: return target.right();
      default: return -target.right();
    }
  };
  cameraMove_->LookAt(focus, rightOfView());
}

void CameraFeatureAnim::goAround(const Setting& setting, const Transform& target, float time, Callback<> onFinish) {
  float angle = setting.angle;
  if (setting.relativeAngle) {
    const vec3 forward = cameraMove_->GetCamera()->transform().forward();
    const float aside = glm::dot(target.right(), glm::normalize(vec3(forward.x, 0, forward.z)));
    angle = glm::degrees(std::acos(glm::clamp(aside, -1.0f, 1.0f))) - (aside < 0 ? 180 : 0);
  }
  const float turnTime = setting.angleSpeed <= 0.1f ? time : std::abs(angle) / setting.angleSpeed;
  if (time > turnTime)
    onFinish = [self = Ref(this), rest = time - turnTime, onFinish = std::move(onFinish)] {
      if (self) self->DelayExecute(rest, onFinish);
    };
  component<CameraShots>()->SurroundRotateCamera(angle, turnTime, std::move(onFinish));
}

const EnumTable<CameraFeatureAnim::FeatureType> kFeatureType = Members<CameraFeatureAnim::FeatureType::None,
    CameraFeatureAnim::FeatureType::Right, CameraFeatureAnim::FeatureType::Left, CameraFeatureAnim::FeatureType::Back,
    CameraFeatureAnim::FeatureType::Forward, CameraFeatureAnim::FeatureType::Rotate,
    CameraFeatureAnim::FeatureType::Pause>{};

const MemberTable<CameraFeatureAnim::Setting> kSetting = Members<&CameraFeatureAnim::Setting::type,
    &CameraFeatureAnim::Setting::pos, &CameraFeatureAnim::Setting::rotation, &CameraFeatureAnim::Setting::offset,
    &CameraFeatureAnim::Setting::angle, &CameraFeatureAnim::Setting::angleSpeed,
    &CameraFeatureAnim::Setting::useRotation, &CameraFeatureAnim::Setting::relativeAngle>{};

const MemberTable<CameraFeatureSetting> kCameraFeatureSetting = Members<&CameraFeatureSetting::settings>{};
const MemberTable<CameraFeatureAnim> kCameraFeatureAnim = {};

}  // namespace Ostra
