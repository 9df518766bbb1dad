#include "AssetTest.h"
#include "assets/EffectObject.h"
#include "assets/GameObjectPool.h"
#include "assets/PoolManager.h"
#include "assets/ProgressItem_CreateByPrefab.h"
#include "assets/ProgressItem_LoadAssetsAsync.h"

namespace Ostra {
namespace {

using BattleFramework::PoolManager;
using Progress::ProgressItemStatus;
using testing::ElementsAre;
using testing::IsEmpty;

class AssetTasks : public AssetTest {};

TEST_F(AssetTasks, ProgressCountsOnlyAssetsThatArentCached) {
  for (const char* name : {"a", "b", "c"}) packTemplate("sceneprefab", name);
  packTemplate("heromodel", "hero");
  AssetManager::Instance().GetAssetItem<Template>(AssetType::ScenePrefab, "a");

  std::vector<float> progress;
  const auto task = std::make_shared<ProgressItem_LoadAssetsAsync>(std::vector<NeedLoadAssetsItem>{
      {AssetType::ScenePrefab, {"a", "b"}}, {AssetType::HeroModel, {"hero"}}, {AssetType::ScenePrefab, {"b", "c"}}});
  task->OnProgressChange += [&](IProgressItemBase& item) { progress.push_back(item.Progress()); };
  task->Start(false);
  framesUntil([&] { return task->Status() == ProgressItemStatus::Finished; });
  EXPECT_THAT(progress, ElementsAre(1 / 3.0f, 2 / 3.0f, 1));

  const auto again = std::make_shared<ProgressItem_LoadAssetsAsync>(
      std::vector<NeedLoadAssetsItem>{{AssetType::ScenePrefab, {"a", "c"}}});
  again->Start(false);
  EXPECT_EQ(again->Status(), ProgressItemStatus::Finished);
}

// Copying this component takes 20 ms.
class Slow : public Component {
public:
  inline static Global<std::function<void()>> onCopy;
  Slow() = default;
  Slow(const Slow& other) : Component(other) { (*onCopy)(); }
};
const MemberTable<Slow> kSlow = {};

TEST_F(AssetTasks, CopiesAreCreatedOverSeveralFrames) {
  *Slow::onCopy = [this] { stopwatch += 0.02; };
  packTemplate("unitmodel", "unit", R"({"components": [{"type": "Slow"}]})");
  std::vector<float> progress;
  const auto task = std::make_shared<ProgressItem_CreateByPrefab>(
      std::vector<NeedCacheAssetItem>{{AssetType::UnitModel, "unit", 3}, {AssetType::UnitModel, "unit", 1}});
  task->OnProgressChange += [&](IProgressItemBase& item) { progress.push_back(item.Progress()); };
  task->Start(false);
  frames(2);
  EXPECT_THAT(progress, ElementsAre(0.5f, 1));
  const Ref<Object> taken = task->CreateGameObjects()[0].GameObjects[0],
                    left = task->CreateGameObjects()[1].GameObjects[0];
  EXPECT_FALSE(taken->activeInTree());
  taken->setParent({});
  task->Dispose();
  EXPECT_TRUE(taken);
  EXPECT_FALSE(left);
}

class Pools : public AssetTest {
protected:
  Pools() {
    packTemplate("unitmodel", "unit");
    packTemplate("mapprefab", "Map1");
  }
  GameObjectPool& units = GameObjectPool_UnitModel::Instance();
};

TEST_F(Pools, PoolReusesReturnedCopies) {
  const Ref<Object> first = units.OutPool("unit");
  EXPECT_THAT(units.GetOutPoolGameObject(), ElementsAre(first));
  EXPECT_EQ(first->name, "unit");
  EXPECT_FALSE(first->active());
  units.InPool(first);
  EXPECT_EQ(units.OutPool("unit"), first);
  EXPECT_NE(units.OutPool("unit"), first);
  EXPECT_TRUE(log.take("对象池:UnitModelPool 缓存对象已取完:unit"));
  EXPECT_EQ(units.GetPoolInfo(), "UnitModelPool对象池\n池内对象种类有1种:\nunit 池内0个 池外2个\n");

  units.InPool(first);
  units.InPool(first);
  EXPECT_TRUE(log.take("对象池:unit 放回了不是池内对象"));
  const Ref<Object> stranger = makeObject("stranger");
  units.InPool(stranger);
  EXPECT_TRUE(log.take("对象池:UnitModelPool 从未缓存过对象:stranger"));
  EXPECT_FALSE(stranger);
}

TEST_F(Pools, PoolHasAMaximumSize) {
  GameObjectPool& maps = GameObjectPool_MapPrefab::Instance();
  EXPECT_EQ(units.GetLeftCacheCount("unit"), 160);
  EXPECT_EQ(units.GetLeftCacheCount("unit_qingzhoubing"), 260);
  const Ref<Object> map = maps.OutPool("Map1");
  EXPECT_FALSE(maps.OutPool("Map1"));
  EXPECT_TRUE(log.take("对象池:MapPrefabPool 缓存对象已取完:Map1"));
  EXPECT_TRUE(log.take("对象池:MapPrefabPool 缓存满:Map1"));
  destroy(map);  // like a scene that destroys its map: the pool has room again
  EXPECT_TRUE(maps.OutPool("Map1"));
  EXPECT_TRUE(log.take("对象池:MapPrefabPool 缓存对象已取完:Map1"));
}

TEST_F(Pools, ReleasedTemplateDestroysItsCopies) {
  const Ref<Object> out = units.OutPool("unit");
  AssetManager::Instance().FixedRelease();
  EXPECT_FALSE(out);
  EXPECT_EQ(units.GetCacheCount("unit"), 0);
}

TEST_F(Pools, TemplateStaysCachedWhileCopiesAreInUse) {
  packTemplate("heromodel", "first");
  const Ref<Object> lent = GameObjectPool_HeroModel::Instance().OutPool("first");
  IAssetItemManager& templates = AssetManager::Instance().GetAssetItemManager(AssetType::HeroModel);
  for (int i = 0; i < templates.maxCount() + 1; ++i) {
    const std::string name = "hero" + std::to_string(i);
    packTemplate("heromodel", name);
    templates.GetAssetItem(name);
  }
  EXPECT_TRUE(lent);
  EXPECT_TRUE(templates.HasAssetItem("first"));
  EXPECT_FALSE(templates.HasAssetItem("hero0"));
}

TEST_F(Pools, PoolsAreFilledInAdvance) {
  GameObjectPoolManager& pools = GameObjectPoolManager::Instance();
  const auto fill = [&](const std::vector<NeedCacheAssetItem>& needed) {
    int inPool = -1;
    pools.CacheGameObject(needed, [&] { inPool = units.GetInPoolCount("unit"); });
    frames(3);
    return inPool;
  };
  EXPECT_EQ(
      fill({{AssetType::UnitModel, "unit", 2}, {AssetType::MapPrefab, "Map1", 3}, {AssetType::UnitModel, "unit", 1}}),
      3);
  EXPECT_TRUE(log.take("Map1 需求数量比池剩余容量高"));
  EXPECT_EQ(GameObjectPool_MapPrefab::Instance().GetInPoolCount("Map1"), 1);
  destroy(units.OutPool("unit"));  // a scene may destroy a unit instead of returning it
  EXPECT_EQ(fill({{AssetType::UnitModel, "unit", 3}, {AssetType::Music, "drums", 1}}), 3);
  EXPECT_TRUE(log.take("缓存池:Music未找到"));
}

class Effects : public AssetTest {
protected:
  Effects() {
    packTemplate("particleforbattle", "Dust",
        R"({"name": "Dust", "components": [{"type": "ParticleSystem", "looping": false, "duration": 1, "startLifetime": 0.5}]})");
    AssetManager::Instance().GetAssetItem<Template>(AssetType::ParticleForBattle, "Dust");
    PoolInstantiater::Cache("Dust", false, 2);
  }
  static Ref<Object> spawn() { return PoolInstantiater::Spawn("Dust", {1, 2, 3}); }
};

TEST_F(Effects, FinishedEffectReturnsToItsPool) {
  const Ref<Object> dust = spawn();
  EXPECT_EQ(dust->name, "Dust");
  EXPECT_EQ(dust->transform.position(), vec3(1, 2, 3));
  frames(9);
  EXPECT_TRUE(dust->active());
  dust->layer = 10;  // as if the player aims at the unit with this effect
  frames(3);
  EXPECT_FALSE(dust->active());
  EXPECT_EQ(spawn(), dust);  // the pool lends the copy that was returned last
  EXPECT_EQ(dust->layer, 0);
  EXPECT_EQ(PoolManager::Instance().ToString(), "Dust|数量:2\n");
}

TEST_F(Effects, PoolMovesAndDestroysAllItsCopies) {
  const Ref<Object> shelf = makeObject("shelf"), drawer = makeObject("drawer");
  BattleFramework::Pool pool(
      AssetManager::Instance().GetAssetItem<Template>(AssetType::ParticleForBattle, "Dust"), 7, shelf);
  pool.MatchPopulation(2);
  pool.Spawn({}, {});
  pool.HideInHierarchy(drawer);
  EXPECT_EQ(drawer->childCount(), 2);
  pool.UnspawnAll();
  frames(1);
  EXPECT_EQ(drawer->childCount(), 0);
}

TEST_F(Effects, EffectReturnedTwiceIsReusedOnce) {
  const Ref<Object> first = spawn();
  PoolInstantiater::UnSpawn(true, first);
  PoolInstantiater::UnSpawn(true, first);
  EXPECT_NE(spawn(), spawn());
  frames(20);
  EXPECT_NE(spawn(), spawn());
}

TEST_F(Effects, DelayedReturnToThePoolIsIgnoredIfTheEffectIsInUseAgain) {
  const Ref<Object> dust = spawn();
  PoolInstantiater::UnSpawn(true, dust, 1.5f);
  frames(7);
  PoolInstantiater::UnSpawn(true, dust);
  EXPECT_EQ(spawn(), dust);
  frames(9);  // the delay is over, but the effect is in use again
  EXPECT_TRUE(dust->active());
  frames(3);
  EXPECT_FALSE(dust->active());
}

TEST_F(Effects, ShowCreatesThePoolOfAnEffect) {
  packTemplate("particleforui", "Coins", R"({"name": "Coins", "children": [{"name": "Gold"}]})");
  const Ref<Object> coins = PoolInstantiater::Show("Coins", {}, true);
  EXPECT_TRUE(coins->child("Gold"));
  PoolInstantiater::UnSpawn(true, coins);
  EXPECT_EQ(PoolInstantiater::Show("Coins", {}, true), coins);
}

TEST_F(Effects, UnknownEffectIsAnEmptyObject) {
  EXPECT_FALSE(PoolInstantiater::Spawn("-1", {}));
  const Ref<Object> smoke = PoolInstantiater::Spawn("Smoke", {});
  EXPECT_EQ(smoke->name, "Smoke");
  PoolInstantiater::UnSpawn(false, smoke);
  EXPECT_FALSE(smoke->active());
  PoolInstantiater::UnSpawn(true, smoke);
  EXPECT_FALSE(smoke);

  destroy(spawn());  // a destroyed effect isn't lent again
  EXPECT_TRUE(spawn());
  EXPECT_TRUE(spawn());
}

TEST_F(Effects, PlayingTimeFollowsFromTheParticleSystem) {
  struct Case {
    const char* particles;
    float time;
  };
  for (const auto& [particles, time] : {
           Case{R"({"startDelay": 0.5, "duration": 2, "startLifetime": 1, "rate": 10})", 2.5f},
           {R"({"startLifetime": 3, "duration": 9, "rate": 0})", 3},
           {R"({"emission": false, "looping": true})", 0},
           {R"({"looping": true})", -1},
       }) {
    JsonObject component = parseJson(particles, "test").as_object();
    component["type"] = "ParticleSystem";
    component.emplace("looping", false);
    const Ref<Object> effect =
        instantiate(*Template::read("test", JsonObject{{"components", JsonArray{Json(component)}}}));
    EXPECT_EQ(EffectObject::playingTime(*effect), time) << particles;
  }
}

}  // namespace
}  // namespace Ostra
