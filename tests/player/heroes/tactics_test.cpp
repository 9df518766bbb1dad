#include "HeroesTest.h"
#include "core/Session.h"
#include "heroes/PlayerBattleSkillData.h"
#include "net/MessagesTest.h"
#include "state/CityHooks.h"
#include "state/PlayerData.h"

namespace Ostra {

using testing::ElementsAre, testing::IsEmpty;

class TacticsTest : public WithHeroes<MessagesTest> {
protected:
  TacticsTest() {
    loadTable("Spell",
        "ListID ClientCodename Level StrategyPoint SkillName TechLab_level\n"
        "fire1 fire 1 3;5;8 burn 1\nfire2 fire 2 4 burn 4\nrain1 rain 1  burn 9");
    loadTable("SkillBasic", "ListID\nburn");
    loadTable("townhall_levels", "ListID SpellNum\n5 1");
    cityHooks().buildingLevel = [this](const std::string& tid) { return tid == "TID_BUILDING_TOWNHALL" ? 5 : techLab; };
    cityHooks().buildingId = [](const std::string&) { return 9; };
    hooks().driftAlert = [this](const std::string& text) { told.push_back(text); };
    tactics.Load({"fire"}, {std::make_shared<BattleSkillData>("fire", 1)});
  }

  int32_t techLab = 3;
  PlayerBattleSkillData& tactics = PlayerBattleSkillData::Instance();
};

TEST_F(TacticsTest, EachCastOfATacticCostsMore) {
  BattleSkillData fire("fire", 1);
  std::vector<int32_t> prices;
  for (int cast = 0; cast < 4; ++cast, fire.AddBeUsedCount()) prices.push_back(fire.GetStrategyPoint());
  EXPECT_THAT(prices, ElementsAre(3, 5, 8, 8));
  EXPECT_EQ(fire.GetStrategyPointByCount(-1), 8);
  EXPECT_EQ(BattleSkillData(std::string("fire")).Skill_Level(), 0);
  BattleSkillData("snow", 1);
  EXPECT_TRUE(log.take("不存在的战法Keysnow"));
}

TEST_F(TacticsTest, FinishedStudyUpgradesTheTacticAndAddsItToTheLineup) {
  local().add(R"({"when": {"message": "C2S_Upgrade_Spell_Complete"}, "answer": {"data": null}})");
  EXPECT_FALSE(tactics.IsHaveCouldStudySkill());
  techLab = 4;
  EXPECT_TRUE(tactics.IsHaveCouldStudySkill());

  tactics.StartStudySkill("fire", 2, session().serverNow() - std::chrono::seconds(60), 59);
  frames(30, 0.1);
  ASSERT_TRUE(stepUntil([&] { return !tactics.IsStudingSkill(); }));
  EXPECT_EQ(tactics.GetDataByKey("fire")->Skill_Level(), 2);
  EXPECT_THAT(*lineups.GetSpells(BattleLineupType::Attack), ElementsAre("fire"));
  EXPECT_EQ(local().request("C2S_Upgrade_Spell_Complete").at("building"), 9);
}

TEST_F(TacticsTest, GemsFinishAStudyUnlessTheServerRefuses) {
  tactics.StartStudySkill("fire", 2, session().serverNow(), 3600);
  EXPECT_FALSE(tactics.StudyFinishNow());
  ASSERT_EQ(told.size(), 1u);  // a message says that the player has too few gems
  GameData::PlayerData::Instance().SetGem(100);
  local().add(R"({"when": {"message": "C2S_Upgrade_Spell_Complete_Gem"}, "answer": {"exInfo": "-117"}})");
  EXPECT_TRUE(tactics.StudyFinishNow());
  ASSERT_TRUE(stepUntilTold(3));  // the refusal, and the message about it for the player
  EXPECT_TRUE(tactics.IsStudingSkill());
  EXPECT_EQ(local().request("C2S_Upgrade_Spell_Complete_Gem").at("param0"), "20");

  tactics.StopStudy();
  EXPECT_FALSE(tactics.IsStudingSkill());
  EXPECT_EQ(sent("C2S_Upgrade_Spell_Give_Up").at("param0"), "fire");
}

}  // namespace Ostra
