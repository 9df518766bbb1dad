#include "EffectTest.h"
#include "abilities/AbilityManager.h"
#include "abilities/AbilityManagerHelper.h"
#include "abilities/IUnitScene.h"
#include "core/KvEventManager.h"

namespace Ostra::GameLib::KvUnit {
namespace {

using testing::ElementsAre;

class AbilityTest : public EffectTest {
protected:
  void SetUp() override {
    for (const char* event : {"SkillEnter", "SkillOver"})
      hero->AddUnitEvent(event, [this, event](Unit&, const ValueList&) { told.emplace_back(event); });
  }
  std::vector<std::string> told;
};

TEST_F(AbilityTest, AbilityIsReadyAfterItsCooldown) {
  const auto cast = skill(hero, "(EffectDamage {:AttackValue 10.0})");
  cast->CoolDownTime(10);
  hero->SetProperty("CDTimeBonus", 2.0f);
  hero->SetProperty("CDTimeImprove", 0.25f);
  EXPECT_EQ(cast->CoolDownTime(), 6);
  steps(182);
  EXPECT_TRUE(cast->IsCD());
  cast->ModifyCDPersents(0.5f);
  EXPECT_FALSE(cast->IsCD());
  steps(92);
  EXPECT_TRUE(cast->IsCD());
  hero->Target = enemy;
  hero->RunAbility(*cast);
  EXPECT_FALSE(cast->IsCD());
  cast->PauseCDTime(true);
  steps(300);
  EXPECT_FALSE(cast->IsCD());
}

TEST_F(AbilityTest, HigherPriorityInterruptsAnAbility) {
  const char* const kSlow = "(EffectSeq [(EffectWait {:Time 1.0}) (EffectDamage {:AttackValue 10.0})])";
  const auto blow = skill(hero, kSlow), roar = skill(hero, kSlow);
  roar->Widget = 2;
  hero->Target = enemy;
  hero->RunAbility(*blow);
  steps(5);
  hero->RunAbility(*roar);
  EXPECT_FALSE(blow->IsRuning());
  hero->RunAbility(*blow);
  EXPECT_FALSE(blow->IsRuning()) << "the other skill has a higher priority";
  steps(40);
  EXPECT_EQ(enemy->HP(), 90) << "an interrupted attack causes no damage";
  EXPECT_THAT(told, ElementsAre("SkillEnter", "SkillEnter", "SkillOver"));
}

TEST_F(AbilityTest, CastWithoutAnEffectEndsAtOnce) {
  const auto empty = std::make_shared<AbilEffectInstant>();
  empty->Init(hero->UnitContext(), *hero);
  hero->AddAbility(empty);
  hero->RunAbility(*empty);
  EXPECT_FALSE(empty->IsRuning());
}

TEST_F(AbilityTest, CastsOfOneAbilityCanOverlap) {
  const auto cast = skill(hero,
      "(EffectSeq [(EffectCreatePeriodic {:PeriodicCD 0.2 :PeriodCount 3 :PeriodicEffect (EffectDamage {:AttackValue "
      "1.0})})])");
  hero->Target = enemy;
  for (int i = 0; i < 2; ++i) {
    cast->Run(0, nullptr);
    steps(3);
  }
  steps(40);
  EXPECT_EQ(enemy->HP(), 94);
}

// --- Aiming.

class Selector : public IAreaSelector {
public:
  void ShowSelectArea(Ability& ability) override { shown = &ability; }
  bool CheckSelectAreaOver(bool) override {
    shown->SelectArea->Position = {3, 0, 3};
    SelectEnd(shown->RangeArea, shown->SelectArea);
    return true;
  }
  void StopSelect() override { shown = nullptr; }
  Ability* shown = nullptr;
};

TEST_F(AbilityTest, PlayerAimsAfterThePreparation) {
  const auto rain = skill(hero,
      R"((EffectSeq [(EffectSearchUnit {:Camp "Enemy" :Area '(CircleArea 2.0 SelectArea.Position) :Effect (EffectDamage {:AttackValue 10.0})})]))");
  rain->SelectArea = std::make_shared<CircleArea>(2.0f);
  rain->PreSkillTime = 0.5f;
  vec3 aimed{0};
  const auto hear = [&](const ValueList& args) { aimed = args[0].as<vec3>(); };
  KvEventManager::Inst().AddEventHandler("BattleScene.HeroSelectEnd", hear);
  Selector selector;
  hero->RunAbility(*rain, 1, &selector);
  steps(14);
  EXPECT_FALSE(selector.shown);
  steps(3);
  ASSERT_EQ(selector.shown, rain.get());
  steps(60);
  EXPECT_TRUE(told.empty()) << "the effect must wait for the player";
  enemy->transform().setPosition({4, 0, 4});
  rain->CheckSelectArea();
  EXPECT_EQ(aimed, vec3(3, 0, 3));
  steps(3);
  EXPECT_EQ(enemy->HP(), 90);

  hero->RunAbility(*rain, 1, &selector);  // this time, the cast is cancelled while the player is aiming
  steps(17);
  hero->StopAllAbility();
  EXPECT_FALSE(selector.shown);
  steps(30);
  EXPECT_EQ(enemy->HP(), 90);
}

TEST_F(AbilityTest, AutoCastAimsAtTheUnitsTarget) {
  struct Case {
    std::shared_ptr<Area> area;
    float distance;
    bool isCast;
  };
  const Case cases[] = {{std::make_shared<CircleArea>(1.0f), 5, true}, {std::make_shared<CircleArea>(1.0f), 9, false},
      {std::make_shared<LineArea>(1.0f, 4.0f), 3, true}, {std::make_shared<LineArea>(1.0f, 4.0f), 5, false},
      {std::make_shared<FanShapedArea>(4.0f, 60.0f), 3, true}, {std::make_shared<RingArea>(9.0f, 1.0f), 3, false},
      {std::make_shared<SingleUnitArea>(4.0f), 3, true}, {nullptr, 5, true}};
  hero->Target = enemy;
  for (const Case& each : cases) {
    const auto cast = skill(hero, "(EffectDamage {:AttackValue 1.0})");
    cast->IsAutoCast = true;
    cast->RangeArea = std::make_shared<CircleArea>(6.0f);
    cast->SelectArea = each.area;
    enemy->transform().setPosition({each.distance, 0, 0});
    EXPECT_EQ(cast->IsCanAutoRun(), each.isCast)
        << (each.area ? static_cast<int>(each.area->AreaType) : -1) << ' ' << each.distance;
  }
}

// The hero fights another hero, but its skill only hits buildings, and the next building is out of range.
TEST_F(AbilityTest, AutoCastIgnoresTargetsOutOfRange) {
  hero->Target = enemy;
  const Ref<Fighter> hall = stand(Camp::Enemy, 30);
  hall->ObjType = ObjType::Building;
  const auto hammer = skill(hero, "(EffectDamage {:AttackValue 1.0})");
  hammer->IsAutoCast = true;
  hammer->AbilityUnitType = "Building";
  hammer->RangeArea = std::make_shared<CircleArea>(2.5f);
  hammer->SelectArea = std::make_shared<SingleUnitArea>();
  EXPECT_FALSE(hammer->IsCanAutoRun());
  hall->transform().setPosition({0, 0, 2});
  EXPECT_TRUE(hammer->IsCanAutoRun());
}

// A cast can be reported as finished while its effect is still running.
TEST_F(AbilityTest, LateEffectDoesntEndTheNextCast) {
  const auto cast = skill(hero, "(EffectSeq [(EffectWait {:Time 0.5}) (EffectDamage {:AttackValue 10.0})])");
  cast->SelectArea = std::make_shared<CircleArea>(2.0f);
  cast->PreSkillTime = 0.5f;
  cast->IsAutoCast = true;
  hero->Target = enemy;
  cast->Run(0, nullptr);
  steps(10);
  cast->IsRuning(false);
  cast->Run(1, nullptr);
  steps(60);
  EXPECT_EQ(enemy->HP(), 80);
}

// In a replay, the record says where the skill is aimed. The area must be as large as in the battle.
TEST_F(AbilityTest, ReplayedCastUsesTheRecordedAim) {
  const char* const kRain =
      R"((EffectSeq [(EffectSearchUnit {:Camp "Enemy" :Area SelectArea :Effect (EffectModificationUnit {:Type "DstUnit" :Modification {:Crit 5}})})]))";
  const auto rain = skill(hero, kRain);
  rain->SelectArea = std::make_shared<CircleArea>(2.0f);
  battleState().isReplay = true;
  hero->RunAbility(*rain, -1);
  steps(3);
  EXPECT_TRUE(told.empty());
  enemy->transform().setPosition({4, 0, 4});
  SkillRecord record;
  record.pos = {3, 0, 3};
  record.optType = static_cast<int32_t>(AreaType::Cirlcle);
  rain->AreaSelectEnd(record);
  steps(3);
  EXPECT_EQ(enemy->GetProperty_float("Crit"), 5);
}

// --- Definitions in tables and scripts.

TEST_F(AbilityTest, TableRowsDefineHowASkillIsAimed) {
  loadTable("SkillBasic",
      "ListID SelectRange EffectRangeType EffectRange1 EffectRange2\n"
      "Anywhere 0 1 2.5 0\nWithin 6 1 2.5 0\nLine 8 2 6 1\nFan 5 3 4 90\nOne 0 4 0 0\nOneWithin 3 4 0 0\n"
      "None 6 0 0 0\nTwice -3 1 2 0\n");
  loadTable("Spell", "ListID SkillName\nRain Anywhere\nStorm Twice\n");
  hero->SetProperty("AttackDistance", 3.0f);
  const auto of = [&](const char* row) { return AbilityManagerHelper::CreateBySkillBase(row, *hero); };
  for (const auto& [row, type] :
      {std::pair{"Anywhere", AreaSelectType::NoRangeCircle}, {"Within", AreaSelectType::InRangeCircle},
          {"Line", AreaSelectType::Line}, {"Fan", AreaSelectType::Fan}, {"One", AreaSelectType::NoRangeUnit},
          {"OneWithin", AreaSelectType::InRangeUnit}, {"None", AreaSelectType::None}})
    EXPECT_EQ(of(row)->SelectType, type) << row;
  EXPECT_FALSE(of("Anywhere")->RangeArea);
  EXPECT_EQ(static_cast<CircleArea&>(*of("Within")->RangeArea).Radius, 6);
  EXPECT_EQ(static_cast<LineArea&>(*of("Line")->SelectArea).LineHeight, 6);
  EXPECT_FLOAT_EQ(static_cast<SingleUnitArea&>(*of("One")->SelectArea).Range, 3.4f);
  EXPECT_FALSE(of("Nothing"));

  const auto tactic = [&](const char* row) {
    return AbilityManagerHelper::CreateBySpellBase(*ExcelData::GetSpellTableItem(row), *hero);
  };
  EXPECT_FALSE(tactic("Rain")->SelectArea);
  EXPECT_EQ(tactic("Storm")->FirstSelectType, SelectPointType::SecondAera);
  EXPECT_EQ(tactic("Storm")->FirstSelectRange, 15);
}

TEST_F(AbilityTest, ScriptsCanDefineAbilities) {
  AbilityManager::AbilityTable->AppendFromRoot(KvLisp::RT::LoadASTTreeFromTxt("Abilities", R"((Abilities
    "Kick" (AbilEffectInstant {:CoolDownTime 5.0 :Widget 3 :Effect (EffectDamage {:AttackValue 10.0})})))")
          .root(0));
  const auto kick = AbilityManager::Create("Kick", *hero);
  hero->AddAbility(kick);
  hero->Target = enemy;
  EXPECT_EQ(hero->GetAbility("Kick"), kick);
  kick->Run(0, nullptr);
  EXPECT_EQ(enemy->HP(), 90);
  EXPECT_EQ(kick->CoolDownTime(), 5);
}

}  // namespace
}  // namespace Ostra::GameLib::KvUnit
