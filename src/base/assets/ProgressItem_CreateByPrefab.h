#pragma once

#include <vector>

#include "assets/AssetType.h"
#include "core/Progress.h"
#include "core/Stopwatch.h"
#include "objects/Object.h"

namespace Ostra {

// Makes copies of templates ahead of need, a few each frame. They wait in a hidden place until somebody takes them.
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
