#include "camera/CameraMove.h"

#include "app/Input.h"
#include "camera/CameraShots.h"
#include "core/EventHelper.h"
#include "core/LogConsole.h"
#include "core/OstraUtil.h"
#include "ground/Ground.h"
#include "ground/SceneKind.h"
#include "objects/Layers.h"
#include "physics/Queries.h"
#include "scenes/GameSceneManager.h"
#include "ui/Screens.h"
#include "ui/TouchEvent.h"
#include "ui/UIManager.h"

namespace Ostra {

namespace {

constexpr float kLongestSight = 20000;
constexpr float kFirstPixels = 5;  // that two fingers, or the mouse, go before it is a zoom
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

  scene_ = mapGo;
  measureScreen();
  if (!m_param) m_param = OstraUtil::CreateObject<CameraMoveParam>(ParamPrefabPath, object(), false);
  if (!m_param) m_param = object().add<CameraMoveParam>();
  m_param->cameraMove = this;

  UpdateBattleStage();
  if (!limit_) {
    limit_ = OstraUtil::TouchComponent<CameraMoveLimit>(object());
    limit_->SetCamera(TargetCamera);
    limit_->OnAutoZoomStart = {this, &CameraMove::tellBeginMove};
    limit_->OnAutoZoomEnd = {this, &CameraMove::tellEndMove};
  }
  limit_->SetScene(scene_);
  ResetToDefaultCamera();

  // The camera hangs on the shake from now on.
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

// The window may be resized at any time.
void CameraMove::measureScreen() {
  const Screen& screen = service<Screen>();
  screenCenter_ = vec2(screen.width / 2, screen.height / 2);
  screenDiagonal_ = glm::length(vec2(screen.width, screen.height));
}

void CameraMove::onDestroyed() {
  screens().OnFullMaskChange -= {this, &CameraMove::handleOnFullMaskChange};
  OnStartMoveToTargetPosition->clear();
  OnFinishedMoveToTargetPosition->clear();
}

// A screen that covers all saves drawing the scene.
void CameraMove::handleOnFullMaskChange(bool value) { TargetCamera->object().setActive(!value); }
void CameraMove::tellBeginMove() { EventHelper::Do(*OnBeginMove); }
void CameraMove::tellEndMove() { EventHelper::Do(*OnEndMove); }

std::optional<vec3> CameraMove::groundAt(vec2 screenPos, const char* layer, bool HighLayer) const {
  const Ref<Object> center = ground().MapCenter;  // the surfaces of raised ground hang on it
  for (const RayHit& hit : castRayThrough(TargetCamera->screenRay(screenPos), kLongestSight, 1 << layerNamed(layer)))
    if (HighLayer || !center || hit.object().parent() != center) return hit.point;
  return std::nullopt;
}

std::optional<vec3> CameraMove::GetMapPosition(vec2 screenPos, bool HighLayer) const {
  const auto point = groundAt(screenPos, "Building", HighLayer);
  if (!point) EditorLog::Log("~~~~~~~~~~~~~~~~OutOfRange");
  return point;
}

std::optional<vec3> CameraMove::GetExploreMapPosition(vec2 screenPos, bool HighLayer) const {
  return groundAt(screenPos, "Map", HighLayer);
}

vec2 CameraMove::GetInputPos() { return service<Input>().pointer(); }

vec2 CameraMove::GetTouchPos() {
  const Input& input = service<Input>();
  if (input.mouseHeld[0] || input.mouseReleased[0]) return input.mouse;
  return input.touches.empty() ? vec2(0) : input.touches.front().position;
}

void CameraMove::LookAt(vec3 focus) {
  const vec3 d = focus - GetPosition();
  place().lookAt(focus, glm::cross(d, glm::cross(vec3(0, 1, 0), d)));
}

void CameraMove::LookAt(vec3 focus, vec3 right) { place().lookAt(focus, glm::cross(focus - GetPosition(), right)); }

float CameraMove::GetCameraDistance(bool realtime) const { return limit_ ? limit_->GetCameraDistance(realtime) : 0; }

float CameraMove::GetCameraDistanceZoo() const {
  const float near = limit_->GetCameraNear(), far = limit_->GetCameraFar();
  return (GetCameraDistance(true) - near) / (far - near);
}

// --- Fingers and mouse.

void CameraMove::ActionEnable(bool value) {
  actionEnable_ = value;
  if (value) return;
  isDrag_ = false;
  glide_ = vec3(0);
  SetZooming(false);
}

// False when the middle of the screen shows no ground.
bool CameraMove::beginTouch(vec2 at) {
  const auto focus = GetMapPosition(screenCenter_, false);
  RotateStop();
  if (!focus) return false;
  cameraFocus_ = *focus;
  startPoint_ = at;
  nowDistance_ = glm::length(GetPosition() - cameraFocus_);
  return true;
}

void CameraMove::OnPressed(bool isDown) {
  glide_ = vec3(0);
  if (isDown) return;
  const float glideTime = m_param->glideTime;
  constexpr float kHeldStill = 0.1f;
  if (isDrag_ && actionEnable_ && glideTime > 0 && lastMoveAge_ < kHeldStill) glide_ = throw_;
  isDrag_ = false;
  if (shots_) shots_->SkipPart();
}

void CameraMove::OnDrag(vec2) {
  if (!CanMove_ByPlayerGuide || !actionEnable_) return;
  if (isRightPress_) {
    const float pixels = service<Input>().mouse.y - startZoomPoint_.y;
    if (!isZoom_ && std::abs(pixels) > kFirstPixels) SetZooming(true);
    if (isZoom_) Zoom(pixels * m_zoomStep);
  } else if (limit_->CanMove) {
    if (isDrag_) return MoveTo(GetInputPos());
    isDrag_ = beginTouch(GetInputPos());
    throw_ = vec3(0);
  }
}

void CameraMove::MoveTo(vec2 nextPoint) {
  if (glm::length(nextPoint - startPoint_) <= 1) return;
  const auto from = GetMapPosition(startPoint_, false), to = GetMapPosition(nextPoint, false);
  isDrag_ = from && to;
  if (!isDrag_) return;
  Move(*from - *to);
  startPoint_ = nextPoint;
  // What it would go on with if the finger let go now.
  const float time = std::max(lastMoveAge_, World::current().clock.unscaledDelta());
  if (time > 0) throw_ = glm::mix(throw_, (*from - *to) / time, 0.6f);
  lastMoveAge_ = 0;
}

void CameraMove::OnPressRight(bool isDown) {
  if (!isDown) {
    endTouch();
  } else if (!isRightPress_) {
    startZoomPoint_ = startPoint_ = GetInputPos();
    SetZoomFocus(startPoint_);
    LastCamera();
    RotateStop();
  }
  isRightPress_ = isDown;
}

void CameraMove::OnGestureBegin() {
  const auto& touches = service<Input>().touches;
  if (touches.size() < 2) return;
  const vec2 first = touches[0].position, second = touches[1].position, middle = (first + second) * 0.5f;
  if (!beginTouch(middle)) return;
  gestureStartLength_ = glm::length(second - first);
  SetZoomFocus(middle);
  LastCamera();
}

bool CameraMove::canZoom() const {
  const bool isHall = SceneKind::scene_status() == KvLib::GameSceneType::PlayerScene && ground().InInternal;
  return actionEnable_ && !isHall && SceneKind::CurBattleStage() != BattleStage::OutCastle;
}

void CameraMove::OnGesture() {
  const auto& touches = service<Input>().touches;
  if (touches.size() < 2 || !canZoom()) return;
  if (!isDrag_) {
    isDrag_ = GetMapPosition(screenCenter_, false).has_value();
    return OnGestureBegin();
  }
  const float spread = gestureStartLength_ - glm::length(touches[1].position - touches[0].position);
  if (!isZoom_ && std::abs(spread) > kFirstPixels) SetZooming(true);
  if (isZoom_) Zoom(m_zoomStep * spread);
}

void CameraMove::OnGestureEnd() { endTouch(); }

void CameraMove::endTouch() {
  isDrag_ = false;
  SetZooming(false);
}

// Each notch brings it a little nearer, or away, within the limits.
void CameraMove::OnScroll(float notches) {
  if (!CanMove_ByPlayerGuide || !canZoom()) return;
  constexpr float kNotch = 0.9f;
  SetZoomFocus(service<Input>().mouse);
  wheelDistance_ = glm::clamp(wheelDistance_.value_or(GetCameraDistance(false)) * std::pow(kNotch, notches),
      limit_->GetCameraNear(), limit_->GetCameraFar());
}

void CameraMove::updateWheel(float delta) {
  if (!canZoom() || isZoom_ || isZooming_ || shots_->IsFlying()) wheelDistance_.reset();
  if (!wheelDistance_) return;
  constexpr float kQuickness = 14, kNearly = 0.05f;
  const float distance = GetCameraDistance(false), left = *wheelDistance_ - distance;
  if (std::abs(left) > kNearly) return ZoomTo(distance + left * std::min(1.0f, kQuickness * delta));
  ZoomTo(*wheelDistance_);
  wheelDistance_.reset();
}

void CameraMove::SetZooming(bool zooming) {
  if (zooming != isZoom_) zooming ? limit_->OnZoomStart() : limit_->OnZoomEnd();
  isZoom_ = zooming;
}

// --- Moves.

void CameraMove::LastCamera() {
  cameraFocus_ = limit_->GetCameraFocus();
  nowDistance_ = glm::length(GetPosition() - cameraFocus_);
  limit_->SetCameraFocus(cameraFocus_);
}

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
  tellBeginMove();
  start(moveByFrame({target.x - center->x, 0, target.z - center->z}, kCentringFrames, std::move(onfinishedAction)));
}

void CameraMove::CenterExploreTarget(vec3 target, int32_t frame) {
  const auto center = GetExploreMapPosition(screenCenter_, false);
  if (center && frame != 0) start(moveByFrame({target.x - center->x, 0, target.z - center->z}, frame, {}));
}

// Fast at first, and slow at the end.
Routine CameraMove::moveByFrame(vec3 moveOffset, int32_t frameCount, Callback<> onfinishedAction) {
  const auto way = [&](int32_t frame) {
    const float t = static_cast<float>(frame) / static_cast<float>(frameCount);
    return moveOffset * t * (2 - t);
  };
  for (int32_t frame = 1; frame <= frameCount; ++frame) {
    co_await nextFrame();
    Move(way(frame) - way(frame - 1));
  }
  tellEndMove();
  EventHelper::Do(onfinishedAction);
}

void CameraMove::CenterTarget(Ref<Object> target, float time) {
  centerTarget_ = target;
  moveTime_ = 0;
  moveMaxTime_ = time;
  isMoving_ = true;
}

void CameraMove::CenterTarget(Ref<Object> target, float time, float) {
  time > 0.01f ? CenterTarget(target, time) : CenterTarget(target);
}

void CameraMove::updateFollow(float delta) {
  if (!isMoving_) return;
  moveTime_ += delta;
  isMoving_ = moveTime_ < moveMaxTime_ && centerTarget_;
  if (!isMoving_) return;
  const vec3 way = centerTarget_->transform.position() - GetCameraFocus();
  Move(vec3(way.x, 0, way.z) * (delta / (moveMaxTime_ - moveTime_ + delta)));
}

// The ground goes on after the finger, ever slower.
void CameraMove::updateGlide(float delta) {
  constexpr float kSlowest = 0.5f;
  lastMoveAge_ += delta;
  if (glide_ == vec3(0)) return;
  Move(glide_ * delta);
  glide_ *= std::exp(-delta / m_param->glideTime);
  if (glm::length(glide_) < kSlowest) glide_ = vec3(0);
}

void CameraMove::MoveToTargetPosition(
    vec3 target, vec3 targetRot, float speed, bool limitRage, float delay, Callback<> nextAction) {
  shots_->MoveToTargetPosition(target, targetRot, speed, limitRage, delay, std::move(nextAction));
}

void CameraMove::RotateCameraAngle(float dis) {
  limit_->TouchRotateCameraAngle(touch_rotate_dis - dis);
  touch_rotate_dis = dis;
}

void CameraMove::PlayShakeScreen(float delayTime, float duration, float off_y) {
  cameraShake_->SetPlayShake(delayTime, duration, off_y);
}

void CameraMove::SetCameraSpeed(int32_t speed) {
  cameraSpeed_ = speed;
  World::current().clock.setTimeScale(static_cast<float>(speed));
}

// Tells when the camera begins to move, and when it has rested for a while.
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
  updateWheel(delta);
  updateFollow(delta);
  updateGlide(delta);
}

const Described<CameraMove> kCameraMove = Members<&CameraMove::CanMove_ByPlayerGuide, &CameraMove::TargetCamera,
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
