#include "camera/CameraMove.h"

#include "camera/CameraShots.h"
#include "core/EventHelper.h"
#include "core/OstraUtil.h"
#include "ui/Screens.h"
#include "ui/TouchEvent.h"
#include "ui/UIManager.h"

namespace Ostra {

namespace {

constexpr int32_t kCentringFrames = 20;

}  // namespace

Global<Event<>> CameraMove::OnBeginMove, CameraMove::OnEndMove;
Global<Event<>> CameraMove::OnBeginChangePos, CameraMove::OnEndChangePos;
Global<Event<>> CameraMove::OnStartMoveToTargetPosition, CameraMove::OnFinishedMoveToTargetPosition;

void CameraMove::Init(Ref<Object> mapGo) {
  if (!mapGo) return;
  screens().OnFullMaskChange -= {this, &CameraMove::handleOnFullMaskChange};
  screens().OnFullMaskChange += {this, &CameraMove::handleOnFullMaskChange};
  handleOnFullMaskChange(screens().IsFullMask());

  measureScreen();
  if (!m_param) m_param = OstraUtil::CreateObject<CameraMoveParam>(ParamPrefabPath, object(), false);
  if (!m_param) m_param = object().add<CameraMoveParam>();
  m_param->cameraMove = this;

  UpdateBattleStage();
  if (!limit_) {
    limit_ = OstraUtil::TouchComponent<CameraMoveLimit>(object());
    limit_->SetCamera(TargetCamera);
    limit_->OnAutoZoomStart = {this, &CameraMove::raiseBeginMove};
    limit_->OnAutoZoomEnd = {this, &CameraMove::raiseEndMove};
  }
  limit_->SetScene(mapGo);
  ResetToDefaultCamera();

  // Makes the camera a child of the object that CameraShake shakes.
  if (!cameraShake_) {
    const Ref<Object> rig = TargetCamera->object().parent();
    cameraShake_ = OstraUtil::CreateObject<CameraShake>(ShakePrefabPath, rig, false);
    if (cameraShake_) TargetCamera->object().setParent(cameraShake_->m_mountPoint, Object::Keep::LocalPlace);
  }
  shots_ = OstraUtil::TouchComponent<CameraShots>(object());
  shots_->Init(*this);
}

void CameraMove::onEnabled() {
  const Ref<TouchEvent> surface = TouchEvent::Instance();
  if (!surface) return;
  surface->onPressRight += {this, &CameraMove::OnPressRight};
  surface->onGestureBegin += {this, &CameraMove::OnGestureBegin};
  surface->onGesture += {this, &CameraMove::OnGesture};
  surface->onGestureEnd += {this, &CameraMove::OnGestureEnd};
  surface->onScroll += {this, &CameraMove::OnScroll};
}

void CameraMove::onDisabled() {
  const Ref<TouchEvent> surface = TouchEvent::Instance();
  if (!surface) return;
  surface->onPressRight -= {this, &CameraMove::OnPressRight};
  surface->onGestureBegin -= {this, &CameraMove::OnGestureBegin};
  surface->onGesture -= {this, &CameraMove::OnGesture};
  surface->onGestureEnd -= {this, &CameraMove::OnGestureEnd};
  surface->onScroll -= {this, &CameraMove::OnScroll};
}

void CameraMove::onDestroyed() {
  screens().OnFullMaskChange -= {this, &CameraMove::handleOnFullMaskChange};
  OnStartMoveToTargetPosition->clear();
  OnFinishedMoveToTargetPosition->clear();
}

// Switches the camera off while a screen covers the whole scene.
void CameraMove::handleOnFullMaskChange(bool value) { TargetCamera->object().setActive(!value); }
void CameraMove::raiseBeginMove() { EventHelper::Do(*OnBeginMove); }
void CameraMove::raiseEndMove() { EventHelper::Do(*OnEndMove); }

// --- Moves.

void CameraMove::ResetToDefaultCamera() {
  limit_->InitCamera(LimitPrefabPath);
  LastCamera();
  Zoom(0);
  defaultDistance_ = nowDistance_;
}

void CameraMove::ZoomTo(float distance, float time, Callback<> callback) {
  LastCamera();
  zoomStart_ = nowDistance_;
  zoomEnd_ = distance;
  zoomTime_ = 0;
  zoomMaxTime_ = time;
  zoomCallback_ = std::move(callback);
  isZoomFocus_ = std::exchange(limit_->ZoomFocus, false);
  isZooming_ = true;
}

void CameraMove::updateZoom(float delta) {
  if (!isZooming_) return;
  zoomTime_ += delta;
  if (zoomTime_ < zoomMaxTime_)
    return ZoomTo(glm::mix(zoomStart_, zoomEnd_, m_param->startZoomCurve.at(zoomTime_ / zoomMaxTime_)));
  ZoomTo(zoomEnd_);
  limit_->ZoomFocus = isZoomFocus_;
  isZooming_ = false;
  EventHelper::Do(std::exchange(zoomCallback_, {}));
}

void CameraMove::CenterTarget(vec3 target, Callback<> onfinishedAction) {
  const auto center = GetMapPosition(screenCenter_, false);
  if (!center) return;
  raiseBeginMove();
  start(moveByFrame({target.x - center->x, 0, target.z - center->z}, kCentringFrames, std::move(onfinishedAction)));
}

void CameraMove::CenterExploreTarget(vec3 target, int32_t frame) {
  const auto center = GetExploreMapPosition(screenCenter_, false);
  if (center && frame != 0) start(moveByFrame({target.x - center->x, 0, target.z - center->z}, frame, {}));
}

// Moves the camera fast at first and slowly at the end.
Routine CameraMove::moveByFrame(vec3 moveOffset, int32_t frameCount, Callback<> onfinishedAction) {
  const auto way = [&](int32_t frame) {
    const float t = static_cast<float>(frame) / static_cast<float>(frameCount);
    return moveOffset * t * (2 - t);
  };
  for (int32_t frame = 1; frame <= frameCount; ++frame) {
    co_await nextFrame();
    Move(way(frame) - way(frame - 1));
  }
  raiseEndMove();
  EventHelper::Do(onfinishedAction);
}

void CameraMove::CenterTarget(Ref<Object> target, float time) {
  centerTarget_ = target;
  moveTime_ = 0;
  moveMaxTime_ = time;
  isMoving_ = true;
}

void CameraMove::CenterTarget(Ref<Object> target, float time, float) {
  if (time > 0.01f)
    CenterTarget(target, time);
  else
    CenterTarget(target);
}

void CameraMove::updateFollow(float delta) {
  if (!isMoving_) return;
  moveTime_ += delta;
  isMoving_ = moveTime_ < moveMaxTime_ && centerTarget_;
  if (!isMoving_) return;
  const vec3 way = centerTarget_->transform.position() - GetCameraFocus();
  Move(vec3(way.x, 0, way.z) * (delta / (moveMaxTime_ - moveTime_ + delta)));
}

void CameraMove::MoveToTargetPosition(
    vec3 target, vec3 targetRot, float speed, bool limitRage, float delay, Callback<> nextAction) {
  shots_->MoveToTargetPosition(target, targetRot, speed, limitRage, delay, std::move(nextAction));
}

void CameraMove::OnPressed(bool isDown) {
  CameraGestures::OnPressed(isDown);
  if (!isDown && shots_) shots_->SkipPart();
}

void CameraMove::PlayShakeScreen(float delayTime, float duration, float off_y) {
  cameraShake_->SetPlayShake(delayTime, duration, off_y);
}

void CameraMove::SetCameraSpeed(int32_t speed) {
  cameraSpeed_ = speed;
  World::current().clock.setTimeScale(static_cast<float>(speed));
}

// Raises OnBeginChangePos when the camera starts to move, and OnEndChangePos when it has rested for a while.
void CameraMove::chek3DCameraPos() {
  constexpr float kFarEnoughSquared = 0.5f, kRest = 0.5f;
  const vec3 position = GetPosition(), way = position - lastCameraPos;
  if (glm::dot(way, way) > kFarEnoughSquared) {
    lastCameraPos = position;
    cameraStopTime = 0;
    if (!std::exchange(changingCameraPos, true)) EventHelper::Do(*OnBeginChangePos);
  } else if (changingCameraPos) {
    cameraStopTime += World::current().clock.delta();
    if (cameraStopTime < kRest) return;
    changingCameraPos = false;
    EventHelper::Do(*OnEndChangePos);
  }
}

void CameraMove::onFrame() {
  if (!limit_) return;
  measureScreen();
  chek3DCameraPos();
  if (!CanMove_ByPlayerGuide) return;
  const float delta = World::current().clock.unscaledDelta();
  updateZoom(delta);
  updateWheel(delta, isZooming_ || shots_->IsFlying());
  updateFollow(delta);
}

const MemberTable<CameraMove> kCameraMove = Members<&CameraMove::CanMove_ByPlayerGuide, &CameraMove::TargetCamera,
    &CameraMove::m_param, &CameraMove::m_zoomStep, &CameraMove::ParamPrefabPath, &CameraMove::LimitPrefabPath,
    &CameraMove::ShakePrefabPath, &CameraMove::Instance, &CameraMove::GetCamera, &CameraMove::OnDrag,
    &CameraMove::OnPressed, &CameraMove::IsDragging, &CameraMove::MoveToTargetPosition,
    taking<Ref<Object>>(&CameraMove::CenterTarget), taking<vec3, Callback<>>(&CameraMove::CenterTarget),
    &CameraMove::GetScreenCenter, &CameraMove::ResetRotate, &CameraMove::SetRotateCamera, &CameraMove::RotateContinue,
    taking<bool>(&CameraMove::ActionEnable), &CameraMove::UpdateBattleStage, &CameraMove::ResetToDefaultCamera,
    taking<Ref<Object>, float>(&CameraMove::CenterTarget), taking<Ref<Object>, float, float>(&CameraMove::CenterTarget),
    &CameraMove::CenterExploreTarget, &CameraMove::GetMapPosition, &CameraMove::GetExploreMapPosition,
    &CameraMove::RotateCameraAngle, &CameraMove::SetPrologue, &CameraMove::SetPrologueThird,
    &CameraMove::PlayShakeScreen, &CameraMove::StopShakeScreen, &CameraMove::SetCameraSpeed,
    &CameraMove::GetCameraSpeed, &CameraMove::SwitchCameraSpeed, &CameraMove::ExploreMove, &CameraMove::SetLimitZoom>{};

}  // namespace Ostra
