#include <limits>

#include "HeroesTest.h"
#include "buildings/MapRawData.h"
#include "core/Hooks.h"
#include "heroes/HeroFateHelper.h"
#include "heroes/HeroHelper.h"
#include "rules/HeroStats.h"
#include "state/EquipmentModel.h"
#include "tables/hero_advanceTableItem.h"
#include "tables/hero_levelsTableItem.h"

namespace Ostra {

using testing::ElementsAre, testing::IsEmpty;

// A hero as JSON, in the format of battle data.
JsonObject battleHero() {
  JsonObject hero = parseJson(R"({"codeName": "Her_yunque", "heroId": 1099511627776, "advance": 2, "exp": 5, "level": 9,
      "awakenCount": 0, "currentPosX": 3, "currentPosY": 4, "tupoCount": 1, "callUnits": null, "supportUnits": null,
      "equipments": null, "maxHp": 1200, "hpRecovery": "1.5", "hpSteal": 0})",
      "")
                        .as_object();
  for (const std::string_view stat : kHeroStatNames) {
    std::string key(stat);
    key[0] = static_cast<char>(std::tolower(key[0]));
    if (key != "maxHP" && key != "hPRecovery" && key != "hPSteal") hero[key] = 7;
  }
  return hero;
}

TEST_F(HeroesTest, EquipmentAndSoldiersReferToTheirHero) {
  const Hero hero = add(1, "Her_yunque"), other = add(2, "Her_shizhu");
  const auto soldier = std::make_shared<SoldierModel>(int64_t{5}, "Uni_daodun", nullptr, false, 1);
  soldiers.Add(5, soldier);
  std::vector<int64_t> told;
  soldiers.OnUpdateByKey += [&](int64_t id, const std::shared_ptr<SoldierModel>&) { told.push_back(id); };

  heroes.SetSoldier(1, soldier, 2);
  EXPECT_EQ(soldier->BindingHeroData(), hero);
  EXPECT_EQ(soldier->BindingHeroIndex, 2);
  EXPECT_TRUE(hero->CheckUnitInHero("Uni_daodun", 5));
  EXPECT_TRUE(hero->CheckCanBeUsedNeedChangeHero());
  EXPECT_FALSE(HeroDataHelper::CheckCanBeUsedHero(*hero));

  heroes.SetSoldier(1, nullptr, 2);
  heroes.SetSoldier(1, nullptr, 2);
  EXPECT_EQ(soldier->BindingHeroData(), nullptr);
  EXPECT_EQ(other->unSetSoldier(soldier), -1);
  EXPECT_EQ(told, (std::vector<int64_t>{5, 5, 5}));
  EXPECT_TRUE(HeroDataHelper::CheckCanBeUsedHero(*hero));
  EXPECT_THROW(hero->SetSoldier(soldier, 5), Error);

  const auto sword = EquipmentModel::Preview("Equ_tiejian"), bow = EquipmentModel::Preview("Equ_changgong");
  hero->SetEquipment(0, sword);
  hero->SetEquipment(0, bow);
  EXPECT_EQ(sword->BindingHeroData(), nullptr);
  EXPECT_TRUE(hero->CheckEquipmentInHero("Equ_changgong", 0));
  EXPECT_FALSE(hero->CheckEquipmentInHero("Equ_changgong", 4));
  heroes.RemoveHeroEquAndUnit(1);
  EXPECT_EQ(bow->BindingHeroData(), nullptr);
}

TEST_F(HeroesTest, CompletingAnEquipmentSetShowsADialog) {
  loadTable("Equipment", "ListID ResonatGroupID\nsword Dragon\nhorse Dragon");
  loadTable("Equipment_resonate", "ListID GroupID Condition1 Condition2\nDragon_1 Dragon sword horse");
  std::vector<std::string> shown;
  hooks().show = [&](const std::string& screen, const ValueList& parameters) {
    shown.push_back(screen + " " + parameters[0].as<std::string>());
  };
  add(1, "Her_yunque");
  heroes.SetEquipment(1, 0, EquipmentModel::Preview("sword"));
  heroes.SetEquipment(1, 1, EquipmentModel::Preview("horse"));
  EXPECT_EQ(HeroHelper::GetSameGroupEquip(heroes.GetDataByKey(1)->EquipmentIds).find("Dragon")->size(), 2u);
  heroes.SetEquipment(1, 1, nullptr);
  EXPECT_THAT(shown, ElementsAre("Dialog_EquipResonanceActive Dragon_1"));
}

TEST_F(HeroesTest, RebirthResetsOneKindOfUpgrades) {
  const Hero hero = add(1, "Her_yunque", 30);
  hero->tupoCount = 2;
  heroes.AddHeroFosterStair(1, 1);
  heroes.ChangeHeroFosterState(1, "3");
  heroes.ChangeHeroMastery(1, "Mastery_MaxHP", 4, 50);
  heroes.AddHeroExprience(1, {{"MaxHP", 8}, {"Luck", 1}});
  EXPECT_TRUE(log.take("给英雄加潜力报错没找到key"));
  EXPECT_EQ(hero->masteryExp, 50);
  EXPECT_TRUE(hero->IsMastery() && hero->IsPotential() && *hero->fosterSlot.find("3"));
  EXPECT_EQ(hero->GetHeroExprienceValue() + 8,
      ExcelData::Gethero_levelsTableItem("30")->GetValue("Potential25").as<int32_t>());

  const auto reset = [&](HeroRebirthType kind) { heroes.DisPoseRebirth(1, kind); };
  reset(HeroRebirthType::FosterRebirth);
  EXPECT_FALSE(*hero->fosterSlot.find("3"));
  EXPECT_EQ(hero->fosterStair, 0);
  EXPECT_TRUE(hero->IsMastery());
  reset(HeroRebirthType::MasteryRebirth);
  EXPECT_FALSE(hero->IsMastery());
  reset(HeroRebirthType::ExperienceRebirth);
  EXPECT_FALSE(hero->IsPotential());
  reset(HeroRebirthType::TupoRebirth);
  EXPECT_EQ(hero->tupoCount, 0);
  EXPECT_EQ(hero->Level, 30);
  reset(HeroRebirthType::LevelRebirth);
  EXPECT_EQ(hero->Level, 1);
  reset(static_cast<HeroRebirthType>(5));
  EXPECT_TRUE(log.take("未处理的重置消息回复类型"));

  heroes.ChangeHeroMastery(1, "Mastery_MaxHP", 1, 50);  // the hero's level is too low for mastery experience
  EXPECT_EQ(hero->masteryExp, 50);
  heroes.ChangeLevel(77, 1);
  EXPECT_TRUE(log.take("the player has no such hero"));
}

TEST_F(HeroesTest, HeroInFrontOfTheCityHasAPositionFromOneToFive) {
  const Hero hero = add(1, "Her_yunque");
  hero->FormationIndex(9);
  EXPECT_EQ(hero->PosX, 9);
  hero->defense2Status = 1;
  EXPECT_THROW(hero->FormationIndex(6), Error);
  EXPECT_EQ(hero->PosX, 1);
}

TEST_F(HeroesTest, HeroAndItsSoldiersAreReadFromTheServersData) {
  const auto record = [](std::string_view json) {
    XqProtocol::S2C_HeroData data;
    ReadContext reading("hero");
    TypeConverter<XqProtocol::S2C_HeroData>::read(parseJson(json, ""), data, reading);
    return data;
  };
  const auto soldier = std::make_shared<SoldierModel>("Uni_daodun1");
  const Hero hero = HeroDataHelper::NewHeroData(
      record(R"({"codeName": "Her_shizhu", "instanceId": 4294967297, "level": 12, "advanceCount": 1, "isLock": 1,
                 "awakenCount": 3, "potentialMap": {"MaxHP": 3}, "masteryMap": {"Mastery_MaxHP": {"level": 4}},
                 "fosterStair": 1, "fosterSlot": {"1": true}, "legionGrade": 2})"),
      {nullptr, soldier}, {});
  EXPECT_EQ(hero->GUID, 4294967297);
  EXPECT_TRUE(hero->IsLocked);
  EXPECT_EQ(hero->tab_advance->StarLv, 1);
  EXPECT_EQ(hero->ExtraSkillsLevel, 2);
  EXPECT_EQ(hero->masteryMap.at("Mastery_MaxHP").level, 4);
  EXPECT_EQ(soldier->BindingHeroIndex, 1);
  EXPECT_EQ(hero->Like1, 1023);
  EXPECT_GT(hero->BattleData()->MaxHP, 1650);

  HeroDataHelper::NewHeroData(record(R"({"codeName": "Her_nobody"})"), {}, {});
  EXPECT_TRUE(log.take("不存在的英雄KeyHer_nobody"));
}

TEST_F(HeroesTest, OpponentsHeroUsesTheStatsFromTheServer) {
  JsonObject json = battleHero();
  const Hero hero = HeroDataHelper::FillFromBattleJson(json);
  EXPECT_EQ(hero->GUID, int64_t{1} << 40);
  EXPECT_EQ(hero->ExtraSkillsLevel, -1);
  hero->SetNeedUpdateAllBattleData();
  const BattleUnitModel& model = *hero->GetBattleUnitModel(BattleLineupType::Arena);
  EXPECT_EQ(model.HP, 1200);
  EXPECT_EQ(model.HPRecovery, 1.5f);
  EXPECT_EQ(model.ImmuneRidicule, 7);

  // More equipment than a hero can wear. All pieces have the id of a piece of the player.
  const auto mine = EquipmentModel::FromTable("Equ_changgong", 3, 0);
  mine->GUID = 8;
  GameData::PlayerEquipmentData::Instance().Add(8, mine);
  const Json piece = {
      {"instanceId", 8}, {"codeName", "Equ_tiejian"}, {"level", 2}, {"advanceCount", 1}, {"speciality", JsonArray()}};
  json["equipments"] = JsonArray(6, piece);
  json["callUnits"] = {{{"codeName", "Uni_daodun"}, {"level", 2}}};
  const Hero armed = HeroDataHelper::FillFromBattleJson(json);
  EXPECT_EQ(armed->EquipmentIds[4]->GUID, 8);
  EXPECT_EQ(armed->HeroCallUnitData().Tab_unit_list.size(), 1u);
  EXPECT_EQ(GameData::PlayerEquipmentData::Instance().GetDataByKey(8), mine);
  EXPECT_TRUE(log.take("has 6 pieces of equipment. Only the first 5 are used"));

  json["moraleAddition"] = 2.5;
  EXPECT_ANY_THROW(HeroDataHelper::FillFromBattleJson(json));
  json = battleHero();
  json.erase("callUnits");
  EXPECT_ANY_THROW(HeroDataHelper::FillFromBattleJson(json));
}

TEST_F(HeroesTest, ExtremeValuesInOpponentDataAreClamped) {
  constexpr int32_t kHuge = std::numeric_limits<int32_t>::max();
  JsonObject json = battleHero();
  for (const char* const key : {"level", "advance", "awakenCount", "tupoCount", "currentPosX", "currentPosY"})
    json[key] = kHuge;
  const Json mine = {{"c", "GoldMine"}, {"l", 1}, {"id", std::numeric_limits<int64_t>::max()},
      {"pos", {{"x", kHuge}, {"y", -kHuge}}}, {"sg", {{{"t", "Gold"}, {"m", kHuge}}}}, {"buffEffectIds", JsonArray()}};
  const auto city = MapRawData::FillFromSearchJson(JsonArray{mine}, JsonArray(2000, json), nullptr);
  const auto defenders = city->GetInCityHeroDataList();
  ASSERT_EQ(defenders.size(), 10u);  // the maximum of the highest town hall
  EXPECT_LT(defenders[0]->AwakenCount, kHuge);
  EXPECT_LT(defenders[0]->PosX, kHuge);
  EXPECT_LT(city->GetBuildingDataByBuildCodeName("GoldMine")->PosX, kHuge);
  EXPECT_TRUE(log.take("A city has 2000 defenders. Only the first 10 are used"));
  while (log.take("HeroAwaken表未找到")) {
  }
}

TEST_F(HeroesTest, FateIsActiveInLineupsThatMeetAllItsConditions) {
  loadTable("hero_fate",
      "ListID HeroAdvanceLevel Condition1 ConditionType1 Condition2 ConditionType2\n"
      "F1 0 Her_shizhu Her Her_liehuo Her\nF2 3 x Uni  \nF3 0 Equ_tiejian Equ Any Uni\nF4 0 x Foe  ");
  loadTable("hero",
      "ListID Quality Fate1 FateEff1 Fate2 Fate3 Fate4 Fate6\nHer_a 5 F1 Eff_fate1 F2 F3 F4 F1\nHer_shizhu 4      "
      "\nHer_liehuo 5      ");
  const Hero hero = add(1, "Her_a"), friendly = add(2, "Her_shizhu");
  add(3, "Her_liehuo");
  lineups.AddLineup(BattleLineupType::Attack, {.attackIndex = 1, .heroId = 2});
  lineups.AddLineup(BattleLineupType::Attack, {.attackIndex = 2, .heroId = 3});
  lineups.AddLineup(BattleLineupType::Defend, {.attackIndex = 1, .heroId = 2});
  hero->SetEquipment(0, EquipmentModel::Preview("Equ_tiejian"));

  const auto masks = [&] {
    std::vector<int32_t> numbers;
    for (const BattleLineupType mask : HeroFateHelper::GetHeroFateInfo(*hero))
      numbers.push_back(static_cast<int32_t>(mask));
    return numbers;
  };
  EXPECT_THAT(masks(), ElementsAre(2, 0, 63, 0, 0, 0));  // Fate6 is ignored, because the hero has no Fate5
  hero->Star = 3;
  EXPECT_THAT(masks(), ElementsAre(2, 63, 63, 0, 0, 0));

  EXPECT_EQ(HeroFateHelper::getUnlockedFate(*hero, BattleLineupType::Defend).size(), 2u);
  const auto linking = HeroFateHelper::GetTargetHeroFate(*hero, *friendly, BattleLineupType::Attack);
  ASSERT_EQ(linking.size(), 1u);
  EXPECT_EQ(linking[0].fateEffect, "Eff_fate1");

  using Kind = HeroFateHelper::HeroLineOrFateType;
  EXPECT_EQ(HeroFateHelper::GetHeroLineOrFateType("Her_shizhu", {friendly}), Kind::Line);
  EXPECT_EQ(HeroFateHelper::GetHeroLineOrFateType("Her_x"), Kind::None);
  lineups.AddLineup(BattleLineupType::Attack, {.attackIndex = 3, .heroId = 1});
  lineups.RemoveLineup(BattleLineupType::Attack, int64_t{2});
  EXPECT_EQ(HeroFateHelper::GetHeroLineOrFateType("Her_shizhu"), Kind::Fate);
  EXPECT_EQ(HeroFateHelper::GetHeroLineOrFateType("Her_shizhu", {hero}), Kind::None);
}

TEST_F(HeroesTest, HeroesAreCreatedFromRecruitRewards) {
  const auto found = HeroHelper::AddHeroAndSoldier(parseJson(
      R"([{"catalog": "Uni", "type": "Uni_daodun1", "extend2": "9"},
          {"catalog": "Her", "type": "Her_liehuo", "extend2": "123"}])",
      ""));
  ASSERT_EQ(found.size(), 1u);
  EXPECT_EQ(found[0]->GUID, 123);
  EXPECT_EQ(found[0]->Level, 1);
}

TEST_F(HeroesTest, HeroesOfTheSameKindAreCounted) {
  add(1, "Her_yunque");
  EXPECT_EQ(heroes.GetSameHeroCount("Her_yunque"), 1);
  add(2, "Her_yunque");
  EXPECT_EQ(heroes.GetSameHeroCount("Her_yunque"), 2);
  heroes.Remove(1);
  heroes.Remove(2);
  EXPECT_EQ(heroes.GetSameHeroCount("Her_yunque"), 0);
  EXPECT_TRUE(heroes.marks.HaveMark("Her_yunque"));
}

}  // namespace Ostra
