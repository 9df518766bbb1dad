#pragma once

#include <map>
#include <string>
#include <vector>

#include "assets/AssetType.h"
#include "assets/CacheItem.h"
#include "objects/Object.h"
#include "values/Callback.h"
#include "world/Global.h"

namespace Ostra {

class ProgressItem_CreateByPrefab;

// Keeps copies of templates for reuse. Each pool is for one kind of template.
class GameObjectPool : public CallbackReceiver {
public:
  static constexpr const char* GameObjectPoolRootName = "GameObjectPool";

  explicit GameObjectPool(AssetType kind);

  std::string poolName() const { return std::string(assetTypeInfo(kind_).name) + "Pool"; }
  AssetType targetAssetType() const { return kind_; }
  int32_t GetMaxCacheCount(const std::string& name) const;

  // Returns an inactive copy of the template `name`. Returns null if the maximum number of copies is in use, or if
  // there is no such template.
  Ref<Object> OutPool(const std::string& name);
  void InPool(Ref<Object> instance);
  // Adds copies of the template `name` to the pool. Destroys those above the maximum number.
  void CachePool(const std::string& name, const std::vector<Ref<Object>>& instances);

  std::vector<Ref<Object>> GetOutPoolGameObject() const;
  int32_t GetInPoolCount(const std::string& name) const;
  int32_t GetOutPoolCount(const std::string& name) const;
  int32_t GetCacheCount(const std::string& name) const;
  int32_t GetLeftCacheCount(const std::string& name) const;  // number of copies that can still be borrowed
  std::string GetPoolInfo() const;

private:
  using CacheGameObject = CacheItem<Ref<Object>>;

  void inPoolOpearte(Object& instance);
  void handleOnNeedDestoryItems(const std::vector<Ref<Object>>& instances);
  void handleOnError(const std::string& text);
  void handleOnRemoveAssetItem(AssetType kind, const std::string& name);

  AssetType kind_;
  Ref<Object> poolTransform_;
  std::map<std::string, CacheGameObject> cacheItemDictionary_;
};

template <AssetType Kind>
class GameObjectPoolForAssetType : public GameObjectPool {
public:
  static GameObjectPool& Instance() { return service<GameObjectPoolForAssetType>(); }
  GameObjectPoolForAssetType() : GameObjectPool(Kind) {}
};

using GameObjectPool_BuildModel = GameObjectPoolForAssetType<AssetType::BuildModel>;
using GameObjectPool_HeroModel = GameObjectPoolForAssetType<AssetType::HeroModel>;
using GameObjectPool_MapPrefab = GameObjectPoolForAssetType<AssetType::MapPrefab>;
using GameObjectPool_ParticleForUI = GameObjectPoolForAssetType<AssetType::ParticleForUI>;
using GameObjectPool_ScenePrefab = GameObjectPoolForAssetType<AssetType::ScenePrefab>;
using GameObjectPool_UnitModel = GameObjectPoolForAssetType<AssetType::UnitModel>;

// Manages the object pools. Each kind of template has its own pool.
class GameObjectPoolManager : public CallbackReceiver {
public:
  static GameObjectPoolManager& Instance();

  void Init();                                        // creates the pools
  GameObjectPool* GetGameObjectPool(AssetType kind);  // null and logged if the kind has no pool

  // Fills the pools with copies of templates, then calls `onFinished`. Skips templates that can't be loaded.
  void CacheGameObject(const std::vector<NeedCacheAssetItem>& needCacheAssetItems, Callback<> onFinished);
  // Returns a task that fills the pools with copies of templates. The caller must start the task.
  std::shared_ptr<ProgressItem_CreateByPrefab> GetProgressItem_CreateByPrefab(
      const std::vector<NeedCacheAssetItem>& needCacheAssetItems);

  // Merges entries for the same template and adds up their numbers.
  static std::vector<NeedCacheAssetItem> CheckSame(const std::vector<NeedCacheAssetItem>& needCacheAssetItems);
  // Changes each UseCount from the number of needed copies to the number of copies that must still be created.
  void CheckInPoolCount(std::vector<NeedCacheAssetItem>& needCacheAssetItems);

private:
  std::map<AssetType, GameObjectPool*> poolDictionary_;
};

}  // namespace Ostra
