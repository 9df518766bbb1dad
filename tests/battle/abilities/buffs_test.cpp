#include "EffectTest.h"
#include "core/KvEventManager.h"

namespace Ostra::GameLib::KvUnit {
namespace {

using BuffTest = EffectTest;

TEST_F(BuffTest, BuffActsPeriodicallyAndEndsOnce) {
  hero->AddBehavior(buff(R"({:Duration 1.0 :PeriodicCD 0.3 :PeriodCount 3
      :InitEffect (EffectModificationUnit {:Modification {:Crit 1}})
      :PeriodicEffect (EffectDamage {:Type "SrcUnit" :AttackValue 10.0})
      :FinalEffect (EffectModificationUnit {:Modification {:Tenacity (+ Unit.Tenacity 1.0)}})})",
                        *hero),
      enemy);
  EXPECT_EQ(hero->GetProperty_float("Crit"), 1);
  steps(10);
  EXPECT_EQ(hero->HP(), 90);
  steps(21);  // the third damage comes in the same step as the end of the buff
  EXPECT_EQ(hero->HP(), 70);
  EXPECT_EQ(hero->GetProperty_float("Tenacity"), 1);
  EXPECT_TRUE(hero->Behaviors().empty());
}

TEST_F(BuffTest, OnlyTheLastBuffChangesAStat) {
  hero->SetProperty("Defence", 100.0f);
  hero->AddBehavior(buff("{:Modification {:Defence 10.0}}", *hero, "First"), hero);
  EXPECT_EQ(hero->GetProperty_float("Defence"), 110);
  hero->AddBehavior(buff("{:Modification {:Defence '(* Unit.Src.Defence -0.5)}}", *hero, "Second"), hero);
  EXPECT_EQ(hero->GetProperty_float("Defence"), 50);
  hero->SetProperty("Defence", 60.0f);
  EXPECT_EQ(hero->GetProperty_float("Defence"), 30) << "the buff is computed from the current value";
  EXPECT_EQ(hero->GetSrcProperty_float("Defence"), 60);
  hero->AddBehavior(buff("{:Modification {:Defence '(+ Unit.Defence 1.0)}}", *hero, "Itself"), hero);
  EXPECT_EQ(hero->GetProperty_float("Defence"), 60 + 31)
      << "the buff must not include itself: without it, the value is 30";
}

// The replace type of a buff decides what a new buff does to it. In all these cases, the new buff is added, too.
TEST_F(BuffTest, NewBuffReplacesRenewsOrProlongsAnother) {
  struct Case {
    int type;
    const char *held, *coming;
    std::vector<std::pair<std::string, float>> left;  // the unit's buffs afterwards, with the seconds until they end
  };
  const Case cases[] = {
      {0, "A", "A", {{"A", 3}, {"A", 5}}},
      {1, "A", "A", {{"A", 5}}},
      {1, "A", "B", {{"A", 3}, {"B", 5}}},
      {2, "A", "B", {{"A", 5}, {"B", 5}}},
      {3, "A", "B", {{"A", 6}, {"B", 8}}},
      {4, "A", "B", {{"B", 5}}},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(fmt::format("{} {} {}", each.type, each.held, each.coming));
    const auto options = fmt::format("{{:Duration 5.0 :ReplaceType {} :BuffFlagType \"Family\"}}", each.type);
    const Ref<Fighter> fighter = stand(Camp::Self, 0);
    fighter->AddBehavior(buff(options, *fighter, fmt::format("{}{}", each.held, each.type)), fighter);
    steps(60);
    fighter->AddBehavior(buff(options, *fighter, fmt::format("{}{}", each.coming, each.type)), fighter);
    ASSERT_EQ(fighter->Behaviors().size(), each.left.size());
    for (size_t i = 0; i < each.left.size(); ++i) {
      EXPECT_EQ(fighter->Behaviors()[i]->Name, fmt::format("{}{}", each.left[i].first, each.type));
      EXPECT_NEAR(fighter->Behaviors()[i]->Duration - fighter->Behaviors()[i]->addDuration, each.left[i].second, 0.01f);
    }
  }
}

TEST_F(BuffTest, ImmuneUnitIgnoresABuff) {
  enemy->SetProperty("ImmuneStun", 1.0f);
  for (const Ref<Fighter>& fighter : {hero, enemy})
    fighter->AddBehavior(buff(R"({:BuffFlagType "Stun" :Flags [["Stun"]]})", *fighter), fighter);
  EXPECT_TRUE(hero->GetFlag(UnitFlag::Stun));
  EXPECT_FALSE(enemy->GetFlag(UnitFlag::Stun));
  enemy->AddBehavior(nullptr, hero);  // BehaviorManager::Create returns null for a buff that doesn't exist
  steps(1);
}

TEST_F(BuffTest, VisualEffectOfABuffDisappearsWithTheBuff) {
  hero->AddBehavior(buff(R"({:Duration 0.5 :BuffEffctName "Shield"})", *hero), hero);
  const Ref<Object> shield = hero->object().child("Shield");
  ASSERT_TRUE(shield);
  steps(16);
  EXPECT_FALSE(shield);
}

TEST_F(BuffTest, BuffMistakesAreLoggedWithTheirPosition) {
  buff("{:Duration 5 :Flags [[\"Stunn\"]]\n :Colour \"red\" :PeriodicEffect (EffectWait {:Time 1.0})}", *hero);
  EXPECT_TRUE(
      log.take("File:Test Line:1 :Col44 :Offset43: BehaviorBuff :Duration needs a number with a point, such as 1.0, "
               "not int(5)"));
  EXPECT_TRUE(log.take("unknown flag Stunn"));
  EXPECT_TRUE(log.take("File:Test Line:2 :Col2 :Offset75: BehaviorBuff has no option :Colour"));
  EXPECT_TRUE(log.take("EffectWait Buff takes time"));
  for (const char* const incomplete :
      {"(def-trigger {:effect (EffectSeq [])})", "(def-trigger {:event [(PeriodicEvent 1.0)]})"})
    EXPECT_THROW(buff(fmt::format("{{:Trigger {}}}", incomplete), *hero, incomplete), Error);
}

// --- Triggers.

TEST_F(BuffTest, TriggerRunsOnItsEventIfItsConditionsHold) {
  hero->AddBehavior(buff(R"({:Trigger (def-trigger {:trigger-cd 2.0
      :event [(SelfUnitEvent "BeDamage" 3 0)] :condition [(Validator-HPRate < 0.75)]
      :effect (EffectSeq [(EffectDamage {:AttackValue 5.0})])})})",
                        *hero),
      hero);
  hero->Target = enemy;
  const auto strike = [&](int32_t distance) {
    enemy->Target = hero;
    skill(enemy, fmt::format("(EffectDamage {{:DistanceType {} :Camp \"Enemy\" :AttackValue 20.0}})", distance))
        ->Run(0, nullptr);
    steps(3);
  };
  strike(0);
  EXPECT_EQ(enemy->HP(), 100) << "the hero's health is still above the limit";
  strike(1);
  EXPECT_EQ(enemy->HP(), 95);
  strike(1);
  EXPECT_EQ(enemy->HP(), 95) << "the trigger is still in its cooldown";
  steps(84);
  strike(2);
  EXPECT_EQ(enemy->HP(), 95) << "healing isn't damage";
  strike(0);
  EXPECT_EQ(enemy->HP(), 90);
}

// The trigger must run in the same step of the battle and of its replay.
TEST_F(BuffTest, TriggerRunsOneStepAfterItsEvent) {
  hero->AddBehavior(buff(R"({:Trigger (def-trigger {:trigger-cd 2.0 :event [(SelfUnitEvent "BeDamage" 3 0)]
      :effect (EffectSeq [(EffectDamage {:AttackValue 5.0})])})})",
                        *hero),
      hero);
  hero->Target = enemy;
  const auto strike = [&] { hero->CallEvent("BeDamage", {0, false}); };
  bool isStruckFirst = true;
  const Subscription early = GameBattle::battleUnits().onStep.add([&] {
    if (std::exchange(isStruckFirst, false)) strike();
  });
  steps(1);
  EXPECT_EQ(enemy->HP(), 100);
  steps(89);
  EXPECT_EQ(enemy->HP(), 95);
  strike();
  steps(1);
  EXPECT_EQ(enemy->HP(), 95) << "the trigger must run in the next step";
  strike();
  steps(3);
  EXPECT_EQ(enemy->HP(), 90);
}

TEST_F(BuffTest, TriggersReactToSkillsDeathsAndTime) {
  int triggers = 0;
  const auto trigger = [&](const std::string& event) {
    const Ref<Fighter> fighter = stand(Camp::Self, 0);
    fighter->AddBehavior(buff(fmt::format(R"({{:Trigger (def-trigger {{:event [{}]
      :effect (EffectSeq [(EffectModificationUnit {{:Modification {{:Crit (+ Unit.Crit 1.0)}}}})])}})}})",
                                  event),
                             *fighter, fmt::format("Buff{}", ++triggers)),
        fighter);
    return fighter;
  };
  const auto count = [&](const Ref<Fighter>& fighter) { return steps(2), fighter->GetProperty_float("Crit"); };

  const Ref<Fighter> caster = trigger(R"((SelfUnitEvent "SkillOver" 2 0))");
  const auto cast = skill(caster, "(EffectDamage {:Type \"SrcUnit\" :AttackValue 1.0})");
  cast->Run(0, nullptr);
  EXPECT_EQ(count(caster), 0);
  cast->AbilityType = 2;
  cast->Run(0, nullptr);
  EXPECT_EQ(count(caster), 1);

  const Ref<Fighter> avenger = trigger("(SceneUnitEvent 0 1 1)");
  KvEventManager::Inst().CallEvent("Scene.UnitEvent", {"Die", Handle(enemy)});
  EXPECT_EQ(count(avenger), 0) << "the trigger reacts only to its own side";
  KvEventManager::Inst().CallEvent("Scene.UnitEvent", {"Die", Handle(caster)});
  EXPECT_EQ(count(avenger), 1);

  const Ref<Fighter> clock = trigger("(PeriodicEvent 1.5)");
  steps(100);
  EXPECT_EQ(count(clock), 2);

  buff(R"({:Trigger (def-trigger {:event [(SelfUnitEvent "OnDieOver" 0 0)] :effect (EffectSeq [])})})", *hero, "Never");
  EXPECT_TRUE(log.take("SelfUnitEvent: unknown event OnDieOver"));
}

// After its buff has ended, a trigger still checks its conditions, because conditions can use recorded random numbers.
// A replay must use the same numbers.
TEST_F(BuffTest, TriggerOfAnEndedBuffStillChecksItsConditions) {
  Recorder::Instance().isOnField = [](int64_t) { return true; };
  battleState().isRecorded = true;
  hero->AddBehavior(buff(R"({:Duration 0.1 :Trigger (def-trigger {:event [(SelfUnitEvent "OnDie" 0 0)]
      :condition [(Validator-Random 1.0) (Validator-HP > 999.0) (Validator-Random 1.0)]
      :effect (EffectSeq [(EffectDamage {:Type "SrcUnit" :AttackValue 5.0})])})})",
                        *hero),
      hero);
  steps(5);
  hero->isDie = true;
  hero->CallEvent("OnDie");
  hero->isDie = false;
  steps(5);
  EXPECT_EQ(hero->HP(), 100);
  EXPECT_EQ(Recorder::Instance().castle.random.at(hero->GetRecordId())->useCnt, 2u);
}

TEST_F(BuffTest, ConditionsCompareHealth) {
  UnitHelper::addValidators(KvLisp::RT::LoadASTTreeFromTxt("Validator", R"((Validators
    "above half" (Validator-HPRate > 0.5) "half" (Validator-HPRate >= 0.5) "below 50" (Validator-HP < 50.0)
    "never" (Validator-Random 0.0) "always" (Validator-Random 1.0)))"));
  hero->SetProperty("HP", 50.0f);
  for (const auto& [name, holds] :
      {std::pair{"above half", false}, {"half", true}, {"below 50", false}, {"never", false}, {"always", true}}) {
    const auto condition = ValidatorManager::Create(name, hero.get(), nullptr);
    condition->Unit = hero;
    EXPECT_EQ(condition->Validate(), holds) << name;
  }
  EXPECT_THROW(ValidatorManager::Create("unheard of", hero.get(), nullptr), Error);
}

}  // namespace
}  // namespace Ostra::GameLib::KvUnit
