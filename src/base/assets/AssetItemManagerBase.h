#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "assets/AssetType.h"
#include "assets/LoadAssetManager.h"
#include "resources/Asset.h"
#include "world/Event.h"

namespace Ostra {

// Caches the loaded assets of one kind by file name. If there are more than the kind's maximum, the least recently used
// assets are released, except for those in DontRemoveByUseTimeFileNames() and templates with copies in use. A released
// asset stays alive while it is referenced.
class IAssetItemManager : public CallbackReceiver {
public:
  IAssetItemManager(AssetType kind, const std::type_info& objectType) : kind_(kind), objectType_(objectType) {}
  virtual ~IAssetItemManager() = default;

  AssetType TargetAssetType() const { return kind_; }
  int32_t maxCount() const { return info().maxCount; }
  std::span<const char* const> DontRemoveByUseTimeFileNames() const { return info().DontRemoveByUseTimeFileNames; }

  // Returns an asset by file name. If it isn't cached, loads it at once. Returns null if it can't be loaded.
  std::shared_ptr<Asset> GetAssetItem(const std::string& fileName);
  bool HasAssetItem(const std::string& fileName) const { return assetItemDic_.contains(convertName(fileName)); }

  void LoadAssetItems(const std::vector<std::string>& fileNames);
  // Starts loading the assets that aren't cached yet, and returns their names. Calls back once for each of these names
  // after success or failure.
  std::vector<std::string> LoadAssetItemsAsync(
      const std::vector<std::string>& fileNames, const LoadAssetManager::OnLoadAssetItem& onLoadOneFinished);

  void RemoveAssetItem(const std::string& fileName);
  void StrategyRelease();  // calls FixedRelease(), except for kinds with StrategyRelease::Ignored, such as music
  void FixedRelease();     // releases all assets; does nothing if they couldn't be loaded again

  // Raised after an asset was released. The pools then destroy their copies of a template.
  Event<AssetType, const std::string&> OnRemoveAseetItem;
  // Returns whether copies of a template are in use. Such a template isn't released to make room for other assets.
  std::function<bool(const std::string& fileName)> hasCopiesInUse;

protected:
  // Derived classes override these functions if their kind of asset needs special rules.
  virtual std::string_view convertName(std::string_view fileName) const { return fileName; }
  virtual bool remembersMissing() const { return true; }  // false: searches for a missing file again each time
  virtual void onAdded(const std::string& fileName, const std::shared_ptr<Asset>& asset) {}
  virtual void onRemoved(const std::string& fileName) {}

private:
  struct AssetItem {
    std::shared_ptr<Asset> Obj;  // null: the asset couldn't be loaded
    int64_t UseTime = 0;         // the higher the number, the more recently the asset was used
    bool DontRemoveByUseTime = false;
  };
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  const AssetTypeInfoAttribute& info() const { return assetTypeInfo(kind_); }
  std::vector<std::string> missing(const std::vector<std::string>& fileNames) const;
  void addAssetItem(const LoadAssetItem& loaded);
  void removeAssetItem(std::string name);
  void removeByMaxCount();

  AssetType kind_;
  const std::type_info& objectType_;
  std::unordered_map<std::string, AssetItem, Hash, std::equal_to<>> assetItemDic_;
  int64_t uses_ = 0;
};

template <class T>
class AssetItemManagerBase : public IAssetItemManager {
public:
  explicit AssetItemManagerBase(AssetType kind) : IAssetItemManager(kind, typeid(T)) {}

  std::shared_ptr<T> GetAssetItem(const std::string& fileName) {
    return std::static_pointer_cast<T>(IAssetItemManager::GetAssetItem(fileName));
  }
};

}  // namespace Ostra
