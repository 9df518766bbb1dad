#include "assets/ProgressItem_CreateByPrefab.h"

#include "assets/AssetManager.h"
#include "objects/Template.h"

namespace Ostra {

namespace {

Global<Ref<Object>> createGoRoot;

Object& hiddenRoot() {
  if (!*createGoRoot) {
    *createGoRoot = makeObject("CreateGoRoot");
    (*createGoRoot)->setActive(false);
    keepAcrossScenes(**createGoRoot);
  }
  return **createGoRoot;
}

}  // namespace

ProgressItem_CreateByPrefab::ProgressItem_CreateByPrefab(const std::vector<NeedCacheAssetItem>& needCacheAssetItems) {
  for (const NeedCacheAssetItem& item : needCacheAssetItems) {
    createGameObjects_.push_back({item, {}});
    sumCount_ += item.UseCount;
  }
}

void ProgressItem_CreateByPrefab::work() {
  if (index_ >= createGameObjects_.size()) return setProgress(ProgressMaxValue);
  budget_.ResetAndStart();
  for (; index_ < createGameObjects_.size(); ++index_) {
    auto& [needed, objects] = createGameObjects_[index_];
    while (static_cast<int32_t>(objects.size()) < needed.UseCount) {
      if (budget_.CheckTimeOver()) return showProgress();
      const auto prefab = AssetManager::Instance().GetAssetItem<Template>(needed.AssetType, needed.FileName);
      if (!prefab) break;
      objects.push_back(instantiate(*prefab, hiddenRoot()));
      ++createCount_;
    }
  }
  showProgress();
}

// Destroys the copies that no pool has taken.
void ProgressItem_CreateByPrefab::dispose() {
  for (const GameObjectItem& item : std::exchange(createGameObjects_, {}))
    for (const Ref<Object>& object : item.GameObjects)
      if (object && object->parent() == Ref<Object>(hiddenRoot())) destroy(object);
}

void ProgressItem_CreateByPrefab::showProgress() {
  if (sumCount_ > 0) setProgress(static_cast<float>(createCount_) / static_cast<float>(sumCount_));
}

}  // namespace Ostra
