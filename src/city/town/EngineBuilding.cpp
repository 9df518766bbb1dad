#include "town/EngineBuilding.h"

#include <algorithm>

#include "assets/PoolManager.h"
#include "buildings/BuildGroups.h"
#include "core/GameQualitySetting.h"
#include "core/OstraUtil.h"
#include "drawing/ParticleSystem.h"
#include "ground/CurrentScene.h"
#include "ground/Footprint.h"
#include "ground/Ground.h"
#include "state/BattleHooks.h"
#include "tables/unitTableItem.h"
#include "town/BuildingBuildCtrl.h"
#include "town/CityPeople.h"
#include "units/CityUnitFactory.h"
#include "units/PaoTaAutoRotate.h"
#include "units/UnitWalk.h"

namespace Ostra {

namespace {

constexpr const char* kWithSoldiers[] = {BuildTID::Barrack, BuildTID::BarrackShield, BuildTID::BarrackArcher,
    BuildTID::BarrackTomb, BuildTID::BarrackTemple};

bool isInCity() { return CurrentScene::scene_status() == KvLib::GameSceneType::PlayerScene; }

}  // namespace

// Buildings neither cast nor receive shadows of the sun. Their models have a soft shadow on the ground.
void EngineBuilding::onCreated() { OstraUtil::DetailQuality(object()); }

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
  if (record.AssociateHeroKey != 0 && !buildInfo_->AssociateHero && CurrentScene::IsCityScene())
    CityPeople::CreateBuildingHero(
        buildInfo_, record.AssociateHeroKey, {.startAi = true, .isOutCity = buildInfo_->ShenjiangIndex > 0});
  if (isInCity()) beginCityLife(*body);
  if (CurrentScene::IsBattleScene() && record.BuildingType == BuildingDataType::Normal) {
    if (record.tid == BuildTID::GATE) return;  // the gate fights as part of the wall
    battleHooks().joinBattle(*buildInfo_);
  }
  record.cur_stored_glod = record.stored_glod;
  record.cur_stored_food = record.stored_food;
  if (record.Group == BuildGroupType::Shenqi) return;
  buildInfo_->ParticleSystemList = body->componentsBelow<ParticleSystem>(Search::Active);
  const auto& particles = buildInfo_->ParticleSystemList;
  GameQualitySetting::Instance().BuildQualitySet({particles.begin(), particles.end()});
}

bool EngineBuilding::IsDie() const {
  const Ref<Object> body = object().child("Build");
  const Ref<GameBattle::BaseObject> fighter =
      body ? Ref<GameBattle::BaseObject>(body->component<GameBattle::BaseObject>()) : nullptr;
  return fighter && fighter->IsDie();
}

// Starts the behaviour of a building in a city. Guns look around. Barracks get their soldiers after a delay.
void EngineBuilding::beginCityLife(Object& body) {
  if (body.component<PaoTaAutoRotate>()) {
    const Ref<GameBattle::BaseObject> gun = OstraUtil::TouchComponent<GameBattle::BaseObject>(body);
    gun->BuildData = buildInfo_->data;
    gun->InitAI(
        GameBattle::BaseObject::Kind::Building, GameBattle::BaseObject::Camp::Enemy, gun->BuildData->ListID, false);
    gun->StartAI(true);
  }
  if (std::ranges::find(kWithSoldiers, buildInfo_->data->tid) == std::end(kWithSoldiers)) return;
  const bool isBeingBuilt = buildInfo_->BuildCtrl && buildInfo_->BuildCtrl->IsBuilding;
  OstraUtil::DelayTimeCall(isBeingBuilt ? 12 : 5, this, [this] { summonSoldiers(); });
}

// An effect announces each soldier. While the building is selected, its soldiers stay hidden.
void EngineBuilding::summonSoldiers() {
  constexpr int kSoldiers = 2;
  constexpr const char* kArrival = "Hero/Effect_Her_common/Effect_Uni_SummonSoldiers";
  constexpr float kUntilTheyAppear = 0.3f, kEffect = 3;
  const unitTableItem* const unit = CityUnitFactory::SummonedBy(*buildInfo_->data);
  if (!unit) return;
  for (int i = 0; i < kSoldiers; ++i)
    if (const auto soldier = CityUnitFactory::AddSoldier(vec3(0), std::string(unit->ListID))) {
      soldier->SetFatherBuild(buildInfo_, 0);
      soldier->component<UnitWalk>()->PutAt(Footprint::GetBuildUnitRandPos(*buildInfo_, soldier->oIndex));
      soldier->object().setActive(false);
      PoolInstantiater::UnSpawn(true, PoolInstantiater::Show(kArrival, soldier->transform().position()), kEffect);
      soldiers_.push_back(soldier);
    }
  OstraUtil::DelayTimeCall(kUntilTheyAppear, this, [this] {
    for (const Ref<GameBattle::BaseObject>& soldier : soldiers_) {
      if (!soldier || ground().SelectBuilding == buildInfo_) continue;
      soldier->object().setActive(true);
      soldier->StartAI(true);
    }
  });
}

void EngineBuilding::ShowSoldiers(bool show) {
  for (const Ref<GameBattle::BaseObject>& soldier : soldiers_) {
    if (!soldier) continue;
    if (show) soldier->component<UnitWalk>()->PutAt(Footprint::GetBuildUnitRandPos(*buildInfo_, soldier->oIndex));
    soldier->object().setActive(show);
    soldier->StartAI(show);
  }
}

void EngineBuilding::onDestroyed() {
  for (const Ref<GameBattle::BaseObject>& soldier : soldiers_)
    if (soldier) destroy(&soldier->object());
}

const MemberTable<EngineBuilding> kEngineBuilding = Members<taking<>(&EngineBuilding::Init),
    taking<Ref<BuildingInfo>>(&EngineBuilding::Init), &EngineBuilding::ShowSoldiers>{};

}  // namespace Ostra
