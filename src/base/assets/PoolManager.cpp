#include "assets/PoolManager.h"

#include <algorithm>

#include "assets/AssetItemManagers.h"
#include "assets/EffectObject.h"
#include "core/OstraUtil.h"
#include "core/Persistent.h"
#include "core/WEFTHelper.h"

namespace Ostra {

namespace BattleFramework {

void Pool::PrePopulate(int32_t count) {
  for (; count > 0; --count) {
    const Ref<Object> instance = instantiate(*prefab_, parent_);
    OstraUtil::TouchComponent<EffectObject>(instance);
    const Ref<ObjectID> id = instance->add<ObjectID>();
    id->ID = ID;
    id->isAvailable = true;
    instance->setActive(false);
    available_.push_back(instance);
    allObject_.push_back(instance);
  }
}

Ref<Object> Pool::Spawn(vec3 position, const quat& rotation) {
  // Skips objects that were destroyed in the pool.
  while (!available_.empty() && !available_.back()) available_.pop_back();
  if (available_.empty()) PrePopulate(1);
  const Ref<Object> instance = available_.back();
  available_.pop_back();

  const Ref<ObjectID> id = instance->component<ObjectID>();
  id->isAvailable = false;
  ++id->spawns;
  instance->transform.setPosition(position);
  instance->transform.setRotation(rotation);
  // A copy may return on the layer of the units at which the player aims. The scene's camera doesn't draw this layer.
  if (const int32_t layer = prefab_->root().layer; instance->layer != layer) WEFTHelper::SetLayer(instance, layer);
  return instance;
}

void Pool::Unspawn(Object& instance, ObjectID& id) {
  if (std::exchange(id.isAvailable, true)) return;
  instance.setActive(false);
  if (parent_) instance.setParent(parent_, Object::Keep::LocalPlace);
  available_.push_back(instance);
}

void Pool::UnspawnAll() {
  for (const Ref<Object>& instance : allObject_)
    if (instance) destroy(instance);
}

void Pool::HideInHierarchy(Ref<Object> parent) {
  for (const Ref<Object>& instance : allObject_)
    if (instance) instance->setParent(parent);
}

namespace {

Global<Ref<PoolManager>> instance;

}  // namespace

PoolManager& PoolManager::Instance() {
  return persistent(*instance, [] { return makeObject("_PoolManager")->add<PoolManager>(); });
}

void PoolManager::AddPool(const std::string& name, const std::shared_ptr<Template>& prefab) {
  if (IsHasPool(name)) return;
  const Ref<Object> holder = makeObject("Pool_" + prefab->root().name, object());
  pools_.push_back(std::make_unique<Pool>(prefab, static_cast<int32_t>(pools_.size()), holder));
  byName_[name] = pools_.back().get();
}

void PoolManager::PrePopulate(const std::string& name, int32_t count) {
  const auto pool = byName_.find(name);
  if (pool == byName_.end()) return Log::error("缓存的GameObject未创建池{}", name);
  pool->second->PrePopulate(count);
}

Ref<Object> PoolManager::Spawn(const std::string& name, vec3 position, const quat& rotation) {
  const auto pool = byName_.find(name);
  return pool == byName_.end() ? Ref<Object>() : pool->second->Spawn(position, rotation);
}

void PoolManager::UnSpawn(Ref<Object> object) {
  if (!object) return;
  const Ref<ObjectID> id = object->component<ObjectID>();
  if (id && static_cast<size_t>(id->ID) < pools_.size())
    pools_[static_cast<size_t>(id->ID)]->Unspawn(*object, *id);
  else
    destroy(object);
}

void PoolManager::UnSpawn(float delay, Ref<Object> object) { start(unSpawnLater(delay, object)); }

// Returns an object later, unless it was already returned and is in use again.
Routine PoolManager::unSpawnLater(float delay, Ref<Object> object) {
  const auto spawns = [&] {
    const Ref<ObjectID> id = object ? object->component<ObjectID>() : nullptr;
    return id ? id->spawns : 0;
  };
  const uint32_t before = spawns();
  co_await seconds(delay);
  if (spawns() == before) UnSpawn(object);
}

std::string PoolManager::ToString() const {
  std::string text;
  for (const auto& pool : pools_) {
    const auto named = std::ranges::find_if(byName_, [&](const auto& entry) { return entry.second == pool.get(); });
    text += fmt::format("{}|数量:{}\n", named->first, pool->GetTotalCount());
  }
  return text;
}

}  // namespace BattleFramework

using BattleFramework::PoolManager;

namespace {

template <class Cache>
std::shared_ptr<Template> loaded(Cache& cache, const std::string& name) {
  return cache.HasAssetItem(name) ? cache.GetAssetItem(name) : nullptr;
}

}  // namespace

void PoolInstantiater::Cache(const std::string& name, bool isUI, int32_t count) {
  if (isNoAsset(name)) return;
  PoolManager& pools = PoolManager::Instance();
  if (!pools.IsHasPool(name)) {
    std::shared_ptr<Template> prefab = isUI ? loaded(AssetItemManager_ParticleForUI::Instance(), name)
                                            : loaded(AssetItemManager_ParticleForBattle::Instance(), name);
    if (!prefab) prefab = Template::read(name, JsonObject{{"name", name}});
    pools.AddPool(name, prefab);
  }
  pools.PrePopulate(name, count);
}

Ref<Object> PoolInstantiater::Spawn(const std::string& name, vec3 position, bool, bool isShow) {
  if (isNoAsset(name)) return {};
  const Ref<Object> instance = PoolManager::Instance().Spawn(name, position, quat(1, 0, 0, 0));
  if (!instance) return makeObject(name);
  instance->setActive(isShow);
  return instance;
}

Ref<Object> PoolInstantiater::Show(const std::string& name, vec3 position, bool isUI) {
  if (!isNoAsset(name) && !PoolManager::Instance().IsHasPool(name)) {
    if (isUI)
      AssetItemManager_ParticleForUI::Instance().GetAssetItem(name);
    else
      AssetItemManager_ParticleForBattle::Instance().GetAssetItem(name);
    Cache(name, isUI, 1);
  }
  return Spawn(name, position, isUI);
}

void PoolInstantiater::UnSpawn(bool isPool, Ref<Object> object) {
  if (isPool)
    PoolManager::Instance().UnSpawn(object);
  else if (object)
    object->setActive(false);
}

void PoolInstantiater::UnSpawn(bool, Ref<Object> object, float delay) {
  PoolManager::Instance().UnSpawn(delay, object);
}

const MemberTable<BattleFramework::ObjectID> kObjectID = Members<&BattleFramework::ObjectID::ID>{};
const MemberTable<PoolManager> kPoolManager = {};

}  // namespace Ostra
