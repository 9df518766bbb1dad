#include "overlays/FollowObjectManager.h"

#include <algorithm>

#include "camera/CameraMove.h"
#include "core/RunTimer.h"
#include "ground/CurrentScene.h"
#include "ground/Ground.h"
#include "overlays/OverlaySeparation.h"
#include "overlays/Panel_FollowObjectBase.h"
#include "scenes/GameSceneManager.h"
#include "town/BuildingBuilder.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "ui/widgets/KeepClearArea.h"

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
// to `max`. Over the city the limits are narrow, so that texts can be read at every distance.
struct OverlayScale {
  float base, min, max;
};

OverlayScale scaleFor(GameSceneType scene) {
  if (scene == GameSceneType::PlayerScene)
    return ground().InInternal ? OverlayScale{0.8f, 0.6f, 1.4f} : OverlayScale{0.7f, 0.5f, 0.75f};
  switch (scene) {
    case GameSceneType::PlunderScene:
    case GameSceneType::PlunderMonsterScene:
    case GameSceneType::CityBattleScene:
    case GameSceneType::DuelBattleScene:
    case GameSceneType::ExpeditionScene: return {1.5f, 0.6f, 1.2f};
    case GameSceneType::Arena: return {0.8f, 0.6f, 1.2f};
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
      onRoot({half.x, 2 * half.y}) - middle, KeepClearArea::areasOn(*root_)};
}

std::optional<vec2> FollowObjectManager::Projection::operator()(
    vec3 point, const Panel_FollowObjectBase& item, float scale) const {
  const vec2 reach = item.Reach() * scale;
  const vec4 seen = toView * vec4(point, 1);
  if (seen.w <= 0 || std::abs(seen.x) > seen.w || std::abs(seen.y) > seen.w) return std::nullopt;
  const vec2 place = middle + toRight * (seen.x / seen.w) + toTop * (seen.y / seen.w);
  // The top edge of the screen would cut the overlay off.
  if (place.y + reach.y > middle.y + toTop.y) return std::nullopt;
  const bool movesOffCovers = item.AvoidsOverlays() && item.IsCheckPosByFrame();
  if (movesOffCovers) return place;
  const auto isBelow = [&](const Rect& cover) {
    return place.x + reach.x > cover.x && place.x - reach.x < cover.x + cover.width && place.y + reach.y > cover.y &&
           place.y < cover.y + cover.height;
  };
  return std::ranges::any_of(covered, isBelow) ? std::nullopt : std::optional(place);
}

// The menu over a selected altar already shows the hero's name.
static bool isNamedByMenu(const Panel_FollowObjectBase& item) {
  const auto chosen = ground().SelectBuilding;
  return chosen && item.GetType() == GameLib::KvUnit::ObjType::Hero &&
         CurrentScene::scene_status() == GameSceneType::PlayerScene && item.FollowTransform->isBelow(chosen->object());
}

void FollowObjectManager::update(TrackedOverlay& item, const Projection& projection, bool onlyMoved) const {
  if (!item.object || !item.object->FollowTransform) return;
  Panel_FollowObjectBase& shown = *item.object;
  const bool isThere = shown.FollowTransform->activeInTree() && !isNamedByMenu(shown);
  if (!isThere) shown.object().setActive(false);
  // Forgets the position, so that the overlay is positioned again when it reappears.
  if (!isThere || !shown.IsShow()) return void(item.lastPosition = kOutOfSight);
  const vec3 place = shown.Place();
  if (onlyMoved && glm::distance(place, std::exchange(item.lastPosition, place)) < 1e-5f) return;
  const auto local = projection(place + shown.Offset(), shown, scale_);
  shown.object().setActive(bool(local));
  if (!local) return;
  shown.transform().setLocalScale(vec3(scale_));
  item.place = *local;
  shown.transform().setLocalPosition({item.place + item.aside, 0});
}

// Moves overlays, such as the name tags of heroes, so that they don't cover each other.
void FollowObjectManager::separateTags(const Projection& projection, float part) {
  constexpr int kRounds = 8;  // how often to separate the overlays, because one separation can cause a new overlap
  std::vector<TrackedOverlay*> tags;
  std::vector<ReservedOverlayArea> all, fixed;
  const auto boxOf = [this](const TrackedOverlay& item) {
    const Rect area = item.object->Area();
    return ReservedOverlayArea{item.place + area.center() * scale_, vec2(area.width, area.height) * scale_ / 2.0f,
        !item.object->AvoidsOverlays()};
  };
  for (TrackedOverlay& item : items_) {
    if (!item.object || !item.object->object().active() || !item.object->IsShow()) continue;
    if (item.object->AvoidsOverlays())
      tags.push_back(&item);
    else if (const ReservedOverlayArea box = boxOf(item); box.half.x > 0)
      fixed.push_back(box);
  }
  std::ranges::sort(
      tags, std::greater(), [](const TrackedOverlay* tag) { return std::pair(tag->moves, tag->place.y); });
  for (const TrackedOverlay* const tag : tags) all.push_back(boxOf(*tag));
  all.insert(all.end(), fixed.begin(), fixed.end());
  for (const Rect& cover : projection.covered)
    all.push_back({cover.center(), vec2(cover.width, cover.height) / 2.0f, true});
  const std::vector<ReservedOverlayArea> before = all;
  for (int round = 0; round < kRounds; ++round) separateOverlays(all, 1);
  for (size_t i = 0; i < tags.size(); ++i) {
    tags[i]->aside = glm::mix(tags[i]->aside, all[i].middle - before[i].middle, part);
    tags[i]->object->transform().setLocalPosition({tags[i]->place + tags[i]->aside, 0});
  }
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
  separateTags(*projection, 1);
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
  constexpr float kApproachSpeed = 8;  // how fast overlays move away from each other; higher is faster
  separateTags(*projection, std::min(1.0f, kApproachSpeed * World::current().clock.delta()));
}

// --- Reasons to hide the overlays.

// While the player places a new building, the ground must be visible.
void FollowObjectManager::onPlacing(bool isPlacing) {
  isHideAllByCtrl_ = isPlacing;
  UpdateAllPos();
}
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
  *BuildingBuilder::OnPlacing += {this, &FollowObjectManager::onPlacing};
  *CameraMove::OnBeginChangePos += {this, &FollowObjectManager::onCameraMoves};
  *CameraMove::OnEndChangePos += {this, &FollowObjectManager::onCameraRests};
}

void FollowObjectManager::RemoveAllEvent() {
  RunTimer::Instance().OnUpdate -= {this, &FollowObjectManager::onFrame};
  screens().OnShowUIFinished -= {this, &FollowObjectManager::onScreenOpened};
  screens().OnCloseUIAfter -= {this, &FollowObjectManager::onScreenClosed};
  *BuildingBuilder::OnPlacing -= {this, &FollowObjectManager::onPlacing};
  *CameraMove::OnBeginChangePos -= {this, &FollowObjectManager::onCameraMoves};
  *CameraMove::OnEndChangePos -= {this, &FollowObjectManager::onCameraRests};
  isHideAllByCtrl_ = isHideAllByDrag_ = isHideAllByUIID_ = false;
}

}  // namespace Ostra
