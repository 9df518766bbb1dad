#include "EffectTest.h"
#include "abilities/BattleFormulaModule.h"
#include "heroes/BattleUnitModel.h"

namespace Ostra::GameLib::KvUnit {
namespace {

class FormulaTest : public EffectTest {
protected:
  FormulaTest() {
    hero->SetProperty("SecondAttack", 100.0f);
    hero->SetProperty("SecondCityAttack", 40.0f);
    hero->SetProperty("CritRatePlus", -9.0f);  // critical hits only have their minimum chance
  }
  float damage(const BattleFormulaModule::HitOptions& hit = {}) {  // returns the damage of a hit that isn't critical
    for (;;)
      if (const auto result = BattleFormulaModule::CalcDamage(*hero, *enemy, hit); !result.isCrit) return result.damage;
  }
  static void be(Ref<Fighter> unit, BattleUnitType kind) {
    unit->SetProperty("BattleUnitType", static_cast<int32_t>(kind));
  }
};

TEST_F(FormulaTest, DamageIsTheAttackTimesItsModifiers) {
  struct Case {
    const char* property;
    bool isAttackers;
    float value, damage;
  };
  const Case cases[] = {
      {"AttackPlus", true, 0.5f, 150},
      {"DamagePlus", true, 0.2f, 120},
      {"AttackDerate", false, 0.3f, 70},
      {"DamageDerate", false, 0.9f, 20},
      {"MeleeResistance", false, 250, 75},
      {"RemoteResistance", false, 250, 100},
      {"SingleAbility", true, 300, 130},
      {"RestraintEnemy", true, 300, 100},
      {"FixedDamage", true, 30, 130},
      {"FixedResistance", false, 30, 100},
      {"AttackSpeed", true, 2, 200},
      {"DestroyPlus", true, 1, 100},
  };
  for (const Case& each : cases) {
    const Ref<Fighter> changed = each.isAttackers ? hero : enemy;
    const float before = changed->GetProperty_float(each.property);
    changed->SetProperty(each.property, each.value);
    EXPECT_NEAR(damage(), each.damage, 0.01f) << each.property;
    changed->SetProperty(each.property, before);
  }
  EXPECT_NEAR(damage({.attackPercent = 0.5f, .attackConstant = 7}), 57, 0.01f);
  EXPECT_NEAR(damage({.attackConstant = -1}), 100, 0.01f);
  hero->SetProperty("SecondAttack", 0.0f);
  EXPECT_EQ(damage(), 1);
}

TEST_F(FormulaTest, DamageDependsOnTheTypesOfBothUnits) {
  using Kind = BattleUnitType;
  for (const char* plus : {"SingleAbility", "RestraintEnemy", "Plunder", "DestroyCity"})
    hero->SetProperty(plus, 500.0f);
  enemy->SetProperty("Protect", 200.0f);
  enemy->SetProperty("Garrison", 100.0f);
  struct Case {
    Kind attacker, target;
    float damage;
  };
  const Case cases[] = {{Kind::Hero, Kind::Soldier, 150}, {Kind::Hero, Kind::Building_Function, 40},
      {Kind::Hero, Kind::Building_Defense, 60}, {Kind::Soldier, Kind::Hero, 130},
      {Kind::Soldier, Kind::Building_Function, 32}, {Kind::Soldier, Kind::Building_Obstacles, 40},
      {Kind::Building_Defense, Kind::Soldier, 140}, {Kind::Building_Defense, Kind::Building_Resource, 40}};
  for (const Case& each : cases) {
    be(hero, each.attacker);
    be(enemy, each.target);
    EXPECT_NEAR(damage(), each.damage, 0.01f)
        << static_cast<int>(each.attacker) << " against " << static_cast<int>(each.target);
  }
}

TEST_F(FormulaTest, CriticalHitsAreAsFrequentAsTheirProbability) {
  hero->SetProperty("CritRatePlus", 0.3f);
  hero->SetProperty("CritDamagePlus", 2.0f);
  int critical = 0;
  for (int i = 0; i < 10'000; ++i) {
    const auto blow = BattleFormulaModule::CalcDamage(*hero, *enemy, {});
    critical += blow.isCrit;
    ASSERT_NEAR(blow.damage, blow.isCrit ? 300 : 100, 0.01f);
  }
  EXPECT_NEAR(critical, 3000, 200);
}

TEST_F(FormulaTest, HealingUsesNoRandomNumber) {
  hero->SetProperty("TreatmentAbility", 200.0f);
  enemy->SetProperty("CurePlus", 300.0f);
  Random before = Recorder::Instance().unrecorded();
  const auto healed = BattleFormulaModule::CalcDamage(*hero, *enemy, {.distanceType = 2, .attackPercent = 0.5f});
  EXPECT_NEAR(healed.damage, -75, 0.01f);
  EXPECT_FALSE(healed.isCrit);
  EXPECT_EQ(Recorder::Instance().unrecorded().bits(), before.bits());
}

}  // namespace
}  // namespace Ostra::GameLib::KvUnit
