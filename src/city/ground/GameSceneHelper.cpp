#include "ground/GameSceneHelper.h"

#include <algorithm>
#include <charconv>

#include "assets/AssetItemManagers.h"
#include "core/OstraUtil.h"
#include "ground/BuildingLookup.h"
#include "ground/CurrentScene.h"
#include "ground/FreeUnitPositionFinder.h"
#include "ground/GameMapRoot.h"
#include "ground/Gates.h"
#include "ground/GridQueries.h"
#include "ground/IAttackable.h"
#include "ground/RectBuilder.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "ground/TutorialArrow.h"
#include "objects/Layers.h"
#include "physics/Queries.h"
#include "rules/Lineup.h"
#include "state/BattleHooks.h"

namespace Ostra {

namespace {

Ref<Object> layer(size_t index) { return ground().MapCenter->child(index); }

// Names of objects that mark the position of a hero begin with this text, followed by a number.
constexpr std::string_view kHeroPoint = "player";

}  // namespace

void GlobalData::initGame() {
  BuildArray.clear();
  clearPaths();
}

Ref<Object> GameSceneHelper::BuildRootTrans() {
  const Ref<GameMapRoot> root = GameMapRoot::Instance();
  return root ? root->BuildRoot : nullptr;
}

void GameSceneHelper::InitMapCells() {
  Ground& ground = Ostra::ground();
  const Ref<Object> siblings = object().parent();
  ground.MapCenter = siblings->child("MapCenter");
  ground.outCenterTran =
      siblings->child(CurrentScene::CurBattleStage() == BattleStage::Castle ? "OutSideCityCenter" : "ArenaHeroCenter");
  if (ground.outCenterTran) ground.OutSideMapCenter = ground.outCenterTran->transform.position();

  const Ref<BoxCollider> box = ground.MapCenter->component<BoxCollider>();
  box->setSize({box->size().x, 0.01f, box->size().z});
  ground.MapCenter->layer = layerNamed("Building");

  const vec3 center = ground.MapCenter->transform.position();
  ground.basePoint = {center.x, center.z};
  transform().setPosition(center);

  if (ground.MapCenter->childCount() < 2) return;
  layer(0)->transform.setLocalPosition({51, 3.2f, 27.11f});
  layer(1)->transform.setLocalPosition({54.2f, 6.2f, 27.08f});
  for (size_t i = 0; i < 2; ++i) shapeLayer(*layer(i), i == 0 ? 3 : 6);
  SetLayerTouch(true);
}

// Gives an upper terrace a collider in the shape of its cells, for ray casts. If it has a collider of another type,
// does nothing.
void GameSceneHelper::shapeLayer(Object& layer, int32_t height) {
  const Ref<MeshCollider> held = layer.component<MeshCollider>();
  if (!held && layer.component<Collider>()) return;
  const Ground& ground = Ostra::ground();
  ByteMatrix raised(ground.GridArray.width(), ground.GridArray.height());
  for (const GridInfo& cell : ground.GridArray) raised.set(cell.PX, cell.PY, cell.GetGridHeightLevel() == height);
  RectBuilder builder(ground.GridArray.width(), ground.GridArray.height(), 0);
  const vec3 corner = -layer.transform.localPosition();
  builder.SetBasePoint({corner.x + GridQueries::halfGridUnit, 0, corner.z + GridQueries::halfGridUnit});
  builder.SetData(raised);
  const RectBuilder::Triangles area = builder.BuildTriangles(RectBuilder::SplitMode::Rect, 0);

  const auto mesh = std::make_shared<Mesh>();
  for (const vec3 point : area.vertices) mesh->vertices.push_back({.position = {point.x, 0, point.z}});
  mesh->indices.assign(area.triangles.begin(), area.triangles.end());
  (held ? held : layer.add<MeshCollider>())->setMesh(mesh);
}

void GameSceneHelper::ReMapCenter(int32_t w, int32_t h) {
  ground().Grid_X = w;
  ground().Grid_Y = h;
  ground().MapCenter->transform.setPosition(OldMapCenterPos);
  transform().setPosition(OldMapCenterPos);
}

Ref<Object> GameSceneHelper::layerOne() { return layer(0); }
Ref<Object> GameSceneHelper::layerTwo() { return layer(1); }

void GameSceneHelper::SetLayerTouch(bool isShow) {
  const Ref<Object>& center = ground().MapCenter;
  if (!center) return;
  for (size_t i = 0; i < std::min<size_t>(center->childCount(), 2); ++i) layer(i)->setActive(isShow);
}

void GameSceneHelper::InitBattleHerroPoints() {
  const auto layout = AssetItemManager_ScenePrefab::Instance().GetAssetItem("Zhenxing_Internal");
  internalHeroLayoutTran = WEFTHelper::AddChild(findObject("InternalHeroCenter"), layout);
  InitInternalHeroPointEffects();
}

void GameSceneHelper::InitInternalHeroPointEffects() {
  const std::vector<Ref<Object>> points = internalHeroLayoutTran->children();
  std::vector<Ref<Object>>& effects = internalHeroPointEffects;
  for (size_t i = 0; i < points.size(); ++i) {
    if (points[i]->name.find(kHeroPoint) == std::string::npos) continue;
    if (i >= effects.size()) {
      const auto effect = AssetItemManager_ParticleForUI::Instance().GetAssetItem("Effect_Deploy_generals");
      effects.push_back(OstraUtil::CreateObject(effect, points[i], true));
    }
    const Ref<Object> effect = effects[std::min(i, effects.size() - 1)];
    if (!effect) continue;
    WEFTHelper::SetLayer(effect, layerNamed("Scene"));
    effect->transform.setLocalPosition({0.5f, 0, 0.5f});
    OstraUtil::TouchComponent<SphereCollider>(effect)->setRadius(1.5f);
    effect->setActive(true);
  }
  while (effects.size() > points.size()) {
    WEFTHelper::Destroy(effects.back());
    effects.pop_back();
  }
}

int32_t GameSceneHelper::PickGateHeroPoint(vec2 v) const {
  const Ref<Camera> camera = OstraUtil::GetCamera(GameConstant::Camera3D);
  const auto hit = castRay(camera->screenRay(v), 20000, 1 << layerNamed("Scene"));
  const Ref<Object> point = hit ? hit->object().parent() : nullptr;
  if (!point || !point->name.starts_with(kHeroPoint)) return -1;
  int32_t number = 0;
  const std::string_view digits = std::string_view(point->name).substr(kHeroPoint.size());
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  if (error != std::errc() || end != digits.data() + digits.size())
    throw Error("The name of the hero point '{}' must end in a number, such as player0", point->path());
  return number + 1;
}

void GameSceneHelper::InitGateHeroPoints(Ref<Object> layout) {
  m_gateHeroLayoutTran = layout;
  m_gateHeroPoints.clear();
  for (const Ref<Object>& place : layout->children()) m_gateHeroPoints.push_back(place->transform.position());
}

int32_t GameSceneHelper::GetGateHeroPointIndex(const GridInfo& cell, const std::set<int32_t>& taken) const {
  if (!rules::isBeforeGate({cell.PX, cell.PY})) return -1;
  const auto distance = [&](int32_t index) {
    const vec3 place = GridQueries::GetGridPos(GetGateHeroPointPos(index));
    return glm::distance(vec2(place.x, place.z), vec2(cell.PX, cell.PY));
  };
  int32_t nearest = -1;
  for (int32_t index = 1; index <= std::ssize(m_gateHeroPoints); ++index)
    if (!taken.contains(index) && (nearest < 1 || distance(index) < distance(nearest))) nearest = index;
  return nearest;
}

vec3 GameSceneHelper::GetGateHeroPointPos(int32_t index) const {
  if (index < 1 || static_cast<size_t>(index) > m_gateHeroPoints.size()) return vec3(0);
  return m_gateHeroPoints[static_cast<size_t>(index) - 1];
}

const MemberTable<GameMapRoot> kGameMapRoot = Members<&GameMapRoot::GameScene, &GameMapRoot::BuildingPlatform,
    &GameMapRoot::BuildRoot, &GameMapRoot::LineDrawer, &GameMapRoot::SceneHoldArea, &GameMapRoot::SceneHoldAreaPutHero,
    &GameMapRoot::MapRoot, &GameMapRoot::DropRange>{};

namespace {

// The functions below share a cell with a script, so that the cell stays valid after the next map is loaded.
std::shared_ptr<GridInfo> shareCell(GridInfo* cell) {
  return cell ? ground().GridArray.share(cell->PX, cell->PY) : nullptr;
}
std::shared_ptr<MiniGridInfo> shareCell(MiniGridInfo* cell) {
  return cell ? ground().MiniArray.share(cell->AA, cell->BB) : nullptr;
}
template <class Cell>
auto shareCell(Cell& cell) {
  return shareCell(&cell);
}
std::vector<std::shared_ptr<MiniGridInfo>> shareCell(const std::vector<MiniGridInfo*>& cells) {
  std::vector<std::shared_ptr<MiniGridInfo>> all;
  for (MiniGridInfo* const cell : cells) all.push_back(shareCell(cell));
  return all;
}
template <auto find>
struct SharingCells;
template <class R, class... A, R (*find)(A...)>
struct SharingCells<find> {
  static auto call(A... arguments) { return shareCell(find(std::forward<A>(arguments)...)); }
};

const IFightingUnit& fighter(const Ref<Component>& component) {
  const auto* const found = dynamic_cast<const IFightingUnit*>(component.get());
  if (!found) throw Error("Can't find an attack point: the target or the attacker isn't a fighter");
  return *found;
}
vec2 attackPoint(Ref<Component> target, Ref<Component> attacker, float) {
  return FreeUnitPositionFinder::GetAttackPoint(fighter(target), fighter(attacker));
}

}  // namespace

const MemberTable<GameSceneHelper> kGameSceneHelper = {
    Members<&GridQueries::x_unit, &GridQueries::y_unit, &GridQueries::gameGridUnit, &GridQueries::halfGridUnit,
        &GridQueries::mimiGridUnit, &GridQueries::mimiVector, &GameSceneHelper::OldMapCenterPos,
        &Gates::GATE_WALL_UNLOCK_STATE_LEVEL_0, &Gates::GATE_WALL_UNLOCK_STATE_LEVEL_1,
        &Gates::GATE_WALL_UNLOCK_STATE_LEVEL_2, &Gates::GATE_WALL_UNLOCK_STATE_LEVEL_All, &CurrentScene::scene_status,
        &CurrentScene::IsBattleScene, &CurrentScene::CurBattleStage, &CurrentScene::CurBattleType,
        &CurrentScene::IsPlunderScene, &CurrentScene::IsCityScene, &SceneHoldAreaDrawer::CityHoldDrawer,
        &SceneHoldAreaDrawer::CityHoldDrawerPutHero, &GameSceneHelper::BuildRootTrans, &GameSceneHelper::InitMapCells,
        &GridQueries::GetSceneCenter, &GridQueries::GetBasePoint, &GridQueries::SceneHeight, &GameSceneHelper::layerOne,
        &GameSceneHelper::layerTwo, &GameSceneHelper::SetLayerTouch, taking<>(&Gates::IsHasGate),
        taking<bool>(&Gates::IsHasGate), taking<>(&Gates::IsCanPutAllLayer1), taking<bool>(&Gates::IsCanPutAllLayer1),
        &Gates::IsGateBrake, &GridQueries::SetMatrix, &GridQueries::SetMiniGridWeight,
        &GridQueries::WorldToGameCoordinate, &GridQueries::GameToWorldCoordinate, &GridQueries::GameCoordinateToGridKey,
        &GridQueries::GameGridKeyToGameCoordinate, &GridQueries::GameMiniGridKeyToGameCoordinate,
        &GridQueries::FloatToInt, &GridQueries::GetGridPos, taking<int32_t, int32_t, bool>(&GridQueries::GetGridInfo),
        &GridQueries::GetGridInfoByWorldPos, &GridQueries::GetCurrentGridInfo, &GridQueries::GetCenterPosInMiniGrid,
        &GridQueries::GetGridCellHeight, &GridQueries::GetGridHeight, &GridQueries::IsGridInRange,
        &GridQueries::IsGridType, &GridQueries::IsInBuildArea, &GridQueries::IsInCenterMap,
        &GridQueries::IsInCenterOutSideMap, &GridQueries::ValidateGridInfo, &GridQueries::GetBaseKey,
        &GridQueries::IsCanPutGrid, &GridQueries::IsValidGrid, &GridQueries::IsInBattleArea,
        &GridQueries::CheckPutSoliderStatus, &GridQueries::HasObstacleBetween,
        &FreeUnitPositionFinder::GridInfoChangeCount, &FreeUnitPositionFinder::GetGridCharCount,
        &FreeUnitPositionFinder::FindNearPosCanPut, &FreeUnitPositionFinder::FindNearPosOutCityCanPut,
        &FreeUnitPositionFinder::FindOutCityPos, taking<>(&Gates::ChengmenGroup),
        taking<Ref<ICityGate>>(&Gates::ChengmenGroup), taking<>(&Gates::GateRuinGroup),
        taking<Ref<Component>>(&Gates::GateRuinGroup), taking<>(&Gates::GateWallGroup),
        taking<Ref<IGateWall>>(&Gates::GateWallGroup), &Gates::GetGateWall, &Gates::SetGateWallUnlockState,
        &Gates::GetGateWallUnlockState, &Gates::OpenGate, &GameSceneHelper::InitBattleHerroPoints,
        &GameSceneHelper::InitGateHeroPoints, taking<vec2>(&GameSceneHelper::GetGateHeroPointIndex),
        &GameSceneHelper::GetGateHeroPointPos, &BuildingLookup::GetBuildingDataByGuid,
        &BuildingLookup::GetBuildingByTid, &GameSceneHelper::addBuildByRawDataItems, &BuildingLookup::GetNewBuildingId,
        &BuildingLookup::GetNewCharacterId, &BuildingLookup::CurrentMillisecond, &Gates::CleanStaticData,
        &GameSceneHelper::OnLoad, &GameSceneHelper::InitCityHoldDrawerPutHero, &GameSceneHelper::InitCityHoldDrawer,
        &GameSceneHelper::GetHoldArray, &GameSceneHelper::GetCanPutHoldArray, &GameSceneHelper::ShowDropArena,
        &GameSceneHelper::GetObstacleArray, &GameSceneHelper::hideDropArena, &GameSceneHelper::OutCityHold,
        &GameSceneHelper::DataHight0, &GameSceneHelper::DataHight3, &GameSceneHelper::DataHight6,
        &GameSceneHelper::isSneakAttack, &GameSceneHelper::isCanPutAllLayer1, &GameSceneHelper::isFirstShowArea,
        &GameSceneHelper::rectLine, &GameSceneHelper::m_gateHeroPoints, &GameSceneHelper::m_gateHeroLayoutTran,
        &GameSceneHelper::internalHeroLayoutTran, &GameSceneHelper::m_gateHeroPointEffects,
        &GameSceneHelper::internalHeroPointEffects>{},
    {"Instance", &GameSceneHelper::Instance},
    {"basePoint", ForwardedStaticField<&theGround, &Ground::basePoint>{}},
    {"Grid_X", ForwardedStaticField<&theGround, &Ground::Grid_X>{}},
    {"Grid_Y", ForwardedStaticField<&theGround, &Ground::Grid_Y>{}},
    {"InInternal", ForwardedStaticField<&theGround, &Ground::InInternal>{}},
    {"BuildingList", ForwardedStaticField<&theGround, &Ground::BuildingList>{}},
    {"GridArray", ForwardedStaticField<&theGround, &Ground::GridArray>{}},  // in scripts: GridArray:find(x, y)
    {"GetAttackPoint", &attackPoint},
    {"GetRandAttackPoint",  // for buildings: returns a position beside the building
        +[](Ref<IAttackable> building, Ref<Component> attacker) {
          return FreeUnitPositionFinder::GetRandAttackPoint(*building, fighter(attacker));
        }},
    {"GetRandAttackPoint", &attackPoint},
    {"FindPos", +[](float x, float y, float w, float h) { return FreeUnitPositionFinder::FindPos(x, y, w, h); }},
    {"FindWalkPos", +[](vec3 from, float distance) { return FreeUnitPositionFinder::FindWalkPos(from, distance); }},
    {"FindOutCityWalkPos",
        +[](vec3 from, float distance) { return FreeUnitPositionFinder::FindOutCityWalkPos(from, distance); }},
    {"GetGridInfo", &SharingCells<taking<vec3>(&GridQueries::GetGridInfo)>::call},
    {"GameCoordinateToGridInfo", &SharingCells<&GridQueries::GameCoordinateToGridInfo>::call},
    {"WorldCoordinateToGridInfo", &SharingCells<&GridQueries::WorldCoordinateToGridInfo>::call},
    {"WorldCoordinateFindNearestGridInfo", &SharingCells<&GridQueries::WorldCoordinateFindNearestGridInfo>::call},
    {"WorldCoordinateFindNearestMiniGridInfo",
        &SharingCells<&GridQueries::WorldCoordinateFindNearestMiniGridInfo>::call},
    {"GameCoordinateToMiniGridInfo", &SharingCells<&GridQueries::GameCoordinateToMiniGridInfo>::call},
    {"WorldCoordinateToMiniGridInfo", &SharingCells<&GridQueries::WorldCoordinateToMiniGridInfo>::call},
    {"IsFaceBuilding", &SharingCells<&GridQueries::IsFaceBuilding>::call},
    {"FindNearGrid", &SharingCells<&FreeUnitPositionFinder::FindNearGrid>::call},
    {"AddTutorialArrow", &AddTutorialArrow},
    {"AddTutorialArrowLd", &AddTutorialArrowLd},
    {"CreateBuilding",  // creates the object for existing data of a building
        +[](std::shared_ptr<BuildingData> record, bool takesCells) { return groundHooks().show(record, takesCells); }},
    {"CreateBuilding",
        +[](int64_t guid, bool takesCells) {
          return groundHooks().show(BuildingLookup::GetBuildingDataByGuid(guid), takesCells);
        }},
    {"CreateBuilding",  // creates a building and returns its id
        +[](std::string tid, std::string baseKey, int64_t guid) {
          return groundHooks().create(tid, baseKey, guid, "");
        }},
    {"CreateBuilding", +[](std::string tid, std::string baseKey, int64_t guid,
                            std::string listId) { return groundHooks().create(tid, baseKey, guid, listId); }},
    {"CreateObstacle", +[](std::string tid, std::string baseKey,
                            int64_t guid) { return groundHooks().createObstacle(tid, baseKey, guid); }},
    {"CreateDecorate", +[](std::string tid, std::string baseKey,
                            int64_t guid) { return groundHooks().createDecorate(tid, baseKey, guid); }},
    {"GetBuilding", +[](int64_t guid) { return groundHooks().find(guid); }},
    // Removes the building from the ground; its object stays.
    {"RemoveBuilding", +[](int64_t guid) { return groundHooks().remove(guid); }},
    {"RemoveBuilding",
        +[](Ref<IAttackable> building) {
          const Ref<IAttackable> listed = groundHooks().find(building->GUID);
          return listed == building ? groundHooks().remove(building->GUID) : building;
        }},
    {"BuildArray",
        +[](const std::string& key) {
          const auto& objects = globalData().BuildArray;
          const auto found = objects.find(key);
          return found == objects.end() ? Ref<Object>() : found->second;
        }},
};

}  // namespace Ostra
