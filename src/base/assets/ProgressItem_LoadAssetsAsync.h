#pragma once

#include <string>
#include <vector>

#include "assets/LoadAssetManager.h"
#include "core/Progress.h"

namespace Ostra {

// Loads assets into their caches, one kind after another. What can't be loaded counts as done: whoever needs it will
// say so.
class ProgressItem_LoadAssetsAsync : public Progress::ProgressItemBase {
public:
  explicit ProgressItem_LoadAssetsAsync(const std::vector<NeedLoadAssetsItem>& needLoadItems);

protected:
  void start() override { loadNext(); }
  void dispose() override { needLoadItems_.clear(); }

private:
  void loadNext();
  void handleOnLoadOne(const LoadAssetItem& item);

  std::vector<NeedLoadAssetsItem> needLoadItems_;  // one for each kind
  size_t needLoadItemIndex_ = 0;
  int32_t sumCount_ = 0, loadCount_ = 0;  // names that weren't there already
  int32_t nowLoading_ = 0;
};

}  // namespace Ostra
