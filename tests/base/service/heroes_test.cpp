#include "ServiceCityTest.h"
#include "tables/FosterSlotTableItem.h"
#include "tables/FosterStairTableItem.h"
#include "tables/heroTableItem.h"

namespace Ostra {
namespace {

using std::chrono::hours;

// A player of level 60 with a hero, gear, soldiers and plenty of resources.
class ServiceHeroes : public ServiceCity {
protected:
  void SetUp() override {
    ServiceCity::SetUp();
    JsonObject rich = parseJson(R"({"level": 60, "exp": 9000000, "gem": 90000, "gold": 9000000, "food": 9000000,
        "tokens": [{"type": "Tok_1", "num": 900000}, {"type": "Tok_4", "num": 9000}, {"type": "Tok_5", "num": 9000}],
        "item": {"goods": [{"type": "Ite_peiyang", "num": 500}, {"type": "Ite_juexing", "num": 500},
            {"type": "Ite_miji", "num": 500}, {"type": "Ite_trainhero_1", "num": 20}]},
        "heroFragments": [{"codeName": "Fra_Her_yunque", "num": 900}],
        "instances": [{"codename": "Altar", "pos": {"x": 5, "y": 9}}, {"codename": "Draft", "level": 3, "pos": {"x": 5, "y": 13}}],
        "units": [{"instanceId": 1, "codeName": "Uni_daodun", "level": 1, "isLock": 0, "speciality": []},
            {"instanceId": 2, "codeName": "Uni_gongshou", "level": 1, "isLock": 0, "speciality": []},
            {"instanceId": 3, "codeName": "Uni_gongshou", "level": 1, "isLock": 0, "speciality": []}],
        "equipments": [{"instanceId": 11, "codeName": "Equ_longyin", "level": 19, "advanceCount": 0, "speciality": []},
            {"instanceId": 12, "codeName": "Equ_chitu", "level": 1, "advanceCount": 0, "speciality": []}]})",
        "rich")
                          .as_object();
    cities.change(kAnn, rich);
  }
  Json hero(size_t place = 0) { return thing(10002).at("heros").at(place); }
  void setHero(std::string_view more) {
    const Json parts = parseJson(more, "a hero");
    JsonObject owner = cities.get(kAnn);
    for (Json& each : owner["instances"].as_array())
      if (each.at("codename") == "TrainHero")
        for (const auto& part : parts.as_object())
          each.as_object()["heros"].as_array()[0].as_object()[part.key()] = part.value();
    cities.set(kAnn, owner);
  }
  std::string listOf(const char* slots) { return writeJson(hero().at(slots)); }

  static constexpr const char* kHero = "1000000";
};

TEST_F(ServiceHeroes, EachUpgradeNeedsItsConditions) {
  struct Case {
    const char* message;
    std::vector<std::string> parameters;
    const char* tooEarly;  // data of a hero that can't get this upgrade
    const char* ready;
    const char* paid;
    const char* after;
  };
  for (const Case& each : std::initializer_list<Case>{
           {"C2S_Trainhero_Train_Hero_Upgrade", {kHero, "1"}, R"({"level": 30})", R"({"level": 29})", "-Tok_1 ",
               R"("level":30)"},
           {"C2S_Trainhero_Train_Hero_Advanced", {kHero}, R"({"level": 10})", R"({"level": 11})",
               "-Tok_4 25, -Gold 10000", R"("advanceCount":1)"},
           {"C2S_Trainhero_Train_Hero_Tupo", {kHero}, R"({"advanceCount": 0})", R"({"advanceCount": 1})", "-Tok_4 50",
               R"("tupoCount":1)"},
           {"C2S_Trainhero_Train_Hero_Awaken", {kHero, "1"}, R"({"level": 19})", R"({"level": 20})",
               "-Ite_juexing 10, -Fra_Her_yunque 20, -Gold 5000", R"("awakenCount":1)"},
           {"C2S_Hero_FosterSlot_Lignten", {kHero, "2"}, R"({"fosterSlot": {"2": true}})",
               R"({"fosterSlot": {"1": false, "2": false}})", "-Ite_peiyang 1", R"("fosterSlot":{"1":false,"2":true})"},
           {"C2S_Hero_FosterStair_Upgrade", {kHero},
               R"({"fosterSlot": {"1": true, "2": true, "3": true, "4": true, "5": false}})",
               R"({"fosterSlot": {"1": true, "2": true, "3": true, "4": true, "5": true}})", "-Gold 3000",
               R"("fosterStair":1)"},
           {"C2S_Hero_Mastery_Upgrade", {kHero, "Mastery_MaxHP", "2", "1"}, R"({"level": 9})", R"({"level": 10})",
               "-Gem 20", R"("Mastery_MaxHP":{"level":1})"},
           {"C2S_Hero_Potential_Refresh", {kHero}, R"({"potentialMap": {"MaxHP": 9000}})",
               R"({"potentialMap": {"MaxHP": 0}})", "-Ite_peiyang 1", R"("refreshPotentialCount":1)"},
       }) {
    setHero(each.tooEarly);
    EXPECT_THROW(send(each.message, each.parameters), Refusal) << each.message;
    setHero(each.ready);
    EXPECT_THAT(pushes(send(each.message, each.parameters)), testing::StartsWith(each.paid)) << each.message;
    EXPECT_THAT(writeJson(hero()), testing::HasSubstr(each.after)) << each.message;
  }
}

// One request can use several books. Each book that succeeds raises the mastery by a level, even if the next one fails.
TEST_F(ServiceHeroes, BookRaisesTheMasteryUnlessItFails) {
  constexpr int32_t kBefore = 40, kBooks = 5;
  for (int32_t i = 0; i < 10; ++i) {
    setHero(R"({"level": 60, "masteryMap": {"Mastery_MaxHP": {"level": 40}}})");
    const JsonArray told = send("C2S_Hero_Mastery_Upgrade", {kHero, "Mastery_MaxHP", "1", std::to_string(kBooks)});
    const std::string paid = pushes(told);
    const auto read = static_cast<int32_t>(std::ranges::count(paid, '-'));
    const bool lastFailed = told.back().at("data").at("state") == -1;
    EXPECT_TRUE(lastFailed || read == kBooks);
    EXPECT_EQ(hero().at("masteryMap").at("Mastery_MaxHP").at("level"), kBefore + read - (lastFailed ? 1 : 0)) << paid;
  }
}

// A new stage of care empties the slots.
TEST(HeroCare, NextStageNeverWeakensAHero) {
  const GameTables& tables = tablesOfContent();
  for (const FosterStairTableItem& row : tables.get<FosterStairTableItem>()) {
    const auto expectNoLoss = [&](auto ofStage, auto ofSlot) {
      const auto* const last =
          tables.get<FosterStairTableItem>().find(fmt::format("FosterStair_{}_{}", row.TypeNum, row.Stair - 1));
      float before = last ? last->*ofStage : 0;
      for (const FosterSlotTableItem& slot : tables.get<FosterSlotTableItem>())
        if (slot.TypeNum == row.TypeNum && slot.Stair == row.Stair - 1) before += slot.*ofSlot;
      EXPECT_GE(row.*ofStage, before) << row.ListID.view();
    };
    expectNoLoss(&FosterStairTableItem::MaxHP, &FosterSlotTableItem::MaxHP);
    expectNoLoss(&FosterStairTableItem::SecondAttack, &FosterSlotTableItem::SecondAttack);
    expectNoLoss(&FosterStairTableItem::SecondCityAttack, &FosterSlotTableItem::SecondCityAttack);
    expectNoLoss(&FosterStairTableItem::Technique, &FosterSlotTableItem::Technique);
    expectNoLoss(&FosterStairTableItem::Defence, &FosterSlotTableItem::Defence);
  }
}

TEST_F(ServiceHeroes, ResetRefundsTheMaterials) {
  const std::string paid = pushes(send("C2S_Trainhero_Train_Hero_Upgrade", {kHero, "3"}));
  const std::string back = pushes(send("C2S_Trainhero_Train_Hero_Rebirth", {kHero, "0"}));
  EXPECT_EQ(hero().at("level"), 1);
  int32_t sum = 0;
  for (size_t at = paid.find("Tok_1 "); at != paid.npos; at = paid.find("Tok_1 ", at + 1))
    sum += std::stoi(paid.substr(at + 6));
  EXPECT_THAT(back, testing::EndsWith(fmt::format("Tok_1 {}", sum)));
  EXPECT_THROW(send("C2S_Trainhero_Train_Hero_Rebirth", {kHero, "0"}), Refusal);

  send("C2S_Hero_FosterSlot_Lignten", {kHero, "1"});
  EXPECT_THROW(send("C2S_Trainhero_Train_Hero_Rebirth", {kHero, "1"}), Refusal)
      << "the hero is in no stage of care yet";
}

TEST_F(ServiceHeroes, PotentialPointsCanBeRerolledUntilTheyAreAccepted) {
  const auto draw = [&] { return send("C2S_Hero_Potential_Refresh", {kHero}).back().at("data"); };
  setHero(R"({"level": 30})");
  draw();
  send("C2S_Hero_Potential_UseOrNot", {kHero, "0"});
  // The player has discarded the new potential points, so they can't be accepted any more.
  EXPECT_THROW(send("C2S_Hero_Potential_UseOrNot", {kHero, "1"}), Refusal);
  const Json drawn = draw();
  send("C2S_Hero_Potential_UseOrNot", {kHero, "1"});
  for (const auto& points : drawn.as_object())
    EXPECT_EQ(hero().at("potentialMap").at(points.key()), points.value()) << points.key();
  EXPECT_THROW(draw(), Refusal);  // no points are left
  EXPECT_THAT(pushes(send("C2S_Trainhero_Train_Hero_Rebirth", {kHero, "3"})), testing::EndsWith("Ite_peiyang 2"));
  draw();
}

TEST_F(ServiceHeroes, HeroInUseCantBeDismissed) {
  send("C2S_Trainhero_Train_Hero", {"0", "1"});
  const std::string id = jsonText(hero(1).at("instanceId"));
  send("C2S_Hanger_Add_Lineup", {"1", id, "0", "0", "2"});
  EXPECT_EQ(hero(1).at("attackStatus"), 1);
  EXPECT_THROW(send("C2S_Trainhero_Train_Hero_Resolve", {id}), Refusal);
  send("C2S_Hanger_Remove_Lineup", {"1", id});
  send("C2S_Trainhero_Train_Hero_Lock", {id, "1"});
  EXPECT_THROW(send("C2S_Trainhero_Train_Hero_Resolve", {id}), Refusal);
  send("C2S_Trainhero_Train_Hero_Lock", {id, "0"});
  EXPECT_THAT(pushes(send("C2S_Trainhero_Train_Hero_Resolve", {id})), testing::HasSubstr("Tok_4"));
  EXPECT_EQ(thing(10002).at("heros").as_array().size(), 1u);
}

TEST_F(ServiceHeroes, RecruitForSoulsIsLimitedToOnePerDay) {
  EXPECT_EQ(send("C2S_Trainhero_Train_Hero_10", {"0"}).back().at("data").as_array().size(), 10u);
  // Kind 2 recruits a single hero. It can't be used for ten heroes at once.
  EXPECT_THROW(send("C2S_Trainhero_Train_Hero_10", {"2"}), Refusal);
  EXPECT_THAT(pushes(send("C2S_Trainhero_Train_Hero", {"3", "0"})), testing::StartsWith("-Tok_1 2000"));
  EXPECT_THROW(send("C2S_Trainhero_Train_Hero", {"3", "0"}), Refusal);
  now += hours(24);  // a day ends while the player is online
  send("C2S_Trainhero_Train_Hero", {"3", "0"});
}

TEST_F(ServiceHeroes, RareRecruitIsAnnouncedToAllPlayers) {
  have(R"({"name": "小明", "item": {"goods": [{"type": "Ite_trainhero_2", "num": 90}]}})");
  for (int i = 0; i < 9; ++i) {
    const JsonArray told = send("C2S_Trainhero_Train_Hero", {"1", "0"});
    const std::string codename = jsonText(told.back().at("data").at(0).at("type"));
    const auto* const hero = tablesOfContent().get<heroTableItem>().find(codename);
    ASSERT_TRUE(hero) << writeJson(told);
    ASSERT_EQ(cities.announcements.size(), hero->Quality == 5 ? 1u : 0u) << codename;
    if (hero->Quality < 5) continue;
    EXPECT_THAT(cities.announcements[0].text, testing::StartsWith("小明招募到了"));
    return;
  }
  ADD_FAILURE() << "no rare hero was recruited";
}

TEST_F(ServiceHeroes, EquipmentIsWornByOneHeroInItsSlot) {
  // Refused: a sword doesn't fit into the slot for a horse.
  EXPECT_THROW(send("C2S_Hanger_Add_Equipment", {kHero, "1", "11"}), Refusal);
  EXPECT_THROW(send("C2S_Hanger_Add_Equipment", {kHero, "1", "12"}), Refusal);  // the slot for horses opens at level 10
  EXPECT_THROW(send("C2S_Hanger_Add_Equipment", {kHero, "0", "99"}), Refusal);  // the player doesn't own this piece
  send("C2S_Hanger_Add_Equipment", {kHero, "0", "11"});
  EXPECT_EQ(listOf("equipmentIds"), "[11,0,0,0,0]");
  send("C2S_Trainhero_Train_Hero", {"0", "1"});
  send("C2S_Hanger_Add_Equipment", {jsonText(hero(1).at("instanceId")), "0", "11"});
  EXPECT_EQ(listOf("equipmentIds"), "[0,0,0,0,0]");
  EXPECT_THROW(send("C2S_Hanger_Remove_Equipment", {kHero, "11"}), Refusal);
}

TEST_F(ServiceHeroes, StarsLimitTheLevelOfEquipment) {
  EXPECT_THAT(pushes(send("C2S_Forge_Equipment_Upgrade", {"11", "1"})), testing::StartsWith("-Gold "));
  EXPECT_THROW(send("C2S_Forge_Equipment_Upgrade", {"11", "1"}), Refusal);
  EXPECT_EQ(send("C2S_Forge_Equipment_Advanced", {"11"}).back().at("data").at("state"), 1);
  send("C2S_Forge_Equipment_Upgrade", {"11", "1"});
  EXPECT_THAT(writeJson(city().at("equipments").at(0)), testing::HasSubstr(R"("level":21,"advanceCount":1)"));
}

TEST_F(ServiceHeroes, RerollOfEquipmentKeepsLockedSpecialitiesAndCostsMore) {
  have(R"({"equipmentFragments": [{"codeName": "Fra_Equ_longyin", "num": 90}]})");
  const auto refresh = [&] { return send("C2S_Forge_Equipment_Speciality_Refresh", {"11"}); };
  JsonArray replies = refresh();
  EXPECT_EQ(pushes(replies), "-Tok_5 10, -Fra_Equ_longyin 5");
  ASSERT_EQ(replies.back().at("data").as_array().size(), 2u);  // stars unlock more specialities
  EXPECT_THROW(send("C2S_Forge_Equipment_Speciality_Lock", {"11", "3", "1"}), Refusal);
  send("C2S_Forge_Equipment_Speciality_Lock", {"11", "2", "1"});
  const Json locked = city().at("equipments").at(0).at("speciality").at(1);
  now += hours(1);
  replies = refresh();
  EXPECT_EQ(pushes(replies), "-Tok_5 10, -Fra_Equ_longyin 10");
  EXPECT_EQ(replies.back().at("data").at(0), locked);
  send("C2S_Forge_Equipment_Speciality_Lock", {"11", "1", "1"});
  EXPECT_THROW(refresh(), Refusal);  // all specialities are locked
}

TEST_F(ServiceHeroes, SoldiersCanBeAssignedUpgradedAndEvolved) {
  send("C2S_Hanger_Add_Unit", {kHero, "2", "0", "1", "1", "2"});
  EXPECT_EQ(listOf("supportUnitIds"), "[1,2,0,0,0]");
  EXPECT_THROW(send("C2S_Unit_Evolution", {"3", "1", "2", "3"}), Refusal);  // two of the soldiers follow a hero
  send("C2S_Hanger_Remove_Unit", {kHero, "1"});
  send("C2S_Hanger_Update_Unit", {kHero, "4", "2"});
  EXPECT_EQ(listOf("supportUnitIds"), "[0,0,0,0,2]");
  send("C2S_Hanger_Remove_Unit", {kHero, "2"});

  EXPECT_EQ(pushes(send("C2S_Unit_Upgrade", {"1", "1"})), "-Elixir 3000, -Gold 1800");
  const Json speciality = send("C2S_Unit_Speciality_Refresh", {"1"}).back().at("data");
  EXPECT_EQ(city().at("units").at(0).at("speciality"), speciality);
  EXPECT_EQ(city().at("units").at(0).at("level"), 2);
  EXPECT_THROW(send("C2S_Unit_Evolution", {"3", "1", "2", "2"}), Refusal);  // the request names the same soldier twice
  send("C2S_Unit_Evolution", {"3", "1", "2", "3"});
  EXPECT_EQ(city().at("units").as_array().size(), 1u);
}

TEST_F(ServiceHeroes, FragmentsAreCombinedIntoAHero) {
  have(
      R"({"heroFragments": [{"codeName": "Fra_Her_shizhu", "num": 40}, {"codeName": "Fra_Her_tongyong_4", "num": 12}]})");
  EXPECT_EQ(pushes(send("C2S_Item_Fragment", {"Fra_Her_shizhu"})),
      "-Fra_Her_shizhu 40, -Fra_Her_tongyong_4 10, Her_shizhu 1");  // universal fragments replace the missing ones
  EXPECT_THROW(send("C2S_Item_Fragment", {"Fra_Her_shizhu"}), Refusal);
  EXPECT_THROW(send("C2S_Item_Fragment", {"Fra_Her_tongyong_4"}), Refusal);  // universal fragments alone make no hero
}

TEST_F(ServiceHeroes, ArmourCanBeMadeWornUpgradedAndDismantled) {
  have(R"({"armorFragments": [{"codeName": "Fra_Arm_tou_2", "num": 40}]})");
  const auto make = [&] {
    return jsonText(send("C2S_UserEquipment_Armor_Fragment", {"Arm_tou_2"}).back().at("data").at("instanceId"));
  };
  const std::string helmet = make(), other = make();
  EXPECT_THROW(send("C2S_UserEquipment_Armor_Fragment", {"Arm_tou_2"}), Refusal);
  EXPECT_THROW(send("C2S_UserEquipment_Armor_Add", {"2", helmet}), Refusal);  // the piece is a helmet
  send("C2S_UserEquipment_Armor_Add", {"1", helmet});
  send("C2S_UserEquipment_Armor_Update", {"1", helmet, other});
  EXPECT_THROW(send("C2S_UserEquipment_Armor_Decompose", {"1", other}), Refusal);  // the player wears it
  EXPECT_EQ(pushes(send("C2S_UserEquipment_Armor_Decompose", {"1", helmet})), "-Arm_tou_2 1, Fra_Arm_tou_2 10");

  EXPECT_THROW(send("C2S_UserEquipment_Part_Level_Up", {"1", "5"}), Refusal);
  EXPECT_THAT(pushes(send("C2S_UserEquipment_Part_Level_Up", {"1", "2"})), testing::StartsWith("-Gold "));
  EXPECT_EQ(writeJson(city().at("userArmour").at("places").at("1")),
      fmt::format(R"({{"level":2,"stars":0,"piece":{}}})", other));
}

}  // namespace
}  // namespace Ostra
