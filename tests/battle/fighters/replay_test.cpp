#include "SiegeTest.h"
#include "abilities/Ability.h"
#include "abilities/Behavior.h"
#include "abilities/Mover.h"
#include "abilities/UnitManager.h"
#include "fighters/FighterPart.h"
#include "fighters/FighterServices.h"
#include "fighters/FighterStatusEffects.h"
#include "fighters/SummonSkill.h"
#include "replay/PlunderRecordScene.h"
#include "town/UnitBindingPoint.h"

namespace Ostra::GameBattle {
namespace {

struct Replay : PlunderRecordScene {
  using PlunderRecordScene::onStep, PlunderRecordScene::onStepBegins;
  Replay() { listen(); }
};

struct BattleHistory {
  std::vector<std::map<int64_t, vec2>> places;  // for each step, the positions of the attacker's units by record id
  Recorder::PhaseRecords record;
  int casts = 0;
};

// A battle that runs in its own World.
struct Fight : SiegeTest {
  using Ability = GameLib::KvUnit::Ability;
  using Unit = GameLib::KvUnit::Unit;
  BattleHistory course;

  void TestBody() override {}

  void gather() {
    draw(std::vector<std::string>(30, std::string(30, '.')));
    ground().lastId = int64_t{1} << 50;  // buildings get the same ids in each battle
    building(BuildTID::OilWell, 1, {14, 8});
    building(BuildTID::GoldMine, 1, {18, 18});
    building("TID_BUILDING_JIANTA", 1, {14, 14});
    for (float y = 6; y < 22; y += 2) soldier("Uni_daodun1", Camp::Self, {3, y});
    for (const float y : {10.0f, 16.0f}) soldier("Uni_qibing1", Camp::Enemy, {22, y});
    const Ref<Fighter> fighter = hero("Her_shizhu", Camp::Self, {4, 12});
    fighter->ActiveATKAbility->IsAutoCast = true;
    fighter->AddUnitEvent("SkillEnter", [this, skill = fighter->ActiveATKAbility](Unit&, const ValueList& args) {
      course.casts += args[0].as<std::shared_ptr<Ability>>() == skill;
    });
  }

  // If `record` is null, fights a battle and records it. Otherwise replays the record.
  BattleHistory run(const Recorder::PhaseRecords* record) {
    startFighterServices();
    battleState().isRecorded = !record;
    battleState().isReplay = record;
    gather();
    Recorder& recorder = Recorder::Instance();
    recorder.cityResult.CityOverFrame = std::numeric_limits<int32_t>::max();
    if (record) recorder.castle = *record;
    Replay replay;
    const Subscription begins = battleUnits().onStep.add([&] {
      auto& places = course.places.emplace_back();
      for (const Ref<Fighter>& fighter : battleUnits().Players)
        places[fighter->GetRecordId()] = fighter->movement->place();
      if (record) replay.onStepBegins();
    });
    for (size_t step = 0; step < 900; ++step) {
      steps(1);
      if (record) replay.onStep();
    }
    EXPECT_TRUE(battleUnits().AllEnemys.empty());
    course.record = recorder.castle;
    return course;
  }
};

TEST(ReplayTest, FightersHaveTheSamePositionsInTheReplay) {
  const BattleHistory fought = Fight().run(nullptr), replayed = Fight().run(&fought.record);
  float farthest = 0;
  for (size_t step = 0; step < replayed.places.size(); ++step)
    for (const auto& [id, place] : replayed.places[step])
      if (const auto& then = fought.places[step]; then.contains(id))
        farthest = std::max(farthest, glm::distance(place, then.at(id)));
  EXPECT_GT(fought.casts, 0);
  EXPECT_EQ(replayed.casts, fought.casts);
  EXPECT_EQ(farthest, 0) << "even a small deviation can put a fighter out of a skill's range";
}

class ReplayedFighterTest : public SiegeTest {};

// The record contains the soldier and its leader, but not the bonus that the leader gives.
TEST_F(ReplayedFighterTest, LeaderBonusIsTheSameInTheReplay) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  startFighterServices();
  const Ref<Fighter> camp = building(BuildTID::OilWell, 1, {10, 10});
  camp->SetProperty("Dominate", 50.0f);
  battleState().isRecorded = true;
  const Ref<Fighter> soldier = addSummonSkill(*camp)->Summon();
  const float strength = soldier->MaxHP(), plain = soldier->battleUnitModel->MaxHP;
  EXPECT_GT(strength, plain);

  battleState().isRecorded = false;
  battleState().isReplay = true;
  Recorder::Instance().cityResult.CityOverFrame = std::numeric_limits<int32_t>::max();
  // Gives the soldier the health from the table, without the bonus of its leader.
  for (const char* const figure : {"MaxHP", "HP"}) soldier->SetProperty(figure, plain);
  Replay().onStep();
  EXPECT_EQ(soldier->MaxHP(), strength);
  EXPECT_EQ(soldier->HP(), strength);
}

// A replay creates summoned soldiers after all other units have been updated. The battle must do the same. So an aura
// reaches a soldier one step after the soldier was summoned.
TEST_F(ReplayedFighterTest, AuraReachesASummonedSoldierOneStepLater) {
  using namespace GameLib::KvUnit;
  struct Aura : Mover {
    int32_t reachedIn = -1;
    void OnUpdate() override {
      const bool isReached = !UnitManager::GetSceneUnits(*SrcUnit, UnitCamp::Enemy, "Soldier", "", nullptr).empty();
      if (isReached && reachedIn < 0) reachedIn = battleState().Frame;
    }
  };
  draw(std::vector<std::string>(30, std::string(30, '.')));
  startFighterServices();
  battleState().isRecorded = true;
  addSummonSkill(*building(BuildTID::OilWell, 1, {10, 10}));
  const auto aura = std::make_shared<Aura>();
  // If the building summoned soldiers at once, this aura would already reach them in the same step.
  soldier("Uni_daodun1", Camp::Self, {28, 28})->AddMover(aura);
  steps(12 * BattleState::kStepsASecond);
  int64_t calledIn = -1;
  for (const auto& [frame, records] : Recorder::Instance().castle.records)
    for (const auto& record : records)
      if (record->action == RecordAction::EffectCreateUnit && calledIn < 0) calledIn = frame;
  EXPECT_GT(calledIn, 0);
  EXPECT_EQ(aura->reachedIn, calledIn + 1);
}

// When the taunter has died, the behaviour tree of the taunted fighter ends the taunt. Replays don't run behaviour
// trees, so the record must end the taunt.
TEST_F(ReplayedFighterTest, TauntEndsInTheReplayAsInTheBattle) {
  using namespace GameLib::KvUnit;
  draw(std::vector<std::string>(30, std::string(30, '.')));
  startFighterServices();
  const Ref<Fighter> taunter = soldier("Uni_daodun1", Camp::Enemy, {10, 12}),
                     raider = soldier("Uni_daodun1", Camp::Self, {12, 12});
  const auto taunt = [&] {
    const auto buff = std::make_shared<BehaviorBuff>();
    buff->BuffFlagType = "Ridicule";
    buff->Flags = static_cast<int32_t>(UnitFlag::Ridicule);
    raider->AddBehavior(buff, taunter);
    EXPECT_TRUE(raider->states->isRidicule);
  };
  battleState().isRecorded = true;
  taunt();
  taunter->Kill();
  raider->targets->SearchEnemy();
  EXPECT_FALSE(raider->states->isRidicule);

  battleState().isRecorded = false;
  battleState().isReplay = true;
  Recorder::Instance().cityResult.CityOverFrame = std::numeric_limits<int32_t>::max();
  taunt();
  Replay().onStep();
  EXPECT_FALSE(raider->states->isRidicule);
}

// During the battle, the behaviour tree notices some steps later that the player has stopped the cast. The replay must
// stop the cast at once.
TEST_F(ReplayedFighterTest, SkillThatThePlayerStopsAlsoStopsInTheReplay) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  startFighterServices();
  const Ref<Fighter> caster = soldier("Uni_daodun1", Camp::Self, {10, 12});
  caster->ActiveATKAbility =
      skill(caster, "(EffectSeq [(EffectWait {:Time 0.3}) (EffectModificationUnit {:Modification {:Crit 7.0}})])");
  const auto cast = [&] {
    battleState().Frame = 0;  // the replay repeats the steps of the battle
    caster->ActiveATKAbility->Exec();
    steps(2);
  };
  battleState().isRecorded = true;
  cast();
  caster->combat->CancelSkill();

  battleState().isRecorded = false;
  battleState().isReplay = true;
  Recorder::Instance().cityResult.CityOverFrame = std::numeric_limits<int32_t>::max();
  for (const bool isStopped : {true, false}) {
    cast();
    if (isStopped) Replay().onStep();
    steps(15);
    EXPECT_EQ(caster->GetProperty_float("Crit"), isStopped ? 0 : 7);
  }
}

// In a replay, a fighter can land and get its next path in the same step. The landing must not remove that path.
TEST_F(ReplayedFighterTest, KnockedBackFighterWalksOnInTheStepOfItsLanding) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  startFighterServices();
  battleState().isReplay = true;
  const Ref<Fighter> raider = soldier("Uni_daodun1", Camp::Self, {10, 12});
  raider->movement->HitBack({1, 0, 0}, 0, 0, 0, true);
  while (raider->movement->IsInAir()) {
    raider->movement->RecordMoveToPostion(GridQueries::GameToWorldCoordinate({10, 20}));
    steps(1);
  }
  EXPECT_TRUE(raider->movement->isMove);
}

// A charge checks whether its target is alive, and another fighter may kill that target in the same step. So the replay
// must apply damage at the same moment of the step as the battle.
TEST_F(ReplayedFighterTest, ReplayAppliesDamageWhenTheEffectHits) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  startFighterServices();
  const Ref<Fighter> raider = soldier("Uni_daodun1", Camp::Self, {10, 12}),
                     guard = soldier("Uni_daodun1", Camp::Enemy, {11, 12});
  const auto blow = skill(raider, "(EffectDamage {})");
  const float whole = guard->HP();
  battleState().isRecorded = true;
  raider->targets->SetTarget(guard, false);
  blow->Exec();
  const float wounded = guard->HP();
  EXPECT_LT(wounded, whole);

  battleState().isRecorded = false;
  battleState().isReplay = true;
  Recorder::Instance().cityResult.CityOverFrame = std::numeric_limits<int32_t>::max();
  Replay replay;
  for (const bool strikes : {true, false}) {
    guard->SetProperty("HP", whole);
    replay.onStep();
    EXPECT_EQ(guard->HP(), whole);
    // The recorded damage is applied when the attack hits, or at the latest at the beginning of the next step.
    if (strikes)
      blow->Exec();
    else
      battleUnits().onStep();
    EXPECT_EQ(guard->HP(), wounded);
    battleUnits().onStep();
  }
}

// Paths end before the fighters are updated. So a knockback that also recorded the end of the path would stop the
// fighter in the replay before the hit.
TEST_F(ReplayedFighterTest, KnockbackRecordsNoEndOfThePath) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  startFighterServices();
  building(BuildTID::OilWell, 1, {20, 12});
  const Ref<Fighter> raider = soldier("Uni_daodun1", Camp::Self, {5, 12});
  battleState().isRecorded = true;
  while (!raider->movement->isMove) steps(1);
  raider->movement->HitBack({0, 0, 1}, 0, 0, 0, false);
  EXPECT_FALSE(raider->movement->isMove);
  for (const auto& [frame, records] : Recorder::Instance().castle.records)
    for (const auto& record : records) EXPECT_NE(record->action, RecordAction::MoverOver);
}

// The record of a jump contains the whole jump. An end before the landing would stop the fighter in the replay.
TEST_F(ReplayedFighterTest, NewPathDuringAJumpDoesntEndTheJump) {
  std::vector<std::string> rows(24, std::string(24, '.'));
  rows[8] = std::string(24, 'H');
  draw(rows);
  startFighterServices();
  building(BuildTID::OilWell, 1, {12, 10});
  const Ref<Fighter> raider = soldier("Uni_daodun1", Camp::Self, {3, 12});
  battleState().isRecorded = true;
  for (int i = 0; i < 600 && !raider->movement->IsInAir(); ++i) steps(1);
  const int32_t begin = battleState().Frame;
  for (float z = 4; raider->movement->IsInAir(); z = 24 - z) {
    const vec2 there = GridQueries::GameToWorldCoordinate({4, z});
    raider->movement->SetTargetPos({there.x, 0, there.y});
    if (raider->movement->IsInAir()) steps(1);
  }
  EXPECT_GT(battleState().Frame, begin + 5);
  for (const auto& [frame, records] : Recorder::Instance().castle.records)
    for (const auto& record : records)
      EXPECT_FALSE(frame >= begin && frame < battleState().Frame && record->action == RecordAction::MoverOver) << frame;
}

// Otherwise a skill could hit a fighter at the edge of its area only in the battle, or only in the replay.
TEST_F(ReplayedFighterTest, SkillIsAimedAsTheRecordSays) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  startFighterServices();
  const auto volley = skill(soldier("Uni_daodun1", Camp::Self, {10, 12}), "(EffectDamage {})");
  const auto line = std::make_shared<GameLib::LineArea>(1.0f, 6.0f, vec3(0.87451f, 0, 0.48496f));
  line->Position = {1.23456f, 0, -7.65432f};
  volley->SelectArea = line;
  battleState().isRecorded = true;
  volley->AreaSelectEnd(nullptr, line);
  for (const float figure : {line->Position.x, line->Position.z, line->Dir.x, line->Dir.z})
    EXPECT_EQ(figure, asRecorded(figure));
}

// The player can stop the skill of a charging hero. The hero still moves to the end of the charge.
TEST_F(ReplayedFighterTest, FighterWalksOnlyAfterItsCharge) {
  struct Charge : GameLib::KvUnit::Mover {
    void OnUpdate() override {}
  };
  draw(std::vector<std::string>(30, std::string(30, '.')));
  startFighterServices();
  building(BuildTID::OilWell, 1, {20, 12});
  const Ref<Fighter> raider = soldier("Uni_daodun1", Camp::Self, {5, 12});
  const auto charge = std::make_shared<Charge>();
  raider->AddMover(charge);
  steps(30);
  EXPECT_FALSE(raider->movement->isMove);
  raider->RemoveMover(*charge);
  steps(30);
  EXPECT_TRUE(raider->movement->isMove);
}

// Models are displayed between the last two steps, at places that depend on the frame rate.
TEST_F(ReplayedFighterTest, BulletsStartAtTheSamePlaceAtAnyFrameRate) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  startFighterServices();
  const Ref<Fighter> archer = soldier("Uni_daodun1", Camp::Self, {5, 12});
  const Ref<Object> model = archer->component<UnitVisual>()->model;
  const Ref<UnitBindingPoint> points = model->add<UnitBindingPoint>();
  points->FirePoint = makeObject("Bow", model);
  points->FirePoint->transform.setLocalPosition({0, 1, 0});
  building(BuildTID::OilWell, 1, {20, 12});
  while (!archer->movement->isMove) steps(1);
  steps(3);
  archer->show(0.2f);
  const vec3 displayed = points->FirePoint->transform.position(), start = archer->positionOf("FirePoint");
  EXPECT_GT(glm::distance(displayed, start), 0.01f);
  archer->show(0.7f);
  EXPECT_EQ(archer->positionOf("FirePoint"), start);
  EXPECT_EQ(vec2(start.x, start.z), vec2(archer->transform().position().x, archer->transform().position().z));
}

TEST_F(ReplayedFighterTest, GunHasTheSameDirectionInTheReplay) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  startFighterServices();
  const Ref<Fighter> cannon = building("TID_BUILDING_PAOTA", 1, {10, 10}),
                     raider = soldier("Uni_daodun1", Camp::Self, {13, 6});
  const Ref<PaoTaAutoRotate> gun = cannon->component<PaoTaAutoRotate>();
  gun->Barrel = makeObject("Barrel", gun->RotatePaoTa);
  gun->Barrel->transform.setLocalPosition({0, 1.25f, 0});
  gun->rotateType = PaoTaAutoRotate::RotateType::horizon;
  gun->downRoate = 25;
  const auto pointsTo = [&] {
    steps(10);
    gun->show(1);
    return vec2(std::remainder(gun->RotatePaoTa->transform.localAngles().y, 360.0f),
        std::remainder(gun->Barrel->transform.localAngles().x, 360.0f));
  };
  battleState().isRecorded = true;
  const int32_t frame = battleState().Frame;
  raider->SetProperty("MoveSpeed", 0.0f);
  cannon->targets->SetTarget(raider, true);
  cannon->callHook(&FighterPart::OnPaoTaRotate);
  const vec2 there = pointsTo();
  EXPECT_GT(std::abs(there.x), 10);
  EXPECT_LT(there.y, -1) << "the barrel points down to the target";

  battleState().isRecorded = false;
  battleState().isReplay = true;
  gun->Aim({});
  EXPECT_NEAR(glm::length(pointsTo()), 0, 0.01f);
  battleState().Frame = frame;
  Recorder::Instance().cityResult.CityOverFrame = std::numeric_limits<int32_t>::max();
  Replay().onStep();
  EXPECT_NEAR(glm::distance(pointsTo(), there), 0, 0.1f);
}

}  // namespace
}  // namespace Ostra::GameBattle
