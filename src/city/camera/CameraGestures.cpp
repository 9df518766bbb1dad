#include "camera/CameraGestures.h"

#include "app/Input.h"
#include "ground/CurrentScene.h"
#include "ground/Ground.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {

static constexpr float kFirstPixels = 5;  // minimum movement of the fingers or the mouse that starts a zoom, in pixels

vec2 CameraGestures::GetInputPos() { return service<Input>().pointer(); }

vec2 CameraGestures::GetTouchPos() {
  const Input& input = service<Input>();
  if (input.mouseHeld[0] || input.mouseReleased[0]) return input.mouse;
  return input.touches.empty() ? vec2(0) : input.pointer();
}

void CameraGestures::ActionEnable(bool value) {
  actionEnable_ = value;
  if (value) return;
  isDrag_ = false;
  SetZooming(false);
}

// Prepares the movement of the camera by a touch. Returns false if there is no ground in the middle of the screen.
bool CameraGestures::beginTouch(vec2 at) {
  const auto focus = GetMapPosition(screenCenter_, false);
  RotateStop();
  if (!focus) return false;
  startPoint_ = at;
  nowDistance_ = glm::length(GetPosition() - *focus);
  return true;
}

void CameraGestures::OnPressed(bool isDown) {
  if (!isDown) isDrag_ = false;
}

void CameraGestures::OnDrag(vec2) {
  if (!CanMove_ByPlayerGuide || !actionEnable_) return;
  if (isRightPress_) {
    const float pixels = service<Input>().mouse.y - startZoomPoint_.y;
    if (!isZoom_ && std::abs(pixels) > kFirstPixels) SetZooming(true);
    if (isZoom_) Zoom(pixels * m_zoomStep);
  } else if (limit_->CanMove) {
    if (isDrag_) return MoveTo(GetInputPos());
    isDrag_ = beginTouch(GetInputPos());
  }
}

void CameraGestures::MoveTo(vec2 nextPoint) {
  if (glm::length(nextPoint - startPoint_) <= 1) return;
  const auto from = GetMapPosition(startPoint_, false), to = GetMapPosition(nextPoint, false);
  isDrag_ = from && to;
  if (!isDrag_) return;
  Move(*from - *to);
  startPoint_ = nextPoint;
}

void CameraGestures::OnPressRight(bool isDown) {
  if (!isDown) {
    endTouch();
  } else if (!isRightPress_) {
    startZoomPoint_ = startPoint_ = GetInputPos();
    LastCamera();
    RotateStop();
  }
  isRightPress_ = isDown;
}

void CameraGestures::OnGestureBegin() {
  const auto& touches = service<Input>().touches;
  if (touches.size() < 2) return;
  const vec2 first = touches[0].position, second = touches[1].position, middle = (first + second) * 0.5f;
  if (!beginTouch(middle)) return;
  gestureStartLength_ = glm::length(second - first);
  LastCamera();
}

bool CameraGestures::canZoom() const {
  const bool isHall = CurrentScene::scene_status() == KvLib::GameSceneType::PlayerScene && ground().InInternal;
  return actionEnable_ && !isHall && CurrentScene::CurBattleStage() != BattleStage::OutCastle;
}

void CameraGestures::OnGesture() {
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

void CameraGestures::OnGestureEnd() { endTouch(); }

void CameraGestures::endTouch() {
  isDrag_ = false;
  SetZooming(false);
}

// Each notch of the wheel moves the camera a little nearer or further away, within the limits.
void CameraGestures::OnScroll(float notches) {
  if (!CanMove_ByPlayerGuide || !canZoom()) return;
  constexpr float kNotch = 0.9f;
  wheelDistance_ = glm::clamp(wheelDistance_.value_or(GetCameraDistance(false)) * std::pow(kNotch, notches),
      limit_->GetCameraNear(), limit_->GetCameraFar());
}

// Zooms smoothly with the wheel. The ground below the pointer stays below it.
void CameraGestures::updateWheel(float delta, bool isFlying) {
  if (!canZoom() || isZoom_ || isFlying) wheelDistance_.reset();
  if (!wheelDistance_) return;
  constexpr float kQuickness = 14, kNearly = 0.05f;
  const float distance = GetCameraDistance(false), left = *wheelDistance_ - distance;
  const bool isThere = std::abs(left) <= kNearly;
  const vec2 pointer = service<Input>().mouse;
  const auto before = GetMapPosition(pointer, false);
  ZoomTo(isThere ? *wheelDistance_ : distance + left * std::min(1.0f, kQuickness * delta));
  const auto after = GetMapPosition(pointer, false);
  if (before && after) Move(*before - *after);
  if (isThere) wheelDistance_.reset();
}

void CameraGestures::SetZooming(bool zooming) {
  if (zooming != isZoom_) {
    if (zooming)
      limit_->OnZoomStart();
    else
      limit_->OnZoomEnd();
  }
  isZoom_ = zooming;
}

void CameraGestures::RotateCameraAngle(float dis) {
  limit_->TouchRotateCameraAngle(touch_rotate_dis - dis);
  touch_rotate_dis = dis;
}

}  // namespace Ostra
