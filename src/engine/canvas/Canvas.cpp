#include "canvas/Canvas.h"

#include "canvas/CanvasUpdater.h"
#include "canvas/EventSystem.h"
#include "world/Global.h"

namespace Ostra {

void Canvas::onCreated() {
  RectTransform::of(object());
  service<CanvasUpdater>();  // creates it, so that each frame has a layout stage from now on
  service<EventSystem>();    // creates it, so that fingers and mouse raise events from now on
}

void Canvas::onEnabled() { service<CanvasUpdater>().add(*this); }
void Canvas::onDisabled() { service<CanvasUpdater>().remove(*this); }

bool Canvas::isRoot() const {
  const Ref<Object> parent = object().parent();
  return !parent || !parent->componentAbove<Canvas>(Search::All);
}

Canvas& Canvas::root() const {
  const Canvas* top = this;
  for (Ref<Object> above = object().parent(); above; above = above->parent())
    if (const Ref<Canvas> canvas = above->component<Canvas>()) top = canvas.get();
  return const_cast<Canvas&>(*top);
}

Ref<Camera> Canvas::cameraOf(const Object& object) {
  const Ref<Canvas> canvas = object.componentAbove<Canvas>(Search::All);
  return canvas ? canvas->root().camera() : nullptr;
}

Ref<Camera> Canvas::camera() const {
  // A camera below this canvas can't determine the canvas's position.
  const auto fits = [&](const Ref<Camera>& camera) { return !camera->object().isBelow(object()); };
  if (camera_ && fits(camera_)) return camera_;
  Ref<Camera> last;
  for (const Ref<Camera>& camera : Camera::all())
    if (camera->layers & 1 << (object().layer & 31) && (!last || camera->depth >= last->depth) && fits(camera))
      last = camera;
  return last;
}

void Canvas::setCamera(Ref<Camera> camera) {
  camera_ = camera;
  transform().markMoved();
}

void Canvas::setPlaneDistance(float distance) {
  planeDistance_ = distance;
  transform().markMoved();
}

float Canvas::scaleFactor() const {
  const Canvas& top = root();
  const Ref<CanvasScaler> scaler = top.component<CanvasScaler>();
  return scaler ? scaler->scaleFactor() : 1;
}

std::optional<vec2> Canvas::fillView(vec3& position, quat& rotation, vec3& scale) {
  if (!isRoot()) return std::nullopt;
  const ScreenSize& screen = service<ScreenSize>();
  const vec2 pixels(std::max(screen.width, 1), std::max(screen.height, 1));
  const vec2 middle = pixels / 2.0f;
  const float factor = scaleFactor();
  vec3 center(middle, planeDistance_);
  quat turn(1, 0, 0, 0);
  float unit = factor;  // world units per canvas unit
  if (const Ref<Camera> camera = this->camera()) {
    // A canvas that is closer than the near plane gets the size that the view has at the near plane. Otherwise its size
    // could be 0.
    const float seenAt = camera->orthographic ? 0 : std::max(planeDistance_, camera->nearPlane);
    unit *= camera->pixelSize(seenAt);
    turn = camera->transform().rotation();
    center = camera->transform().position() + turn * vec3(0, 0, planeDistance_);
  }
  const Ref<Object> parent = object().parent();
  position = parent ? parent->transform.toLocal(center) : center;
  rotation = parent ? glm::inverse(parent->transform.rotation()) * turn : turn;
  scale = vec3(unit) / (parent ? parent->transform.scale() : vec3(1));
  return pixels / factor;
}

Canvas::ViewState Canvas::view() const {
  const ScreenSize& screen = service<ScreenSize>();
  ViewState view{screen.width, screen.height, mat4(0), 0, scaleFactor()};
  if (const Ref<Camera> camera = this->camera()) {
    view.camera = camera->transform().matrix();
    view.size = camera->orthographic ? -camera->orthographicSize : camera->fieldOfView;
  }
  return view;
}

void Canvas::refresh() {
  const ViewState now = view();
  if (now == filled_) return;
  filled_ = now;
  transform().markMoved();
}

void CanvasScaler::setReferenceResolution(vec2 resolution) {
  referenceResolution_ = resolution;
  transform().markMoved();
}

void CanvasScaler::setMatchWidthOrHeight(float match) {
  matchWidthOrHeight_ = match;
  transform().markMoved();
}

float CanvasScaler::scaleFactor() const {
  const ScreenSize& screen = service<ScreenSize>();
  const vec2 factors =
      vec2(std::max(screen.width, 1), std::max(screen.height, 1)) / glm::max(referenceResolution_, vec2(1));
  // The interpolation is logarithmic, so that doubling one side and halving the other cancel out.
  if (matchWidthOrHeight_ <= 0) return factors.x;
  if (matchWidthOrHeight_ >= 1) return factors.y;
  return std::exp2(glm::mix(std::log2(factors.x), std::log2(factors.y), matchWidthOrHeight_));
}

const MemberTable<Canvas> Canvas::kMembers = {
    {"camera", &Canvas::camera_},
    {"planeDistance", &Canvas::planeDistance_},
    Members<&Canvas::overrideSorting, &Canvas::sortingLayer, &Canvas::sortingOrder>{},
};

const MemberTable<CanvasScaler> CanvasScaler::kMembers = {
    {"referenceResolution", &CanvasScaler::referenceResolution_},
    {"matchWidthOrHeight", &CanvasScaler::matchWidthOrHeight_},
};

}  // namespace Ostra
