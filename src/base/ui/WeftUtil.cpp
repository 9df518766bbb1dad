#include "ui/WeftUtil.h"

#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "world/Log.h"

namespace Ostra {

namespace {

template <class Point>
Point orZero(const std::optional<Point>& point, const char* operation) {
  if (!point) Log::error("{} failed!", operation);
  return point.value_or(Point(0));
}

vec2 onScreen(vec3 point, const Camera* camera) { return camera ? camera->worldToScreen(point) : point; }

}  // namespace

vec2 WeftUtil::WorldToLocalInRect(const RectTransform& rectTran, vec3 worldPos, const Camera* camera) {
  return orZero(rectTran.localPoint(onScreen(worldPos, camera), camera), "WorldToLocalInRect");
}

vec2 WeftUtil::ScreenToLocalInRect(const RectTransform& rectTran, vec2 screenPos, const Camera* camera) {
  return orZero(rectTran.localPoint(screenPos, camera), "ScreenToLocalInRect");
}

vec3 WeftUtil::ScreenToWorldInRect(const RectTransform& rectTran, vec2 screenPos, const Camera* camera) {
  return orZero(rectTran.worldPoint(screenPos, camera), "ScreenToWorldInRect");
}

void WEFTHelper::SetCanvasOrderInLayer(Ref<Canvas> canvas, int32_t sortingOrder) {
  canvas->overrideSorting = true;
  canvas->sortingOrder = sortingOrder;
}

vec3 WEFTHelper::World3DToWEFTCanvasPosition(const Camera& camera, const RectTransform& parent, vec3 value) {
  const Ref<Camera> interfaceCamera = screens().UICamera();
  return {parent.localPoint(camera.worldToScreen(value), interfaceCamera.get()).value_or(vec2(0)), 0};
}

}  // namespace Ostra
