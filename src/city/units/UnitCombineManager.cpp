#include "units/UnitCombineManager.h"

#include "core/EventHelper.h"
#include "core/Stopwatch.h"
#include "units/TextureBakerManager.h"
#include "world/Log.h"

namespace Ostra {

namespace {

constexpr const char *kShadow = "yinying", *kShadowKey = "UnitShadow";

struct BodyAndShadowRenderers {
  std::vector<Ref<MeshRenderer>> body, shadow;
};

BodyAndShadowRenderers partsOf(Ref<Object> soldier, Search search) {
  BodyAndShadowRenderers parts;
  if (soldier && (search == Search::All || soldier->activeInTree()))
    for (const Ref<MeshRenderer>& each : soldier->componentsBelow<MeshRenderer>(search))
      (each->object().name.find(kShadow) == std::string::npos ? parts.body : parts.shadow).push_back(each);
  return parts;
}

}  // namespace

Routine UnitCombineManager::CombineUnit(std::vector<NeedCombine> needCombines) {
  StopwatchItem budget(StopwatchUseType::TwoThirdOfTheFrame, true);
  for (const NeedCombine& kind : needCombines)
    for (size_t i = 0; i < kind.GuidList.size(); ++i) {
      if (!gameObjectsDic_.emplace(kind.GuidList[i], kind.GoList.at(i)).second) continue;
      const BodyAndShadowRenderers parts = partsOf(kind.GoList[i], Search::Active);
      if (const auto bodies = UnitPolyfoldManager::Instance(); bodies && !parts.body.empty())
        bodies->Add(kind.Model, parts.body);
      if (!budget.CheckTimeOver()) continue;
      co_await nextFrame();
      budget.ResetAndStart();
    }
}

void UnitCombineManager::CombineUnit(int64_t guid, const std::string& model, Ref<Object> worker,
    const Callback<int64_t, std::string>& onCombineFinished) {
  if (!gameObjectsDic_.emplace(guid, worker).second) return Log::error("the same Guid To Polyfold.....");
  const auto join = [=, this, parts = partsOf(worker, Search::Active)](Ref<MeshTextureAtlas> pictures) {
    if (!gameObjectsDic_.contains(guid)) return;  // the soldier was removed meanwhile
    for (const Ref<MeshRenderer>& each : parts.body)
      if (pictures && each) pictures->useAtlas(*each);
    if (const auto bodies = UnitPolyfoldManager::Instance(); bodies && !parts.body.empty())
      bodies->Add(model, parts.body);
    if (const auto shadows = UnitShadowBakerManager::Instance(); shadows && !parts.shadow.empty())
      shadows->Add(kShadowKey, parts.shadow);
    EventHelper::Do(onCombineFinished, guid, model);
  };
  const std::vector<Ref<Object>> textured = MeshTextureAtlas::texturedObjects(worker);
  if (textured.size() > 1)
    TextureBakerManager::Instance().GetFreeTextureBaker(model, textured, join);
  else
    join({});
}

void UnitCombineManager::Remove(int64_t guid, const std::string& model) {
  const auto found = gameObjectsDic_.find(guid);
  if (found == gameObjectsDic_.end()) return;
  const BodyAndShadowRenderers parts = partsOf(found->second, Search::All);
  if (const auto bodies = UnitPolyfoldManager::Instance()) bodies->Remove(model, parts.body);
  if (const auto shadows = UnitShadowBakerManager::Instance()) shadows->Remove(kShadowKey, parts.shadow);
  gameObjectsDic_.erase(found);
}

const MemberTable<UnitPolyfoldManager> kUnitPolyfoldManager = {};
const MemberTable<UnitShadowBakerManager> kUnitShadowBakerManager = {};

}  // namespace Ostra
