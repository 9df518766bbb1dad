#include "camera/BoundedCamera.h"

#include "app/Input.h"
#include "core/LogConsole.h"
#include "ground/Ground.h"
#include "objects/Layers.h"
#include "physics/Queries.h"

namespace Ostra {

// Called in each frame, because the window can be resized at any time.
void BoundedCamera::measureScreen() {
  const ScreenSize& screen = service<ScreenSize>();
  screenCenter_ = vec2(screen.width / 2, screen.height / 2);
  screenDiagonal_ = glm::length(vec2(screen.width, screen.height));
}

std::optional<vec3> BoundedCamera::groundAt(vec2 screenPos, const char* layer, bool HighLayer) const {
  constexpr float kLongestSight = 20000;
  const Ref<Object> center = ground().MapCenter;  // parent of the surfaces of raised ground
  for (const RayHit& hit : castRayThrough(TargetCamera->screenRay(screenPos), kLongestSight, 1 << layerNamed(layer)))
    if (HighLayer || !center || hit.object().parent() != center) return hit.point;
  return std::nullopt;
}

std::optional<vec3> BoundedCamera::GetMapPosition(vec2 screenPos, bool HighLayer) const {
  const auto point = groundAt(screenPos, "Building", HighLayer);
  if (!point) EditorLog::Log("~~~~~~~~~~~~~~~~OutOfRange");
  return point;
}

std::optional<vec3> BoundedCamera::GetExploreMapPosition(vec2 screenPos, bool HighLayer) const {
  return groundAt(screenPos, "Map", HighLayer);
}

void BoundedCamera::LookAt(vec3 focus) {
  const vec3 d = focus - GetPosition();
  cameraTransform().lookAt(focus, glm::cross(d, glm::cross(vec3(0, 1, 0), d)));
}

void BoundedCamera::LookAt(vec3 focus, vec3 right) {
  cameraTransform().lookAt(focus, glm::cross(focus - GetPosition(), right));
}

float BoundedCamera::GetCameraDistance(bool realtime) const { return limit_ ? limit_->GetCameraDistance(realtime) : 0; }

float BoundedCamera::GetCameraDistanceZoo() const {
  const float near = limit_->GetCameraNear(), far = limit_->GetCameraFar();
  return (GetCameraDistance(true) - near) / (far - near);
}

void BoundedCamera::LastCamera() {
  const vec3 focus = limit_->GetCameraFocus();
  nowDistance_ = glm::length(GetPosition() - focus);
  limit_->SetCameraFocus(focus);
}

void BoundedCamera::Shift(vec3 way) {
  SetPosition(GetPosition() + way);
  LastCamera();
  Zoom(0);
}

}  // namespace Ostra
