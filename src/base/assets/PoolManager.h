#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "objects/Component.h"
#include "objects/Template.h"

namespace Ostra {

namespace BattleFramework {

// On every pooled instance: where it belongs.
class ObjectID : public Component {
public:
  int32_t ID = -1;  // of its pool
  int32_t GetID() const { return ID; }
  void SetID(int32_t id) { ID = id; }

  bool isAvailable = false;  // it is in its pool
  uint32_t spawns = 0;       // how often it left it: tells a return that came too late
};

// Copies of one template. The one that came back last is the next to go.
class Pool {
public:
  Pool(std::shared_ptr<Template> prefab, int32_t id, Ref<Object> parent)
      : ID(id), prefab_(std::move(prefab)), parent_(parent) {}

  const int32_t ID;
  void PrePopulate(int32_t count);  // so many more
  void MatchPopulation(int32_t total) { PrePopulate(total - GetTotalCount()); }

  Ref<Object> Spawn(vec3 position, const quat& rotation);  // inactive
  void Unspawn(Object& instance, ObjectID& id);            // nothing happens to one that is back already
  void UnspawnAll();                                       // ends them all
  void HideInHierarchy(Ref<Object> parent);

  const std::shared_ptr<Template>& GetPrefab() const { return prefab_; }
  int32_t GetTotalCount() const { return static_cast<int32_t>(allObject_.size()); }
  const std::vector<Ref<Object>>& GetFullList() const { return allObject_; }

private:
  std::shared_ptr<Template> prefab_;
  Ref<Object> parent_;
  std::vector<Ref<Object>> available_, allObject_;
};

// The pools of a scene, by the names of their templates. They go with the scene.
class PoolManager : public Component {
public:
  static PoolManager& Instance();
  PoolManager() = default;
  PoolManager(const PoolManager&) = delete;

  bool IsHasPool(const std::string& name) const { return byName_.contains(name); }
  void AddPool(const std::string& name, const std::shared_ptr<Template>& prefab);
  void PrePopulate(const std::string& name, int32_t count);
  Ref<Object> Spawn(const std::string& name, vec3 position, const quat& rotation);  // none without a pool
  void UnSpawn(Ref<Object> object);  // one that belongs to no pool is destroyed
  void UnSpawn(float delay, Ref<Object> object);
  std::string ToString() const;

private:
  Routine unSpawnLater(float delay, Ref<Object> object);

  std::vector<std::unique_ptr<Pool>> pools_;  // by their ids
  std::unordered_map<std::string, Pool*> byName_;
};

}  // namespace BattleFramework

// Effects by name, for battles, buildings and the interface. An empty name or "-1" stands for none.
class PoolInstantiater {
public:
  // Makes so many copies ahead of need, with their pool.
  static void Cache(const std::string& name, bool isUI, int32_t count);
  // A name without a pool gives an empty object.
  static Ref<Object> Spawn(const std::string& name, vec3 position, bool isUI = false, bool isShow = true);
  // For those that nobody caches ahead, as battles do: the first one is loaded now, and its pool is made.
  static Ref<Object> Show(const std::string& name, vec3 position, bool isUI = false);
  static void UnSpawn(bool isPool, Ref<Object> object);  // else it is only hidden
  static void UnSpawn(bool isPool, Ref<Object> object, float delay);
};

}  // namespace Ostra
