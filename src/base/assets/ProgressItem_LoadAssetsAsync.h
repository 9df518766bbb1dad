#pragma once

#include <string>
#include <vector>

#include "assets/LoadAssetManager.h"
#include "core/Progress.h"

namespace Ostra {

// Loads assets into their caches, one kind after another. An asset that can't be loaded is reported and counts as done.
class ProgressItem_LoadAssetsAsync : public Progress::ProgressItemBase {
public:
  explicit ProgressItem_LoadAssetsAsync(const std::vector<NeedLoadAssetsItem>& needLoadItems);

protected:
  void start() override { loadNext(); }
  void dispose() override { needLoadItems_.clear(); }

private:
  void loadNext();
  void handleOnLoadOne(const LoadAssetItem& item);

  std::vector<NeedLoadAssetsItem> needLoadItems_;  // one entry per kind of asset
  size_t needLoadItemIndex_ = 0;
  int32_t sumCount_ = 0, loadCount_ = 0;  // number of files to load, and of those that are done
  int32_t nowLoading_ = 0;
};

}  // namespace Ostra
