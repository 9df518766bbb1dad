#pragma once

#include <vector>

#include "assets/AssetType.h"
#include "core/Progress.h"
#include "core/Stopwatch.h"
#include "objects/Object.h"

namespace Ostra {

// Creates copies of templates in advance, a few per frame. They are hidden until they are used.
class ProgressItem_CreateByPrefab : public Progress::ProgressItemBase {
public:
  struct GameObjectItem {
    Ostra::NeedCacheAssetItem NeedCacheAssetItem;
    std::vector<Ref<Object>> GameObjects;
  };

  explicit ProgressItem_CreateByPrefab(const std::vector<NeedCacheAssetItem>& needCacheAssetItems);
  const std::vector<GameObjectItem>& CreateGameObjects() const { return createGameObjects_; }

protected:
  void start() override { index_ = 0; }
  void work() override;
  void dispose() override;

private:
  void showProgress();

  std::vector<GameObjectItem> createGameObjects_;
  size_t index_ = 0;
  int32_t sumCount_ = 0, createCount_ = 0;
  StopwatchItem budget_{30, false};
};

}  // namespace Ostra
