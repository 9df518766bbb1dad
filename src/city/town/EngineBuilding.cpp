#include "town/EngineBuilding.h"

#include <algorithm>

#include "core/GameQualitySetting.h"
#include "core/OstraUtil.h"
#include "drawing/ParticleSystem.h"
#include "ground/Footprint.h"
#include "ground/GameSceneHelper.h"
#include "state/BattleHandOvers.h"
#include "town/BuildingBuildCtrl.h"

namespace Ostra {

namespace {

constexpr const char* kWithSoldiers[] = {BuildTID::Barrack, BuildTID::BarrackShield, BuildTID::BarrackArcher,
    BuildTID::BarrackTomb, BuildTID::BarrackTemple};

bool isInCity() { return GameSceneHelper::scene_status() == KvLib::GameSceneType::PlayerScene; }

}  // namespace

void EngineBuilding::onStart() {
  buildInfo_ = component<BuildingInfo>();
  if (buildInfo_ && buildInfo_->data && !buildInfo_->data->IsCreate) Init();
}

void EngineBuilding::Init(Ref<BuildingInfo> info) {
  buildInfo_ = info;
  Init();
}

void EngineBuilding::Init() {
  BuildingData& record = *buildInfo_->data;
  const Ref<Object> body = object().child("Build");
  if (!body) return Log::error("Can't find Build obj: {}", object().path());
  if (isInCity()) beginCityLife();
  if (GameSceneHelper::IsBattleScene() && record.BuildingType == BuildingDataType::Normal) {
    if (record.tid == BuildTID::GATE) return;  // it fights as a part of the wall
    battleHandOvers().joinBattle(*buildInfo_);
  }
  record.cur_stored_glod = record.stored_glod;
  record.cur_stored_food = record.stored_food;
  if (record.Group == "Shenqi") return;
  buildInfo_->ParticleSystemList = body->componentsBelow<ParticleSystem>(Search::Active);
  const auto& particles = buildInfo_->ParticleSystemList;
  GameQualitySetting::Instance().BuildQualitySet({particles.begin(), particles.end()});
}

// Soldiers come out when the building has been there for a while.
void EngineBuilding::beginCityLife() {
  if (std::ranges::find(kWithSoldiers, buildInfo_->data->tid) == std::end(kWithSoldiers)) return;
  const bool isBeingBuilt = buildInfo_->BuildCtrl && buildInfo_->BuildCtrl->IsBuilding;
  OstraUtil::DelayTimeCall(isBeingBuilt ? 12 : 5, this, [this] { battleHandOvers().summon(*buildInfo_); });
}

void EngineBuilding::ShowSoldiers(bool show) {
  std::erase_if(soldiers_, [](const Ref<Object>& soldier) { return !soldier; });
  for (const Ref<Object>& soldier : soldiers_) {
    int32_t place = 0;
    if (show) soldier->transform.setPosition(Footprint::GetBuildUnitRandPos(*buildInfo_, place));
    soldier->setActive(show);
    battleHandOvers().think(soldier, show);
  }
}

void EngineBuilding::onDestroyed() {
  if (isInCity()) ShowSoldiers(false);
}

const Described<EngineBuilding> kEngineBuilding = {
    {"Init", static_cast<void (EngineBuilding::*)()>(&EngineBuilding::Init)},
    {"ShowSoldiers", &EngineBuilding::ShowSoldiers},
};

}  // namespace Ostra
