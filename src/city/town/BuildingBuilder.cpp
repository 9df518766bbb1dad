#include "town/BuildingBuilder.h"

#define GLM_ENABLE_EXPERIMENTAL
#include <glm/gtx/intersect.hpp>

#include "account/PlayerInfo.h"
#include "app/Input.h"
#include "assets/AssetItemManagers.h"
#include "assets/SoundManager.h"
#include "buildings/BuildGroups.h"
#include "buildings/BuildHelper.h"
#include "camera/CameraMove.h"
#include "canvas/EventSystem.h"
#include "canvas/InputField.h"
#include "core/AppPersistentDataPathFileHelper.h"
#include "core/GameConfigManager.h"
#include "core/OstraUtil.h"
#include "core/WEFTHelper.h"
#include "ground/CurrentScene.h"
#include "ground/GameSceneHelper.h"
#include "ground/GridQueries.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "heroes/HeroData.h"
#include "objects/Layers.h"
#include "physics/Queries.h"
#include "tables/LanguageManager.h"
#include "tables/SoundTableItem.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "town/BuildingBubble.h"
#include "town/BuildingDefendRange.h"
#include "town/BuildingMenu.h"
#include "town/BuildingObjects.h"
#include "town/BuildingRemoval.h"
#include "town/BuildingWorkManager.h"
#include "town/CityPeople.h"
#include "town/EngineBuilding.h"
#include "ui/Screens.h"
#include "ui/TouchEvent.h"
#include "ui/UIManager.h"

namespace Ostra {

using KvLib::GameSceneType, KvLib::UIManager;

Global<Callback<std::string>> BuildingBuilder::SelectBuildingAction;

namespace {

constexpr float kRayLength = 20000;
constexpr const char *kMainView = "Panel_PlayerMainView", *kSelectedLayer = "AttackTarget", *kOtherLayer = "Default";
constexpr float kCoverFadeSeconds = 4;  // seconds in which the highlight of the occupied cells fades out after a tap

bool isAltar(const BuildingInfo& building) { return building.GetTID() == BuildTID::ShenJiang; }

// If an altar or a part of the gate is selected, the finger holds it only if it hits its collider. For all other
// buildings, the cell and the model below the finger decide; in the stage editor also for the gate, which can be moved
// there.
bool hasCollider(const BuildingInfo& building) {
  constexpr const char* kGate[] = {BuildTID::GATE, BuildTID::GATE_RUIN, BuildTID::GATEWALL};
  return isAltar(building) ||
         (!GameConfigManager::IsGameEditor() && std::ranges::find(kGate, building.GetTID()) != std::end(kGate));
}

bool isBattleWithoutCity() { return CurrentScene::CurBattleStage() == BattleStage::OutCastle; }

// Returns whether the touch was a tap. Returns false after a drag and at the end of a zoom.
bool isTap() {
  const Ref<TouchEvent> surface = TouchEvent::Instance();
  return !CameraMove::Instance()->IsDragging() && (!surface || surface->IsTap());
}

std::vector<RayHit> hitsBelowFinger(Ref<Camera> camera, const char* layer) {
  if (!camera) return {};
  return castRayThrough(camera->screenRay(CameraMove::GetInputPos()), kRayLength, 1 << layerNamed(layer));
}

// Returns the distance at which the ray hits the opaque parts of the object. None: the ray misses them. The shadow and
// the light on the ground around a building aren't opaque.
std::optional<float> distanceTo(const Object& body, const Ray& ray) {
  const auto isSeeThrough = [](const auto& material) { return material && material->isSeeThrough(); };
  std::optional<float> nearest;
  for (const auto& renderer : body.componentsBelow<MeshRenderer>(Search::Active)) {
    if (!renderer->mesh || std::ranges::any_of(renderer->sharedMaterials, isSeeThrough)) continue;
    const mat4 toMesh = glm::inverse(renderer->transform().matrix());
    const vec3 from(toMesh * vec4(ray.origin, 1)), way(toMesh * vec4(ray.direction, 0));
    const Mesh& mesh = *renderer->mesh;
    const vec3 toMiddle = mesh.bounds().center - from;
    if (glm::length(glm::cross(toMiddle, glm::normalize(way))) > mesh.bounds().radius) continue;
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
      const auto corner = [&](size_t n) { return mesh.vertices[mesh.indices[i + n]].position; };
      vec2 place;
      float distance = 0;
      if (glm::intersectRayTriangle(from, way, corner(0), corner(1), corner(2), place, distance) && distance > 0)
        nearest = std::min(nearest.value_or(distance), distance);
    }
  }
  return nearest;
}

Ray rayBelowFinger() { return CameraMove::Instance()->GetCamera()->screenRay(CameraMove::GetInputPos()); }

// Returns the nearest building with its model below the finger. So a tap on a roof selects that house, although the
// cell below the finger is free ground behind the house.
Ref<BuildingInfo> modelBelowFinger() {
  const Ray ray = rayBelowFinger();
  Ref<BuildingInfo> found;
  float nearest = kRayLength;
  for (const auto& [guid, record] : ground().BuildingList) {
    const Ref<BuildingInfo> building = record->buildingInfo;
    if (!building || !building->Build || !building->object().activeInTree()) continue;
    if (const auto distance = distanceTo(*building->Build, ray); distance && *distance < nearest) {
      nearest = *distance;
      found = building;
    }
  }
  return found;
}

Ref<BuildingInfo> createdBuilding(const std::string& tid, int64_t asked, int64_t given) {
  const Ref<BuildingInfo> made = given ? BuildingObjects::Get(given) : nullptr;
  if (!made) Log::error("CreateBuilding failed, tid = {}, buildId = {}", tid, asked);
  return made;
}

// Returns whether the building can't be selected in this scene. Clan buildings are only decoration. In the layout
// editor, only the buildings that belong to a layout can be moved: see Layouts::Movable.
bool isScenery(const BuildingInfo& building) {
  const GameSceneType scene = CurrentScene::scene_status();
  return scene == GameSceneType::ClanScene || (scene == GameSceneType::EditScene && !building.data->CoudldUseInEdit());
}

// Returns whether a tap can't select the building, for example because other obstacles must be cleared first.
bool isBlocked(const BuildingInfo& building) {
  return isScenery(building) || (building.data->Group == BuildGroupType::Obstacle &&
                                    !BuildingRemoval::HasNoRemoveBaseRequirement(*building.data));
}

// Returns the altar below the finger if it stands before the gate.
Ref<BuildingInfo> altarBeforeGate() {
  const int32_t index = GameSceneHelper::Instance()->GetGateHeroPointIndex(CameraMove::GetInputPos());
  for (const auto& [guid, record] : ground().BuildingList)
    if (index >= 1 && record->buildingInfo && record->buildingInfo->ShenjiangIndex == index)
      return record->buildingInfo;
  return nullptr;
}

}  // namespace

bool BuildingBuilder::IsEditModel() {
  const GameSceneType scene = CurrentScene::scene_status();
  return scene == GameSceneType::MapGridEditScene || scene == GameSceneType::PveEditor ||
         scene == GameSceneType::EditScene;
}

void BuildingBuilder::onStart() {
  if (const Ref<TouchEvent> surface = TouchEvent::Instance()) {
    surface->onPress += {this, &BuildingBuilder::OnPress};
    surface->onDrag += {this, &BuildingBuilder::OnDrag};
  }
  if (const Ref<CameraMove> camera = CameraMove::Instance())
    if (const Ref<Object> child = camera->GetCamera()->object().child("Camera"))
      selectionCamera_ = child->component<Camera>();
}

void BuildingBuilder::onFrame() {
  followFinger();
  if (GameConfigManager::IsGameEditor()) handleDesignerKeys();
}

// Handles keys for level designers. Delete removes the selected building, and S exports a table of all buildings. While
// a text field is selected, the keys do nothing.
void BuildingBuilder::handleDesignerKeys() {
  const Ref<Object> selected = service<EventSystem>().selected();
  if (selected && selected->component<InputField>()) return;
  const std::multiset<Key>& pressed = service<Input>().pressed;
  if (pressed.contains(Key::Delete)) CancelBuild();
  if (!pressed.contains(keyOf('s'))) return;
  std::string table;
  for (const auto& [guid, each] : ground().BuildingList)
    table += fmt::format("{},{},1,{},{}\n", each->CodeName, each->Group, each->PosX, each->PosY);
  constexpr const char* kFile = "map.csv";
  AppPersistentDataPathFileHelper::CreateLocalFile(kFile, table);
  screens().Alert(LanguageManager::GetLanguageText("UI_GrowActivity_00"),
      "地图文件成功生成到" + AppPersistentDataPathFileHelper::FullPath(kFile));
}

void BuildingBuilder::onDestroyed() {
  const Ref<TouchEvent> surface = TouchEvent::Instance();
  if (!surface) return;
  surface->onPress -= {this, &BuildingBuilder::OnPress};
  surface->onDrag -= {this, &BuildingBuilder::OnDrag};
}

// --- Touches.

void BuildingBuilder::OnPress(bool isDown) {
  if (!enableAction_ || ground().InInternal || isBattleWithoutCity()) return;
  if (isDown)
    beginPress();
  else
    endPress();
}

void BuildingBuilder::beginPress() {
  setPressed(nullptr);
  const bool isTaking = IsEditModel() && !selected_ && (isDeleteState_ || isClipScreenState_);
  if (!isTaking && selected_) {
    if (IsPressBuilding(*selected_))
      setPressed(selected_);
    else if (!isNewCreate_)
      DoBuilding(true);
  }
  if (pressed_)
    CameraMove::Instance()->ActionEnable(false);
  else
    CameraMove::Instance()->OnPressed(true);
}

void BuildingBuilder::OnDrag(vec2 delta) {
  if (!enableAction_ || ground().InInternal) return;
  if (!dragged_ && pressed_ && pressed_->IsCanMove() && PlayerInfo::Instance().IsMyCity() &&
      CurrentScene::scene_status() != GameSceneType::ClanScene) {
    dragged_ = pressed_;
    if (!IsEditModel() && screens().IsShow(kMainView)) {
      screens().Close(kMainView);
      hasClosedMain_ = true;
    }
  }
  if (!dragged_) return CameraMove::Instance()->OnDrag(delta);
  if (!isNewCreate_)
    if (const Ref<BuildingMenu> menu = BuildingMenu::Instance()) menu->SetActive(false);
  std::shared_ptr<GridInfo> cell = GetCurrentDragGridInfo(*dragged_);
  if (!cell || (dragged_->gridInfo && cell->PX == dragged_->gridInfo->PX && cell->PY == dragged_->gridInfo->PY)) return;

  BuildingObjects::moveTo(*dragged_, std::move(cell));
  const bool canStand = isAltar(*dragged_) ? moveAltar(*dragged_) : dragged_->checkCanBuild();
  SetGridSprite(dragged_, canStand);
  SetOverflow(dragged_, !canStand);
  ShowDragArea();
}

// Moves a new building to the nearest free position. New buildings appear in the middle of the screen, where another
// building may stand.
void BuildingBuilder::MoveToFreePlace(Ref<BuildingInfo> building) {
  if (!building->gridInfo) return;
  const std::shared_ptr<GridInfo> before = building->gridInfo;
  const int32_t farthest = std::max(ground().Grid_X, ground().Grid_Y);
  for (int32_t distance = 0; distance < farthest; ++distance)
    for (int32_t x = -distance; x <= distance; ++x)
      for (int32_t y = -distance; y <= distance; y += std::abs(x) == distance ? 1 : std::max(2 * distance, 1)) {
        building->gridInfo = GridQueries::GetGridInfo(before->PX + x, before->PY + y, false);
        // checkCanBuild alone would let an altar replace another altar
        if (building->gridInfo && !building->gridInfo->buildInfo && building->checkCanBuild())
          return BuildingObjects::moveTo(*building, building->gridInfo);
      }
  building->gridInfo = before;
}

// If the finger is over a hero position before the gate, moves the altar there. In a layout, this position must be
// free, because an altar doesn't replace another one there. Returns whether the altar can stay at its current position.
bool BuildingBuilder::moveAltar(BuildingInfo& altar) {
  const bool isLayout = CurrentScene::scene_status() == GameSceneType::EditScene;
  const Ref<BuildingInfo> other = isLayout ? altarBeforeGate() : nullptr;
  const int32_t index = other && other.get() != &altar
                            ? -1
                            : GameSceneHelper::Instance()->GetGateHeroPointIndex(CameraMove::GetInputPos());
  BuildingObjects::PlaceBeforeGate(altar, index);
  return index < 1 ? altar.checkCanBuild() : altar.checkCanBuildHero(index);
}

void BuildingBuilder::endPress() {
  if (IsEditModel() && releaseInEditor()) return CameraMove::Instance()->OnPressed(false);
  if (!releasePressed() && !placeTrayItem() && isTap() && PlayerInfo::Instance().IsMyCity())
    if (const Ref<BuildingInfo> building = GetPressBuilding(); building && handleTap(building)) return;
  finishTouch();
}

// In an editor, handles the end of a touch in the mode for removing buildings and in the screenshot mode. Returns
// whether it handled the touch.
bool BuildingBuilder::releaseInEditor() {
  if (isDeleteState_ && !dragged_) {
    const Ref<BuildingInfo> building = isTap() ? GetPressBuilding() : nullptr;
    if (building && building->data->CoudldUseInEdit()) StartPullBackBuilding(building);
    return true;
  }
  if (!isClipScreenState_) return false;
  if (isTap()) EventHelper::Do(OnStopClipScreen);
  return true;
}

// Remembers the building that the finger presses. The drag begins later, in OnDrag.
void BuildingBuilder::setPressed(Ref<BuildingInfo> building) {
  pressed_ = building;
  isHolding_ = bool(building);
  dragged_ = nullptr;
}

// Ends the touch of the building that the finger held. The building may be destroyed by now. If a placed building can
// stand at its new position, places it there. A new building must be confirmed instead.
bool BuildingBuilder::releasePressed() {
  if (!isHolding_) return false;
  if (pressed_ && pressed_ == selected_ && !isNewCreate_ && pressed_->checkCanBuild()) {
    ConfirmBuild();
    ShowDefendRange(false, nullptr);
  }
  setPressed(nullptr);
  CameraMove::Instance()->ActionEnable(true);
  return true;
}

// --- The item that the player has chosen to place.

// Creates the building for `SelectBuilderItem` below the finger. If there is no such item, or if a building is
// selected, returns false.
bool BuildingBuilder::placeTrayItem() {
  if (!SelectBuilderItem || selected_) return false;
  const std::shared_ptr<BuilderItem> item = SelectBuilderItem;
  if (!item->IsBuilding())
    CreateBuildingExt(BuildTID::ShenJiang, BuildHelper::HeroGUIDToBuildGUID(item->GetKey()), item->GetKey());
  else if (const int64_t id = PlayerInfo::Instance().ApplyBagBuild(item->GetKey()); id > 0)
    CreateBuildingExt(item->TID, id);
  if (!selected_) SelectBuilderItem = nullptr;  // nothing was created; otherwise each further tap would try again
  return true;
}

// --- New buildings.

Ref<BuildingInfo> BuildingBuilder::CreateBuilding(
    const std::string& tid, int64_t buildId, int64_t associateHeroKey, const std::string& listId) {
  const Ref<BuildingInfo> made = createdBuilding(tid, buildId,
      listId.empty() ? BuildingObjects::CreateBuilding(tid, "", buildId)
                     : BuildingObjects::CreateMonsterBuilding(listId, "", buildId));
  if (made && associateHeroKey != 0) CityPeople::CreateBuildingHero(made, associateHeroKey);
  return made;
}
Ref<BuildingInfo> BuildingBuilder::CreateObstacle(const std::string& tid, int64_t buildId) {
  return createdBuilding(tid, buildId, BuildingObjects::CreateObstacle(tid, "", buildId));
}
Ref<BuildingInfo> BuildingBuilder::CreateDecorate(const std::string& tid, int64_t buildId) {
  return createdBuilding(tid, buildId, BuildingObjects::CreateDecorate(tid, "", buildId));
}

Ref<BuildingInfo> BuildingBuilder::CreateBuildingExt(
    const std::string& tid, int64_t buildId, int64_t associateHeroKey) {
  const Ref<BuildingInfo> made = TableHelper::GetDecorateByTID(tid) ? CreateDecorate(tid, buildId)
                                                                    : CreateBuilding(tid, buildId, associateHeroKey);
  if (!made) return {};
  const auto place = CameraMove::Instance()->GetMapPosition(CameraMove::GetInputPos(), false);
  if (place) SetBuildingPos(made, *place);
  SelectBuilding(made);
  if (const Input& input = service<Input>(); input.isPointerDown()) {
    setPressed(made);
    isFollowing_ = true;
    followedFinger_ = input.actingFinger;
    CameraMove::Instance()->ActionEnable(false);
  }
  return made;
}

void BuildingBuilder::SetBuildingPos(Ref<BuildingInfo> building, vec3 place) {
  building->gridInfo = GridQueries::GetGridInfoByWorldPos(place);
  building->transform().setPosition(place);
}

void BuildingBuilder::followFinger() {
  if (!isFollowing_) return;
  const ActingFinger acting(followedFinger_);
  isFollowing_ = pressed_ && service<Input>().isPointerDown();
  if (isFollowing_)
    OnDrag(vec2(0));
  else
    OnPress(false);
}

// Handles a tap on a building. Returns true if the touch needs no further action.
bool BuildingBuilder::handleTap(Ref<BuildingInfo> building) {
  if (!building->IsCanClick()) return true;
  // The action of the bubble comes first. For example, a tap collects the gold instead of selecting the mine.
  if (!building->IsBuilding() && building->BuildTopPanel && building->BuildTopPanel->DoClickEvent()) return true;
  const bool hadSelection = bool(selected_);
  if (!hadSelection && !GameConfigManager::IsGameEditor() && isBlocked(*building)) return true;
  if (hadSelection) DoBuilding(true);
  SelectBuilding(building);
  ShowDefendRange(true, building);
  if (!hadSelection) ShowDownArea();
  return !hadSelection;
}

void BuildingBuilder::OnClickBuildTopStateButton(Ref<BuildingInfo> info) {
  setPressed(selected_);
  if (!releasePressed() && !placeTrayItem() && !CameraMove::Instance()->IsDragging() && info) {
    if (!info->IsCanClick() || isBlocked(*info)) return;
    SelectBuilding(info);
    return ShowDefendRange(true, info);
  }
  finishTouch();
}

void BuildingBuilder::finishTouch() {
  CameraMove::Instance()->OnPressed(false);
  if (std::exchange(hasClosedMain_, false) && !screens().IsShow(kMainView)) screens().Show(kMainView);
}

// --- Things below the finger.

std::shared_ptr<GridInfo> BuildingBuilder::GetCurrentGridInfo() const {
  const auto place = CameraMove::Instance()->GetMapPosition(CameraMove::GetInputPos(), true);
  return place ? GridQueries::GetGridInfoByWorldPos(*place) : nullptr;
}

// Returns the first cell of the building for a position at which the finger is near its centre. Null: there is no
// ground below the finger.
std::shared_ptr<GridInfo> BuildingBuilder::GetCurrentDragGridInfo(const BuildingInfo& building) const {
  const auto place = CameraMove::Instance()->GetMapPosition(CameraMove::GetInputPos(), true);
  if (!place) return nullptr;
  std::shared_ptr<GridInfo> cell =
      GridQueries::GetGridInfoByWorldPos(*place - vec3(building.data->BuildingW / 2, 0, building.data->BuildingH / 2));
  GridQueries::ValidateGridInfo(cell, building);
  return cell;
}

Ref<BuildingInfo> BuildingBuilder::GetPressBuilding() const {
  for (const RayHit& hit : hitsBelowFinger(CameraMove::Instance()->GetCamera(), kOtherLayer))
    if (const Ref<BuildingInfo> building = hit.object().componentAbove<BuildingInfo>(Search::Active)) return building;
  const std::shared_ptr<GridInfo> cell = GetCurrentGridInfo();
  const bool isInBuildArea = cell && GridQueries::IsInBuildArea(*cell);
  if (!isInBuildArea)
    if (const Ref<BuildingInfo> altar = altarBeforeGate()) return altar;
  if (!isInBuildArea || !cell->buildInfo) return modelBelowFinger();
  return cell->buildInfo->object().activeInTree() ? cell->buildInfo->component<BuildingInfo>() : nullptr;
}

bool BuildingBuilder::IsPressBuilding(const BuildingInfo& building) const {
  if (hasCollider(building)) {
    const Ref<Camera> camera = selectionCamera_ ? selectionCamera_ : CameraMove::Instance()->GetCamera();
    const auto hits = hitsBelowFinger(camera, kSelectedLayer);
    return !hits.empty() && hits.front().object().isBelow(building.object());
  }
  const std::shared_ptr<GridInfo> cell = GetCurrentGridInfo();
  if (!cell || !building.gridInfo) return false;
  const ivec2 inside(cell->PX - building.gridInfo->PX, cell->PY - building.gridInfo->PY);
  const bool isOnGround = inside.x >= 0 && inside.x < building.gridW && inside.y >= 0 && inside.y < building.gridH;
  return isOnGround || (building.Build && distanceTo(*building.Build, rayBelowFinger()));
}

// --- The selected building.

void BuildingBuilder::SelectBuilding(Ref<BuildingInfo> building) {
  if (selected_ && selected_ != building) {
    if (isNewCreate_)
      CancelBuild();
    else
      DoBuilding(true);
  }
  if (selected_) UnSelectBuilding(selected_);
  CameraMove::Instance()->RotateStop();
  CityPeople::ShenjiangAI(false, building);
  WEFTHelper::SetLayer(&building->object(), layerNamed(kSelectedLayer));
  if (selectionCamera_) selectionCamera_->object().setActive(true);
  SetSelectBuilding(building);
  if (building->BuildTopPanel) building->BuildTopPanel->SetForcibleClose(true);
  if (building->Enginebuilding) building->Enginebuilding->ShowSoldiers(false);
  playSound(*building, &SoundTableItem::SelectSound);
  SetGridSprite(building, building->checkCanBuild());
  SetOverflow(building, false);
  ShowBuildUI(true, building);
}

// Selects a building that the finger pulls out of the list of unplaced buildings, and continues the drag. Returns false
// if there is no ground below the finger.
bool BuildingBuilder::SelectBuildingOnDragOut(Ref<BuildingInfo> building) {
  std::shared_ptr<GridInfo> cell = GetCurrentDragGridInfo(*building);
  if (!cell) return false;
  building->object().setActive(true);
  BuildingObjects::moveTo(*building, std::move(cell));
  SelectBuilding(building);
  SetOverflow(building, !building->checkCanBuild());
  setPressed(building);
  dragged_ = building;
  CameraMove::Instance()->ActionEnable(false);
  return true;
}

void BuildingBuilder::SetSelectBuilding(Ref<BuildingInfo> building) {
  selected_ = building;
  ground().SelectBuilding = building;
  if (!building) return;
  isNewCreate_ = building->data->IsCreate;
  EventHelper::Do(*SelectBuildingAction, building->data->CodeName);
}

void BuildingBuilder::UnSelectBuilding(Ref<BuildingInfo> building, bool) {
  if (building->BuildTopPanel) building->BuildTopPanel->SetForcibleClose(false);
  if (building->Enginebuilding) building->Enginebuilding->ShowSoldiers(true);
  CameraMove::Instance()->RotateContinue();
  WEFTHelper::SetLayer(&building->object(), layerNamed(kOtherLayer));
  if (selectionCamera_) selectionCamera_->object().setActive(false);
  ShowDefendRange(false, nullptr);
  SetSelectBuilding(nullptr);
  SetGridSprite(building, BuildGridColor::empty);
  SetOverflow(building, false);
  ShowBuildUI(false);
  CameraMove::Instance()->SwitchBuildCamera(false);
  if (!std::exchange(isShowDragArea_, false)) return;
  isShowDownArea_ = false;
  if (const Ref<SceneHoldAreaDrawer> area = SceneHoldAreaDrawer::CityHoldDrawer()) {
    area->SetColor({1, 1, 1, 0.2f}, {1, 1, 1, 0.5f});
    area->ShowCityArea(1, 0.5f, true);
  }
}

void BuildingBuilder::ShowBuildUI(bool show, Ref<BuildingInfo> follow) {
  const Ref<BuildingMenu> menu = BuildingMenu::Instance();
  if (!menu) return;
  if (follow) menu->SetFollowBuilding(follow);
  if (!show) return menu->SetActive(false);
  if (isNewCreate_) {
    menu->SetCreateMode(true, follow);
  } else if (const auto& hero = follow->data->AssocHeroData; isAltar(*follow) && hero) {
    menu->SetEditMode(true, LanguageManager::GetLanguageText(hero->NameTextID), hero->Level, follow);
  } else {
    menu->SetEditMode(true, follow->data->Name, follow->data->level, follow);
  }
  menu->UpdatePos();
}

void BuildingBuilder::SetGridSprite(Ref<BuildingInfo> building, bool canBuild) {
  SetGridSprite(building, canBuild ? BuildGridColor::green : BuildGridColor::red);
}

void BuildingBuilder::SetGridSprite(Ref<BuildingInfo> building, BuildGridColor color) {
  if (!building->IsCanMove()) return;
  if (const Ref<BuildingMenu> menu = BuildingMenu::Instance()) {
    menu->ButtonDisable(color == BuildGridColor::green, BuildingMenu::OK);
    menu->ButtonDisable(true, BuildingMenu::Cancel);
  }
  BuildingObjects::ShowBuildEditStateFloor(building->Build, building->gridW, building->gridH, color);
}

void BuildingBuilder::ShowDefendRange(bool show, Ref<BuildingInfo> building) {
  if (!defendRange_ && show)
    if (const auto ring = AssetItemManager_ScenePrefab::Instance().GetAssetItem("DefendRange"))
      defendRange_ = WEFTHelper::AddChild(nullptr, ring)->component<BuildingDefendRange>();
  if (defendRange_) defendRange_->ShowDefendRange(show, building);
}

void BuildingBuilder::SetOverflow(Ref<BuildingInfo> building, bool isOverflow) {
  if (!building->IsCanMove()) return;
  const GridInfo* const at = building->gridInfo.get();
  const GridInfo* const middle =
      at ? ground().GridArray.find(at->PX + building->gridW / 2, at->PY + building->gridH / 2) : nullptr;
  float height = GridQueries::SceneHeight();
  if (middle)
    height += static_cast<float>(middle->gridHeight);
  else if (isOverflow)
    height += GlobalData::fOverFlowZ;
  else
    height = GameSceneHelper::Instance()->GetGateHeroPointPos(1).y;
  vec3 place = building->transform().position();
  place.y = height;
  building->transform().setPosition(place);
}

void BuildingBuilder::ShowDownArea() {
  const Ref<SceneHoldAreaDrawer> area = SceneHoldAreaDrawer::CityHoldDrawer();
  if (!area || std::exchange(isShowDownArea_, true)) return;
  area->SetColor({1, 1, 1, 0.2f}, {1, 1, 1, 0.5f});
  area->ShowCityArea(1, kCoverFadeSeconds, true);
  OstraUtil::DelayTimeCall(kCoverFadeSeconds, this, [this] { isShowDownArea_ = false; });
}

void BuildingBuilder::ShowDragArea() {
  const Ref<SceneHoldAreaDrawer> area = SceneHoldAreaDrawer::CityHoldDrawer();
  if (!area || std::exchange(isShowDragArea_, true)) return;
  area->SetColor({1, 0, 0, 0.2f}, {1, 1, 0, 1});
  area->ShowCityArea(0, 0, false);
  isShowDownArea_ = false;
  stopRoutines();
}

void BuildingBuilder::playSound(const BuildingInfo& building, TableText SoundTableItem::* sound) const {
  const auto& hero = building.data->AssocHeroData;
  const SoundTableItem* const row =
      TableHelper::GetSoundByCodeName(hero ? hero->ListID : building.data->BuildingCodenameClient);
  if (row && !(row->*sound).empty()) SoundManager::Instance().PlaySound(AssetType::Sound, std::string(row->*sound));
}

const MemberTable<BuildingBuilder> kBuildingBuilder = {
    Members<&BuildingBuilder::SelectBuildingAction, &BuildingBuilder::OnPullBackBuilding,
        &BuildingBuilder::OnPullDownBuilding, &BuildingBuilder::OnStopClipScreen,
        taking<>(&BuildingBuilder::EnableAction), taking<bool>(&BuildingBuilder::EnableAction),
        &BuildingBuilder::IsEditModel, &BuildingBuilder::OnPress, &BuildingBuilder::OnDrag,
        &BuildingBuilder::OnClickBuildTopStateButton, &BuildingBuilder::SelectBuilding,
        &BuildingBuilder::UnSelectBuilding, &BuildingBuilder::GetSelectBuilding, &BuildingBuilder::GetPressBuilding,
        &BuildingBuilder::SelectBuildingOnDragOut, &BuildingBuilder::ShowBuildUI,
        taking<Ref<BuildingInfo>, BuildGridColor>(&BuildingBuilder::SetGridSprite), &BuildingBuilder::ShowDefendRange,
        &BuildingBuilder::SetOverflow, &BuildingBuilder::ConfirmBuild, &BuildingBuilder::ConfirmBuildResult,
        &BuildingBuilder::DoBuilding, &BuildingBuilder::ResetBuilding, &BuildingBuilder::CancelBuild,
        &BuildingBuilder::ClearPressInfo, &BuildingBuilder::RotateBuilding, &BuildingBuilder::MoveToFreePlace,
        &BuildingBuilder::SetDeleteSate, &BuildingBuilder::SetClipScreenState, &BuildingBuilder::StartPullBackBuilding,
        &BuildingBuilder::SetBuildingActiveState, &BuildingBuilder::PullBackAllEditBuilding,
        &BuildingBuilder::CreateObstacle, &BuildingBuilder::CreateDecorate, &BuildingBuilder::CreateBuildingExt,
        &BuildingBuilder::SetBuildingPos, &BuildingBuilder::SelectBuilderItem, &BuildingRemoval::GetCouldUseObstacles,
        &BuildingRemoval::HasNoRemoveBaseRequirement, &BuildingRemoval::StartRemoveBuild,
        &BuildingRemoval::StartSellDecorate, &BuildingRemoval::StartRepairGateRuin, &CityPeople::CreateBuildingPeople,
        &CityPeople::AddVillagers, &CityPeople::PlaceNewHero, &CityPeople::ReplaceHero, &CityPeople::AddCollider,
        &CityPeople::ShenjiangAI, &CityPeople::IsCanPutHero, &CityPeople::IsCanPutInCityHero,
        &CityPeople::IsCanPutOutCityHero, &BuildingWorkManager::StartUpgrade, &BuildingWorkManager::StartReform,
        &BuildingWorkManager::OnClickQuickFinishButton, &BuildingWorkManager::SendComplete_Gem,
        &BuildingWorkManager::OnClickStopBuildButton, &BuildingWorkManager::AddRepairTime,
        &BuildingWorkManager::StartBuildingBuild, &BuildingWorkManager::StartBuildingDecorate>{},
    {"FinishBuildProcess",
        +[](Ref<BuildingInfo> info, WallTime now, bool tellsServer, bool hasScaffolding) {
          BuildingWorkManager::FinishBuildProcess(info, now, {tellsServer, hasScaffolding});
        }},
    {"CreateBuildingHero",
        +[](Ref<BuildingInfo> altar, int64_t heroKey, bool startAi, bool isOutCity) {
          return CityPeople::CreateBuildingHero(altar, heroKey, {startAi, isOutCity});
        }},
    {"Instance", &BuildingBuilder::Instance},
    {"CreateBuilding",
        +[](std::string tid, int64_t id, int64_t hero) { return BuildingBuilder::CreateBuilding(tid, id, hero); }},
    // The last parameter is the id of a row of the table MonsterBuild.
    {"CreateBuilding", &BuildingBuilder::CreateBuilding},
};

}  // namespace Ostra
