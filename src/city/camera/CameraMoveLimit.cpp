#include "camera/CameraMoveLimit.h"

#include "camera/CameraShots.h"
#include "core/EventHelper.h"
#include "core/LogConsole.h"
#include "core/OstraUtil.h"
#include "core/Utility.h"
#include "ground/Lines.h"
#include "objects/Layers.h"
#include "physics/Queries.h"

namespace Ostra {

namespace {

constexpr float kLongestSight = 520000;
constexpr float kTouchTurnSpeed = 0.05f;  // degrees per unit of TouchRotateCameraAngle
// In degrees: middle direction of the camera; how far a touch can turn the camera from there.
constexpr float kMiddleAngle = 90, kMostTurned = 45;

bool isZero(float value) { return GenUtil::Util::Utility::IsEqualZero(value); }

// Returns how far to move the camera to the middle of the allowed area, if the screen shows more than this area. None:
// the area is large enough, or a border is unknown. `low` and `high` are the distances to the two borders of the area.
std::optional<float> toMiddle(std::optional<float> low, std::optional<float> high) {
  return low && high && *low > *high ? std::optional((*low + *high) / 2) : std::nullopt;
}

}  // namespace

void CameraMoveLimit::InitCamera(const std::string& prefabPath) {
  if (!camera_ || !scene_) return;
  LoadCameraParam(prefabPath);
  GenerateSceneMatrix();
  turnForward_ = forward_;
  const Hexagon& all = farRange_;
  turnTarget_ = GetCameraPosition() + forward_ * glm::length((all.TL + all.TR - all.BL - all.BR) * 0.5f);

  SetCameraFocus(GetCameraFocus());
  Zoom(0);
}

void CameraMoveLimit::LoadCameraParam(const std::string& prefabPath) {
  param_ = object().componentBelow<CameraMoveLimitParam>(Search::All);
  if (!param_ || prefabPath_ != prefabPath) {
    if (param_) destroy(&param_->object() == &object() ? Handle(param_) : Handle(param_->object()));
    param_ = OstraUtil::CreateObject<CameraMoveLimitParam>(prefabPath, object(), false);
    prefabPath_ = prefabPath;
  }
  if (!param_) param_ = object().add<CameraMoveLimitParam>();
  if (!param_->LoadParam) return;

  const CameraMoveLimitParam& param = *param_;
  CanMove = param.CanMove;
  LimitRange = param.LimitRange;
  ZoomFocus = param.ZoomFocus;
  ZoomSpring = param.ZoomSpring;
  RotateX = param.RotateX;
  RotateY = param.RotateY;
  nearRange_ = param.RangeMin;
  farRange_ = param.RangeMax;
  cameraTransform().setLocalPosition(param.CameraPos);
  cameraTransform().setLocalAngles(param.CameraRotation);
}

// Updates the axes, the allowed area and the visible area after the camera has turned.
void CameraMoveLimit::GenerateSceneMatrix() {
  up_ = scene_->transform.up();
  forward_ = glm::cross(cameraTransform().right(), up_);
  right_ = glm::cross(up_, forward_);
  toWorld_ = glm::mat3(right_, up_, -forward_);
  toScene_ = glm::transpose(toWorld_);
  updateRange(distance_);
  UpdateLimitRange();
}

Hexagon CameraMoveLimit::rangeAt(float distance) const {
  const float depth = param_->CameraFar - param_->CameraNear;
  return Hexagon::between(farRange_, nearRange_, depth == 0 ? 0 : (param_->CameraFar - distance) / depth);
}

Hexagon CameraMoveLimit::toScene(const Hexagon& area) const {
  return area.changed([&](vec3 corner) { return toScene_ * corner; });
}

std::optional<vec3> CameraMoveLimit::groundHit(const Ray& ray) const {
  if (const auto found = castRay(ray, kLongestSight, 1 << layerNamed(MapLayerName))) return found->point;
  EditorLog::Log("Ray out range!");
  return std::nullopt;
}

// Measures the visible area. If a corner of the screen shows no ground, the last measurement remains valid.
void CameraMoveLimit::UpdateLimitRange() {
  const auto at = [&](float x, float y) { return groundHit(camera_->viewRay({x, y})); };
  const auto tr = at(1, 1), bl = at(0, 0), tl = at(0, 1), br = at(1, 0);
  if (!tr || !bl || !tl || !br) return;
  const vec3 camera = toScene_ * GetCameraPosition();
  visibleOffsets_ = toScene({*bl, *br, *tl, *tr, *tl, *tr}).changed([&](vec3 corner) {
    return corner - vec3(camera.x, 0, camera.z);
  });
}

Hexagon CameraMoveLimit::screenRect() const {
  const vec3 camera = toScene_ * GetCameraPosition();
  return visibleOffsets_.changed([&](vec3 corner) { return corner + vec3(camera.x, 0, camera.z); });
}

vec3 CameraMoveLimit::GetCameraFocus() const { return groundHit(camera_->viewRay({0.5f, 0.5f})).value_or(vec3(0)); }

void CameraMoveLimit::SetCameraFocus(vec3 focus) {
  focus_ = focus;
  distance_ = glm::length(GetCameraPosition() - focus);
}

float CameraMoveLimit::GetCameraDistance(bool realtime) const {
  return realtime ? glm::length(GetCameraPosition() - focus_) : distance_;
}

void CameraMoveLimit::SetCameraPosition(vec3 position) {
  cameraTransform().setLocalPosition(position);
  SetCameraFocus(GetCameraFocus());
}

// Returns how far the camera can move to the left or to the right.
std::optional<float> CameraMoveLimit::sideBorder(
    const Hexagon& seen, vec3 Hexagon::*middle, vec3 Hexagon::*top, vec3 Hexagon::*bottom) const {
  const vec3 from = allowed_.*middle;
  const bool isBeyond = !isZero(from.z - (allowed_.*top).z) && from.z > (seen.*top).z;
  const auto cross = Line::GetCrossPointY(from, allowed_.*(isBeyond ? top : bottom), seen.TL, seen.TR);
  if (!cross) return std::nullopt;
  return cross->x - (seen.*top).x;
}

std::optional<float> CameraMoveLimit::depthBorder(
    const Hexagon& seen, vec3 Hexagon::*left, vec3 Hexagon::*right) const {
  const auto cross = Line::GetCrossPointY(allowed_.*left, allowed_.*right, seen.TL, seen.BL);
  if (!cross) return std::nullopt;
  return cross->z - (seen.*left).z;
}

void CameraMoveLimit::Move(vec3 offset) {
  if (!CanMove || isSpringing_) return;
  if (LimitRange) {
    const Hexagon seen = screenRect();
    const vec3 wanted = toScene_ * offset;
    vec3 d = wanted;
    if (!isZero(d.x)) {
      const auto left = sideBorder(seen, &Hexagon::ML, &Hexagon::TL, &Hexagon::BL);
      const auto right = sideBorder(seen, &Hexagon::MR, &Hexagon::TR, &Hexagon::BR);
      const float kept = d.x < 0 ? std::max(d.x, left.value_or(d.x)) : std::min(d.x, right.value_or(d.x));
      d.x = toMiddle(left, right).value_or(kept);
    }
    if (!isZero(d.z)) {
      const float toTop = (allowed_.TL.z + allowed_.TR.z - seen.TL.z - seen.TR.z) / 2;
      const float toBottom = (allowed_.BL.z + allowed_.BR.z - seen.BL.z - seen.BR.z) / 2;
      d.z = toMiddle(toTop, toBottom).value_or(std::min(std::max(d.z, toTop), toBottom));
    }
    if (d != wanted) offset = toWorld_ * d;
  }
  SetCameraPosition(GetCameraPosition() + offset);
  RotateCamera();
}

// Returns the movement that brings the view back into the allowed area, or to its middle if the view is larger;
// (0, 0, 0): none is needed.
vec3 CameraMoveLimit::wayBack() const {
  if (isSpringing_) return vec3(0);
  const Hexagon seen = screenRect();
  const Hexagon& area = allowed_;
  const auto left = sideBorder(seen, &Hexagon::ML, &Hexagon::TL, &Hexagon::BL);
  const auto right = sideBorder(seen, &Hexagon::MR, &Hexagon::TR, &Hexagon::BR);
  const auto top = depthBorder(seen, &Hexagon::TL, &Hexagon::TR);
  const auto bottom = depthBorder(seen, &Hexagon::BL, &Hexagon::BR);
  vec3 k(0);
  if (seen.TL.x < area.TL.x) k.x += std::max(left.value_or(0), 0.0f);
  if (seen.TR.x > area.TR.x) k.x += std::min(right.value_or(0), 0.0f);
  if (std::min(seen.TL.z, seen.TR.z) < std::max(area.TL.z, area.TR.z)) k.z += std::max(top.value_or(0), 0.0f);
  if (std::max(seen.BL.z, seen.BR.z) > std::min(area.BL.z, area.BR.z)) k.z += std::min(bottom.value_or(0), 0.0f);
  return {toMiddle(left, right).value_or(k.x), 0, toMiddle(top, bottom).value_or(k.z)};
}

bool CameraMoveLimit::CheckLimitRange() const { return !nearlyEqual(wayBack(), vec3(0)); }

void CameraMoveLimit::moveIntoRange() {
  const vec3 way = wayBack();
  if (!nearlyEqual(way, vec3(0))) SetCameraPosition(toWorld_ * (toScene_ * GetCameraPosition() + way));
}

// Applies the limits to the target distance of a zoom. If ZoomSpring allows a distance beyond them, the camera
// will spring back.
float CameraMoveLimit::limitedDistance(float target) {
  if (!LimitRange) return target;
  float low = param_->CameraNear, high = param_->CameraFar;
  if (ZoomSpring) {
    low -= param_->ZoomSpringMin;
    high += param_->ZoomSpringMax;
  }
  target = std::max(std::min(target, high), low);
  if (ZoomSpring && !isSpringing_ && target > param_->CameraFar) applyFarLimit();
  isSpringing_ = ZoomSpring && (target < param_->CameraNear || target > param_->CameraFar);
  return target;
}

// Moves the camera to the distance `CameraFar`, with the rotation and the allowed area for this distance. Called when a
// zoom begins to exceed it.
void CameraMoveLimit::applyFarLimit() {
  distance_ = param_->CameraFar;
  UpdateCameraRotation(param_->CameraFarRotation);
  updateRange(distance_);
  UpdateLimitRange();
  moveIntoRange();
}

void CameraMoveLimit::Zoom(float delta) {
  const float before = distance_;
  const float distance = limitedDistance(distance_ + delta);
  const bool isChanged = LimitRange ? distance != before : delta != 0;
  distance_ = distance;
  const vec3 target = GetCurZoomMoveTopPos(distance);
  const Ref<CameraShots> shots = component<CameraShots>();
  const bool isRecentred = !isSpringing_ && isChanged && shots && shots->IsStartAnimEnd();
  SetCameraPosition((isRecentred ? target : GetCameraFocus()) - cameraTransform().forward() * distance);

  updateRange(distance);
  if (!RotateCamera()) UpdateLimitRange();
  if (distance_ >= param_->CameraFar && farRange_.isQuad()) {
    cameraTransform().setLocalAngles(param_->CameraFarRotation);
    cameraTransform().setLocalPosition(param_->CameraFarFocus - cameraTransform().forward() * distance_);
    SetCameraFocus(param_->CameraFarFocus);
  }
  if (LimitRange) moveIntoRange();
}

// Returns the point that the camera looks at after a zoom to `distance`. If the allowed area is wider there than at the
// near distance, the point moves towards the middle of the area.
vec3 CameraMoveLimit::GetCurZoomMoveTopPos(float distance) const {
  const Hexagon range = rangeAt(distance);
  const float nearWidth = glm::length(nearRange_.ML - nearRange_.MR), width = glm::length(range.ML - range.MR);
  if (nearWidth == 0 || width == 0) return focus_;
  vec3 middle = (nearRange_.ML + nearRange_.MR) * 0.5f;
  middle.y = focus_.y;
  return middle + (focus_ - middle) * (nearWidth / width);
}

// Tilts the camera depending on its distance, and turns it depending on its position. If RotateX and RotateY are both
// false, returns false.
bool CameraMoveLimit::RotateCamera() {
  if (!RotateX && !RotateY) return false;
  const CameraMoveLimitParam& param = *param_;
  vec3 angles = GetCameraRotation();
  const float depth = param.CameraFar - param.CameraNear;
  if (RotateX) {
    const float nearness = depth == 0 ? 0 : glm::clamp(param.CameraFar - distance_, 0.0f, depth) / depth;
    angles.x = param.CameraFarRotation.x + nearness * param.RotateX_Angle;
  }
  if (RotateY && distance_ < param.CameraFar - 0.01f) {
    const vec3 way = turnTarget_ - GetCameraPosition();
    float bearing = anglesFromRotation(rotationBetween(turnForward_, {way.x, 0, way.z})).y;
    if (bearing > 180) bearing -= 360;
    angles.y = param.CameraFarRotation.y +
               glm::clamp(bearing * param.RotateY_Factor, -param.RotateY_Limit, param.RotateY_Limit);
  }
  UpdateCameraRotation(angles);
  if (LimitRange) moveIntoRange();
  return true;
}

void CameraMoveLimit::UpdateCameraRotation(vec3 angles) {
  const vec3 focus = focus_;
  const float distance = distance_;
  cameraTransform().setLocalAngles(angles);
  cameraTransform().setLocalPosition(focus - cameraTransform().forward() * distance);
  SetCameraFocus(focus);
  GenerateSceneMatrix();
}

void CameraMoveLimit::TouchRotateCameraAngle(float dis) {
  const auto turn = [&](float degrees) {
    const vec3 focus = GetCameraFocus();
    cameraTransform().turnAround(focus, up_, degrees);
    cameraTransform().lookAt(focus);
    GenerateSceneMatrix();
  };
  const float degrees = dis * kTouchTurnSpeed;
  turn(degrees);
  if (CheckLimitRange() || std::abs(cameraTransform().angles().y - kMiddleAngle) > kMostTurned) turn(-degrees);
}

void CameraMoveLimit::onFrame() {
  const bool isOutside = param_ && (distance_ < param_->CameraNear || distance_ > param_->CameraFar);
  if (!isSpringing_ || isZooming_ || !isOutside) {
    if (std::exchange(isSpringingBack_, false)) EventHelper::Do(OnAutoZoomEnd);
    return;
  }
  const float step = param_->ZoomSpringDelta * World::current().clock.unscaledDelta();
  if (distance_ < param_->CameraNear)
    Zoom(std::min(step, param_->CameraNear - distance_));
  else
    Zoom(-std::min(step, distance_ - param_->CameraFar));
  if (!std::exchange(isSpringingBack_, true)) EventHelper::Do(OnAutoZoomStart);
}

const MemberTable<CameraMoveLimit> kCameraMoveLimit = Members<&CameraMoveLimit::MapLayerName>{};

}  // namespace Ostra
