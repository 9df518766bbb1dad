#include "assets/GameObjectPool.h"

#include <algorithm>

#include "assets/AssetManager.h"
#include "assets/ProgressItem_CreateByPrefab.h"
#include "core/WEFTHelper.h"
#include "reflection/Type.h"
#include "values/Error.h"

namespace Ostra {

namespace {

// Maximum number of copies per template.
constexpr std::pair<AssetType, int32_t> kMaxCacheCounts[] = {
    {AssetType::BuildModel, 15},
    {AssetType::HeroModel, 10},
    {AssetType::MapPrefab, 1},
    {AssetType::ParticleForUI, 160},
    {AssetType::ScenePrefab, 5},
    {AssetType::UnitModel, 160},
};
constexpr std::pair<std::string_view, int32_t> kLargestArmy = {"unit_qingzhoubing", 260};

Global<Ref<Object>> poolRoot;

}  // namespace

GameObjectPool::GameObjectPool(AssetType kind) : kind_(kind) {
  if (!*poolRoot) {
    *poolRoot = makeObject(GameObjectPoolRootName);
    keepAcrossScenes(**poolRoot);
  }
  poolTransform_ = makeObject(poolName(), *poolRoot);
  IAssetItemManager& templates = AssetManager::Instance().GetAssetItemManager(kind);
  templates.OnRemoveAseetItem += {this, &GameObjectPool::handleOnRemoveAssetItem};
  templates.hasCopiesInUse = [this](const std::string& name) { return GetOutPoolCount(name) > 0; };
}

int32_t GameObjectPool::GetMaxCacheCount(const std::string& name) const {
  if (kind_ == AssetType::UnitModel && name == kLargestArmy.first) return kLargestArmy.second;
  const auto* const most = std::ranges::find(kMaxCacheCounts, kind_, &std::pair<AssetType, int32_t>::first);
  if (most == std::end(kMaxCacheCounts)) throw Error("Add the {} to kMaxCacheCounts", poolName());
  return most->second;
}

void GameObjectPool::CachePool(const std::string& name, const std::vector<Ref<Object>>& instances) {
  const auto [entry, isNew] = cacheItemDictionary_.try_emplace(name, name, GetMaxCacheCount(name));
  CacheGameObject& cache = entry->second;
  if (isNew) {
    cache.OnError += {this, &GameObjectPool::handleOnError};
    cache.OnNeedDestoryItems += {this, &GameObjectPool::handleOnNeedDestoryItems};
  }
  for (const Ref<Object>& instance : instances) {
    instance->name = name;
    inPoolOpearte(*instance);
  }
  cache.AddCache(instances);
}

void GameObjectPool::InPool(Ref<Object> instance) {
  if (!instance) return;
  const auto entry = cacheItemDictionary_.find(instance->name);
  if (entry == cacheItemDictionary_.end()) {
    handleOnError(fmt::format("对象池:{} 从未缓存过对象:{}", poolName(), instance->name));
    return destroy(instance);
  }
  inPoolOpearte(*instance);
  entry->second.InCache(instance);
}

Ref<Object> GameObjectPool::OutPool(const std::string& name) {
  if (const auto entry = cacheItemDictionary_.find(name); entry != cacheItemDictionary_.end()) {
    if (const Ref<Object> instance = entry->second.OutCache()) return instance;
    handleOnError(fmt::format("对象池:{} 缓存对象已取完:{}", poolName(), name));
  }
  const auto prefab = AssetManager::Instance().GetAssetItem<Template>(kind_, name);
  if (!prefab) return {};
  CachePool(name, {WEFTHelper::AddChild({}, prefab)});
  const Ref<Object> instance = cacheItemDictionary_.at(name).OutCache();
  if (!instance) handleOnError(fmt::format("对象池:{} 缓存满:{}", poolName(), name));
  return instance;
}

std::vector<Ref<Object>> GameObjectPool::GetOutPoolGameObject() const {
  std::vector<Ref<Object>> all;
  for (const auto& [name, cache] : cacheItemDictionary_)
    all.insert(all.end(), cache.GetOutPoolObjects().begin(), cache.GetOutPoolObjects().end());
  return all;
}

int32_t GameObjectPool::GetInPoolCount(const std::string& name) const {
  const auto entry = cacheItemDictionary_.find(name);
  return entry == cacheItemDictionary_.end() ? 0 : entry->second.InPoolCount();
}

int32_t GameObjectPool::GetOutPoolCount(const std::string& name) const {
  const auto entry = cacheItemDictionary_.find(name);
  return entry == cacheItemDictionary_.end() ? 0 : entry->second.OutPoolCount();
}

int32_t GameObjectPool::GetCacheCount(const std::string& name) const {
  return GetInPoolCount(name) + GetOutPoolCount(name);
}

int32_t GameObjectPool::GetLeftCacheCount(const std::string& name) const {
  return GetMaxCacheCount(name) - GetOutPoolCount(name);
}

std::string GameObjectPool::GetPoolInfo() const {
  std::string info = fmt::format("{}对象池\n池内对象种类有{}种:\n", poolName(), cacheItemDictionary_.size());
  for (const auto& [name, cache] : cacheItemDictionary_)
    info += fmt::format("{} 池内{}个 池外{}个\n", name, cache.InPoolCount(), cache.OutPoolCount());
  return info;
}

void GameObjectPool::inPoolOpearte(Object& instance) {
  instance.setActive(false);
  instance.setParent(poolTransform_, Object::Keep::LocalPlace);
}

void GameObjectPool::handleOnNeedDestoryItems(const std::vector<Ref<Object>>& instances) {
  for (const Ref<Object>& instance : instances) destroy(instance);
}

void GameObjectPool::handleOnError(const std::string& text) { EventHelper::DoException(text); }

// If a template is released, its copies are destroyed.
void GameObjectPool::handleOnRemoveAssetItem(AssetType, const std::string& name) {
  if (auto entry = cacheItemDictionary_.extract(name)) entry.mapped().RemoveCache(entry.mapped().MaxCount);
}

GameObjectPoolManager& GameObjectPoolManager::Instance() { return service<GameObjectPoolManager>(); }

void GameObjectPoolManager::Init() {
  if (!poolDictionary_.empty()) return;
  for (GameObjectPool* pool : {&GameObjectPool_HeroModel::Instance(), &GameObjectPool_UnitModel::Instance(),
           &GameObjectPool_BuildModel::Instance(), &GameObjectPool_ScenePrefab::Instance(),
           &GameObjectPool_ParticleForUI::Instance(), &GameObjectPool_MapPrefab::Instance()})
    poolDictionary_[pool->targetAssetType()] = pool;
}

GameObjectPool* GameObjectPoolManager::GetGameObjectPool(AssetType kind) {
  Init();
  const auto pool = poolDictionary_.find(kind);
  if (pool != poolDictionary_.end()) return pool->second;
  Log::error("缓存池:{}未找到", assetTypeInfo(kind).name);
  return nullptr;
}

std::vector<NeedCacheAssetItem> GameObjectPoolManager::CheckSame(
    const std::vector<NeedCacheAssetItem>& needCacheAssetItems) {
  std::vector<NeedCacheAssetItem> merged;
  for (const NeedCacheAssetItem& item : needCacheAssetItems) {
    const auto same = std::ranges::find_if(merged, [&](const NeedCacheAssetItem& each) {
      return each.AssetType == item.AssetType && each.FileName == item.FileName;
    });
    if (same == merged.end())
      merged.push_back(item);
    else
      same->UseCount += item.UseCount;
  }
  return merged;
}

void GameObjectPoolManager::CheckInPoolCount(std::vector<NeedCacheAssetItem>& needCacheAssetItems) {
  for (NeedCacheAssetItem& item : needCacheAssetItems) {
    const GameObjectPool* pool = GetGameObjectPool(item.AssetType);
    const int32_t left = pool ? pool->GetLeftCacheCount(item.FileName) : 0;
    if (pool && item.UseCount > left) Log::error("{} 需求数量比池剩余容量高", item.FileName);
    item.UseCount = std::min(item.UseCount, left);
    if (pool) item.UseCount = std::max(0, item.UseCount - pool->GetCacheCount(item.FileName));
  }
}

std::shared_ptr<ProgressItem_CreateByPrefab> GameObjectPoolManager::GetProgressItem_CreateByPrefab(
    const std::vector<NeedCacheAssetItem>& needCacheAssetItems) {
  std::vector<NeedCacheAssetItem> merged = CheckSame(needCacheAssetItems);
  CheckInPoolCount(merged);
  auto task = std::make_shared<ProgressItem_CreateByPrefab>(merged);
  task->OnStatusChange += [this](IProgressItemBase& item) {
    if (item.Status() != Progress::ProgressItemStatus::Finished) return;
    for (const auto& [needed, instances] : static_cast<ProgressItem_CreateByPrefab&>(item).CreateGameObjects())
      if (!instances.empty()) GetGameObjectPool(needed.AssetType)->CachePool(needed.FileName, instances);
  };
  return task;
}

void GameObjectPoolManager::CacheGameObject(
    const std::vector<NeedCacheAssetItem>& needCacheAssetItems, Callback<> onFinished) {
  const auto task = GetProgressItem_CreateByPrefab(needCacheAssetItems);
  task->OnStatusChange += [onFinished](IProgressItemBase& item) {
    if (item.Status() == Progress::ProgressItemStatus::Finished) EventHelper::Do(onFinished);
  };
  task->Start(true);
}

}  // namespace Ostra
