#include "RulesTest.h"
#include "assets/AssetItemManager_Models.h"
#include "assets/PoolManager.h"
#include "core/KvEventManager.h"
#include "core/WEFTHelper.h"
#include "field/StageCompletionWaiter.h"
#include "ground/GameSceneHelper.h"
#include "ground/PathGrid.h"
#include "objects/Layers.h"
#include "units/UnitVisual.h"

namespace Ostra::GameBattle {
namespace {

using testing::ElementsAre, testing::IsEmpty;

void hurt(const Ref<Fighter>& fighter, float damage) { fighter->BeAttack({}, {.amount = damage, .isRecorded = true}); }

// --- Units that join the battle.

TEST_F(RulesTest, ArcherOnATowerAimsAtTheTargetOfTheTower) {
  const Building tower = stand("TID_BUILDING_JIANTA", 1, {10, 10});
  const Ref<Object> body = makeObject("Body", tower->object().child("Build")), post = makeObject("Guard", body);
  body->transform.setLocalAngles({0, 90, 0});
  manager.AddBuilding(*tower);
  const Ref<Fighter> guard = post->component<Fighter>(), fighter = tower->object().child("Build")->component<Fighter>();
  ASSERT_TRUE(guard);
  fighter->StartAI(true);
  const Ref<Fighter> raider = soldier("Uni_daodun1", Camp::Self, {15, 11});
  for (const char* const figure : {"MaxHP", "HP"}) raider->SetProperty(figure, 1e6f);
  raider->SetProperty("MoveSpeed", 0.0f);
  int draws = 0;
  for (int i = 0; i < 90; ++i) {
    steps(1);
    draws += guard->combat->IsAttacking();
    EXPECT_NE(raider->targets->target(), guard);
  }
  EXPECT_EQ(guard->targets->target(), raider);
  EXPECT_GT(draws, 0);
  const vec3 ahead = post->transform.forward(), way = raider->transform().position() - post->transform.position();
  EXPECT_GT(glm::dot(glm::normalize(vec2(ahead.x, ahead.z)), glm::normalize(vec2(way.x, way.z))), 0.95f);
}

TEST_F(RulesTest, ModelOfADeadSoldierIsReused) {
  const std::string model = "unit_daodun";
  replaceFile(
      dataFolder() / "package/gameassets/unitmodel" / model, Archive::write({{model + ".template.json", "{}"}}));
  auto& pools = BattleFramework::PoolManager::Instance();
  pools.AddPool(model, AssetItemManager_UnitModel::Instance().GetAssetItem(model));
  pools.PrePopulate(model, 1);
  const auto bodyOf = [](const Ref<Fighter>& fighter) { return fighter->component<UnitVisual>()->model; };
  const auto come = [&] { return manager.AddSoldier("Uni_daodun1", {8, 0, 8}, Camp::Self); };
  const Ref<Fighter> first = come(), second = come();
  const Ref<Object> body = bodyOf(first);
  EXPECT_TRUE(body->activeInTree());
  EXPECT_NE(bodyOf(second), body);
  WEFTHelper::SetLayer(body, layerNamed("AttackTarget"));  // as while the player aims at the soldier
  first->Kill();
  wait(3);
  EXPECT_FALSE(body->activeInTree());
  EXPECT_EQ(bodyOf(come()), body);
  EXPECT_TRUE(body->activeInTree());
  EXPECT_EQ(body->layer, layerNamed("Default"));
}

TEST_F(RulesTest, HeroDeployedOnABuildingAppearsBesideIt) {
  constexpr vec2 kMiddle{11.5f, 11.5f};
  stand(BuildTID::OilWell, 1, {10, 10});
  ASSERT_FALSE(PathGrid::current().canStand(kMiddle));
  const auto recruited = recruit("Her_baizhi");
  replaceFile(dataFolder() / "package/gameassets/heromodel" / recruited->Model,
      Archive::write({{recruited->Model + ".template.json", "{}"}}));
  const vec2 there = GridQueries::GameToWorldCoordinate(kMiddle);
  const Ref<Fighter> hero = manager.AddHeroPlayer({there.x, 0, there.y}, recruited, false);
  ASSERT_TRUE(hero);
  EXPECT_TRUE(PathGrid::current().canStand(hero->movement->place()));
  EXPECT_LT(glm::distance(hero->movement->place(), kMiddle), 3);
}

// A city without a gate has a ruin in its place. The attacker must destroy the ruin, too, before the battle is won.
TEST_F(RulesTest, FightersAttackTheRuinOfTheGate) {
  const Ref<Fighter> ruin = house(BuildTID::GATE_RUIN, {10, 10});
  EXPECT_EQ(soldier("Uni_daodun1", Camp::Self, {15, 11})->targets->SearchTarget(), ruin);
}

// --- Plunder.

TEST_F(RulesTest, DamageToAStorageGivesAShareOfItsLoot) {
  const Ref<Fighter> store = house(BuildTID::GoldMine, {10, 10}, 400),
                     other = house(BuildTID::OilTank, {20, 10}, 0, 100);
  store->SetProperty("MaxHP", 1000.0f);
  store->SetProperty("HP", 1000.0f);
  hurt(store, 250);
  EXPECT_EQ(battleState().PlunderGold, 900);
  EXPECT_EQ(store->BuildData->cur_stored_glod, 300);
  hurt(store, 1.9f);  // 1.9 is rounded down to 1 damage; 0.4 gold is rounded up to 1 gold
  EXPECT_EQ(battleState().PlunderGold, 899);
  hurt(store, -500);  // healing doesn't bring the loot back
  EXPECT_EQ(battleState().PlunderGold, 899);
  for (int i = 0; i < 40; ++i) hurt(store, 24.9f);
  hurt(store, 100);
  wait(1);
  EXPECT_EQ(battleState().PlunderGold, 600);
  EXPECT_EQ(battleState().PlunderFood, 500);
  EXPECT_FALSE(other->IsDie());
}

TEST_F(RulesTest, GoldKeepsFallingWhileAStorageIsHit) {
  const Ref<Fighter> store = house(BuildTID::GoldMine, {10, 10}, 400);
  store->SetProperty("MaxHP", 1000.0f);
  store->SetProperty("HP", 1000.0f);
  int shown = 0;
  for (int hits = 0; hits < 10; ++hits) {
    hurt(store, 10);
    shown += bool(findObject("Effect_Bui_jinbishouji_Body_002"));
    wait(0.5f);
  }
  EXPECT_EQ(shown, 10);
}

TEST_F(RulesTest, DestroyedCityGivesAllLootAndIsWonOnlyOnce) {
  const Ref<Fighter> hall = house(BuildTID::TownHall, {10, 10}), tower = house("TID_BUILDING_JIANTA", {20, 10});
  hero("Her_tiechui", Camp::Self, {3, 3});
  hall->Kill();
  wait(1);
  EXPECT_TRUE(manager.isMainBuildBreak);
  EXPECT_EQ(scene.BuildingDestoryPercent(), 50);
  EXPECT_EQ(battleState().BattleStar, 2);
  tower->Kill();
  wait(1);
  EXPECT_EQ(battleState().PlunderGold, 0);
  EXPECT_THAT(scene.ends, IsEmpty());  // the result is reported after a short pause

  // These events must not change the victory: the time runs out, the last hero dies, and the player leaves.
  scene.CurBattleTime = 1000;
  for (const Ref<Fighter>& own : BattleUnits::List(battleUnits().Players)) own->Kill();
  wait(0.2f);
  scene.BattleOver(false, BattleEndStyle::ButtonTrigger);
  wait(5);
  EXPECT_THAT(scene.ends, ElementsAre("won 2"));
  EXPECT_EQ(battleState().BattleStar, 3);
}

// --- Events for scripts.

TEST_F(RulesTest, DeathOfAHeroIsReportedForBothSides) {
  std::vector<std::string> heard;
  const auto news = KvEventManager::Inst().Listen({
      {"BattleScene.PlayerHeroDead", [&](const ValueList& args) { heard.push_back(args.at(0).as<std::string>()); }},
      {"BattleScene.DeHeroSkillUI",
          [&](const ValueList& args) { heard.push_back(std::to_string(args.at(0).as<int64_t>())); }},
  });
  const Ref<Fighter> own = hero("Her_tiechui", Camp::Self, {3, 3}), enemy = hero("Her_yunque", Camp::Enemy, {30, 30});
  const std::string ownId = std::to_string(own->GUID), enemyId = std::to_string(enemy->GUID);
  soldier("Uni_shibing1", Camp::Self, {20, 20})->Kill();
  own->Kill();
  enemy->Kill();
  wait(1);
  EXPECT_THAT(heard, testing::UnorderedElementsAre("Her_tiechui", ownId, enemyId));
}

TEST_F(RulesTest, TutorialContinuesAfterTheRewardsAndConversationOfAStage) {
  StageCompletionWaiter& after = StageCompletionWaiter::Instance();
  scene.sceneParam->Defender->TargetPVEListID = "Stage_1";
  battleState().BattleStar = 2;
  std::vector<std::string> told;
  after.OnTiggerGuide_BattleEnd +=
      [&](const std::string& stage, int32_t stars) { told.push_back(fmt::format("{} {}", stage, stars)); };
  after.IsCompleteConversation(true);
  after.IsCompleteRecoverMissionReward(true);
  EXPECT_THAT(told, IsEmpty());
  after.IsCompleteRecoverMissionStairReward(true);
  EXPECT_THAT(told, ElementsAre("Stage_1 2"));
  begin();  // the next battle begins
  after.IsCompleteConversation(true);
  EXPECT_EQ(told.size(), 1u);
}

TEST_F(RulesTest, ScriptsCanGetARandomHero) {
  const auto drawn = [](const char* function) {
    return typeOf<BattleManager>().call(&BattleManager::Instance(), function, {}).as<Ref<Fighter>>();
  };
  soldier("Uni_shibing1", Camp::Enemy, {20, 20});
  EXPECT_FALSE(drawn("GetEnemyRandomHero"));
  const Ref<Fighter> enemy = hero("Her_yunque", Camp::Enemy, {30, 30});
  EXPECT_EQ(drawn("GetEnemyRandomHero"), enemy);
  EXPECT_FALSE(drawn("GetPlayerRandomHero"));
}

TEST_F(RulesTest, ScriptsCanFindAnAttackPosition) {
  const Ref<Fighter> tower = house("TID_BUILDING_JIANTA", {20, 10});
  const Ref<Fighter> archer = soldier("Uni_gongshou1", Camp::Self, {5, 11});
  const auto ask = [&](const char* search, const Value& target) {
    const std::array<Value, 3> arguments = {target, Ref<Component>(archer), 0};
    return typeOf<GameSceneHelper>().call(nullptr, search, arguments).held<vec2>();
  };
  const vec3 at = tower->transform().position();
  const vec2 place = ask("GetAttackPoint", Ref<Component>(tower));
  EXPECT_LE(glm::distance(place, vec2(at.x, at.z)), archer->range() + tower->radius());
  EXPECT_TRUE(PathGrid::current().canStand(GridQueries::WorldToGameCoordinate(place)));
  EXPECT_EQ(ask("GetRandAttackPoint", Ref<Component>(tower)), place);
}

// --- The end of a battle.

TEST_F(RulesTest, TimeLimitDecidesTheBattleByStars) {
  house(BuildTID::TownHall, {10, 10})->Kill();
  for (const ivec2 cell : {ivec2(20, 10), ivec2(20, 20), ivec2(20, 30)}) house("TID_BUILDING_JIANTA", cell);
  hero("Her_tiechui", Camp::Self, {3, 3})->StartAI(false);
  wait(59);
  EXPECT_THAT(scene.ends, IsEmpty());
  wait(3);
  EXPECT_THAT(scene.ends, ElementsAre("won 2"));
  EXPECT_EQ(battleState().BattleStar, 1);
}

TEST_F(RulesTest, BattleIsLostWhenNoHeroCanBeDeployed) {
  house("TID_BUILDING_JIANTA", {20, 10});
  scene.sceneParam->Attacker->AddBattleHero(1, recruit("Her_tiechui"));
  scene.IsInitOutHot = true;
  const Ref<Fighter> first = hero("Her_yunque", Camp::Self, {3, 3});
  first->Kill();
  wait(5);
  EXPECT_THAT(scene.ends, IsEmpty());  // another hero can still be deployed
  scene.sceneParam->Attacker->DisableAllHero();
  const Ref<Fighter> second = hero("Her_yunque", Camp::Self, {3, 3});
  manager.HasRelive = true;
  second->Kill();
  wait(5);
  EXPECT_THAT(scene.ends, ElementsAre("lost 1"));
}

TEST_F(RulesTest, ReinforcementsDelayTheVictory) {
  scene.help = 1;
  const Ref<Fighter> first = house("TID_BUILDING_JIANTA", {20, 10});
  first->Kill();
  wait(5);
  EXPECT_THAT(scene.ends, IsEmpty());
  house("TID_BUILDING_JIANTA", {20, 20})->Kill();
  wait(5);
  EXPECT_THAT(scene.ends, ElementsAre("won 1"));
}

// --- Stars.

TEST_F(RulesTest, StarsOfAHeroBattleDependOnItsTime) {
  scene.sceneParam->BattleSort = BattleSort::HeroBattle;
  const auto data = recruit("Her_tiechui");
  scene.sceneParam->Attacker->AddBattleHero(1, data);
  hero(data, Camp::Self, {3, 3});
  struct Case {
    float time;
    bool isPullout;
    int32_t stars;
  };
  for (const auto& [time, isPullout, stars] : {Case{24, false, 3}, Case{24.1f, false, 2}, Case{45, false, 2},
           Case{46, false, 1}, Case{60, false, 0}, Case{1, true, 0}}) {
    scene.CurBattleTime = time;
    manager.CaculateStars(isPullout);
    EXPECT_EQ(battleState().BattleStar, stars) << time;
  }
  scene.CurBattleTime = 1;
  manager.CaculateStars(false);
  EXPECT_EQ(battleState().BattleStar, 3);
  const Ref<Fighter> enemy = soldier("Uni_daodun1", Camp::Enemy, {30, 30});
  battleUnits().DefArmy = {enemy};
  manager.CaculateStars(false);
  EXPECT_EQ(battleState().BattleStar, 0);
  battleUnits().DefArmy.clear();
  battleUnits().Players = {soldier("Uni_daodun1", Camp::Self, {4, 4})};  // the hero has died
  manager.CaculateStars(false);
  EXPECT_EQ(battleState().BattleStar, 0);
}

// A battle in a city ends two seconds after the death of the last enemy. During this time, other events must not change
// the stars.
TEST_F(RulesTest, EventsAfterAVictoryDontChangeItsStars) {
  struct Case {
    const char* name;
    int32_t stars;
    std::function<void(Fighter& own, Fighter& enemy)> happens;
  };
  const auto fall = [this](Fighter& fighter) {
    fighter.Kill();
    wait(0.1f);
  };
  const Case cases[] = {
      {"the time runs out", 3,
          [&](Fighter&, Fighter& enemy) {
            fall(enemy);
            scene.CurBattleTime = 1000;
          }},
      {"the last own fighter dies", 3,
          [&](Fighter& own, Fighter& enemy) {
            fall(enemy);
            fall(own);
          }},
      {"the player leaves", 3,
          [&](Fighter&, Fighter& enemy) {
            fall(enemy);
            scene.BattleOver(false, BattleEndStyle::ButtonTrigger);
          }},
      {"poison kills the last enemy after the last own fighter died", 1,
          [&](Fighter& own, Fighter& enemy) {
            battleUnits().Players.clear();
            fall(enemy);
            fall(own);
          }},
  };
  scene.sceneParam->BattleSort = BattleSort::HeroBattle;
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    begin();
    scene.ends.clear();
    const Ref<Fighter> own = hero("Her_tiechui", Camp::Self, {3, 3}), enemy = hero("Her_yunque", Camp::Enemy, {30, 30});
    battleUnits().DefArmy.push_back(enemy);
    each.happens(*own, *enemy);
    wait(3);
    ASSERT_EQ(scene.ends.size(), 1u);
    EXPECT_TRUE(scene.ends.front().starts_with("won"));
    EXPECT_EQ(battleState().BattleStar, each.stars);
  }
}

TEST_F(RulesTest, DestroyedPercentageIsRoundedUp) {
  for (const auto& [fallen, all, percent] : {std::tuple(3, 5, 60), {1, 300, 1}, {0, 7, 0}, {7, 7, 100}, {0, 0, 0}}) {
    manager.HitLifeNew = fallen;
    manager.MaxLifeNew = all;
    EXPECT_EQ(manager.DestoryPercent(), percent);
  }
}

// --- Deploying.

TEST_F(RulesTest, NumberOfHeroesOnTheFieldIsLimited) {
  GameBattle::BattleAttackerItem& attacker = *scene.sceneParam->Attacker;
  for (int32_t i = 0; i < 10; ++i) attacker.AddBattleHero(i + 1, recruit("Her_yunque"));
  scene.sceneParam->MaxHeroNumber = 5;
  EXPECT_FALSE(scene.CanDropUnit());  // the hero cards aren't visible yet
  scene.IsInitOutHot = true;
  for (const auto& [surprise, most] : {std::pair(0, 5), {1, 8}, {2, 10}}) {
    scene.SneakAttackType = surprise;
    for (auto& hero : attacker.BattleHeroDatas) hero.IsBattleing(false);
    int32_t come = 0;
    for (; scene.CanDropUnit() && come < 20; ++come)
      attacker.BattleHeroDatas[static_cast<size_t>(come)].IsBattleing(true);
    EXPECT_EQ(come, most);
  }
  attacker.InitAllHeroBattleState();
  attacker.InitAllHeroBattleState();
  EXPECT_EQ(attacker.GetBattleFoughtNumber(), 10) << "heroes that returned have fought, too";
  battleState().isBattleOver = true;
  EXPECT_FALSE(scene.CanDropUnit());
}

TEST_F(RulesTest, LentSoldiersCanBeDeployedUntilNoneAreLeft) {
  BattleAttackerItem& attacker = *scene.sceneParam->Attacker;
  const auto swords = std::make_shared<BattleAttackerSoldierItem>("Uni_daodun1", 2);
  attacker.BattleSolderDatas = {swords};
  EXPECT_TRUE(attacker.IsHasCanDropSoldier());
  swords->RemainingNum(0);
  EXPECT_FALSE(attacker.IsHasCanDropSoldier());
}

TEST_F(RulesTest, PlaceholderDefenderForBossTestsIsAnEmptyCity) {
  BattleDefenderItem nobody;
  nobody.MaxPlunderCoin = nobody.MaxPlunderFood = 100;
  nobody.GenBossFakeData();
  EXPECT_EQ(nobody.PlayerData.level, 1);
  EXPECT_EQ(nobody.MaxPlunderCoin + nobody.MaxPlunderFood, 0);
  EXPECT_THAT(nobody.GetOutCastleHeroList(), IsEmpty());
}

// --- Steps.

// The place of a destroyed building becomes free only in the next step, because a replay destroys buildings at the end
// of a step. Until then, no unit may be pushed there.
TEST_F(RulesTest, DestroyedBuildingFreesItsPlaceInTheNextStep) {
  const Ref<Fighter> tower = house("TID_BUILDING_JIANTA", {10, 10});
  const auto isFree = [place = tower->movement->place()] { return PathGrid::current().canStand(place); };
  tower->Kill();
  for (int i = 0; i < 60 && !tower->IsDieing(); ++i) {
    EXPECT_FALSE(isFree());
    steps(1);
  }
  ASSERT_TRUE(tower->IsDieing());
  EXPECT_FALSE(isFree());
  steps(1);
  EXPECT_TRUE(isFree());
}

// --- After the battle.

TEST_F(RulesTest, DelayedCallsEndWithTheBattle) {
  house("TID_BUILDING_JIANTA", {20, 10})->Kill();
  bool isCalled = false;
  manager.later(1, [&] { isCalled = true; });
  wait(1.5f);
  EXPECT_TRUE(isCalled);
  isCalled = false;
  manager.later(1, [&] { isCalled = true; });
  manager.Dispose();
  frames(100, 0.1);
  EXPECT_FALSE(isCalled);
  // If Dispose() didn't end the delayed calls, the battle would have been won by now.
  EXPECT_THAT(scene.ends, IsEmpty());
  EXPECT_TRUE(battleUnits().AllEnemys.empty());
}

}  // namespace
}  // namespace Ostra::GameBattle
