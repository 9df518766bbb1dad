#include "ui/widgets/MapView.h"

#include <glm/gtc/matrix_transform.hpp>

#include "canvas/Canvas.h"
#include "canvas/CanvasGroup.h"
#include "ui/Screens.h"
#include "ui/UILayer.h"
#include "ui/UIManager.h"
#include "ui/widgets/KeepClearArea.h"

namespace Ostra {

namespace {

constexpr float kGround = 0.8f;          // usual height of the ground
constexpr float kSteep = 56, kLow = 44;  // camera angle in degrees: steeper from afar, flatter from nearby
constexpr float kAbove = 2.5f;  // LookAt() shows a place this far above the centre, because its description is below
constexpr float kSpeedLeft = 0.02f;  // fraction of the scroll speed after a drag that is left one second later
// When the camera is as far away as possible, the view moves towards the map's centre by this fraction of the way, so
// that the coasts are visible. From nearer, it moves less.
constexpr float kPullToCentre = 0.4f;
constexpr float kDistanceLeft = 0.004f;  // fraction of the distance to the target that is left after a second

}  // namespace

void MapView::onEnabled() {
  if (!Land) throw Error("The field Land of {} isn't set", object().path());
  sceneSun_ = Sun::shining();
  if (sceneSun_) sceneSun_->setEnabled(false);
  land_ = instantiate(*Land);
  places_.clear();
  land_->walk([&](const Object& object) {
    places_.emplace(object.name, const_cast<Object&>(object));
    return true;
  });
  camera_ = land_->componentBelow<Camera>(Search::All);
  if (!camera_) throw Error("{} has no camera", Land->name);
  updateCamera();
}

void MapView::onDisabled() {
  destroy(land_);
  if (sceneSun_) sceneSun_->setEnabled(true);
  fingers_.clear();
  showLowerLayers(true);
}

// Shows or hides the screens on lower layers. They would be drawn in front of the map.
void MapView::showLowerLayers(bool isShown) const {
  for (const UILayerType type : {UILayerType::BackLayer, UILayerType::MainViewLayer}) {
    const KvLib::UILayer* const layer = screens().GetLayer(type);
    if (!layer || !layer->LayerGameObject()) continue;
    const Ref<Object> all = layer->LayerGameObject();
    for (const Ref<Object>& canvas : all->children()) {
      Ref<CanvasGroup> group = canvas->component<CanvasGroup>();
      if (!group) group = canvas->add<CanvasGroup>();
      group->alpha = isShown ? 1.0f : 0.0f;
    }
  }
}

Ref<Object> MapView::place(const std::string& name) const {
  const auto found = places_.find(name);
  return found == places_.end() ? Ref<Object>() : found->second;
}

void MapView::LookAt(const std::string& name, bool atOnce) {
  const Ref<Object> there = place(name);
  if (!there) return;
  const vec3 at = land_->transform.toLocal(there->transform.position());
  remaining_ = glm::clamp(vec2(at.x, at.z - kAbove), Least, Most) - middle_;
  velocity_ = vec2(0);
  if (!atOnce) return;
  middle_ += std::exchange(remaining_, vec2(0));
  updateCamera();
}

void MapView::SetShown(const std::string& thing, bool isShown) {
  if (const Ref<Object> there = place(thing)) there->setActive(isShown);
}

void MapView::DriftApart(const std::string& thing) {
  if (drifting_) drifting_->setActive(false);
  drifting_ = place(thing);
  drifted_ = 0;
}

// Continues the animation of DriftApart(): the parts, such as clouds, move away from their common centre and shrink.
void MapView::drift(float delta) {
  constexpr float kSeconds = 3, kWay = 16;
  const std::vector<Ref<Object>> parts = drifting_->children();
  const float before = std::exchange(drifted_, std::min(drifted_ + delta / kSeconds, 1.0f));
  vec3 middle(0);
  for (const Ref<Object>& part : parts) middle += part->transform.localPosition() / static_cast<float>(parts.size());
  for (const Ref<Object>& part : parts) {
    const vec3 from = part->transform.localPosition(), away = from - middle;
    const vec3 way = glm::length(away) > 0.01f ? glm::normalize(vec3(away.x, 0, away.z)) : vec3(1, 0, 0);
    part->transform.setLocalPosition(from + way * kWay * (drifted_ * drifted_ - before * before));
    part->transform.setLocalScale(part->transform.localScale() * (1 - drifted_ * drifted_) / (1 - before * before));
  }
  if (drifted_ < 1) return;
  drifting_->setActive(false);
  drifting_ = nullptr;
}

// Returns the position on the ground under a pixel, in the map's space.
vec2 MapView::groundAt(vec2 pixel) const {
  const Ray ray = camera_->screenRay(pixel);
  const vec3 from = land_->transform.toLocal(ray.origin);
  const vec3 way = land_->transform.toLocal(ray.origin + ray.direction) - from;
  const float distance = way.y < -0.01f ? (kGround - from.y) / way.y : 0;
  return {from.x + way.x * distance, from.z + way.z * distance};
}

void MapView::OnBeginDrag(const PointerEvent& event) {
  fingers_[event.finger] = event.position;
  OnLookedAround();
}

void MapView::OnPointerClick(const PointerEvent& event) {
  if (event.hit && &*event.hit == &object()) OnLookedAround();
}

// One finger drags the map. Two fingers drag and zoom it.
void MapView::OnDrag(const PointerEvent& event) {
  const auto finger = fingers_.find(event.finger);
  if (finger == fingers_.end() || !land_) return;
  const vec2 before = std::exchange(finger->second, event.position);
  if (fingers_.size() > 1) {
    const vec2 other = (finger == fingers_.begin() ? std::next(finger) : fingers_.begin())->second;
    zoom(glm::distance(before, other) / std::max(glm::distance(event.position, other), 1.0f));
  }
  const vec2 pull = (groundAt(before) - groundAt(event.position)) / static_cast<float>(fingers_.size());
  const float delta = std::max(World::current().clock.unscaledDelta(), 0.001f);
  velocity_ = glm::mix(velocity_, pull / delta, 0.4f);
  middle_ += pull;
  updateCamera();
}

void MapView::zoom(float factor) {
  Distance = std::clamp(Distance * factor, Nearest, Farthest);
  updateCamera();
}

void MapView::updateCamera() {
  if (!camera_) return;
  const float far = std::clamp((Distance - Nearest) / std::max(Farthest - Nearest, 0.1f), 0.0f, 1.0f);
  middle_ = glm::clamp(middle_, Least, Most);
  const vec2 seen = glm::mix(middle_, (Least + Most) / 2.0f, kPullToCentre * far * far * far);
  const quat turn = rotationFromAngles({glm::mix(kLow, kSteep, far), 0, 0});
  camera_->transform().setLocalRotation(turn);
  camera_->transform().setLocalPosition(vec3(seen.x, kGround, seen.y) - turn * vec3(0, 0, Distance));
}

void MapView::onLate() {
  if (!land_) return;
  showLowerLayers(false);  // repeated each frame, because screens on lower layers may open later
  const float delta = World::current().clock.unscaledDelta();
  if (drifting_) drift(delta);
  if (fingers_.empty() && (remaining_ != vec2(0) || velocity_ != vec2(0))) {
    const vec2 step = remaining_ * (1 - std::pow(kDistanceLeft, delta));
    remaining_ -= step;
    middle_ += step + velocity_ * delta;
    velocity_ *= std::pow(kSpeedLeft, delta);
    if (glm::length(remaining_) < 0.01f) remaining_ = vec2(0);
    if (glm::length(velocity_) < 0.05f) velocity_ = vec2(0);
    updateCamera();
  }
  placeSigns();
}

// Returns whether a bar of this screen covers the position. A sign there would be visible through the bar.
bool MapView::isCovered(const RectTransform& area, vec2 place) const {
  constexpr vec2 kSide{44, 30};  // approximately half the width of a sign, and its height above its place on the map
  const Ref<Object> screen = object().parent();
  return std::ranges::any_of(*KeepClearArea::All, [&](const Ref<Object>& cover) {
    if (!screen || !cover->isBelow(*screen)) return false;
    const auto [low, high] = area.boundsOf(RectTransform::of(*cover));
    return place.x > low.x - kSide.x && place.x < high.x + kSide.x && place.y > low.y - kSide.y && place.y < high.y;
  });
}

void MapView::placeSigns() const {
  const RectTransform& area = RectTransform::of(object());
  const float size = std::clamp(SignDistance / Distance, 0.88f, 1.15f);
  for (const Ref<Object>& sign : object().children()) {
    const Ref<Object> there = place(sign->name);
    if (!there) continue;
    const Ref<Object> mark = there->child("Mark");
    const vec2 pixel(camera_->worldToScreen((mark ? mark : there)->transform.position()));
    const auto at = area.localPoint(pixel, Canvas::cameraOf(object()).get());
    if (!at) continue;
    RectTransform::of(*sign).setAnchoredPosition(*at);
    sign->transform.setLocalScale(vec3(isCovered(area, *at) ? 0 : size));
  }
}

const MemberTable<MapView> kMapView = Members<&MapView::Land, &MapView::Least, &MapView::Most, &MapView::Nearest,
    &MapView::Farthest, &MapView::Distance, &MapView::SignDistance, &MapView::OnLookedAround, &MapView::LookAt,
    &MapView::SetShown, &MapView::DriftApart, &MapView::GetLand>{};

}  // namespace Ostra
