#include "overlays/FollowObjectManager.h"

#include <algorithm>

#include "camera/CameraMove.h"
#include "core/RunTimer.h"
#include "ground/CurrentScene.h"
#include "ground/Ground.h"
#include "overlays/Panel_FollowObjectBase.h"
#include "scenes/GameSceneManager.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

using KvLib::GameSceneType, KvLib::UIManager;

namespace {

constexpr vec3 kOutOfSight{6000, 6000, 0};
// When one of these screens closes, all overlays are hidden until one of them opens again.
constexpr std::string_view kMainViews[] = {"Panel_PlayerMainView", "Panel_InternalView", "Panel_BattleMainView",
    "Panel_RecorderView", "Panel_Arena", "Panel_Performing", "Panel_KingdomMain"};

bool isMainView(const std::string& uiID) { return std::ranges::count(kMainViews, uiID) > 0; }

Ref<Camera> sceneCamera() {
  const Ref<CameraMove> move = CameraMove::Instance();
  return move ? move->GetCamera() : nullptr;
}

ivec2 screenSize() {
  const ScreenSize& screen = service<ScreenSize>();
  return {screen.width, screen.height};
}

// Scale of the overlays. `base` is the scale at a camera distance of 32, before it is limited to the range from `min`
// to `max`.
struct OverlayScale {
  float base, min, max;
};

OverlayScale scaleFor(GameSceneType scene) {
  if (scene == GameSceneType::PlayerScene)
    return ground().InInternal ? OverlayScale{0.8f, 0.6f, 1.4f} : OverlayScale{0.7f, 0.4f, 1.2f};
  switch (scene) {
    case GameSceneType::PlunderScene:
    case GameSceneType::PlunderMonsterScene:
    case GameSceneType::CityBattleScene:
    case GameSceneType::DuelBattleScene:
    case GameSceneType::ExpeditionScene: return {1.5f, 0.6f, 1.2f};
    default: return CurrentScene::IsStageOfHeroes() ? OverlayScale{0.8f, 0.6f, 1.2f} : OverlayScale{1, 0.6f, 1.4f};
  }
}

}  // namespace

void FollowObjectManager::Add(Ref<Panel_FollowObjectBase> item) {
  if (!root_) root_ = item->ParentRectTransform;
  if (const auto known = std::ranges::find(items_, item, &TrackedOverlay::object); known != items_.end())
    return void(known->lastPosition = kOutOfSight);  // the overlay was reused for another target
  items_.push_back({item, kOutOfSight, item->IsCheckPosByFrame()});
  if (isHideAll()) return item->transform().setLocalPosition(kOutOfSight);
  updateScale();
  if (const auto projection = this->projection()) update(items_.back(), *projection, false);
}

void FollowObjectManager::Remvoe(Panel_FollowObjectBase& item) {
  std::erase_if(items_, [&](const TrackedOverlay& each) { return !each.object || each.object.get() == &item; });
}

std::optional<FollowObjectManager::Projection> FollowObjectManager::projection() const {
  const Ref<Camera> camera = sceneCamera();
  if (isHideAll() || !root_ || !camera) return std::nullopt;
  const ScreenSize& screen = service<ScreenSize>();
  const vec2 half = vec2(screen.width, screen.height) / 2.0f;
  const auto onRoot = [&, eye = screens().UICamera()](
                          vec2 pixel) { return root_->localPoint(pixel, eye.get()).value_or(vec2(0)); };
  const vec2 middle = onRoot(half);
  return Projection{camera->projectionMatrix() * camera->viewMatrix(), middle, onRoot({2 * half.x, half.y}) - middle,
      onRoot({half.x, 2 * half.y}) - middle};
}

std::optional<vec2> FollowObjectManager::Projection::operator()(vec3 point) const {
  const vec4 seen = toView * vec4(point, 1);
  if (seen.w <= 0 || std::abs(seen.x) > seen.w || std::abs(seen.y) > seen.w) return std::nullopt;
  return middle + toRight * (seen.x / seen.w) + toTop * (seen.y / seen.w);
}

void FollowObjectManager::update(TrackedOverlay& item, const Projection& projection, bool onlyMoved) const {
  if (!item.object || !item.object->FollowTransform) return;
  Panel_FollowObjectBase& shown = *item.object;
  const bool isThere = shown.FollowTransform->activeInTree();
  if (!isThere) shown.object().setActive(false);
  // Forgets the position, so that the overlay is positioned again when it reappears.
  if (!isThere || !shown.IsShow()) return void(item.lastPosition = kOutOfSight);
  const vec3 place = shown.Place();
  if (onlyMoved && glm::distance(place, std::exchange(item.lastPosition, place)) < 1e-5f) return;
  const auto local = projection(place + shown.SelfOffset);
  shown.object().setActive(bool(local));
  if (!local) return;
  shown.transform().setLocalScale(vec3(scale_));
  shown.transform().setLocalPosition({*local, 0});
}

void FollowObjectManager::updateScale() {
  constexpr float kDistance = 32;
  const Ref<CameraMove> camera = CameraMove::Instance();
  if (!camera) return;
  const GameSceneType scene = KvLib::GameSceneManager::Instance().CurSceneType();
  const float distance = camera->GetCameraDistance(false);
  if (distance == distance_ && scene == scene_) return;
  scene_ = scene;
  distance_ = distance;
  const OverlayScale scale = scaleFor(scene);
  scale_ = distance > 0 ? std::clamp(scale.base * kDistance / distance, scale.min, scale.max) : scale.max;
}

void FollowObjectManager::UpdateAllPos() {
  if (isHideAll() || !root_) return hideAll();
  screen_ = screenSize();
  root_->transform().setLocalPosition(vec3(0));
  updateScale();
  const auto projection = this->projection();
  if (!projection) return;
  for (TrackedOverlay& item : items_) update(item, *projection, false);
}

void FollowObjectManager::hideAll() {
  if (root_) root_->transform().setLocalPosition(kOutOfSight);
}

void FollowObjectManager::onFrame() {
  if (screen_ != screenSize()) return UpdateAllPos();
  if (std::ranges::none_of(items_, &TrackedOverlay::moves)) return;
  const auto projection = this->projection();
  if (!projection) return;
  for (TrackedOverlay& item : items_)
    if (item.moves) update(item, *projection, true);
}

// --- Reasons to hide the overlays.

void FollowObjectManager::onCameraMoves() {
  isHideAllByDrag_ = true;
  hideAll();
}
void FollowObjectManager::onCameraRests() {
  isHideAllByDrag_ = false;
  UpdateAllPos();
}
void FollowObjectManager::onScreenOpened(const std::string& uiID) {
  if (!isMainView(uiID)) return;
  isHideAllByUIID_ = false;
  UpdateAllPos();
}
void FollowObjectManager::onScreenClosed(const std::string& uiID) {
  if (!isMainView(uiID)) return;
  isHideAllByUIID_ = true;
  hideAll();
}

void FollowObjectManager::InitEvent() {
  RunTimer::Instance().OnUpdate += {this, &FollowObjectManager::onFrame};
  screens().OnShowUIFinished += {this, &FollowObjectManager::onScreenOpened};
  screens().OnCloseUIAfter += {this, &FollowObjectManager::onScreenClosed};
  *CameraMove::OnBeginChangePos += {this, &FollowObjectManager::onCameraMoves};
  *CameraMove::OnEndChangePos += {this, &FollowObjectManager::onCameraRests};
}

void FollowObjectManager::RemoveAllEvent() {
  RunTimer::Instance().OnUpdate -= {this, &FollowObjectManager::onFrame};
  screens().OnShowUIFinished -= {this, &FollowObjectManager::onScreenOpened};
  screens().OnCloseUIAfter -= {this, &FollowObjectManager::onScreenClosed};
  *CameraMove::OnBeginChangePos -= {this, &FollowObjectManager::onCameraMoves};
  *CameraMove::OnEndChangePos -= {this, &FollowObjectManager::onCameraRests};
  isHideAllByCtrl_ = isHideAllByDrag_ = isHideAllByUIID_ = false;
}

}  // namespace Ostra
