#include "SiegeTest.h"
#include "abilities/Behavior.h"
#include "fighters/FighterStatusEffects.h"
#include "fighters/Gun.h"
#include "fighters/SummonSkill.h"
#include "ground/PathGrid.h"
#include "tables/buildingsTableItem.h"
#include "tables/heroTableItem.h"

namespace Ostra::GameBattle {
namespace {

class SoldiersTest : public SiegeTest {
protected:
  SoldiersTest() { draw(std::vector<std::string>(30, std::string(30, '.'))); }

  static Ref<Fighter> last(Ref<Fighter> fighter) {
    fighter->SetProperty("MaxHP", 1e6f);
    fighter->SetProperty("HP", 1e5f);
    return fighter;
  }
  Ref<Fighter> still(Ref<Fighter> fighter) {
    fighter->SetProperty("MoveSpeed", 0.0f);
    return last(fighter);
  }
};

TEST_F(SoldiersTest, EachSoldierTypeAttacksItsPreferredTarget) {
  const Ref<Fighter> hall = last(building(BuildTID::TownHall, 1, {8, 8})),
                     field = last(building(BuildTID::OilWell, 1, {18, 8})),
                     guard = still(soldier("Uni_shibing1", Camp::Enemy, {14, 18})),
                     friendly = still(soldier("Uni_shibing1", Camp::Self, {2, 20}));
  const std::pair<const char*, Ref<Fighter>> kKinds[] = {{"Uni_daodun1", hall}, {"Uni_gongshou1", guard},
      {"Uni_qibing1", field}, {"Uni_chongche1", hall}, {"Uni_yiguan1", friendly}};
  for (const auto& [kind, victim] : kKinds) {
    const Ref<Fighter> fighter = last(soldier(kind, Camp::Self, {4, 10}));
    const float before = victim->HP();
    for (int i = 0; i < 60 && victim->HP() == before; ++i) steps(10);
    EXPECT_NE(victim->HP(), before) << kind;
    EXPECT_EQ(fighter->targets->aim(), victim) << kind;
    onDying(*fighter, {});
    destroyNow(Handle(fighter->object()));
  }
}

TEST_F(SoldiersTest, TauntedUnitAttacksTheTaunterAndStunnedUnitStops) {
  const Ref<Fighter> field = last(building(BuildTID::OilWell, 1, {8, 8})),
                     guard = still(soldier("Uni_shibing1", Camp::Enemy, {20, 20})),
                     ram = last(soldier("Uni_chongche1", Camp::Self, {6, 12}));
  steps(60);
  EXPECT_EQ(ram->targets->aim(), field);
  ram->states->SetRidicule(true, guard);
  EXPECT_EQ(ram->targets->aim(), guard);
  steps(30);
  ram->states->SetStun(true);
  const vec2 there = ram->movement->place();
  steps(30);
  EXPECT_EQ(ram->movement->place(), there);
  ram->states->SetStun(false);
  steps(30);
  EXPECT_NE(ram->movement->place(), there);
}

TEST_F(SoldiersTest, UnitIgnoresAttackersOfTypesThatItDoesntAttack) {
  const Ref<Fighter> field = last(building(BuildTID::OilWell, 1, {8, 8})),
                     guard = still(soldier("Uni_shibing1", Camp::Enemy, {9, 13}));
  for (const auto& [kind, isDrawnOff] : {std::pair{"Uni_chongche1", false}, {"Uni_daodun1", true}}) {
    const Ref<Fighter> fighter = last(soldier(kind, Camp::Self, {9, 12}));
    fighter->targets->SetTarget(field, true);
    fighter->BeAttack(guard, {.amount = 1});
    EXPECT_EQ(fighter->targets->target(), isDrawnOff ? guard : field) << kind;
  }
}

TEST_F(SoldiersTest, SearchSkipsInvisibleUnits) {
  using GameLib::KvUnit::BehaviorManager;
  UnitHelper::addUnitFile(KvLisp::RT::LoadASTTreeFromTxt(
      "Test", R"((Effects) (Behaviors "Mist" (BehaviorBuff {:Duration 3.0 :Flags [["Invisible"]]})) (Units))"));
  const Ref<Fighter> scout = still(hero("Her_xiaoman", Camp::Self, {12, 12})),
                     guard = last(soldier("Uni_shibing1", Camp::Enemy, {12, 14}));
  steps(60);
  ASSERT_EQ(guard->targets->aim(), scout);
  scout->AddBehavior(BehaviorManager::Create("Mist", *scout), scout);
  steps(15);
  EXPECT_EQ(guard->targets->aim(), scout);  // no new search is necessary
  guard->ResetAll();
  steps(60);
  EXPECT_FALSE(guard->targets->aim());
  steps(60);
  EXPECT_EQ(guard->targets->aim(), scout);
}

// Invisibility alone doesn't end an attack, so the skill that hides her also makes the enemies lose their target.
TEST_F(SoldiersTest, EnemiesLoseAHeroThatHides) {
  const Ref<Fighter> scout = still(hero("Her_xiaoman", Camp::Self, {12, 12})),
                     guard = last(soldier("Uni_shibing1", Camp::Enemy, {12, 14}));
  scout->AddBehavior(GameLib::KvUnit::BehaviorManager::Create("隐匿", *scout), scout);
  bool isAttacked = false;
  for (int i = 0; i < 120 && !scout->states->isStealth; ++i) {
    isAttacked |= guard->targets->aim() == scout;
    steps(1);
  }
  ASSERT_TRUE(isAttacked && scout->states->isStealth);
  steps(3);
  EXPECT_FALSE(guard->targets->aim());
}

// Each hit shakes the building from the beginning, also if it has no health left. Afterwards it is in its place again.
TEST_F(SoldiersTest, EachHitShakesABuilding) {
  const Ref<Fighter> field = building(BuildTID::OilWell, 1, {8, 8});
  const Ref<Object> model = makeObject("Model", field->object());
  const vec3 before = model->transform.localPosition();
  for (const bool isDestroyed : {false, true}) {
    if (isDestroyed) field->SetProperty("HP", 0.0f);
    for (int hit = 0; hit < 3; ++hit) {
      field->BeAttack({}, {.amount = 1});
      steps(2);
      EXPECT_GT(glm::distance(model->transform.localPosition(), before), 0.01f) << isDestroyed;
    }
    steps(10);
    EXPECT_NEAR(glm::distance(model->transform.localPosition(), before), 0, 1e-4f);
  }
}

TEST_F(SoldiersTest, ChargeStopsBeforeABuilding) {
  last(building(BuildTID::TownHall, 1, {12, 12}));
  const Ref<Fighter> rider = hero("Her_zhuifeng", Camp::Self, {6, 14});
  rider->ActiveATKAbility->IsAutoCast = true;
  for (int step = 0; step < 20 * BattleState::kStepsASecond; ++step) {
    steps(1);
    ASSERT_TRUE(PathGrid::current().canStand(rider->movement->place())) << "step " << step;
  }
}

// At most one soldier is summoned per step. The summons of the previous battle must not delay those of a new battle.
TEST_F(SoldiersTest, FirstSummonComesInTheSameStepOfEachBattle) {
  const auto firstCall = [this] {
    battleState().Frame = 0;
    int calls = 0;
    battleUnits().addSoldier = [&](const std::string&, vec3, Camp, bool) { return ++calls, Ref<Fighter>(); };
    const Ref<Fighter> barracks = building("TID_BUILDING_BARRACK", 1, {8, 8});
    for (; calls == 0 && battleState().Frame < 1000; ++battleState().Frame) steps(1);
    battleUnits() = {};
    scene.RemoveUnit(barracks);
    destroyNow(Handle(barracks->object()));
    return battleState().Frame;
  };
  const int32_t first = firstCall();
  EXPECT_LT(first, 1000);
  EXPECT_EQ(firstCall(), first);
}

TEST_F(SoldiersTest, UnitWithoutBehaviourTreeStillDies) {
  const Ref<Fighter> fighter = soldier("Uni_shibing1", Camp::Self, {6, 6});
  destroyNow(Handle(fighter->component<FighterAI>()));
  fighter->Kill();
  steps(30);
  EXPECT_TRUE(fighter->IsDieing());
  steps(4 * BattleState::kStepsASecond);
  EXPECT_FALSE(fighter->object().active());
}

// The first wave starts after 10 s, with one soldier per second. The next wave starts 20 s after the last soldier of
// the first wave. At most 5 soldiers are alive at the same time.
TEST_F(SoldiersTest, SoldiersAreSummonedInWaves) {
  const Ref<Fighter> camp = building(BuildTID::OilWell, 1, {10, 10});
  const Ref<SummonSkill> waves = addSummonSkill(*camp);
  std::vector<int> seconds;
  for (int second = 1; second <= 50; ++second) {
    const int32_t before = waves->m_summon_count;
    steps(BattleState::kStepsASecond);
    if (waves->m_summon_count > before) seconds.push_back(second);
  }
  EXPECT_THAT(seconds, testing::ElementsAre(11, 12, 13, 33, 34));
  battleUnits().DefHeroAndSoldier.clear();
  for (const Ref<Fighter>& soldier : BattleUnits::List(battleUnits().AllEnemys))
    if (soldier != camp) soldier->Kill();
  steps(30 * BattleState::kStepsASecond);
  EXPECT_GT(waves->m_summon_count, 0);  // new soldiers have replaced the dead ones
}

TEST_F(SoldiersTest, SummonedSoldierFacesLikeItsSummonerAtOnce) {
  const Ref<Fighter> leader = still(hero("Her_tiechui", Camp::Self, {10, 10}));
  const Ref<SummonSkill> waves = addSummonSkill(*leader);
  leader->transform().setLocalAngles({0, 180, 0});
  for (int i = 0; i < 1000 && waves->m_summon_count == 0; ++i) steps(1);
  const Ref<Fighter> soldier = battleUnits().Players.back();
  ASSERT_NE(soldier, leader);
  steps(1);
  const Ref<UnitVisual> body = soldier->component<UnitVisual>();
  body->show(0);
  EXPECT_GT(glm::dot(body->model->transform.forward(), leader->transform().forward()), 0.9f);
}

TEST_F(SoldiersTest, SoldiersOfAWaveFollowTheFirstSoldier) {
  const Ref<Fighter> camp = building(BuildTID::OilWell, 1, {10, 10});
  addSummonSkill(*camp);
  steps(14 * BattleState::kStepsASecond);
  const BattleUnits::List wave = battleUnits().DefHeroAndSoldier;
  ASSERT_EQ(wave.size(), 3u);
  const Ref<Fighter> raider = still(soldier("Uni_daodun1", Camp::Self, {26, 26}));
  for (const Ref<Fighter>& each : wave) each->targets->searchingRadius = 64;
  float farthest = 0;
  for (int second = 0; second < 30 && wave[0]->targets->distanceTo(*raider) > 6; ++second) {
    steps(BattleState::kStepsASecond);
    if (second > 3) farthest = std::max(farthest, wave[0]->targets->distanceTo(*wave[2]));
  }
  EXPECT_LT(farthest, 4.5f);
  steps(10 * BattleState::kStepsASecond);
  for (const Ref<Fighter>& each : wave) EXPECT_EQ(each->Target, raider);
}

TEST_F(SoldiersTest, DefendersIgnoreEnemiesOutsideOfTheirSearchRange) {
  const Ref<Fighter> near = soldier("Uni_daodun1", Camp::Enemy, {20, 10}),
                     far = soldier("Uni_daodun1", Camp::Enemy, {29, 10}),
                     raider = still(soldier("Uni_daodun1", Camp::Self, {5, 10}));
  steps(BattleState::kStepsASecond);
  EXPECT_EQ(near->Target, raider);
  EXPECT_FALSE(far->Target);
}

// Healing towers need a wounded defender as their target. All other defence buildings need an attacker.
TEST_F(SoldiersTest, EveryDefenceBuildingAffectsUnitsInRange) {
  std::set<std::string> kinds;
  for (const buildingsTableItem& row : ExcelData::GetbuildingsDic())
    if (!row.AttackSkill.empty()) kinds.insert(std::string(row.TID));
  EXPECT_GE(kinds.size(), 9u);
  for (const std::string& kind : kinds) {
    const Ref<Fighter> tower = building(kind, 1, {10, 10});
    const Ref<Fighter> near =
        still(soldier("Uni_shibing1", tower->targets->isHealer ? Camp::Enemy : Camp::Self, {15, 11}));
    const float before = near->HP();
    for (int i = 0; i < 60 && near->HP() == before; ++i) steps(10);
    EXPECT_EQ(near->HP() > before, tower->targets->isHealer) << kind;
    EXPECT_NE(near->HP(), before) << kind;
    for (const Ref<Fighter>& each : {near, tower}) {
      each->Kill();
      steps(8 * BattleState::kStepsASecond);
    }
  }
}

// The heroes cast their skills automatically.
TEST_F(SoldiersTest, EveryHeroAttacksAndCasts) {
  struct Listener : FighterPart {
    int blows = 0, skills = 0;
    void OnAttackEnter() override { ++blows; }
    void OnSkillEnter() override { ++skills; }
  };
  static const MemberTable<Listener, FighterPart> kListener = {};
  for (const heroTableItem& row : ExcelData::GetheroDic()) {
    const std::string name(row.ListID);
    const Ref<Fighter> hut = last(building(BuildTID::OilWell, 1, {10, 10})),
                       guard = still(soldier("Uni_shibing1", Camp::Enemy, {14, 13})),
                       fighter = last(hero(name, Camp::Self, {16, 11}));
    fighter->ActiveATKAbility->IsAutoCast = true;
    const Ref<Listener> listener = fighter->object().add<Listener>();
    for (int i = 0; i < 60 && (listener->blows == 0 || listener->skills == 0); ++i) steps(30);
    EXPECT_GT(listener->blows, 0) << name;
    EXPECT_GT(listener->skills, 0) << name;
    for (const Ref<Fighter>& each : {hut, guard, fighter}) each->Kill();
    steps(8 * BattleState::kStepsASecond);
  }
}

TEST_F(SoldiersTest, GunPointsAtTheTargetThatItHits) {
  const Ref<Fighter> cannon = building("TID_BUILDING_PAOTA", 1, {10, 10});
  const Ref<PaoTaAutoRotate> gun = cannon->component<PaoTaAutoRotate>();
  for (const vec2 place : {vec2(6, 12), vec2(14, 8)}) {
    const Ref<Fighter> raider = still(soldier("Uni_shibing1", Camp::Self, place));
    const float before = raider->HP();
    for (int i = 0; i < 30 && raider->HP() >= before; ++i) steps(10);
    EXPECT_LT(raider->HP(), before);
    gun->show(1);
    EXPECT_NEAR(
        std::remainder(
            gun->RotatePaoTa->transform.localAngles().y - gun->AngleTo(raider->transform().position(), 0).turn, 360.0f),
        0, 5);
    raider->Kill();
    steps(60);
  }
}

// Towers notice enemies at a greater distance than they can shoot.
TEST_F(SoldiersTest, GunShootsAnEnemyInRangeWhileAnotherOneIsFartherAway) {
  building("TID_BUILDING_PAOTA", 1, {10, 10});
  still(soldier("Uni_shibing1", Camp::Self, {10, 24}));
  steps(60);
  const Ref<Fighter> raider = still(soldier("Uni_shibing1", Camp::Self, {14, 8}));
  const float before = raider->HP();
  steps(150);
  EXPECT_LT(raider->HP(), before);
}

TEST_F(SoldiersTest, GunLooksAroundWhileNoEnemyIsNear) {
  const Ref<Fighter> cannon = building("TID_BUILDING_PAOTA", 1, {10, 10});
  const Ref<PaoTaAutoRotate> gun = cannon->component<PaoTaAutoRotate>();
  std::set<float> directions;
  for (int i = 0; i < 40; ++i) {
    steps(30);
    gun->show(1);
    directions.insert(gun->RotatePaoTa->transform.localAngles().y);
  }
  EXPECT_GT(directions.size(), 3u);
  EXPECT_TRUE(cannon->combat->IsPaoTaTurning());
}

TEST_F(SoldiersTest, GunBarrelTiltsWithinItsLimits) {
  using enum PaoTaAutoRotate::RotateType;
  const Ref<Object> tower = makeObject("Tower");
  const Ref<PaoTaAutoRotate> gun = tower->add<PaoTaAutoRotate>();
  gun->RotatePaoTa = makeObject("Gun", tower);
  gun->Barrel = makeObject("Barrel", gun->RotatePaoTa);
  gun->Barrel->transform.setLocalPosition({0, 1, 0});
  gun->upRoate = -10;
  gun->downRoate = 30;
  struct Case {
    PaoTaAutoRotate::RotateType kind;
    vec3 target;
    float distance, tilt;  // distance: 0 at the minimum range, 1 at the maximum; tilt: degrees
  };
  for (const auto& [kind, target, distance, tilt] : {Case{horizon, {5, 1, 0}, 1, 0}, {horizon, {0, 0, 2}, 0, 26.57f},
           {horizon, {0.5f, 0, 0}, 0, 30}, {horizon, {0, 9, 2}, 0, -10}, {parabola, {1, 0, 0}, 0, 0},
           {parabola, {3, 0, 0}, 0.5f, 15}, {parabola, {9, 0, 0}, 1.5f, 30}, {none, {0, 0, 2}, 1, 0}}) {
    gun->rotateType = kind;
    EXPECT_NEAR(gun->AngleTo(target, distance).tilt, tilt, 0.01f) << target.x << ' ' << target.y;
  }
}

TEST_F(SoldiersTest, GunDoesntShootIfItsTargetIsLostWhileItTurns) {
  const Ref<Fighter> cannon = building("TID_BUILDING_PAOTA", 1, {10, 10}),
                     raider = still(soldier("Uni_shibing1", Camp::Self, {6, 12}));
  for (int i = 0; i < 60 && !cannon->combat->IsPaoTaTurning(); ++i) steps(1);
  ASSERT_TRUE(cannon->combat->IsPaoTaTurning());
  raider->states->isStealth = true;
  cannon->targets->Forget(*raider);
  steps(15);
  EXPECT_EQ(cannon->combat->attackTime, 0);
}

TEST_F(SoldiersTest, TurningDoesntDelayTheShotsOfAFastGun) {
  constexpr int kSeconds = 12;
  const Ref<Fighter> cannon = building("TID_BUILDING_SUSHEZHONGPAO", 1, {10, 10});
  last(still(soldier("Uni_shibing1", Camp::Self, {13, 12})));
  int shots = 0;
  float wait = 0;
  for (int i = 0; i < kSeconds * BattleState::kStepsASecond; ++i) {
    steps(1);
    shots += cannon->combat->attackTime > wait;
    wait = cannon->combat->attackTime;
  }
  EXPECT_GT(static_cast<float>(shots), 0.8f * kSeconds / cannon->combat->attackInterval);
}

}  // namespace
}  // namespace Ostra::GameBattle
