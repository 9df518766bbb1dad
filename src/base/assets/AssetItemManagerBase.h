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
#include "values/Event.h"

namespace Ostra {

// The assets of one kind that are loaded, by file name. Beyond the kind's maximum, those that were not used for the
// longest time are let go. What somebody still holds lives on.
class IAssetItemManager : public Bindable {
public:
  IAssetItemManager(AssetType kind, const std::type_info& objectType) : kind_(kind), objectType_(objectType) {}
  virtual ~IAssetItemManager() = default;

  AssetType TargetAssetType() const { return kind_; }
  int32_t maxCount() const { return info().maxCount; }
  std::span<const char* const> DontRemoveByUseTimeFileNames() const { return info().DontRemoveByUseTimeFileNames; }

  // Loaded at once when it isn't there yet. None, and reported, when it can't be had.
  std::shared_ptr<Asset> GetAssetItem(const std::string& fileName);
  bool HasAssetItem(const std::string& fileName) const { return assetItemDic_.contains(convertName(fileName)); }

  void LoadAssetItems(const std::vector<std::string>& fileNames);
  // Gives the names that weren't there yet, and calls back once for each when it has been loaded, or has failed.
  std::vector<std::string> LoadAssetItemsAsync(
      const std::vector<std::string>& fileNames, const LoadAssetManager::OnLoadAssetItem& onLoadOneFinished);

  void RemoveAssetItem(const std::string& fileName);
  void StrategyRelease();  // some kinds ignore it
  void FixedRelease();

  // Something was let go. Copies of a template go with it.
  Event<AssetType, const std::string&> OnRemoveAseetItem;
  // Of a template: copies of it are lent. It isn't let go for others then.
  std::function<bool(const std::string& fileName)> isLent;

protected:
  // What kinds do that are more than a row in the table.
  virtual const std::string& convertName(const std::string& fileName) const { return fileName; }
  virtual bool remembersMissing() const { return true; }  // else it is looked for each time
  virtual void onAdded(const std::string& fileName, const std::shared_ptr<Asset>& asset) {}
  virtual void onRemoved(const std::string& fileName) {}

private:
  struct AssetItem {
    std::shared_ptr<Asset> Obj;  // none when there is no file for it
    int64_t UseTime = 0;         // counts uses of this cache, so that no two are equal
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
