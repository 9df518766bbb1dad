#include "objects/Camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "world/Global.h"

namespace Ostra {

float Camera::aspect() const {
  const ScreenSize& screen = service<ScreenSize>();
  return static_cast<float>(std::max(screen.width, 1)) / static_cast<float>(std::max(screen.height, 1));
}

// Returns half the width and height of the view at a distance.
vec2 Camera::halfView(float distance) const {
  if (orthographic) return {orthographicSize * aspect(), orthographicSize};
  const float width = std::max(aspect(), kNarrowestView.x / kNarrowestView.y);
  return distance * std::tan(glm::radians(fieldOfView) / 2) * vec2(width, width / aspect());
}

mat4 Camera::viewMatrix() const {
  const mat4 turn = glm::mat4_cast(glm::conjugate(transform().rotation()));
  return glm::translate(turn, -transform().position());
}

mat4 Camera::projectionMatrix() const {
  const vec2 half = halfView(nearPlane);
  return (orthographic ? glm::orthoLH_NO<float> : glm::frustumLH_NO<float>)(-half.x, half.x, -half.y, half.y, nearPlane,
      farPlane);
}

vec3 Camera::worldToScreen(vec3 point) const {
  const vec3 seen = viewMatrix() * vec4(point, 1);
  const vec2 fraction = vec2(seen) / halfView(seen.z) * 0.5f + 0.5f;
  const ScreenSize& screen = service<ScreenSize>();
  return {fraction.x * static_cast<float>(screen.width), fraction.y * static_cast<float>(screen.height), seen.z};
}

vec3 Camera::screenToWorld(vec3 pixel) const {
  const ScreenSize& screen = service<ScreenSize>();
  const vec2 fraction = vec2(pixel) / vec2(screen.width, screen.height);
  const vec3 seen((fraction * 2.0f - 1.0f) * halfView(pixel.z), pixel.z);
  return transform().position() + transform().rotation() * seen;
}

Ray Camera::viewRay(vec2 fraction) const {
  const ScreenSize& screen = service<ScreenSize>();
  return screenRay(fraction * vec2(screen.width, screen.height));
}

Ray Camera::screenRay(vec2 pixel) const {
  const vec3 from = screenToWorld({pixel, nearPlane});
  return {from, glm::normalize(screenToWorld({pixel, nearPlane + 1}) - from)};
}

float Camera::pixelSize(float distance) const {
  return 2 * halfView(distance).y / static_cast<float>(std::max(service<ScreenSize>().height, 1));
}

std::vector<Ref<Camera>> Camera::all() {
  std::vector<Ref<Camera>> cameras;
  for (const Ref<Camera>& camera : running())
    if (camera) cameras.push_back(camera);
  std::sort(cameras.begin(), cameras.end(),
      [](const Ref<Camera>& a, const Ref<Camera>& b) { return a->object().comesBefore(b->object()); });
  return cameras;
}

Ref<Camera> Camera::find(std::string_view name, std::string_view tag) {
  Ref<Camera> first;
  for (const Ref<Camera>& camera : running()) {
    if (!camera || (!name.empty() && camera->object().name != name) || (!tag.empty() && camera->object().tag != tag))
      continue;
    if (!first || camera->object().comesBefore(first->object())) first = camera;
  }
  return first;
}

Ref<Camera> Camera::main() { return find({}, "MainCamera"); }

const MemberTable<Camera> kCamera =
    Members<&Camera::orthographic, &Camera::fieldOfView, &Camera::orthographicSize, &Camera::nearPlane,
        &Camera::farPlane, &Camera::layers, &Camera::depth, &Camera::clearsColor, &Camera::background>{};

}  // namespace Ostra
