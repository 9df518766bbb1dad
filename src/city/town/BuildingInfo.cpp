#include "town/BuildingInfo.h"

#include "animation/Animation.h"
#include "core/GameConfigManager.h"
#include "drawing/ParticleSystem.h"
#include "ground/CurrentScene.h"
#include "ground/Footprint.h"
#include "ground/GridQueries.h"
#include "rules/Buildings.h"
#include "town/BuildingAccessoryCtrl.h"
#include "town/BuildingBottomUnit.h"
#include "town/BuildingBubble.h"
#include "town/BuildingBuildCtrl.h"
#include "town/BuildingBuilder.h"
#include "town/EngineBuilding.h"
#include "town/ShenQiBuildingScript.h"
#include "units/BaseObject.h"

namespace Ostra {

Global<Event<std::string, int32_t>> BuildingInfo::OnTaskProcess;
Global<Event<Ref<BuildingInfo>, std::string, int32_t>> BuildingInfo::OnGain;

namespace {

// Values of GridInfo::cost for cells with a building, an altar or a gate wall, and for free cells.
constexpr int32_t kCost = 100, kAltarCost = 1, kGateWallCost = 20, kFreeCost = 1;

bool isA(const IAttackable& building, const char* tid) { return building.GetTID() == tid; }

bool isSideways(BuildingDirection direction) {
  return direction == BuildingDirection::Left || direction == BuildingDirection::Right;
}

GridInfo* cellAt(ivec2 place) { return ground().GridArray.find(place.x, place.y); }

// Visits the cells of a footprint that are inside the grid.
template <class Visit>
void eachCell(ivec2 corner, ivec2 size, const Visit& visit) {
  for (int32_t x = 0; x < size.x; ++x)
    for (int32_t y = 0; y < size.y; ++y)
      if (GridInfo* const cell = cellAt(corner + ivec2(x, y))) visit(*cell);
}

Ref<IAttackable> wallAt(ivec2 place) {
  const GridInfo* const cell = cellAt(place);
  return cell && cell->buildInfo && isA(*cell->buildInfo, BuildTID::Wall) ? cell->buildInfo : nullptr;
}

// Shows the pieces that connect the wall segment at `place` with the next segments, if there are any. A piece between
// two segments belongs to the lower or the left segment.
void joinWall(ivec2 place) {
  const Ref<IAttackable> wall = wallAt(place);
  if (!wall) return;
  const auto show = [&](const char* connector, ivec2 next) {
    if (const Ref<Object> part = wall->object().child(connector)) part->setActive(bool(wallAt(next)));
  };
  show("Build/up", place + ivec2(0, 1));
  show("Build/right", place + ivec2(1, 0));
}

void joinWallsAround(ivec2 place) {
  for (const ivec2 each : {place, place - ivec2(1, 0), place - ivec2(0, 1)}) joinWall(each);
}

// Returns the cells of a gate wall, relative to the cell in its middle. `angle` is the wall's rotation in degrees. At
// about 0, 90, 180 and 270 degrees, the wall runs along an axis, otherwise diagonally. At 145 and at about 225 degrees,
// y falls with rising x.
std::vector<ivec2> gateWallCells(int32_t length, int32_t angle) {
  const auto isWithin = [angle](int32_t from, int32_t to) { return angle >= from && angle <= to; };
  const bool isAlong = isWithin(80, 100) || isWithin(260, 279), isAcross = isWithin(-10, 10) || isWithin(170, 190);
  const bool isFalling = angle == 145 || isWithin(215, 235);
  std::vector<ivec2> cells;
  for (int32_t i = 0; i < length; ++i) {
    const int32_t step = i - length / 2;
    cells.push_back(isAlong    ? ivec2(0, step)
                    : isAcross ? ivec2(step, 0)
                               : ivec2(step, isFalling ? length / 2 - i : step));
  }
  return cells;
}

void occupy(GridInfo& cell, BuildingInfo& building, int32_t cost) {
  cell.buildInfo = building;
  cell.isBuild = true;
  cell.cost = cost;
  if (!GameConfigManager::IsGameEditor()) cell.IsObstacle = false;
}

}  // namespace

void BuildingInfo::onCreated() { Build = object().child("Build"); }
void BuildingInfo::onStart() { Enginebuilding = component<EngineBuilding>(); }

void BuildingInfo::SetData(const NotNull<BuildingData>& record) {
  data = record;
  data->buildingInfo = this;
  if (const auto artifact = object().componentBelow<ShenQiBuildingScript>(Search::All))
    artifact->SetData(data->shenqiId, -1);
}

// --- Footprint and facing.

void BuildingInfo::SetGridSize(int32_t w, int32_t h, BuildingDirection facing) {
  if (isSideways(facing)) std::swap(w, h);
  gridW = gridW0_ = w;
  gridH = gridH0_ = h;
  SetDirection(facing);
}

void BuildingInfo::ChangeDirection(BuildingDirection facing) {
  if (isSideways(direction) != isSideways(facing)) std::swap(gridW, gridH);
  SetDirection(facing);
}

void BuildingInfo::SetDirection(BuildingDirection facing) {
  direction = facing;
  if (Build && !isA(*this, BuildTID::GATEWALL)) Build->transform.setLocalAngles(DirectionToRotation(facing));
}

vec3 BuildingInfo::DirectionToRotation(BuildingDirection facing) {
  static constexpr float kAngles[] = {0, -90, 180, 90};
  const auto index = static_cast<size_t>(facing);
  return {0, index < std::size(kAngles) ? kAngles[index] : 0, 0};
}

// --- Possible actions.

bool BuildingInfo::IsCanMove() const {
  if (GameConfigManager::IsGameEditor()) return true;
  // The position of a clan building is defined in its table.
  if (!data || data->BuildingType == BuildingDataType::ClanBuilding) return false;
  return rules::canBeMoved(data->CodeName, data->BuildingType == BuildingDataType::Obstacles);
}

bool BuildingInfo::IsBuilding() const { return data && data->is_Creating > 0; }
bool BuildingInfo::IsCanClick() const { return !IsBuilding() || !BuildCtrl || !BuildCtrl->IsAnimationPlay(); }
bool BuildingInfo::IsDie() const { return Enginebuilding && Enginebuilding->IsDie(); }

bool BuildingInfo::checkCanBuild() const {
  if (GameConfigManager::IsGameEditor() || !IsCanMove()) return true;
  if (!gridInfo) return false;
  const bool isAltar = isA(*this, BuildTID::ShenJiang);
  if (isAltar && !GridQueries::IsInBuildArea(*gridInfo)) return ShenjiangIndex > 0;
  if (!GridQueries::IsLevelGround(gridInfo->PX, gridInfo->PY, gridW, gridH)) return false;
  for (int32_t x = 0; x < gridW; ++x) {
    for (int32_t y = 0; y < gridH; ++y) {
      const GridInfo* const cell = cellAt({gridInfo->PX + x, gridInfo->PY + y});
      if (!cell->isBuild || cell->buildInfo.get() == this) continue;
      // A player can drag an altar onto another altar: then the two change places, or a new altar replaces the other
      // one. In the editors that isn't possible, because the other altar would stay there.
      return isAltar && cell->buildInfo && isA(*cell->buildInfo, BuildTID::ShenJiang) &&
             !BuildingBuilder::IsEditModel();
    }
  }
  return true;
}

void BuildingInfo::OnClickBuilding() {
  if (const Ref<BuildingBuilder> builder = BuildingBuilder::Instance()) builder->OnClickBuildTopStateButton(this);
}

void BuildingInfo::Create() {
  if (data && std::exchange(data->IsCreate, false) && Enginebuilding) Enginebuilding->Init();
}

// --- The cells below the building.

void BuildingInfo::setBuilding(bool, bool) {
  position = transform().position();
  if (!gridInfo || !occupiesCells()) return;
  const ivec2 before(A, B);
  if (!std::exchange(IsReplace, false)) releaseCells();
  A = gridInfo->PX;
  B = gridInfo->PY;
  data->SetGridKey(gridInfo->key());
  if (isA(*this, BuildTID::GATEWALL))
    occupyGateWallCells();
  else
    occupyCells();
  gridW0_ = gridW;
  gridH0_ = gridH;
  data->direction = direction;
  globalData().clearPaths();
  if (!isA(*this, BuildTID::Wall)) return;
  joinWallsAround(before);
  joinWallsAround({A, B});
}

// Returns whether the building occupies cells. The gate occupies cells only in the city and in the layout editor:
// elsewhere it is part of the map's wall. In stages with a battle between heroes, buildings are just scenery.
bool BuildingInfo::occupiesCells() const {
  if (CurrentScene::IsStageOfHeroes()) return false;
  const KvLib::GameSceneType scene = CurrentScene::scene_status();
  if (scene == KvLib::GameSceneType::PlayerScene || scene == KvLib::GameSceneType::EditScene) return true;
  return !isA(*this, BuildTID::GATE) && !isA(*this, BuildTID::GATE_RUIN);
}

// Releases only the cells that the building still occupies. Another building may occupy the other cells by now.
void BuildingInfo::releaseCells() {
  eachCell({A, B}, {gridW0_, gridH0_}, [this](GridInfo& cell) {
    if (cell.buildInfo.get() != this) return;
    globalData().BuildArray.erase(cell.key());
    cell.buildInfo = nullptr;
    cell.isBuild = false;
    cell.cost = kFreeCost;
    GridQueries::SetMatrix(cell, GlobalData::emptyWeight);
    if (GameConfigManager::IsGameEditor()) return;
    cell.IsObstacle = false;
    for (MiniGridInfo* const quarter : {cell.leftdown(), cell.leftup(), cell.rightdown(), cell.rightup()})
      quarter->IsObstacle = false;
  });
}

void BuildingInfo::occupyCells() {
  const bool isAltar = isA(*this, BuildTID::ShenJiang);
  eachCell({A, B}, {gridW, gridH}, [&](GridInfo& cell) {
    occupy(cell, *this, isAltar ? kAltarCost : kCost);
    globalData().BuildArray[cell.key()] = &object();
  });
  eachCell({A - 1, B - 1}, {gridW + 2, gridH + 2}, [](GridInfo& cell) { cell.IsAllowTroop = false; });
  if (!isAltar) blockBody(GlobalData::noWalkableWeight);
}

void BuildingInfo::occupyGateWallCells() {
  for (const ivec2 offset : gateWallCells(gridH0_, toInt(transform().angles().y)))
    if (GridInfo* const cell = cellAt(ivec2(A, B) + offset)) {
      occupy(*cell, *this, kGateWallCost);
      GridQueries::SetMatrix(*cell, GlobalData::wallWeight);
    }
}

// Blocks the quarter cells along the border of the building's blocked area. Units can walk around the building, but not
// through it.
void BuildingInfo::blockBody(int32_t weight) {
  const Footprint::UnwalkableArea body = Footprint::unwalkableAreaOf(*this);
  for (const ivec2 quarter : Footprint::outline(body.size.x / 2, body.size.y / 2)) {
    const ivec2 place = body.corner + quarter;
    MiniGridInfo* const mini = ground().MiniArray.find(place.x, place.y);
    if (!mini) continue;
    mini->IsObstacle = true;
    ground().mmMatrix.set(place.x, place.y, static_cast<uint8_t>(weight));
  }
}

void BuildingInfo::unSetBuilding(bool) {
  releaseCells();
  globalData().clearPaths();
  if (isA(*this, BuildTID::Wall)) joinWallsAround({A, B});
}

// --- Appearance.

void BuildingInfo::SetBuildModelSate(bool state) {
  constexpr const char* kWorn = "_qiehuan";
  if (!Build) return;
  for (const Ref<Renderer>& renderer : Build->componentsBelow<Renderer>(Search::All))
    for (size_t i = 0; i < renderer->sharedMaterials.size(); ++i)
      if (renderer->sharedMaterials[i] && renderer->sharedMaterials[i]->has(kWorn))
        renderer->material(i)->set(kWorn, state ? 1.f : 0.f);
  for (const Ref<Animation>& animation : Build->componentsBelow<Animation>(Search::All)) {
    if (state)
      animation->stop();
    else
      animation->play();
  }
}

void BuildingInfo::pickOutDraw() {
  for (const Ref<MeshRenderer>& renderer : object().componentsBelow<MeshRenderer>(Search::All))
    renderer->setEnabled(true);
}

const MemberTable<BuildingBubble> kBuildingBubble =
    Members<&BuildingBubble::DoClickEvent, &BuildingBubble::SetForcibleClose, &BuildingBubble::RefreshEmppty>{};

const MemberTable<BuildingInfo, IAttackable> kBuildingInfo = {
    Members<&BuildingInfo::OnTaskProcess, &BuildingInfo::OnGain, &BuildingInfo::gridInfo, &BuildingInfo::direction,
        &BuildingInfo::position, &BuildingInfo::ShenjiangIndex, &BuildingInfo::IsReplace,
        &BuildingInfo::AssociateHeroKey, &BuildingInfo::AssociateHero, &BuildingInfo::Build,
        &BuildingInfo::Enginebuilding, &BuildingInfo::BuildCtrl, &BuildingInfo::BuildAccessoryCtrl,
        &BuildingInfo::BuildTopPanel, &BuildingInfo::BuildBottomPanel, &BuildingInfo::ParticleSystemList,
        &BuildingInfo::SetData, &BuildingInfo::SetGridSize, &BuildingInfo::ChangeDirection, &BuildingInfo::SetDirection,
        &BuildingInfo::DirectionToRotation, &BuildingInfo::IsCanMove, &BuildingInfo::IsCanClick,
        &BuildingInfo::IsBuilding, &BuildingInfo::checkCanBuild, &BuildingInfo::checkCanBuildHero,
        &BuildingInfo::setBuilding, &BuildingInfo::unSetBuilding, &BuildingInfo::Create, &BuildingInfo::OnClickBuilding,
        &BuildingInfo::SetBuildModelSate, &BuildingInfo::pickOutDraw, &BuildingInfo::CollectResource,
        &BuildingInfo::StartCollect, &BuildingInfo::handleOnCollectResource, &BuildingInfo::updateCollectCallBack>{},
    // Returns nil if the building isn't in the scene.
    {"Of", +[](const BuildingData& record) { return record.buildingInfo; }},
};

}  // namespace Ostra
