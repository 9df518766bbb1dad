#include "assets/ProgressItem_LoadAssetsAsync.h"

#include <algorithm>

#include "assets/AssetManager.h"
#include "core/EventHelper.h"

namespace Ostra {

ProgressItem_LoadAssetsAsync::ProgressItem_LoadAssetsAsync(const std::vector<NeedLoadAssetsItem>& needLoadItems) {
  for (const NeedLoadAssetsItem& item : needLoadItems) {
    auto merged = std::ranges::find(needLoadItems_, item.AssetType, &NeedLoadAssetsItem::AssetType);
    if (merged == needLoadItems_.end()) merged = needLoadItems_.insert(merged, {item.AssetType, {}});
    for (const std::string& name : item.FileNames)
      if (std::ranges::find(merged->FileNames, name) == merged->FileNames.end()) merged->FileNames.push_back(name);
  }
  for (const NeedLoadAssetsItem& item : needLoadItems_) sumCount_ += static_cast<int32_t>(item.FileNames.size());
}

void ProgressItem_LoadAssetsAsync::loadNext() {
  while (Status() == Progress::ProgressItemStatus::Run) {
    if (needLoadItemIndex_ >= needLoadItems_.size()) return setProgress(ProgressMaxValue);
    const NeedLoadAssetsItem& item = needLoadItems_[needLoadItemIndex_++];
    const auto names = AssetManager::Instance().LoadAssetItemsAsync(
        item.AssetType, item.FileNames, {this, &ProgressItem_LoadAssetsAsync::handleOnLoadOne});
    nowLoading_ = static_cast<int32_t>(names.size());
    sumCount_ -= static_cast<int32_t>(item.FileNames.size()) - nowLoading_;
    if (nowLoading_ > 0) return;
  }
}

void ProgressItem_LoadAssetsAsync::handleOnLoadOne(const LoadAssetItem&) {
  --nowLoading_;
  setProgress(static_cast<float>(++loadCount_) / static_cast<float>(sumCount_));
  if (nowLoading_ == 0) loadNext();
}

}  // namespace Ostra
