#include "town/EngineBuilding.h"

#include "core/GameQualitySetting.h"
#include "drawing/ParticleSystem.h"

namespace Ostra {

void EngineBuilding::onStart() {
  buildInfo_ = component<BuildingInfo>();
  if (buildInfo_ && buildInfo_->data && !buildInfo_->data->IsCreate) Init();
}

void EngineBuilding::Init() {
  BuildingData& record = *buildInfo_->data;
  const Ref<Object> body = object().child("Build");
  if (!body) return Log::error("Can't find Build obj: {}", object().path());
  record.cur_stored_glod = record.stored_glod;
  record.cur_stored_food = record.stored_food;
  if (record.Group != "Shenqi") buildInfo_->ParticleSystemList = body->componentsBelow<ParticleSystem>(Search::Active);
}

const Described<EngineBuilding> kEngineBuilding = {{"Init", &EngineBuilding::Init}};

}  // namespace Ostra
