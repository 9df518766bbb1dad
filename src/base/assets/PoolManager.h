#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "objects/Component.h"
#include "objects/Template.h"

namespace Ostra {

namespace BattleFramework {

// Marks an object that belongs to a pool.
class ObjectID : public Component {
public:
  int32_t ID = -1;  // id of the pool that the object belongs to
  int32_t GetID() const { return ID; }
  void SetID(int32_t id) { ID = id; }

  bool isAvailable = false;  // true while the object isn't in use
  uint32_t spawns = 0;       // how often the object was taken from its pool
};

// Copies of one template. The copy that was returned last is reused first.
class Pool {
public:
  Pool(std::shared_ptr<Template> prefab, int32_t id, Ref<Object> parent)
      : ID(id), prefab_(std::move(prefab)), parent_(parent) {}

  const int32_t ID;
  void PrePopulate(int32_t count);  // creates this many additional copies
  void MatchPopulation(int32_t total) { PrePopulate(total - GetTotalCount()); }

  Ref<Object> Spawn(vec3 position, const quat& rotation);  // returns an inactive copy; creates one if none is free
  void Unspawn(Object& instance, ObjectID& id);            // has no effect if the copy is already in the pool
  void UnspawnAll();                                       // destroys all copies
  void HideInHierarchy(Ref<Object> parent);

  const std::shared_ptr<Template>& GetPrefab() const { return prefab_; }
  int32_t GetTotalCount() const { return static_cast<int32_t>(allObject_.size()); }
  const std::vector<Ref<Object>>& GetFullList() const { return allObject_; }

private:
  std::shared_ptr<Template> prefab_;
  Ref<Object> parent_;
  std::vector<Ref<Object>> available_, allObject_;
};

// The pools of a scene by the names of their templates. They are destroyed with the scene.
class PoolManager : public Component {
public:
  static PoolManager& Instance();
  PoolManager() = default;
  PoolManager(const PoolManager&) = delete;

  bool IsHasPool(const std::string& name) const { return byName_.contains(name); }
  void AddPool(const std::string& name, const std::shared_ptr<Template>& prefab);
  void PrePopulate(const std::string& name, int32_t count);
  // Returns null if there is no pool with this name.
  Ref<Object> Spawn(const std::string& name, vec3 position, const quat& rotation);
  void UnSpawn(Ref<Object> object);  // destroys objects that belong to no pool
  void UnSpawn(float delay, Ref<Object> object);
  std::string ToString() const;

private:
  Routine unSpawnLater(float delay, Ref<Object> object);

  std::vector<std::unique_ptr<Pool>> pools_;  // the index of a pool is its id
  std::unordered_map<std::string, Pool*> byName_;
};

}  // namespace BattleFramework

// Effects by name for battles, buildings and the interface. An empty name or "-1" means that there is no effect.
class PoolInstantiater {
public:
  // Creates this many copies in advance, and the pool if there is none. If the effect isn't loaded, its copies are
  // empty objects.
  static void Cache(const std::string& name, bool isUI, int32_t count);
  // If there is no pool with this name, returns a new empty object.
  static Ref<Object> Spawn(const std::string& name, vec3 position, bool isUI = false, bool isShow = true);
  // For effects that aren't cached in advance, such as those in the city. The first call loads the effect and creates
  // its pool.
  static Ref<Object> Show(const std::string& name, vec3 position, bool isUI = false);
  // Returns the object to its pool. If `isPool` is false and there is no `delay`, only hides the object.
  static void UnSpawn(bool isPool, Ref<Object> object);
  static void UnSpawn(bool isPool, Ref<Object> object, float delay);
};

}  // namespace Ostra
