#include "overlays/FollowObjectManager.h"

#include <algorithm>

#include "camera/CameraMove.h"
#include "core/RunTimer.h"
#include "ground/Ground.h"
#include "overlays/Panel_FollowObjectBase.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHandOvers.h"
#include "ui/UIManager.h"

namespace Ostra {

using KvLib::GameSceneType, KvLib::UIManager;

namespace {

constexpr vec3 kOutOfSight{6000, 6000, 0};
// While none of these is open there is nothing over the scene.
constexpr std::string_view kMainViews[] = {"Panel_PlayerMainView", "Panel_InternalView", "Panel_BattleMainView",
    "Panel_RecorderView", "Panel_Arena", "Panel_KingdomMain"};

bool isMainView(const std::string& uiID) { return std::ranges::count(kMainViews, uiID) > 0; }

Ref<Camera> sceneCamera() {
  const Ref<CameraMove> move = CameraMove::Instance();
  return move ? move->GetCamera() : nullptr;
}

// At a distance of 32, and the limits of it.
struct Scale {
  float base, min, max;
};

Scale scaleFor(GameSceneType scene) {
  if (scene == GameSceneType::PlayerScene)
    return ground().InInternal ? Scale{0.8f, 0.6f, 1.4f} : Scale{0.7f, 0.4f, 1.2f};
  switch (scene) {
    case GameSceneType::PlunderScene:
    case GameSceneType::PlunderMonsterScene:
    case GameSceneType::CityBattleScene:
    case GameSceneType::DuelBattleScene:
    case GameSceneType::ExpeditionScene: return {1.5f, 0.6f, 1.2f};
    case GameSceneType::PveScene:
      return battleHandOvers().battle().sort == 1 ? Scale{0.8f, 0.6f, 1.2f} : Scale{1, 0.6f, 1.4f};
    default: return {1, 0.6f, 1.4f};
  }
}

bool isInView(const Camera& camera, vec3 point) {
  const Transform& place = camera.transform();
  if (glm::dot(place.rotation() * vec3(0, 0, 1), point - place.position()) <= 0) return false;
  const vec2 pixel(camera.worldToScreen(point));
  const Screen& screen = service<Screen>();
  return pixel.x >= 0 && pixel.y >= 0 && pixel.x <= static_cast<float>(screen.width) &&
         pixel.y <= static_cast<float>(screen.height);
}

}  // namespace

void FollowObjectManager::Add(Ref<Panel_FollowObjectBase> item) {
  if (!root_) root_ = item->ParentRectTransform;
  if (std::ranges::find(items_, item, &Item::object) != items_.end()) return;
  items_.push_back({item, kOutOfSight, item->IsCheckPosByFrame()});
  if (isHideAll()) return item->transform().setLocalPosition(kOutOfSight);
  reckonScale();
  update(items_.back(), false);
}

void FollowObjectManager::Remvoe(Panel_FollowObjectBase& item) {
  std::erase_if(items_, [&](const Item& each) { return !each.object || each.object.get() == &item; });
}

void FollowObjectManager::update(Item& item, bool onlyMoved) {
  const Ref<Camera> camera = sceneCamera();
  if (isHideAll() || !item.object || !item.object->FollowTransform || !camera || !item.object->IsShow()) return;
  Panel_FollowObjectBase& shown = *item.object;
  const vec3 place = shown.FollowTransform->transform.position();
  if (onlyMoved && glm::distance(place, std::exchange(item.lastPosition, place)) < 1e-5f) return;
  const vec3 point = place + shown.SelfOffset;
  const bool isSeen = isInView(*camera, point);
  shown.object().setActive(isSeen);
  if (!isSeen) return;
  shown.transform().setLocalScale(vec3(scale_));
  const vec2 pixel(camera->worldToScreen(point));
  if (const auto local = shown.ParentRectTransform->localPoint(pixel, UIManager::Instance().UICamera().get()))
    shown.transform().setLocalPosition({*local, 0});
}

void FollowObjectManager::reckonScale() {
  constexpr float kDistance = 32;
  const Ref<CameraMove> camera = CameraMove::Instance();
  if (!camera) return;
  const GameSceneType scene = KvLib::GameSceneManager::Instance().CurSceneType();
  const float distance = camera->GetCameraDistance(false);
  if (distance == distance_ && scene == scene_) return;
  scene_ = scene;
  distance_ = distance;
  const Scale scale = scaleFor(scene);
  scale_ = distance > 0 ? std::clamp(scale.base * kDistance / distance, scale.min, scale.max) : scale.max;
}

void FollowObjectManager::UpdateAllPos() {
  if (isHideAll() || !root_ || !sceneCamera()) return;
  root_->transform().setLocalPosition(vec3(0));
  reckonScale();
  for (Item& item : items_) update(item, false);
}

void FollowObjectManager::hideAll() {
  if (root_) root_->transform().setLocalPosition(kOutOfSight);
}

void FollowObjectManager::onFrame() {
  for (Item& item : items_)
    if (item.moves) update(item, true);
}

// ---- What hides them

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
  UIManager::Instance().OnShowUIFinished += {this, &FollowObjectManager::onScreenOpened};
  UIManager::Instance().OnCloseUIAfter += {this, &FollowObjectManager::onScreenClosed};
  *CameraMove::OnBeginChangePos += {this, &FollowObjectManager::onCameraMoves};
  *CameraMove::OnEndChangePos += {this, &FollowObjectManager::onCameraRests};
}

void FollowObjectManager::RemoveAllEvent() {
  RunTimer::Instance().OnUpdate -= {this, &FollowObjectManager::onFrame};
  UIManager::Instance().OnShowUIFinished -= {this, &FollowObjectManager::onScreenOpened};
  UIManager::Instance().OnCloseUIAfter -= {this, &FollowObjectManager::onScreenClosed};
  *CameraMove::OnBeginChangePos -= {this, &FollowObjectManager::onCameraMoves};
  *CameraMove::OnEndChangePos -= {this, &FollowObjectManager::onCameraRests};
  isHideAllByCtrl_ = isHideAllByDrag_ = isHideAllByUIID_ = false;
}

}  // namespace Ostra
