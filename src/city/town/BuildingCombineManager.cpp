#include "town/BuildingCombineManager.h"

#include <algorithm>

#include "buildings/BuildingTypes.h"
#include "core/EventHelper.h"
#include "core/RunPlatformHelper.h"
#include "core/Stopwatch.h"
#include "ground/CurrentScene.h"
#include "units/UnitCombineManager.h"

namespace Ostra {

using KvLib::GameSceneType;

namespace {

constexpr GameSceneType kIgnoredScenes[] = {
    GameSceneType::PveEditor, GameSceneType::MapGridEditScene, GameSceneType::ClanScene};
constexpr const char* kIgnoredModels[] = {BuildTID::GATE_RUIN};

bool isIgnored(const std::string& model) {
  return std::ranges::find(kIgnoredScenes, CurrentScene::scene_status()) != std::end(kIgnoredScenes) ||
         std::ranges::find(kIgnoredModels, model) != std::end(kIgnoredModels);
}

// Calls `visit` for the shadow and for the base of a building. `visit` also gets a key. All parts with the same key are
// drawn together.
template <class Visit>
void eachGroundPart(const BuildModelInfoScript& info, const Visit& visit) {
  const Ref<BuildingShadowBakerManager> holder = BuildingShadowBakerManager::Instance();
  for (const Ref<MeshRenderer>& part : {info.YinYing, info.DiZuo})
    if (holder && part && !part->sharedMaterials.empty())
      visit(*holder, part->sharedMaterials.front()->name, std::span(&part, 1));
}

}  // namespace

void BuildModelInfoScript::ClearInfo() {
  Bodys.clear();
  YinYing = DiZuo = nullptr;
}

Routine BuildingCombineManager::CombineBuildings(std::vector<NeedCombine> needCombines, Callback<> onCombineFinished) {
  if (RunPlatformHelper::DeviceInfo().hasLittleMemory()) needCombines.clear();
  StopwatchItem budget(StopwatchUseType::TwoThirdOfTheFrame, true);
  for (const NeedCombine& kind : needCombines)
    for (size_t i = 0; i < kind.GuidList.size(); ++i) {
      if (isIgnored(kind.Model)) break;
      if (!add(kind.GuidList[i], kind.Model, kind.BuildGoList.at(i), true) || !budget.CheckTimeOver()) continue;
      co_await nextFrame();
      budget.ResetAndStart();
    }
  EventHelper::Do(onCombineFinished);
}

void BuildingCombineManager::CombineBuilding(int64_t guid, const std::string& model, Ref<Object> worker,
    bool isCombineBody, const Callback<int64_t, std::string>& onCombineFinished) {
  if (!isIgnored(model) && !add(guid, model, worker, isCombineBody)) Log::error("the same Guid To Polyfold.....");
  EventHelper::Do(onCombineFinished, guid, model);
}

// Returns false if the building was already added.
bool BuildingCombineManager::add(int64_t guid, const std::string& model, Ref<Object> building, bool isCombineBody) {
  if (!gameObjectsDic_.emplace(guid, building).second) return false;
  const auto info = building ? building->component<BuildModelInfoScript>() : nullptr;
  if (!info) return true;
  if (const auto bodies = BuildingPolyfoldManager::Instance(); bodies && isCombineBody) bodies->Add(model, info->Bodys);
  eachGroundPart(
      *info, [](BuildingShadowBakerManager& holder, const std::string& key, auto part) { holder.Add(key, part); });
  return true;
}

void BuildingCombineManager::RemoveBuilding(int64_t guid, const std::string& model) {
  const auto found = gameObjectsDic_.find(guid);
  if (found == gameObjectsDic_.end()) return;
  const auto info = found->second ? found->second->component<BuildModelInfoScript>() : nullptr;
  gameObjectsDic_.erase(found);
  if (!info) return;
  if (const auto bodies = BuildingPolyfoldManager::Instance()) bodies->Remove(model, info->Bodys);
  eachGroundPart(
      *info, [](BuildingShadowBakerManager& holder, const std::string& key, auto part) { holder.Remove(key, part); });
}

void PolyfoldManager::ClearPolyfoldData() {
  const auto bodies = BuildingPolyfoldManager::Instance();
  if (!bodies) return;
  bodies->ClearMeshs();
  if (const auto holder = BuildingShadowBakerManager::Instance()) holder->ClearMeshs();
  if (const auto holder = UnitPolyfoldManager::Instance()) holder->ClearMeshs();
  if (const auto holder = UnitShadowBakerManager::Instance()) holder->ClearMeshs();
}

const MemberTable<BuildingPolyfoldManager> kBuildingPolyfoldManager = {};
const MemberTable<BuildingShadowBakerManager> kBuildingShadowBakerManager = {};

const MemberTable<BuildModelInfoScript> kBuildModelInfoScript = Members<&BuildModelInfoScript::Bodys,
    &BuildModelInfoScript::YinYing, &BuildModelInfoScript::DiZuo, &BuildModelInfoScript::ClearInfo>{};

const MemberTable<BuildingCombineManager> kBuildingCombineManager = Members<&BuildingCombineManager::Instance,
    &BuildingCombineManager::RemoveBuilding, &BuildingCombineManager::CombineBuilding>{};

const MemberTable<PolyfoldManager> kPolyfoldManager =
    Members<&PolyfoldManager::Instance, &PolyfoldManager::ClearPolyfoldData>{};

}  // namespace Ostra
