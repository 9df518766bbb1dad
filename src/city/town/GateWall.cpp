#include "town/GateWall.h"

#include "assets/AssetItemManager_Models.h"
#include "core/OstraUtil.h"
#include "core/WEFTHelper.h"
#include "ground/CurrentScene.h"
#include "ground/Gates.h"
#include "ground/GridQueries.h"
#include "state/BattleHooks.h"
#include "tables/buildingsTableItem.h"
#include "town/EngineBuilding.h"

namespace Ostra {

void GateWall::onEnabled() { Gates::GateWallGroup(this); }

void GateWall::onStart() {
  buildInfo_.resize(gateWall.size());
  for (size_t i = 0; i < gateWall.size(); ++i) {
    if (!gateWall[i] || !gateWall[i]->parent()) continue;
    gateWall[i]->name = "Build";
    OstraUtil::TouchComponent<EngineBuilding>(gateWall[i]->parent());
    buildInfo_[i] = OstraUtil::TouchComponent<BuildingInfo>(gateWall[i]->parent());
  }
}

Ref<BuildingInfo> GateWall::GetBuildingInfo(int32_t index) const {
  return index >= 0 && index < std::ssize(buildInfo_) ? buildInfo_[static_cast<size_t>(index)] : nullptr;
}

void GateWall::CheckGateWallUnlock() {
  // Segments from this height on belong to locked terraces.
  const int32_t lockedFrom = Gates::GetGateWallUnlockState() * 3 - 6;
  for (size_t i = 0; i < gateWall.size(); ++i) {
    const Ref<Object>& segment = gateWall[i];
    if (!segment || (!buildInfo_.empty() && !buildInfo_[i])) continue;
    const GridInfo* const cell = GridQueries::GetGridInfo(segment->transform.position());
    const bool isLocked = (cell ? cell->gridHeight : 0) >= lockedFrom;
    segment->parent()->setActive(!isLocked);
    if (!isLocked && CurrentScene::scene_status() != KvLib::GameSceneType::PlayerScene)
      battleHooks().fightGateWall(segment);
  }
}

void GateWall::SetGateWallModel(const Object& wall, const buildingsTableItem& row) {
  const auto model = AssetItemManager_BuildModel::Instance().GetAssetItem(std::string(row.Model));
  const Ref<Object> body = wall.child("Build");
  if (!model || !body) return;
  for (const Ref<Object>& old : body->children()) destroy(old);
  WEFTHelper::AddChild(body, model);
}

const MemberTable<GateWall, IGateWall> kGateWall =
    Members<&GateWall::GetBuildingInfo, &GateWall::CheckGateWallUnlock>{};

}  // namespace Ostra
