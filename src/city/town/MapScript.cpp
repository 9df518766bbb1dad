#include "town/MapScript.h"

#include "assets/AssetItemManagers.h"
#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "core/Stopwatch.h"
#include "core/WEFTHelper.h"

namespace Ostra {

Routine MapScript::Init() {
  co_await nextFrame();
  if (!Particle || isLoadParticle_) co_return;
  std::vector<std::string> names;
  for (const Ref<Object>& anchor : Particle->children()) names.push_back(anchor->name);
  const auto loading = std::make_shared<ProgressItem_LoadAssetsAsync>(
      std::vector<NeedLoadAssetsItem>{{.AssetType = AssetType::MapPrefab, .FileNames = names}});
  loading->OnStatusChange += [self = Ref(this)](IProgressItemBase& item) {
    if (self && self->object().activeInTree() && item.Status() == Progress::ProgressItemStatus::Finished)
      self->start(self->fillParticles());
  };
  loading->Start(true);
}

// Creates the effects. If the map returns to its pool meanwhile, the next call continues with the first missing effect.
Routine MapScript::fillParticles() {
  StopwatchItem budget(StopwatchUseType::OneThirdOfTheFrame, true);
  for (const Ref<Object>& anchor : Particle->children()) {
    if (anchor->childCount() > 0) continue;
    WEFTHelper::AddChild(anchor, AssetItemManager_MapPrefab::Instance().GetAssetItem(anchor->name));
    if (!budget.CheckTimeOver()) continue;
    co_await nextFrame();
    budget.ResetAndStart();
  }
  isLoadParticle_ = true;
}

void MapScript::SetCityWallActive(bool value, const std::shared_ptr<Texture>& texture) {
  constexpr const char* kWallEffect = "Map1Particle_CityWall";
  if (CityWallCompleteScript) CityWallCompleteScript->SetActive(value, texture);
  if (CityWallRuinScript) CityWallRuinScript->SetActive(!value);
  if (const Ref<Object> effect = Particle ? Particle->child(kWallEffect) : nullptr) effect->setActive(value);
}

const MemberTable<MapScript> kMapScript =
    Members<&MapScript::MapMesh, &MapScript::Particle, &MapScript::CityWallCompleteScript,
        &MapScript::CityWallRuinScript, &MapScript::GatePlaces, &MapScript::Obstacles, &MapScript::SetCityWallActive>{};

}  // namespace Ostra
