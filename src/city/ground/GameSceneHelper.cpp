#include "ground/GameSceneHelper.h"

#include <algorithm>
#include <charconv>

#include "assets/AssetItemManagers.h"
#include "core/OstraUtil.h"
#include "core/Session.h"
#include "ground/GameMapRoot.h"
#include "ground/RectBuilder.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "ground/TutorialArrow.h"
#include "objects/Layers.h"
#include "physics/Queries.h"
#include "rules/Lineup.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHandOvers.h"

namespace Ostra {

using KvLib::GameSceneType;

namespace {

// Scenes in which a battle is fought. A PVE scene may be one against a player.
struct BattleKind {
  GameSceneType scene;
  BattleStage stage = BattleStage::Castle;
  BattleType type = BattleType::None;
  bool plunder = false;
};
constexpr BattleKind kBattleKinds[] = {
    {GameSceneType::Arena, BattleStage::OutCastle},
    {GameSceneType::PerformingScene, BattleStage::OutCastle},
    {GameSceneType::PlunderScene, BattleStage::Castle, BattleType::PVP, true},
    {GameSceneType::PlunderRecordScene},
    {GameSceneType::CityBattleScene, BattleStage::Castle, BattleType::PVP},
    {GameSceneType::ExpeditionScene, BattleStage::Castle, BattleType::PVP},
    {GameSceneType::DuelBattleScene, BattleStage::Castle, BattleType::PVP},
    {GameSceneType::PlunderMonsterScene, BattleStage::Castle, BattleType::PVE, true},
    {GameSceneType::PveScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::WorldMapStagePveScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::MissionEventStagePveScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::ZivozideThreeArmyPveScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::EventStagePevScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::MajiaPveScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::GuideBattleScene, BattleStage::Castle, BattleType::PVE},
};

const BattleKind* battleKind() {
  const GameSceneType scene = GameSceneHelper::scene_status();
  const auto* found = std::find_if(
      std::begin(kBattleKinds), std::end(kBattleKinds), [&](const BattleKind& kind) { return kind.scene == scene; });
  return found == std::end(kBattleKinds) ? nullptr : found;
}

bool isAgainstPlayer(const BattleKind& kind) {
  return kind.scene == GameSceneType::PveScene && battleHandOvers().battle().pvp;
}

Ref<Object> layer(size_t index) { return ground().MapCenter->child(index); }

constexpr std::string_view kHeroPoint = "player";  // and its number

}  // namespace

std::string gridKey(int32_t x, int32_t y) { return fmt::format("{}@{}", x, y); }

MiniGridInfo* GridInfo::quarter(int32_t right, int32_t up) const {
  return ground().MiniArray.find(2 * PX + right, 2 * PY + up);
}

void GlobalData::initGame() {
  BuildArray.clear();
  clearPaths();
}

GameSceneType GameSceneHelper::scene_status() { return KvLib::GameSceneManager::Instance().CurSceneType(); }

bool GameSceneHelper::IsBattleScene() { return battleKind() != nullptr; }

BattleStage GameSceneHelper::CurBattleStage() {
  const BattleKind* kind = battleKind();
  return kind ? kind->stage : BattleStage::Castle;
}

BattleType GameSceneHelper::CurBattleType() {
  const BattleKind* kind = battleKind();
  if (!kind) return BattleType::None;
  return isAgainstPlayer(*kind) ? BattleType::PVP : kind->type;
}

bool GameSceneHelper::IsStageOfHeroes() {
  return CurBattleType() == BattleType::PVE && battleHandOvers().battle().sort == 1;
}

bool GameSceneHelper::IsPlunderScene() {
  const BattleKind* kind = battleKind();
  return kind && (kind->plunder || isAgainstPlayer(*kind));
}

bool GameSceneHelper::IsCityScene() {
  const GameSceneType scene = scene_status();
  return scene == GameSceneType::PlayerScene || scene == GameSceneType::EditScene || scene == GameSceneType::PveEditor;
}

Ref<SceneHoldAreaDrawer> GameSceneHelper::CityHoldDrawer() {
  const Ref<GameMapRoot> root = GameMapRoot::Instance();
  return root ? root->SceneHoldArea : nullptr;
}

Ref<SceneHoldAreaDrawer> GameSceneHelper::CityHoldDrawerPutHero() {
  const Ref<GameMapRoot> root = GameMapRoot::Instance();
  return root ? root->SceneHoldAreaPutHero : nullptr;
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
      siblings->child(CurBattleStage() == BattleStage::Castle ? "OutSideCityCenter" : "ArenaHeroCenter");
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

// The surface of the cells at a height, for rays. A map may bring one of its own.
void GameSceneHelper::shapeLayer(Object& layer, int32_t height) {
  const Ref<MeshCollider> held = layer.component<MeshCollider>();
  if (!held && layer.component<Collider>()) return;
  const Ground& ground = Ostra::ground();
  ByteMatrix raised(ground.Grid_X, ground.Grid_Y);
  for (const GridInfo& cell : ground.GridArray) raised.set(cell.PX, cell.PY, cell.GetGridHeightLevel() == height);
  RectBuilder builder(ground.Grid_X, ground.Grid_Y, 0);
  const vec3 corner = -layer.transform.localPosition();
  builder.SetBasePoint({corner.x + halfGridUnit, 0, corner.z + halfGridUnit});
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

vec3 GameSceneHelper::GetSceneCenter() {
  const Ground& ground = Ostra::ground();
  return ground.MapCenter->transform.position() + vec3(ground.Grid_X, 0, ground.Grid_Y) * 0.5f;
}

float GameSceneHelper::SceneHeight() { return ground().MapCenter->transform.position().y; }
Ref<Object> GameSceneHelper::layerOne() { return layer(0); }
Ref<Object> GameSceneHelper::layerTwo() { return layer(1); }

void GameSceneHelper::SetLayerTouch(bool isShow) {
  const Ref<Object>& center = ground().MapCenter;
  if (!center) return;
  for (size_t i = 0; i < std::min<size_t>(center->childCount(), 2); ++i) layer(i)->setActive(isShow);
}

bool GameSceneHelper::IsCanPutAllLayer1() {
  return ground().is_can_put_all_layer_1 || !ground().is_has_gate || IsGateBrake();
}

bool GameSceneHelper::IsGateBrake() {
  const auto gate = GetBuildingByTid(BuildTID::GATE);
  return gate && gate->RecoverEndTime >= session().serverNow();
}

void GameSceneHelper::SetMatrix(const GridInfo& gridInfo, uint8_t weight, uint8_t) {
  if (!IsInBuildArea(gridInfo)) return;
  ground().setWeight(gridInfo, weight);
}

void GameSceneHelper::SetMiniGridWeight(int32_t gx, int32_t gy, int32_t miniX, int32_t miniY, uint8_t w) {
  Ground& ground = Ostra::ground();
  const MiniGridInfo* mini = ground.MiniArray.find(miniX, miniY);
  if (!mini || gx != miniX / 2 || gy != miniY / 2 || mini->gridInfo->IsObstacle || mini->IsObstacle) return;
  ground.mmMatrix.set(miniX, miniY, w);
}

Ref<Object> GameSceneHelper::GetGateWall(int32_t x, int32_t y) {
  const vec3 center = ground().MapCenter->transform.position();
  const auto segments = GateWallGroup() ? GateWallGroup()->gateWall : std::vector<Ref<Object>>();
  for (size_t i = 0; i < segments.size(); ++i) {
    const vec3 offset = segments[i]->transform.position() - center - vec3(x, 0, y);
    if (std::abs(offset.x) > 3 || std::abs(offset.z) > 3) continue;
    battleHandOvers().fightGateWall(segments[i]);
    if (i < std::size(ground().tempGate)) ground().tempGate[i] = 1;
    return segments[i]->parent();
  }
  Log::error("Not find the GateWall{},{}", x, y);
  return {};
}

void GameSceneHelper::SetGateWallUnlockState(int32_t state) {
  ground().gateWallUnlockState = std::min(ground().gateWallUnlockState, state);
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
    throw Error("The hero point '{}' has no number", point->path());
  return number + 1;
}

void GameSceneHelper::InitGateHeroPoints(Ref<Object> layout) {
  m_gateHeroLayoutTran = layout;
  m_gateHeroPoints.clear();
  for (const Ref<Object>& place : layout->children()) m_gateHeroPoints.push_back(place->transform.position());
}

int32_t GameSceneHelper::GetGateHeroPointIndex(const GridInfo& cell) const {
  if (!rules::isBeforeGate({cell.PX, cell.PY}) || m_gateHeroPoints.empty()) return -1;
  const auto distance = [&](vec3 point) {
    const vec3 place = GetGridPos(point);
    return glm::distance(vec2(place.x, place.z), vec2(cell.PX, cell.PY));
  };
  const auto nearest = std::ranges::min_element(m_gateHeroPoints, {}, distance);
  return static_cast<int32_t>(nearest - m_gateHeroPoints.begin()) + 1;
}

vec3 GameSceneHelper::GetGateHeroPointPos(int32_t index) const {
  if (index < 1 || static_cast<size_t>(index) > m_gateHeroPoints.size()) return vec3(0);
  return m_gateHeroPoints[static_cast<size_t>(index) - 1];
}

std::shared_ptr<BuildingData> GameSceneHelper::GetBuildingDataByGuid(int64_t guid) {
  const auto* found = ground().BuildingList.find(guid);
  return found ? *found : nullptr;
}

std::shared_ptr<BuildingData> GameSceneHelper::GetBuildingByTid(std::string_view tid) {
  for (const auto& [guid, building] : ground().BuildingList)
    if (building->tid == tid) return building;
  return nullptr;
}

const Described<GameMapRoot> kGameMapRoot = Members<&GameMapRoot::GameScene, &GameMapRoot::BuildingPlatform,
    &GameMapRoot::BuildRoot, &GameMapRoot::LineDrawer, &GameMapRoot::SceneHoldArea, &GameMapRoot::SceneHoldAreaPutHero,
    &GameMapRoot::MapRoot, &GameMapRoot::DropRange>{};

namespace {

// A cell that a script keeps lives on when the next map comes.
std::shared_ptr<GridInfo> kept(GridInfo* cell) { return cell ? ground().GridArray.share(cell->PX, cell->PY) : nullptr; }
std::shared_ptr<MiniGridInfo> kept(MiniGridInfo* cell) {
  return cell ? ground().MiniArray.share(cell->AA, cell->BB) : nullptr;
}
template <class Cell>
auto kept(Cell& cell) {
  return kept(&cell);
}
std::vector<std::shared_ptr<MiniGridInfo>> kept(const std::vector<MiniGridInfo*>& cells) {
  std::vector<std::shared_ptr<MiniGridInfo>> all;
  for (MiniGridInfo* const cell : cells) all.push_back(kept(cell));
  return all;
}
template <auto find>
struct Kept;
template <class R, class... A, R (*find)(A...)>
struct Kept<find> {
  static auto call(A... arguments) { return kept(find(std::forward<A>(arguments)...)); }
};

}  // namespace

const Described<GameSceneHelper> kGameSceneHelper = {
    Members<&GameSceneHelper::x_unit, &GameSceneHelper::y_unit, &GameSceneHelper::gameGridUnit,
        &GameSceneHelper::halfGridUnit, &GameSceneHelper::mimiGridUnit, &GameSceneHelper::mimiVector,
        &GameSceneHelper::OldMapCenterPos, &GameSceneHelper::GATE_WALL_UNLOCK_STATE_LEVEL_0,
        &GameSceneHelper::GATE_WALL_UNLOCK_STATE_LEVEL_1, &GameSceneHelper::GATE_WALL_UNLOCK_STATE_LEVEL_2,
        &GameSceneHelper::GATE_WALL_UNLOCK_STATE_LEVEL_All, &GameSceneHelper::scene_status,
        &GameSceneHelper::IsBattleScene, &GameSceneHelper::CurBattleStage, &GameSceneHelper::CurBattleType,
        &GameSceneHelper::IsPlunderScene, &GameSceneHelper::IsCityScene, &GameSceneHelper::CityHoldDrawer,
        &GameSceneHelper::CityHoldDrawerPutHero, &GameSceneHelper::BuildRootTrans, &GameSceneHelper::InitMapCells,
        &GameSceneHelper::GetSceneCenter, &GameSceneHelper::GetBasePoint, &GameSceneHelper::SceneHeight,
        &GameSceneHelper::layerOne, &GameSceneHelper::layerTwo, &GameSceneHelper::SetLayerTouch,
        taking<>(&GameSceneHelper::IsHasGate), taking<bool>(&GameSceneHelper::IsHasGate),
        taking<>(&GameSceneHelper::IsCanPutAllLayer1), taking<bool>(&GameSceneHelper::IsCanPutAllLayer1),
        &GameSceneHelper::IsGateBrake, &GameSceneHelper::SetMatrix, &GameSceneHelper::SetMiniGridWeight,
        &GameSceneHelper::WorldToGameCoordinate, &GameSceneHelper::GameToWorldCoordinate,
        &GameSceneHelper::GameCoordinateToGridKey, &GameSceneHelper::GameGridKeyToGameCoordinate,
        &GameSceneHelper::GameMiniGridKeyToGameCoordinate, &GameSceneHelper::FloatToInt, &GameSceneHelper::GetGridPos,
        taking<int32_t, int32_t, bool>(&GameSceneHelper::GetGridInfo), &GameSceneHelper::GetGridInfoByWorldPos,
        &GameSceneHelper::GetCurrentGridInfo, &GameSceneHelper::GetCenterPosInMiniGrid,
        &GameSceneHelper::GetGridCellHeight, &GameSceneHelper::GetGridHeight, &GameSceneHelper::IsGridInRange,
        &GameSceneHelper::IsGridType, &GameSceneHelper::IsInBuildArea, &GameSceneHelper::IsInCenterMap,
        &GameSceneHelper::IsInCenterOutSideMap, &GameSceneHelper::ValidateGridInfo, &GameSceneHelper::GetBaseKey,
        &GameSceneHelper::IsCanPutGrid, &GameSceneHelper::IsValidGrid, &GameSceneHelper::IsInBattleArea,
        &GameSceneHelper::CheckPutSoliderStatus, &GameSceneHelper::HasObstacleBetween,
        &GameSceneHelper::GridInfoChangeCount, &GameSceneHelper::GetGridCharCount, &GameSceneHelper::FindNearPosCanPut,
        &GameSceneHelper::FindNearPosOutCityCanPut, &GameSceneHelper::FindOutCityPos,
        taking<>(&GameSceneHelper::ChengmenGroup), taking<Ref<ICityGate>>(&GameSceneHelper::ChengmenGroup),
        taking<>(&GameSceneHelper::GateRuinGroup), taking<Ref<Component>>(&GameSceneHelper::GateRuinGroup),
        taking<>(&GameSceneHelper::GateWallGroup), taking<Ref<IGateWall>>(&GameSceneHelper::GateWallGroup),
        &GameSceneHelper::GetGateWall, &GameSceneHelper::SetGateWallUnlockState,
        &GameSceneHelper::GetGateWallUnlockState, &GameSceneHelper::OpenGate, &GameSceneHelper::InitBattleHerroPoints,
        &GameSceneHelper::InitGateHeroPoints, taking<vec2>(&GameSceneHelper::GetGateHeroPointIndex),
        &GameSceneHelper::GetGateHeroPointPos, &GameSceneHelper::GetBuildingDataByGuid,
        &GameSceneHelper::GetBuildingByTid, &GameSceneHelper::addBuildByRawDataItems,
        &GameSceneHelper::GetNewBuildingId, &GameSceneHelper::GetNewCharacterId, &GameSceneHelper::CurrentMillisecond,
        &GameSceneHelper::CleanStaticData, &GameSceneHelper::OnLoad, &GameSceneHelper::InitCityHoldDrawerPutHero,
        &GameSceneHelper::InitCityHoldDrawer, &GameSceneHelper::GetHoldArray, &GameSceneHelper::GetCanPutHoldArray,
        &GameSceneHelper::ShowDropArena, &GameSceneHelper::GetObstacleArray, &GameSceneHelper::hideDropArena,
        &GameSceneHelper::OutCityHold, &GameSceneHelper::DataHight0, &GameSceneHelper::DataHight3,
        &GameSceneHelper::DataHight6, &GameSceneHelper::isSneakAttack, &GameSceneHelper::isCanPutAllLayer1,
        &GameSceneHelper::isFirstShowArea, &GameSceneHelper::rectLine, &GameSceneHelper::m_gateHeroPoints,
        &GameSceneHelper::m_gateHeroLayoutTran, &GameSceneHelper::internalHeroLayoutTran,
        &GameSceneHelper::m_gateHeroPointEffects, &GameSceneHelper::internalHeroPointEffects>{},
    {"Instance", &GameSceneHelper::Instance}, {"basePoint", InGlobal<&theGround, &Ground::basePoint>{}},
    {"Grid_X", InGlobal<&theGround, &Ground::Grid_X>{}}, {"Grid_Y", InGlobal<&theGround, &Ground::Grid_Y>{}},
    {"InInternal", InGlobal<&theGround, &Ground::InInternal>{}},
    {"BuildingList", InGlobal<&theGround, &Ground::BuildingList>{}},
    {"GridArray", InGlobal<&theGround, &Ground::GridArray>{}},  // GridArray:find(x, y)
    {"FindPos", +[](float x, float y, float w, float h) { return GameSceneHelper::FindPos(x, y, w, h); }},
    {"FindWalkPos", +[](vec3 from, float distance) { return GameSceneHelper::FindWalkPos(from, distance); }},
    {"FindOutCityWalkPos",
        +[](vec3 from, float distance) { return GameSceneHelper::FindOutCityWalkPos(from, distance); }},
    {"GetGridInfo", &Kept<taking<vec3>(&GameSceneHelper::GetGridInfo)>::call},
    {"GameCoordinateToGridInfo", &Kept<&GameSceneHelper::GameCoordinateToGridInfo>::call},
    {"WorldCoordinateToGridInfo", &Kept<&GameSceneHelper::WorldCoordinateToGridInfo>::call},
    {"WorldCoordinateFindNearestGridInfo", &Kept<&GameSceneHelper::WorldCoordinateFindNearestGridInfo>::call},
    {"WorldCoordinateFindNearestMiniGridInfo", &Kept<&GameSceneHelper::WorldCoordinateFindNearestMiniGridInfo>::call},
    {"GameCoordinateToMiniGridInfo", &Kept<&GameSceneHelper::GameCoordinateToMiniGridInfo>::call},
    {"WorldCoordinateToMiniGridInfo", &Kept<&GameSceneHelper::WorldCoordinateToMiniGridInfo>::call},
    {"IsFaceBuilding", &Kept<&GameSceneHelper::IsFaceBuilding>::call},
    {"FindNearGrid", &Kept<&GameSceneHelper::FindNearGrid>::call}, {"AddTutorialArrow", &AddTutorialArrow},
    {"AddTutorialArrowLd", &AddTutorialArrowLd},
    {"CreateBuilding",  // the object of a record
        +[](std::shared_ptr<BuildingData> record, bool takesCells) {
          return groundHandOvers().show(record, takesCells);
        }},
    {"CreateBuilding",  // a new one: these give its id
        +[](std::string tid, std::string baseKey, int64_t guid) {
          return groundHandOvers().create(tid, baseKey, guid, "");
        }},
    {"CreateBuilding", +[](std::string tid, std::string baseKey, int64_t guid,
                            std::string listId) { return groundHandOvers().create(tid, baseKey, guid, listId); }},
    {"CreateObstacle", +[](std::string tid, std::string baseKey,
                            int64_t guid) { return groundHandOvers().createObstacle(tid, baseKey, guid); }},
    {"CreateDecorate", +[](std::string tid, std::string baseKey,
                            int64_t guid) { return groundHandOvers().createDecorate(tid, baseKey, guid); }},
    {"RemoveBuilding", +[](int64_t guid) { return groundHandOvers().remove(guid); }},  // its object stays
};

const Described<ICityGate> kICityGate =
    Members<&ICityGate::GetGatePos, &ICityGate::IsGateBreak, &ICityGate::Is_skip, &ICityGate::SetShowSkipUI>{};
const Described<IGateWall> kIGateWall = Members<&IGateWall::gateWall>{};

const Described<GridInfo> kGridInfo =
    Members<&GridInfo::PX, &GridInfo::PY, &GridInfo::PosX, &GridInfo::PosY, &GridInfo::gridType, &GridInfo::gridHeight,
        &GridInfo::isBuild, &GridInfo::IsObstacle, &GridInfo::IsAllowTroop, &GridInfo::GridPosition,
        &GridInfo::CharCount, &GridInfo::buildInfo, &GridInfo::key, &GridInfo::GetGridHeightLevel>{};
const Described<MiniGridInfo> kMiniGridInfo = {
    Members<&MiniGridInfo::AA, &MiniGridInfo::BB, &MiniGridInfo::IsObstacle, &MiniGridInfo::GridPosition,
        &MiniGridInfo::key>{},
    {"gridInfo",
        +[](const MiniGridInfo& quarter) {
          return GameSceneHelper::GetGridInfo(quarter.AA / 2, quarter.BB / 2, false);
        }},
};
using GridArray = CellArray<GridInfo>;
const Described<GridArray> kGridArray = {
    Members<&GridArray::width, &GridArray::height>{},
    {"find",  // nil outside
        +[](const GridArray& grid, int32_t x, int32_t y) {
          return grid.contains(x, y) ? grid.share(x, y) : std::shared_ptr<GridInfo>();
        }},
};
const Described<ByteMatrix> kByteMatrix = {
    Members<&ByteMatrix::width, &ByteMatrix::height>{},
    {"find",  // 0 outside
        +[](const ByteMatrix& matrix, int32_t x, int32_t y) -> int32_t {
          return matrix.contains(x, y) ? matrix(x, y) : 0;
        }},
};
const DescribedEnum<PassGridType> kPassGridType = Members<PassGridType::CANPUT, PassGridType::NOTPASS,
    PassGridType::CANPASS, PassGridType::STAIR, PassGridType::HIGHWALL>{};

const DescribedEnum<BattleStage> kBattleStage = Members<BattleStage::OutCastle, BattleStage::Castle>{};
const DescribedEnum<BattleType> kBattleType = Members<BattleType::None, BattleType::PVP, BattleType::PVE>{};

}  // namespace Ostra
