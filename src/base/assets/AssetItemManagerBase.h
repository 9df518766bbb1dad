#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "assets/AssetType.h"
#include "assets/LoadAssetManager.h"
#include "resources/Asset.h"
#include "world/Event.h"

namespace Ostra {

// Caches the loaded assets of one kind by file name. Above the kind's maximum, the least recently used ones are
// released. An asset that is still referenced stays alive.
class IAssetItemManager : public Bindable {
public:
  IAssetItemManager(AssetType kind, const std::type_info& objectType) : kind_(kind), objectType_(objectType) {}
  virtual ~IAssetItemManager() = default;

  AssetType TargetAssetType() const { return kind_; }
  int32_t maxCount() const { return info().maxCount; }
  std::span<const char* const> DontRemoveByUseTimeFileNames() const { return info().DontRemoveByUseTimeFileNames; }

  // Returns the asset. Loads it at once if necessary. If that fails, reports it and returns null.
  std::shared_ptr<Asset> GetAssetItem(const std::string& fileName);
  bool HasAssetItem(const std::string& fileName) const { return assetItemDic_.contains(convertName(fileName)); }

  void LoadAssetItems(const std::vector<std::string>& fileNames);
  // Returns the names that weren't loaded yet. Calls back once for each of them after success or failure.
  std::vector<std::string> LoadAssetItemsAsync(
      const std::vector<std::string>& fileNames, const LoadAssetManager::OnLoadAssetItem& onLoadOneFinished);

  void RemoveAssetItem(const std::string& fileName);
  void StrategyRelease();  // some kinds ignore it
  void FixedRelease();

  // An asset was released. Owners of copies of the template must destroy them.
  Event<AssetType, const std::string&> OnRemoveAseetItem;
  // For templates. Returns true while copies of the template are in use. Such a template isn't released to make room
  // for others.
  std::function<bool(const std::string& fileName)> hasCopiesInUse;

protected:
  // Hooks for kinds of assets that need more than the properties in AssetTypeInfoAttribute.
  virtual const std::string& convertName(const std::string& fileName) const { return fileName; }
  virtual bool remembersMissing() const { return true; }  // false: searches for a missing file again each time
  virtual void onAdded(const std::string& fileName, const std::shared_ptr<Asset>& asset) {}
  virtual void onRemoved(const std::string& fileName) {}

private:
  struct AssetItem {
    std::shared_ptr<Asset> Obj;  // null: the file doesn't exist
    int64_t UseTime = 0;         // number of the last access; unique in this cache
    bool DontRemoveByUseTime = false;
  };

  const AssetTypeInfoAttribute& info() const { return assetTypeInfo(kind_); }
  std::vector<std::string> missing(const std::vector<std::string>& fileNames) const;
  void addAssetItem(const LoadAssetItem& loaded);
  void removeAssetItem(std::string name);
  void removeByMaxCount();

  AssetType kind_;
  const std::type_info& objectType_;
  std::unordered_map<std::string, AssetItem> assetItemDic_;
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
