#include "HeroesTest.h"
#include "account/PlayerInfo.h"
#include "heroes/HeroHelper.h"
#include "heroes/HeroPropertyHelper.h"
#include "state/EquipmentModel.h"

namespace Ostra {

namespace {

// Loads rows that only these tests use, so that balancing the game doesn't change the numbers below.
void loadRows() {
  loadTable("hero",
      "ListID Quality MaxHP SecondAttack SecondCityAttack Defence Technique AttackSpeed Crit MaxHPUp SecondAttackUp "
      "SecondCityAttackUp DefenceUp TechniqueUp MaxHPUp_Advance SecondAttackUp_Advance SecondCityAttackUp_Advance "
      "DefenceUp_Advance TechniqueUp_Advance MaxHP_Tupo SecondAttack_Tupo SecondCityAttack_Tupo Defence_Tupo "
      "Technique_Tupo AdvancedEff1 TupoEff1 TupoEff2 AwakenTypeNum ExtraSkills FosterTypeNum Fate1 FateEff1 HeroType\n"
      "Her_yunque 5 820 118 60 42 70 1 20 36.9 5.31 2.7 1.89 3.15 4.92 0.708 0.36 0.252 0.42 98.4 14.2 7.2 5 8.4 "
      "Eff_star Eff_tupo1 Eff_tupo2 2 Skill_yunque_extra 2 Fate_1 Eff_fate1 1\n"
      "Her_xiaoman 5 900 100 50 40 60 1 20 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0    1  1   1");
  loadTable("hero_advance", "ListID Quality StarLv\n50 5 0\n51 5 1\n52 5 2\n11 1 1");
  loadTable("hero_fate", "ListID Condition1 ConditionType1\nFate_1 Her_xiaoman Her");
  loadTable("Effect",
      "ListID AttId1 Formula1 Value1 AttId2 Formula2 Value2 Value3 Value4 Value5\n"
      // This effect adds 100 to MaxHP, 10 to SecondAttack, 5 to SecondCityAttack, 6 to Defence and 7 to Technique.
      "Eff_star SecondAttack 2 100 - 2 10 5 6 7\n"
      "Eff_tupo1 Defence 1 6  1 0 0 0 0\n"
      "Eff_tupo2 Technique 1 12  1 0 0 0 0\n"
      "Eff_fate1 SecondAttack 2 0.08 MaxHP 2 0.08 0 0 0\n"
      "Eff_soldier MaxHP 2 0.05  1 0 0 0 0\n"
      "Eff_equ_1 SecondAttack 2 0.03  1 0 0 0 0\n"
      "Eff_equ_2 SecondAttack 2 0.06  1 0 0 0 0\n"
      "Eff_resonate_1 SecondAttack 2 0.05  1 0 0 0 0\n"
      "Eff_resonate_2 SecondAttack 2 0.1 MaxHP 2 0.1 0 0 0");
  loadTable("HeroAwaken",
      "ListID ExtraSkillsLevel MaxHPRate SecondAttackRate SecondCityAttackRate TechniqueRate DefenceRate MaxHP "
      "SecondAttack\n"
      "HeroAwaken_2_1 1 0.08 0.08 0.08 0.06 0.06 160 16");
  loadTable("SkillBasic", "ListID ImmuneStun\nSkill_yunque_extra1 0.05");
  loadTable("HeroTupo", "ListID MasteryUpRate\n51 0.05");
  loadTable(
      "FosterStair", "ListID MaxHP SecondAttack SecondCityAttack Technique Defence\nFosterStair_2_1 100 10 6 8 4");
  loadTable("FosterSlot", "ListID MaxHP Technique\nFosterSlot_2_1_1 40 0\nFosterSlot_2_1_4 0 4");
  loadTable("Mastery",
      "ListID MaxHP SecondAttack Defence\nMastery_MaxHP 18 0 0\nMastery_SecondAttack 0 2 0\nMastery_Defence 0 0 1.5");
  loadTable("MasteryGongming",
      "ListID MaxHPRate SecondAttackRate SecondCityAttackRate TechniqueRate DefenceRate MaxHP SecondAttack\n"
      "5 0.01 0.01 0.01 0.01 0.01 60 6\n10 0.02 0.02 0.02 0.02 0.02 120 12\n15 0.03 0.03 0.03 0.03 0.03 180 18");
  loadTable("unit",
      "ListID Name ClientName Level MaxHP SecondAttack SecondCityAttack Defence\nUni_daodun1 Uni_daodun Uni_daodun 1 "
      "26 1.8 1 1.6");
  loadTable("Equipment",
      "ListID SecondAttack SecondCityAttack SecondAttackLevelUP MaxHP Technique Defence ResonatGroupID Advanced1 "
      "Advanced2\n"
      "Equ_tiejian 24 10 1.44 0 0 0  Eff_equ_1 Eff_equ_2\n"
      "Equ_longyin 60 25 3.6 0 0 0 Dragon  \n"
      "Equ_chitu 0 0 0 450 0 0 Dragon  ");
  loadTable("Equipment_resonate",
      "ListID GroupID Condition1 Condition2 EquResonateStar EffectID\n"
      "Dragon_1 Dragon 1 2 0 Eff_resonate_1\nDragon_2 Dragon 1 2 3 Eff_resonate_2\nDragon_3 Dragon 1 2 5 "
      "Eff_resonate_2");
  loadTable("EnemyHero",
      "ListID Hero_ID Hero_Lv Model Manual_MaxHP MaxHP_Factor SecondAttack_Factor AssistUnit_Count AssistUnit_ID\n"
      "Enemy_1 Her_yunque 21 wolf 0 1.5 2 3 Uni_daodun1\nEnemy_2 Her_yunque 21  5000 1.5 0 9 Uni_daodun1");
}

struct ExpectedStats {
  float MaxHP, SecondAttack, SecondCityAttack, Defence, Technique, Crit;
};
struct Case {
  const char* what;
  std::function<void(HeroData& hero)> applyUpgrades;
  ExpectedStats expected;
};

void wear(HeroData& hero, int32_t slot, const std::string& kind, int32_t level, int32_t star) {
  hero.SetEquipment(slot, EquipmentModel::FromTable(kind, level, star));
}

const Case kCases[] = {
    // The last number is Crit. It is 20 + Technique / 2, here 20 + 70 / 2.
    {"level 1", [](HeroData&) {}, {820, 118, 60, 42, 70, 55}},
    {"level 21: 20 times the growth per level", [](HeroData& hero) { hero.Level = 21; },
        {1558, 224.2, 114, 79.8, 133, 86.5}},
    {"level 21 with 2 stars: more growth per level, and the effect of the first star",
        [](HeroData& hero) {
          hero.Level = 21;
          hero.Star = 2;
        },
        {1854.8, 262.52, 133.4, 95.88, 156.8, 98.4}},
    {"12 stars at level 1: no growth, and only the effects that the table has", [](HeroData& hero) { hero.Star = 12; },
        {920, 128, 65, 48, 77, 58.5}},
    {"2 breakthroughs", [](HeroData& hero) { hero.tupoCount = 2; }, {1016.8, 146.4, 74.4, 58, 98.8, 69.4}},
    {"awake: (820 + 160) * 1.08", [](HeroData& hero) { hero.AwakenCount = 1; },
        {1058.4, 144.72, 64.8, 44.52, 74.2, 57.1}},
    {"a sword of level 11 with 2 stars: (118 + 24 + 10 * 1.44) * 1.09",
        [](HeroData& hero) { wear(hero, 0, "Equ_tiejian", 11, 2); }, {820, 170.476, 70, 42, 70, 55}},
    {"a set, the weaker piece with 4 stars: (118 + 60) * 1.1",
        [](HeroData& hero) {
          wear(hero, 0, "Equ_longyin", 1, 5);
          wear(hero, 3, "Equ_chitu", 1, 4);
        },
        {1397, 195.8, 85, 42, 70, 55}},
    {"2 soldiers, one with a speciality: (820 + 2 * 26) * 1.05",
        [](HeroData& hero) {
          const auto special = std::make_shared<SoldierModel>("Uni_daodun1");
          special->SoldierSpecialDic[1] = {1, "Eff_soldier", false};
          hero.SetSoldier(special, 0);
          hero.SetSoldier(std::make_shared<SoldierModel>("Uni_daodun1"), 4);
        },
        {915.6, 121.6, 62, 45.2, 70, 55}},
    {"the first foster stair, slots 1 and 4",
        [](HeroData& hero) {
          hero.AddHeroFosterStair(1);
          hero.ChangeHeroFosterState({"1", "4", "9"});
        },
        {960, 128, 66, 46, 82, 61}},
    {"masteries at 10, 12 and 15: 5 % more by the breakthrough, and the resonance of level 10",
        [](HeroData& hero) {
          hero.tupoCount = 1;
          hero.masteryMap = {{"Mastery_MaxHP", {10}}, {"Mastery_SecondAttack", {12}}, {"Mastery_Defence", {15}}};
        },
        {1251.948, 172.788, 68.544, 78.1575, 79.968, 59.984}},
    {"potential is added last, so percentages don't apply to it",
        [](HeroData& hero) {
          hero.AwakenCount = 1;
          hero.AddHeroExprience({{"MaxHP", 10}, {"Technique", 6}});
        },
        {1178.4, 144.72, 64.8, 44.52, 80.2, 60.1}},
};

}  // namespace

class HeroStatisticsTest : public HeroesTest {
protected:
  HeroStatisticsTest() { loadRows(); }
};

TEST_F(HeroStatisticsTest, HeroStatsAreComputedFromTablesAndUpgrades) {
  for (const Case& each : kCases) {
    SCOPED_TRACE(each.what);
    const Hero hero = HeroDataHelper::NewHeroData(1, "Her_yunque", 1);
    each.applyUpgrades(*hero);
    const BattleUnitModel& model = *hero->GetBattleUnitModel(BattleLineupType::NoLineup);
    EXPECT_FLOAT_EQ(model.MaxHP, each.expected.MaxHP);
    EXPECT_FLOAT_EQ(model.SecondAttack, each.expected.SecondAttack);
    EXPECT_FLOAT_EQ(model.SecondCityAttack, each.expected.SecondCityAttack);
    EXPECT_FLOAT_EQ(model.Defence, each.expected.Defence);
    EXPECT_FLOAT_EQ(model.Technique, each.expected.Technique);
    EXPECT_FLOAT_EQ(model.Crit, each.expected.Crit);
    EXPECT_FLOAT_EQ(model.HP, model.MaxHP);
    EXPECT_FLOAT_EQ(model.ImmuneStun, hero->IsAwake() ? 0.05f : 0);
    EXPECT_FLOAT_EQ(model.AttackSpeed, 1);
  }
}

TEST_F(HeroStatisticsTest, FateIsOnlyActiveInLineupsWithTheRequiredHero) {
  const Hero hero = add(1, "Her_yunque");
  add(2, "Her_xiaoman");
  lineups.AddLineup(BattleLineupType::Arena, {.attackIndex = 1, .heroId = 2});
  EXPECT_FLOAT_EQ(hero->GetBattleUnitModel(BattleLineupType::Arena)->MaxHP, 820 * 1.08f);
  EXPECT_FLOAT_EQ(hero->GetBattleUnitModel(BattleLineupType::Attack)->MaxHP, 820);
}

TEST_F(HeroStatisticsTest, HeroJoiningTheLineupActivatesFatesOfHeroesOutsideIt) {
  PlayerInfo::Instance().Init();
  session().isMyCity = true;
  const Hero hero = add(1, "Her_yunque");
  add(2, "Her_xiaoman");
  EXPECT_FLOAT_EQ(hero->BattleData()->MaxHP, 820);
  lineups.AddLineup(BattleLineupType::Attack, {.attackIndex = 1, .heroId = 2});
  EXPECT_FLOAT_EQ(hero->BattleData()->MaxHP, 820 * 1.08f);
  lineups.RemoveLineup(BattleLineupType::Attack, int64_t{2});
  EXPECT_FLOAT_EQ(hero->BattleData()->MaxHP, 820);
}

TEST_F(HeroStatisticsTest, NewStatsOfAHeroReplaceTheValuesInTheSameObject) {
  const Hero hero = add(1, "Her_yunque");
  const auto attack = hero->GetBattleUnitModel(BattleLineupType::Attack);
  const auto arena = hero->GetBattleUnitModel(BattleLineupType::Arena);
  hero->Level = 21;
  hero->SetArenaStatus(true);  // only the arena's stats will be updated
  EXPECT_FLOAT_EQ(hero->GetBattleUnitModel(BattleLineupType::Arena)->MaxHP, 1558);
  EXPECT_FLOAT_EQ(hero->GetBattleUnitModel(BattleLineupType::Attack)->MaxHP, 820);
  heroes.ChangeLevel(1, 10);  // all stats will be updated
  hero->GetBattleUnitModel(BattleLineupType::Attack);
  EXPECT_FLOAT_EQ(attack->MaxHP, 820 + 30 * 36.9f);
  EXPECT_FLOAT_EQ(arena->MaxHP, 1558);  // stats are updated when they are requested
}

TEST_F(HeroStatisticsTest, TableOfEnemyHeroesCanMultiplyOrReplaceStats) {
  const Hero first = HeroDataHelper::FillFromTableDataMonster("Enemy_1");
  EXPECT_FLOAT_EQ(first->BattleData()->MaxHP, 1.5f * (1558 + 3 * 26));
  first->SetDefenseStatus(true);  // its stats are computed again
  EXPECT_FLOAT_EQ(first->BattleData()->SecondAttack, 2 * (224.2f + 3 * 1.8f));
  // A hero from the table EnemyHero has the same stats in all lineups.
  EXPECT_EQ(first->BattleData(), first->GetBattleUnitModel(BattleLineupType::Arena));
  EXPECT_EQ(first->Model, "wolf");
  EXPECT_EQ(HeroDataHelper::NewHeroData(1, "Her_yunque", 1)->Model, "");  // only Enemy_1 has the model "wolf"
  EXPECT_EQ(first->AddditionSoldier[2], first->AddditionSoldier[0]);
  EXPECT_EQ(first->AddditionSoldier[3], nullptr);

  EXPECT_FLOAT_EQ(HeroDataHelper::FillFromTableDataMonster("Enemy_2")->BattleData()->MaxHP, 5000);
  EXPECT_TRUE(log.take("has 9 soldiers. Only the first 5 are used"));
}

TEST_F(HeroStatisticsTest, CombatPowerIsComputedFromTheStats) {
  loadTable("globals", "ListID NumberValue DoubleValue\nBattleTime_BATTLE_VALUE 10 0\nAttackSpeed_BATTLE_VALUE 0 1");
  // A hero of another player: its stats aren't computed.
  const Hero hero = HeroDataHelper::NewHeroData("Her_yunque", 1, 0, 0);
  const auto model = hero->BattleData();
  EXPECT_EQ(HeroHelper::GetHeroBattleValue(*hero, BattleLineupType::Attack), 0);  // an attack speed of 0 is allowed
  model->SecondAttack = 100;
  model->DamagePlus = 0.5f;
  model->AttackSpeed = 2;
  EXPECT_EQ(HeroHelper::GetHeroBattleValue(*hero, BattleLineupType::Attack), 1500);
  model->MaxHP = 1000;
  model->FixedDamage = 6;
  model->FixedResistance = 2;
  EXPECT_EQ(HeroHelper::GetHeroBattleValue(*hero, BattleLineupType::Attack), 10 * (153 + 3 + 102));
}

TEST_F(HeroStatisticsTest, ResonanceLevelGainIsTheDifferenceToThePreviousLevel) {
  const HeroPropertyDic* const step = HeroPropertyHelper::GetMasteryGongmingAdjacentLevelAddProperty(15);
  ASSERT_TRUE(step);
  EXPECT_FLOAT_EQ((*step)["MaxHP"].PropertyValue, 60);
  EXPECT_FLOAT_EQ((*step)["MaxHP"].PropertyValueRate, 0.03f - 0.02f);
  EXPECT_FLOAT_EQ(
      (*HeroPropertyHelper::GetMasteryGongmingAdjacentLevelAddProperty(5))["SecondAttack"].PropertyValue, 6);
  EXPECT_EQ(HeroPropertyHelper::GetMasteryGongmingAdjacentLevelAddProperty(7), nullptr);
}

// Records the stats that BattleUnitModel::SetToUnit writes.
struct FakeUnit {
  void SetProperty(std::string_view name, float value) { numbers[std::string(name)] = value; }
  void SetProperty(std::string_view name, int32_t value) { numbers[std::string(name)] = static_cast<float>(value); }
  void InitPropertyEnd() { isReady = true; }

  std::map<std::string, float> numbers;
  bool isReady = false;
};

TEST_F(HeroStatisticsTest, UnitStartsABattleWithAllStatsAndFullHealth) {
  BattleUnitModel model;
  loadTable("unit", "ListID ClientName Level BattleMaxHP BattleDefence BattleAttackSpeed\nbow1 bow 1 200 30 1.5");
  loadTable("globals", "ListID DoubleValue\nDOMINATE_RATE 0.01");
  model.InitSoldierModelByCodenameAndLevel("bow", 1, 50);
  model.HP = 10;
  model.AddValues("Defence", 5);
  model.AddValues("Crit", 5);
  FakeUnit unit;
  model.SetToUnit(unit);
  EXPECT_TRUE(unit.isReady);
  EXPECT_EQ(unit.numbers["HP"], 300);  // 50 points of leadership add 50 %
  EXPECT_EQ(unit.numbers["Defence"], 35);
  EXPECT_EQ(unit.numbers["Crit"], 0);
  EXPECT_EQ(unit.numbers["CurAttackSpeed"], 1.5f);
  EXPECT_EQ(unit.numbers["BattleUnitType"], 1);
  for (const std::string_view name : PropertyType::allPropertyTypes())
    EXPECT_EQ(unit.numbers.contains(std::string(name)), name != PropertyType::Forces) << name;

  model.InitSoldierModel("nobody");
  EXPECT_TRUE(log.take("nobody solider is not occur"));
  EXPECT_EQ(model.MaxHP, 300);
}

TEST(PropertyHelperTest, RatesAreShownInPercent) {
  const World world;
  EXPECT_EQ(PropertyHelper::GetShowText_PropertyValue2("CritRatePlus", 0.125f), "12.5");
  EXPECT_EQ(PropertyHelper::GetShowText_PropertyValue2("Crit", 3), "3");
  EXPECT_EQ(PropertyHelper::GetShowText_PropertyValue("2", 0.3333f), "33.33");
  EXPECT_EQ(PropertyHelper::GetShowText_PropertyValue("3", 0.5f), "0.5");
  EXPECT_FALSE(PropertyType::IsPropertyType("hp"));
  EXPECT_EQ(PropertyType::GetValueType("Forces"), PropertyValueType::Int);
}

}  // namespace Ostra
