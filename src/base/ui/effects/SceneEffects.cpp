#include "ui/effects/SceneEffects.h"

#include "canvas/Canvas.h"
#include "core/CoolTimeManager.h"
#include "core/Hooks.h"
#include "core/OstraUtil.h"
#include "objects/RectTransform.h"

namespace Ostra {

namespace {

float frameTime() { return World::current().clock.delta(); }

}  // namespace

void LaserEffect::SetTarget(Ref<Object> start, vec3 sPos, Ref<Object> end, vec3 pos) {
  startTr_ = start;
  sPos_ = sPos;
  targetTr_ = end;
  tPos_ = pos;
}

void LaserEffect::onStart() {
  lr_ = component<LineRenderer>();
  if (lr_ && !animTextures.empty() && materialId >= 0) mat_ = lr_->material(static_cast<size_t>(materialId));
}

void LaserEffect::onFrame() {
  if (!lr_) return;
  lr_->setPoint(0, startTr_ ? startTr_->transform.position() : sPos_);
  lr_->setPoint(1, targetTr_ ? targetTr_->transform.position() : tPos_);
  if (!mat_) return;
  if (timeT_ < intervalTime) return void(timeT_ += frameTime());
  mat_->set(textureName, animTextures[nowId_ % animTextures.size()]);
  nowId_ = (nowId_ + 1) % animTextures.size();
  timeT_ = 0;
}

void RotateObject::onFrame() {
  if (rotate) transform().turn(rotateAxis * (frameTime() * 7));
}

void RotateTornado::onFrame() { transform().turnAround(pivot, {0, 1, 0}, speed * frameTime()); }

void ParticalDestory::onDestroyed() {
  if (parent) hooks().hitEffectEnded(parent);
}

void GameObjectSetActiveLoopScript::onStart() {
  if (!TargetGo) TargetGo = object();
  TargetGo->setActive(true);
  coolTime_ = std::make_shared<CoolTimeInfo>();
  coolTime_->CoolTime = LoopDelayTime;
  coolTime_->IsLoop = true;
  coolTime_->OnComplete = [target = TargetGo] {
    if (!target) return;
    target->setActive(false);
    target->setActive(true);
  };
  CoolTimeManager::Instance().AddCoolTimeEvent(coolTime_);
}

void GameObjectSetActiveLoopScript::onDestroyed() {
  if (coolTime_) CoolTimeManager::Instance().RemoveCoolTimeEvent(coolTime_);
}

void HudUI::onFrame() {
  constexpr float kAbove = 60;  // height above the followed object in pixels
  const Ref<Camera> camera = OstraUtil::GetCamera(GameConstant::Camera3D);
  if (!ownertransform_ || !camera) return;
  const vec3 pixel = camera->worldToScreen(ownertransform_->transform.position()) + vec3(0, kAbove, 0);
  const Ref<Camera> uiCamera = Canvas::cameraOf(object());
  if (!uiCamera) return transform().setPosition(pixel);  // without a camera, a unit of the world is a pixel
  if (const auto place = RectTransform::of(object()).worldPoint(pixel, uiCamera.get())) transform().setPosition(*place);
}

const MemberTable<LaserEffect> kLaserEffect = Members<&LaserEffect::animTextures, &LaserEffect::intervalTime,
    &LaserEffect::materialId, &LaserEffect::textureName>{};

const MemberTable<RotateObject> kRotateObject = Members<&RotateObject::rotate, &RotateObject::rotateAxis>{};

const MemberTable<RotateTornado> kRotateTornado = Members<&RotateTornado::speed, &RotateTornado::pivot>{};

const MemberTable<ParticalDestory> kParticalDestory =
    Members<&ParticalDestory::parent, &ParticalDestory::DestorySelf, &ParticalDestory::destorySelf>{};

const MemberTable<GameObjectSetActiveLoopScript> kGameObjectSetActiveLoopScript =
    Members<&GameObjectSetActiveLoopScript::LoopDelayTime, &GameObjectSetActiveLoopScript::TargetGo>{};

const MemberTable<HudUI> kHudUI = Members<&HudUI::SetFollowTransform>{};

const MemberTable<PlayerVideo> kPlayerVideo = Members<&PlayerVideo::Play>{};
const MemberTable<Dialog_MissionEventInfoScript> kDialog_MissionEventInfoScript = {};

}  // namespace Ostra
