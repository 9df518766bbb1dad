#include "EffectTest.h"
#include "abilities/Mover.h"
#include "core/KvEventManager.h"
#include "match/NeededAssets.h"
#include "tables/Globals.h"

namespace Ostra::GameLib::KvUnit {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// --- Effects on one unit.

TEST_F(EffectTest, DamageHurtsEnemiesAndHealsFriends) {
  run("(EffectDamage {:AttackValue 30.0})");
  EXPECT_EQ(enemy->HP(), 70);
  // DistanceType 2 is healing. Without a :Camp, it works only for units of the same side.
  run("(EffectDamage {:DistanceType 2 :AttackValue 30.0})");
  EXPECT_EQ(enemy->HP(), 70);
  run("(EffectDamage {:DistanceType 2 :AttackValue 30.0 :Camp \"All\"})");
  EXPECT_EQ(enemy->HP(), 100);
  run("(EffectDamage {:Type \"SrcUnit\" :AttackValue 10.0})");
  EXPECT_EQ(hero->HP(), 90);
  // The enemy is neither a building nor a soldier.
  run("(EffectDamage {:AttackValue 50.0 :UnitType \"Building;Soldier\"})");
  EXPECT_EQ(enemy->HP(), 100);
}

TEST_F(EffectTest, LifeStealHealsTheAttacker) {
  hero->SetProperty("HP", 50.0f);
  run("(EffectDamage {:AttackValue '(* DstUnit.MaxHP 0.4) :HPSteal 200.0})");
  EXPECT_EQ(enemy->HP(), 100) << "DstUnit is known only within a sequence or a set";
  EXPECT_TRUE(log.take("EffectDamage Test: 类型错误!! File:Test Line:1"));
  run("(EffectSeq [(EffectDamage {:AttackValue '(* DstUnit.MaxHP 0.4) :HPSteal 200.0})])");
  steps(2);
  EXPECT_EQ(enemy->HP(), 60);
  EXPECT_EQ(hero->HP(), 58);
}

TEST_F(EffectTest, DamageIsReportedToBothUnits) {
  std::vector<std::string> told;
  const auto hear = [&](const char* event) {
    return [&told, event](Unit& unit, const ValueList& args) { told.push_back(event + args.back().text()); };
  };
  hero->AddUnitEvent("Damage", hear("Damage"));
  enemy->AddUnitEvent("BeDamage", hear("BeDamage"));
  run("(EffectDamage {:BaseCrit -9.0})");
  EXPECT_EQ(told.size(), 2u);
  battleState().isReplay = true;  // in a replay, the record raises the two events, not the effect
  run("(EffectDamage {})");
  EXPECT_EQ(told.size(), 2u);
}

TEST_F(EffectTest, EffectChangesPropertiesOfCasterOrTarget) {
  run("(EffectModificationUnit {:Modification {:HP (- Unit.HP 20.0) :Crit 7}})");
  EXPECT_EQ(hero->HP(), 80);
  EXPECT_EQ(hero->GetProperty_float("Crit"), 7);
  run("(EffectModificationUnit {:Type \"DstUnit\" :Modification {:HP 999999.0}})");
  EXPECT_EQ(enemy->HP(), 100) << "health can't exceed its maximum";
  hero->ActiveATKAbility = skill(hero, "(EffectDamage {})");
  hero->ActiveATKAbility->CoolDownTime(10);
  hero->ActiveATKAbility->addCoolDownTime = 8;
  run("(EffectModificationUnit {:Modification {:SkillCD 0.5}})");
  EXPECT_EQ(hero->ActiveATKAbility->addCoolDownTime, 3);
  run("(EffectModificationUnit {:Modification {:SkillCD -2.0}})");
  EXPECT_EQ(hero->ActiveATKAbility->addCoolDownTime, 5);
  run("(EffectModificationUnit {:Modification {:Position (vec3 4.0 0.0 2.0)}})");
  EXPECT_EQ(hero->transform().position(), vec3(4, 0, 2));
}

TEST_F(EffectTest, SkillContinuesAfterMovingItsUnit) {
  hero->Target = nullptr;  // the skill must also continue without a target
  skill(hero,
      R"((EffectSeq [(EffectModificationUnit {:Modification {:Position (vec3 4.0 0.0 2.0)}}) (EffectWait {:Time 0.1})
                             (EffectModificationUnit {:Modification {:Crit 5}})]))")
      ->Run(0, nullptr);
  steps(10);
  EXPECT_EQ(hero->transform().position(), vec3(4, 0, 2));
  EXPECT_EQ(hero->GetProperty_float("Crit"), 5);
}

TEST_F(EffectTest, BuffsAreAppliedAndCleared) {
  define(R"("Weak" (BehaviorBuff {:BuffImpactType "DeBuff"}) "Strong" (BehaviorBuff {:IsCanClear false}))");
  const auto names = [](const Ref<Fighter>& fighter) {
    std::vector<std::string> names;
    for (const auto& each : fighter->Behaviors()) names.push_back(each->Name);
    return names;
  };
  run(R"((EffectApplyBehavior {:Behavior ["Weak" "Strong"] :Type "DstUnit"}))");
  EXPECT_THAT(names(enemy), ElementsAre("Weak", "Strong"));
  EXPECT_EQ(enemy->Behaviors()[0]->DstUnit, hero);
  run(R"((EffectApplyBehavior {:Behavior ["Strong"] :Type "DstUnit" :Camp "Self"}))");
  EXPECT_EQ(enemy->Behaviors().size(), 2u);
  run(R"((EffectClearBuff {:Type "DstUnit" :BuffImpactType ["DeBuff"] :BuffNames ["Strong"]}))");
  EXPECT_THAT(names(enemy), ElementsAre("Strong"));
  run(R"((EffectClearBuff {:Type "DstUnit" :BuffNames ["Strong"] :ForceRemove true}))");
  EXPECT_THAT(names(enemy), IsEmpty());
  run(R"((EffectApplyBehavior {:Behavior ["Nobody"]}))");
  EXPECT_TRUE(log.take("不存在的BehaviorName:Nobody"));
}

TEST_F(EffectTest, KillEffectKillsACreatedUnit) {
  run("(EffectSet [(EffectKillUnit {:Unit DstUnit})])");
  EXPECT_FALSE(enemy->IsDie()) << "DstUnit is unknown while the set is created";
  define("", R"("Whirl" (GenericUnit {:Prefab "Whirl"}))");
  run(R"((EffectSeq [(EffectCreateUnit {:UnitName "Whirl"}) (EffectKillUnit {:Unit LastCreateUnit})]))");
  const size_t before = scene.SceneUnits().size();
  steps(2);
  EXPECT_EQ(scene.SceneUnits().size(), before) << "the unit was created and killed";
  enemy->Kill();
  EXPECT_TRUE(enemy->IsDie());
}

TEST_F(EffectTest, TacticPointsAreAddedByOwnSkillsAndRemovedByEnemySkills) {
  run("(EffectModifyStrategy 3)");
  run("(EffectModifyStrategy -2)");
  EXPECT_EQ(battleState().StrategyPoint, 3);
  enemy->Target = hero;
  skill(enemy, "(EffectModifyStrategy -2)")->Run(0, nullptr);
  EXPECT_EQ(battleState().StrategyPoint, 1);
  int32_t locked = 0;
  const auto hear = [&](const ValueList& args) { locked = args[0].as<int32_t>(); };
  KvEventManager::Inst().AddEventHandler("BattleScene.InvalidBattleSkill", hear);
  run("(EffectInvalidBattleSkill 5)");
  EXPECT_EQ(locked, 0);
  skill(enemy, "(EffectInvalidBattleSkill 5)")->Run(0, nullptr);
  EXPECT_EQ(locked, 5);
}

TEST_F(EffectTest, EffectAddsASummonSkillToAHero) {
  std::string called;
  UnitHelper::initHeroSummonSkill() = [&](Ref<Unit> summoner, const std::string& soldier) {
    called = summoner->object().name + soldier;
  };
  run("(EffectCreateSolider {:SoldierID \"Uni_gongshou1\"})");
  EXPECT_EQ(called, "HeroUni_gongshou1");
}

TEST_F(EffectTest, FormulasReadStatsAndGlobals) {
  hero->AddBehavior(buff("{:Modification {:Crit 7}}", *hero), hero);
  hero->SetProperty("Crit", 2.0f);
  const auto given = [&](const std::string& formula) {
    run(fmt::format("(EffectModificationUnit {{:Modification {{:Tenacity {}}}}})", formula));
    return hero->GetProperty_float("Tenacity");
  };
  EXPECT_EQ(given("(UnitGetSrcProperty Unit \"Crit\")"), 2);
  EXPECT_EQ(given("Unit.Crit"), 9);
  EXPECT_EQ(given("Unit.Src.Crit"), 2);
  EXPECT_EQ(given("(Global-Get-F \"CRIT_RATE\")"), Globals::fraction("CRIT_RATE"));
}

// --- Timing and repetition.

TEST_F(EffectTest, SequenceWaitsInBattleTime) {
  run("(EffectSeq [(EffectWait {:Time 0.5}) (EffectDamage {:AttackValue 10.0}) (EffectDamage {:AttackValue 5.0})])");
  steps(15);
  EXPECT_EQ(enemy->HP(), 100);
  steps(3);
  EXPECT_EQ(enemy->HP(), 85);
  EXPECT_EQ(EffectManager::Inst().running(), 0u);
}

TEST_F(EffectTest, InnerSequenceDoesntBlockTheOuterOne) {
  run("(EffectSeq [(EffectSeq [(EffectWait {:Time 1.0}) (EffectDamage {:AttackValue 10.0})]) (EffectDamage "
      "{:AttackValue 1.0})])");
  steps(4);
  EXPECT_EQ(enemy->HP(), 99);
  steps(32);
  EXPECT_EQ(enemy->HP(), 89);
}

TEST_F(EffectTest, PeriodicEffectCountsItsRuns) {
  const char* const kRuns = R"((EffectSeq [(EffectPeriodic {:PeriodicCD 0.3 :PeriodCount 3
    :PeriodicEffect (EffectSet [(EffectDamage {:AttackValue '(+ PeriodCount 1.0)})])}) (EffectDamage {:AttackValue 10.0})]))";
  const auto cast = skill(hero, kRuns);
  hero->Target = enemy;
  // Each of the two casts causes 1 + 2 + 3 + 10 damage.
  for (const float left : {84.0f, 68.0f}) {
    cast->Run(0, nullptr);
    steps(15);
    EXPECT_GT(enemy->HP(), left);
    steps(15);
    EXPECT_EQ(enemy->HP(), left);
  }
}

TEST_F(EffectTest, PeriodicEffectContinuesAfterItsSequenceEnds) {
  run(R"((EffectSeq [(EffectCreatePeriodic {:PeriodicCD 0.3 :PeriodCount 3 :PeriodicEffect (EffectDamage {:AttackValue 10.0})})
                     (EffectDamage {:AttackValue 1.0})]))");
  steps(4);
  EXPECT_EQ(enemy->HP(), 89);
  steps(30);
  EXPECT_EQ(enemy->HP(), 69);
}

TEST_F(EffectTest, RandomChoiceUsesTheUnitsRandomNumbers) {
  Recorder::Instance().isOnField = [](int64_t) { return true; };
  battleState().isRecorded = true;
  const auto choices = [&] {
    std::string chosen;
    const auto cast = skill(hero, "(EffectRandom (EffectDamage {:AttackValue 1.0}) (EffectDamage {:AttackValue 2.0}))");
    for (int i = 0; i < 20; ++i) {
      const float before = enemy->HP();
      cast->Run(0, nullptr);
      steps(2);
      chosen += before - enemy->HP() == 1 ? 'a' : 'b';
    }
    return chosen;
  };
  hero->Target = enemy;
  const std::string first = choices();
  EXPECT_NE(first.find('a'), std::string::npos);
  EXPECT_NE(first.find('b'), std::string::npos);
  Recorder::Instance().InitRandomRecord(hero->GetRecordId());
  enemy->SetProperty("HP", 100.0f);
  EXPECT_EQ(choices(), first);
}

// --- Searches for units.

TEST_F(EffectTest, SearchFiltersUnitsByAreaTypeAndSide) {
  const Ref<Fighter> far = stand(Camp::Enemy, 6), friendly = stand(Camp::Self, 1);
  run("(EffectSearchUnit {:Camp \"Enemy\" :Area '(CircleArea 3.0 Unit.Position) :Effect (EffectDamage {:AttackValue "
      "10.0})})");
  EXPECT_EQ(enemy->HP(), 100) << "an area at the world's origin counts as missing";
  hero->transform().setPosition({0.1f, 0, 0});
  run("(EffectSearchUnit {:Camp \"Enemy\" :Area '(CircleArea 3.0 Unit.Position) :Effect (EffectDamage {:AttackValue "
      "10.0})})");
  EXPECT_EQ(enemy->HP(), 90);
  EXPECT_EQ(far->HP(), 100);
  EXPECT_EQ(friendly->HP(), 100);
  run("(EffectSearchUnit {:Camp \"Target\" :Effect (EffectDamage {:AttackValue 10.0})})");
  EXPECT_EQ(enemy->HP(), 80);
  run("(EffectSearchUnit {:Camp \"Enemy\" :UnitType \"Soldier\" :Effect (EffectDamage {:AttackValue 10.0})})");
  EXPECT_EQ(enemy->HP(), 80);
}

TEST_F(EffectTest, SearchRadiusGrowsWithEachPeriod) {
  hero->transform().setPosition({0.1f, 0, 0});
  const Ref<Fighter> far = stand(Camp::Enemy, 4);
  run(R"((EffectPeriodic {:PeriodicCD 0.1 :PeriodCount 3 :PeriodicEffect
    (EffectSearchUnit {:Camp "Enemy" :ChangeRadius 1.0 :Area '(CircleArea 2.0 Unit.Position) :Effect (EffectDamage {:AttackValue 10.0})})}))");
  steps(20);
  EXPECT_EQ(enemy->HP(), 70);
  EXPECT_EQ(far->HP(), 90) << "the third search has a radius of 4";
}

TEST_F(EffectTest, SearchTakesTheGivenNumberOfUnits) {
  const Ref<Fighter> near = stand(Camp::Enemy, 1), far = stand(Camp::Enemy, 6);
  const auto hurt = [&](int number, const std::string& tuples) {
    run(
        fmt::format("(EffectSearchNumberUnit {{:Number {} :SortType \"DistanceDown\" :SearchTuple [{}] "
                    ":Effect (EffectDamage {{:Camp \"All\" :AttackValue 10.0}})}})",
            number, tuples));
    std::vector<float> health;
    for (const Ref<Fighter>& fighter : {hero, near, enemy, far}) health.push_back(fighter->HP());
    for (const Ref<Fighter>& fighter : {hero, near, enemy, far}) fighter->SetProperty("HP", 100.0f);
    return health;
  };
  const std::string enemies = "[[\":Camp\" \"Enemy\"]]", heroes = "[[\":Camp\" \"Self\"] [\":UnitType\" \"Hero\"]]";
  EXPECT_THAT(hurt(0, enemies), ElementsAre(100, 90, 100, 100)) << "at least one unit is found";
  EXPECT_THAT(hurt(2, enemies), ElementsAre(100, 90, 90, 100));
  EXPECT_THAT(hurt(2, heroes + enemies), ElementsAre(90, 90, 100, 100));
}

TEST_F(EffectTest, EffectRunsAtRandomPlacesInAnArea) {
  define("", "", R"("Spark" (EffectCreateGameObject {:PrefabPath "Spark" :Type "DstUnit"}))");
  run("(EffectRandomPostion {:Number 4 :Area '(CircleArea 2.0 (vec3 9.0 0.0 0.0)) :Effect \"Spark\"})");
  const auto places = findObject("UnitRootG")->children();
  ASSERT_EQ(places.size(), 4u);
  for (const Ref<Object>& place : places) {
    EXPECT_LE(glm::distance(place->transform.position(), vec3(9, 0, 0)), 2);
    EXPECT_TRUE(place->child("Spark"));
  }
}

// --- Objects that effects create, and movement.

TEST_F(EffectTest, CreatedObjectDisappearsAfterItsTime) {
  run(R"((EffectCreateGameObject {:PrefabPath "Ice" :Type "Point" :Position (vec3 1.0 0.0 1.0) :DestoryTime 0.5}))");
  const Ref<Object> ice = findObject("Ice");
  ASSERT_TRUE(ice);
  EXPECT_EQ(ice->transform.position(), vec3(1, 0.2f, 1));
  steps(17);
  EXPECT_FALSE(ice);
  run(R"((EffectCreateGameObject {:PrefabPath "Star" :Type "DstUnit"}))");
  EXPECT_TRUE(enemy->object().child("Star"));
  enemy->Target = hero->Target = nullptr;
  skill(hero, R"((EffectCreateGameObject {:PrefabPath "Moon" :Type "DstUnit"}))")->Run(0, nullptr);
  frames();
  EXPECT_FALSE(findObject("Moon")) << "there is no unit on which the effect could appear";
}

TEST_F(EffectTest, BulletHitsTheTargetAndDisappears) {
  define("", R"("Arrow" (GenericUnit {:Prefab "Arrow"}))");
  enemy->transform().setPosition({5, 0, 0});
  run(R"((EffectLaunchBullet {:AmmoUnit "Arrow" :Speed 10.0 :ImpactEffect (EffectDamage {:AttackValue 30.0})}))");
  EXPECT_EQ(scene.SceneUnits().size(), 3u);
  steps(10);
  EXPECT_EQ(enemy->HP(), 100);
  EXPECT_NEAR(scene.SceneUnits()[2]->transform().position().x, 10 / 3.0f, 0.5f);
  steps(8);
  EXPECT_EQ(enemy->HP(), 70);
  EXPECT_EQ(scene.SceneUnits().size(), 2u);
}

TEST_F(EffectTest, BulletCanFlyInAnArc) {
  define("", R"("Ball" (GenericUnit {:Prefab "Ball"}))");
  enemy->transform().setPosition({8, 0, 0});
  run(R"((EffectLaunchBullet {:AmmoUnit "Ball" :Mover (ParabolaMover vec3-zero 4.0 8.0) :ImpactEffect (EffectDamage {:AttackValue 30.0})}))");
  steps(15);
  EXPECT_NEAR(scene.SceneUnits()[2]->transform().position().y, 4, 0.5f);
  steps(20);
  EXPECT_EQ(enemy->HP(), 70);
  EXPECT_EQ(scene.SceneUnits().size(), 2u);
}

TEST_F(EffectTest, EffectCanUseTheUnitThatThePreviousEffectCreated) {
  define("", "\"Whirl\" (GenericUnit {:Prefab \"Skill/Whirl\"})");
  run(R"((EffectSet [(EffectCreateUnit {:UnitName "Whirl"})
                     (EffectMoveUnit {:Target LastCreateUnit :Mover '(LineMover (vec3 1.0 0.0 0.0) 3.0 12.0)})]))");
  steps(5);
  EXPECT_EQ(hero->transform().position(), vec3(0));
  EXPECT_GT(scene.SceneUnits().back()->transform().position().x, 1);
}

TEST_F(EffectTest, ChargeHitsEachEnemyOnItsPathOnce) {
  const Ref<Fighter> second = stand(Camp::Enemy, 3), friendly = stand(Camp::Self, 4), missed = stand(Camp::Enemy, 9);
  enemy->transform().setPosition({1.8f, 0, 0});
  second->transform().setPosition({3.5f, 0, 0});
  frames();
  run(R"((EffectSeq [(EffectMoveUnit {:Mover '(LineMover (vec3 1.0 0.0 0.0) 6.0 12.0) :IsWait true
                                      :CollisionUnitEffect (EffectDamage {:AttackValue 10.0})
                                      :MoveEndEffect (EffectModificationUnit {:Modification {:Crit 5}})})
                     (EffectModificationUnit {:Modification {:Tenacity 5}})]))");
  steps(10);
  EXPECT_EQ(hero->GetProperty_float("Tenacity"), 0) << "the sequence must wait for the movement";
  steps(10);
  EXPECT_GT(hero->transform().position().x, 6);
  EXPECT_EQ(enemy->HP(), 90);
  EXPECT_EQ(second->HP(), 90);
  EXPECT_EQ(friendly->HP(), 100);
  EXPECT_EQ(missed->HP(), 100);
  EXPECT_EQ(hero->GetProperty_float("Crit"), 5);
  EXPECT_EQ(hero->GetProperty_float("Tenacity"), 5);
  EXPECT_TRUE(EffectManager::Inst().dic_TriggerName.empty());
}

TEST_F(EffectTest, EmptyListsInScriptsAreReported) {
  define("", "\"Bare\" ()");
  neededAssets().isOpen = true;
  run("(EffectCreateUnit {:UnitName \"Bare\"})");
  EXPECT_TRUE(log.take("Units needs its options"));
  run("(EffectSeq [(EffectMoveUnit {:Mover '()})])");
  steps(2);
  EXPECT_TRUE(log.take("list first element must"));
  EXPECT_TRUE(log.take("the kind of a mover"));
}

// The same hero can fight on both sides, and both copies can charge at the same time.
TEST_F(EffectTest, BothArmiesCanChargeWithTheSameHeroAtOnce) {
  const Ref<Fighter> rival = stand(Camp::Enemy, 8, "Hero"), friendly = stand(Camp::Self, 2);
  enemy->transform().setPosition({20, 0, 0});
  frames();
  const auto charge = [](const char* way) {
    return fmt::format(R"((EffectSeq [(EffectMoveUnit {{:Mover '(LineMover (vec3 {} 0.0 0.0) 10.0 12.0)
                                       :CollisionUnitEffect (EffectDamage {{:AttackValue 10.0}})}})]))",
        way);
  };
  rival->Target = hero;
  skill(rival, charge("-1.0"))->Run(0, nullptr);
  run(charge("1.0"));
  steps(20);
  EXPECT_EQ(friendly->HP(), 90);
}

}  // namespace
}  // namespace Ostra::GameLib::KvUnit
