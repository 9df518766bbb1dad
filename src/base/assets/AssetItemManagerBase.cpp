#include "assets/AssetItemManagerBase.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "core/Reflection.h"
#include "world/Log.h"

namespace Ostra {

std::shared_ptr<Asset> IAssetItemManager::GetAssetItem(const std::string& fileName) {
  const std::string_view name = convertName(fileName);
  auto item = assetItemDic_.find(name);
  if (item == assetItemDic_.end()) {
    LoadAssetItems({fileName});
    item = assetItemDic_.find(name);
  }
  if (item == assetItemDic_.end()) {
    EventHelper::DoException("未找到资源:{}", name);
    return nullptr;
  }
  item->second.UseTime = ++uses_;
  return item->second.Obj;
}

std::vector<std::string> IAssetItemManager::missing(const std::vector<std::string>& fileNames) const {
  std::vector<std::string> missing;
  for (const std::string& fileName : fileNames) {
    const std::string_view name = convertName(fileName);
    if (!assetItemDic_.contains(name) && std::ranges::find(missing, name) == missing.end()) missing.emplace_back(name);
  }
  return missing;
}

void IAssetItemManager::LoadAssetItems(const std::vector<std::string>& fileNames) {
  for (const auto& loaded : LoadAssetManager::Instance().LoadAssetItemByNames(kind_, objectType_, missing(fileNames)))
    if (loaded) addAssetItem(*loaded);
}

std::vector<std::string> IAssetItemManager::LoadAssetItemsAsync(
    const std::vector<std::string>& fileNames, const LoadAssetManager::OnLoadAssetItem& onLoadOneFinished) {
  const std::vector<std::string> names = missing(fileNames);
  LoadAssetManager::Instance().LoadAssetItemsAsync(
      kind_, objectType_, names, [this, onLoadOneFinished](const LoadAssetItem& loaded) {
        EventHelper::Do([&] { addAssetItem(loaded); });
        EventHelper::Do(onLoadOneFinished, loaded);
      });
  return names;
}

void IAssetItemManager::addAssetItem(const LoadAssetItem& loaded) {
  const std::string& name = loaded.FileName;
  const std::shared_ptr<Asset>& asset = loaded.Obj;
  if (assetItemDic_.contains(name)) {  // another request has loaded the same asset meanwhile
    constexpr AssetType kLarge[] = {AssetType::IconObjectDictionary, AssetType::UnitModel, AssetType::BuildModel};
    if (asset && std::ranges::count(kLarge, kind_)) Log::error("重复加载资源项{}:{}", EnumHelper::GetName(kind_), name);
    return;
  }
  if (!asset && !remembersMissing()) return;
  assetItemDic_[name] = {asset, ++uses_, std::ranges::count(DontRemoveByUseTimeFileNames(), name) > 0};
  if (asset) onAdded(name, asset);
  removeByMaxCount();
}

void IAssetItemManager::removeByMaxCount() {
  const auto stays = [this](const auto& entry) {
    return entry.second.DontRemoveByUseTime || (hasCopiesInUse && hasCopiesInUse(entry.first));
  };
  while (assetItemDic_.size() > static_cast<size_t>(maxCount())) {
    const auto oldest = std::ranges::min_element(
        assetItemDic_, {}, [&](const auto& entry) { return std::pair(stays(entry), entry.second.UseTime); });
    if (stays(*oldest)) return;
    removeAssetItem(oldest->first);
  }
}

void IAssetItemManager::RemoveAssetItem(const std::string& fileName) {
  removeAssetItem(std::string(convertName(fileName)));
}

void IAssetItemManager::removeAssetItem(std::string name) {
  if (assetItemDic_.erase(name) == 0) return;
  onRemoved(name);
  EventHelper::Do(OnRemoveAseetItem, kind_, name);
}

void IAssetItemManager::StrategyRelease() {
  if (info().release == Ostra::StrategyRelease::Clears) FixedRelease();
}

void IAssetItemManager::FixedRelease() {
  if (!LoadAssetManager::Instance().isBundleMode()) return;
  std::vector<std::pair<int64_t, std::string>> names;  // sorted by their last use
  for (const auto& [name, item] : assetItemDic_) names.emplace_back(item.UseTime, name);
  std::ranges::sort(names);
  for (const auto& [time, name] : names) removeAssetItem(name);
}

}  // namespace Ostra
