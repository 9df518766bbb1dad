#include "BattleWatcher.h"
#include "SiegeTest.h"
#include "ground/GridQueries.h"
#include "match/BattleData.h"
#include "scenes/GameSceneManager.h"

namespace Ostra::GameBattle {
namespace {

// The field before a city, on which heroes fight each other.
class OutsideTest : public SiegeTest {
protected:
  struct Arena : KvLib::GameSceneBase {
    KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::Arena; }
  };

  OutsideTest() {
    KvLib::GameSceneManager::Instance().LoadScene2(std::make_shared<Arena>(), KvLib::GameSceneManager::kClouds);
    frames(40);
    draw(std::vector(40, std::string(40, '.')));
  }

  Ref<Fighter> fighter(const std::string& listID, Camp camp, vec2 place, const char* soldiers = nullptr) {
    const auto data = recruit(listID);
    if (soldiers) data->SetSoldier(std::make_shared<SoldierModel>(soldiers), 0);
    const vec3 corner = ground().OutSideMapCenter;
    const Ref<Fighter> hero = makeFighter(listID, GridQueries::WorldToGameCoordinate(vec2(corner.x, corner.z) + place));
    hero->InitHeroAttr(data);
    const bool isPlayers = camp == Camp::Self;
    hero->InitAI(isPlayers ? data->MyOutsiderType : data->EnemyOutsiderType, Kind::Hero, camp, listID, 0, true);
    (isPlayers ? battleUnits().Players : battleUnits().OutBattleEnemeys).push_back(hero);
    scene.AddUnit(hero);
    hero->StartAI(true);
    return hero;
  }
};

TEST_F(OutsideTest, HeroesMeetAndOneSideWins) {
  constexpr const char *kOurs[] = {"Her_yunque", "Her_shizhu", "Her_liehuo"},
                       *kTheirs[] = {"Her_tiechui", "Her_baizhi", "Her_zhuifeng"};
  for (int i = 0; i < 3; ++i) {
    fighter(kOurs[i], Camp::Self, {17, 3 + 4 * i});
    fighter(kTheirs[i], Camp::Enemy, {5, 3 + 4 * i});
  }
  BattleUnits& all = battleUnits();
  BattleWatcher watcher;
  for (int step = 0; step < 3000 && !all.Players.empty() && !all.OutBattleEnemeys.empty(); ++step) {
    steps(1);
    watcher.look(scene.SceneUnits());
    for (const BattleUnits::List* side : {&all.Players, &all.OutBattleEnemeys})
      for (const Ref<Fighter>& hero : *side)
        ASSERT_TRUE(GridQueries::IsInCenterOutSideMap(hero->transform().position()))
            << hero->listID << " at step " << step;
  }
  EXPECT_NE(all.Players.empty(), all.OutBattleEnemeys.empty());
  EXPECT_THAT(watcher.faults, testing::IsEmpty());
}

TEST_F(OutsideTest, HeroWalksAroundAStandingHero) {
  const Ref<Fighter> stands = fighter("Her_shizhu", Camp::Self, {12, 7}),
                     hero = fighter("Her_tiechui", Camp::Self, {17, 7});
  stands->SetProperty("MoveSpeed", 0.0f);
  const vec2 there = stands->movement->place() - vec2(6, 0), world = GridQueries::GameToWorldCoordinate(there);
  hero->movement->SetTargetPos({world.x, 0, world.y});
  float nearest = 10;
  for (int i = 0; i < 200; ++i) {
    steps(1);
    nearest = std::min(nearest, glm::distance(stands->movement->place(), hero->movement->place()));
  }
  EXPECT_LT(glm::distance(hero->movement->place(), there), 0.5f);
  EXPECT_GT(nearest, 0.6f);
}

TEST_F(OutsideTest, KnockbackEndsAtTheEdgeOfTheField) {
  const Ref<Fighter> hero = fighter("Her_shizhu", Camp::Self, {17, 4});
  hero->movement->HitBack({1, 0, 0}, 0, 0, 0, false);
  steps(60);
  EXPECT_FALSE(hero->movement->isHitBack);
  EXPECT_TRUE(GridQueries::IsInCenterOutSideMap(hero->transform().position()));
}

// On this field, the attackers only find units in OutBattleEnemeys. So the soldiers that defenders summon must be added
// to that list.
TEST_F(OutsideTest, SummonedSoldiersAppearOnTheField) {
  replaceFile(
      dataFolder() / "package/gameassets/unitmodel/unit_daodun", Archive::write({{"unit_daodun.template.json", "{}"}}));
  BattleManager& manager = BattleManager::Instance();
  manager.Begin(scene);
  scene.IsInBattle = battleState().IsInBattle = true;
  fighter("Her_shizhu", Camp::Enemy, {5, 0.5f}, "Uni_daodun1");
  steps(3 * BattleState::kStepsASecond);
  const BattleUnits::List& called = battleUnits().OutBattleEnemeys;
  EXPECT_EQ(called.size(), 4u);
  for (const Ref<Fighter>& hero : called) {
    EXPECT_TRUE(hero->isOutCity);
    EXPECT_TRUE(GridQueries::IsInCenterOutSideMap(hero->transform().position()));
  }
  manager.Dispose();
}

}  // namespace
}  // namespace Ostra::GameBattle
