#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "assets/AssetItemManagerBase.h"

namespace Ostra {

// All caches, for code that only knows the kind of an asset at run time.
class AssetManager {
public:
  static AssetManager& Instance();
  AssetManager();
  void Init();  // implements the hook `iconSprite`

  IAssetItemManager& GetAssetItemManager(AssetType kind) const;

  template <class T>
  std::shared_ptr<T> GetAssetItem(AssetType kind, const std::string& fileName) const {
    const std::shared_ptr<Asset> asset = GetAssetItemManager(kind).GetAssetItem(fileName);
    auto wanted = std::dynamic_pointer_cast<T>(asset);
    if (asset && !wanted)
      throw Error(
          "The asset '{1}' of kind {0} isn't of the type {2}", assetTypeInfo(kind).name, fileName, typeOf<T>().name());
    return wanted;
  }
  bool HasAssetItem(AssetType kind, const std::string& fileName) const {
    return GetAssetItemManager(kind).HasAssetItem(fileName);
  }
  void LoadAssetItems(AssetType kind, const std::vector<std::string>& fileNames) const {
    GetAssetItemManager(kind).LoadAssetItems(fileNames);
  }
  std::vector<std::string> LoadAssetItemsAsync(AssetType kind, const std::vector<std::string>& fileNames,
      const LoadAssetManager::OnLoadAssetItem& onLoadOneFinished) const {
    return GetAssetItemManager(kind).LoadAssetItemsAsync(fileNames, onLoadOneFinished);
  }

  void StrategyRelease();
  void FixedRelease();

private:
  std::array<IAssetItemManager*, static_cast<size_t>(AssetType::Count)> assetItemManagers_{};
};

// Returns text files with scripts, such as behaviour trees.
class RTTextManager {
public:
  static RTTextManager& Instance();
  // Returns an empty text if there is no such file.
  std::string GetText(const std::string& fileName) const;
};

}  // namespace Ostra
