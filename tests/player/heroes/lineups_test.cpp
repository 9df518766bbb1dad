#include "HeroesTest.h"
#include "core/KvEventManager.h"
#include "heroes/HeroPosHelper.h"
#include "heroes/HeroServerMessage.h"
#include "heroes/LineupHelper.h"
#include "heroes/LineupServerMessage.h"
#include "net/MessagesTest.h"
#include "state/CityHooks.h"
#include "state/PlayerData.h"

namespace Ostra {

using testing::ElementsAre;
using Line = BattleLineupType;
using GameData::LineupData, GameData::LineupHero;

TEST_F(HeroesTest, LineupStaysSortedByPosition) {
  const auto ids = [&] {
    std::vector<int64_t> found;
    for (const LineupHero& hero : *lineups.GetLineupHeroList(Line::Attack)) found.push_back(hero.heroId);
    return found;
  };
  int told = 0;
  lineups.OnUpdateByKey += [&](Line, const GameData::LineupVO&) { ++told; };

  lineups.AddLineup(Line::Attack, {.attackIndex = 2, .heroId = 11});
  lineups.AddLineup(Line::Attack, {.attackIndex = 1, .heroId = 12});
  lineups.AddLineup(Line::Attack, {.attackIndex = 3, .heroId = 11});  // hero 11 is already in the lineup
  lineups.AddLineup(Line::Attack, {.attackIndex = 1, .heroId = 13});  // another hero has this position
  // Two heroes may have the same `attackIndex` if their `pos` is different.
  lineups.AddLineup(Line::Attack, {.attackIndex = 1, .heroId = 13, .pos = {0, 1}});
  lineups.AddLineup(Line::Attack, {.attackIndex = 5});  // an entry without a hero
  EXPECT_THAT(ids(), ElementsAre(12, 13, 11));
  EXPECT_EQ(told, 3);

  lineups.ReplaceLineup(Line::Attack, 11, 12);
  EXPECT_THAT(ids(), ElementsAre(11, 13, 12));
  lineups.MoveLineup(Line::Attack, 12, 5, 7, 0);
  EXPECT_THAT(ids(), ElementsAre(12, 11, 13));
  EXPECT_EQ(lineups.GetPos(Line::Attack, 12), (GameData::Pos{5, 7}));
  lineups.UpdateLineup(Line::Attack, 14, 11);
  lineups.RemoveLineup(Line::Attack, int64_t{13});
  EXPECT_THAT(ids(), ElementsAre(12, 14));
  EXPECT_FALSE(lineups.IsInLineup(Line::Attack, 13));
  EXPECT_TRUE(lineups.IsInLineupByAttackIndex(Line::Attack, 0));

  told = 0;
  lineups.AddSpells(Line::Attack, "Spe_huojian");
  lineups.AddSpells(Line::Attack, "Spe_huojian");
  EXPECT_EQ(lineups.GetSpells(Line::Attack)->size(), 1u);
  EXPECT_EQ(told, 2);
  lineups.RemoveSpells(Line::Attack, "Spe_none");
  lineups.AddLineup(Line::Performing, {.attackIndex = 1, .heroId = 11});  // the player has no such lineup
  EXPECT_EQ(told, 2);
  EXPECT_EQ(lineups.GetLineupHeroList(Line::Performing), nullptr);
  EXPECT_FALSE(LineupHelper::IsHasHeroListID(Line::Performing, "Her_yunque"));
}

TEST_F(HeroesTest, OfficialRankUnlocksPositionsInTheAttackLineup) {
  loadTable("Feat_level", "ListID AttackHeroNum\n1 3\n2 3\n3 4");
  GameData::PlayerData::Instance().SetFeatLevel(2);
  EXPECT_EQ(HeroPosHelper::GetUnlockPosCount(), 3);
  EXPECT_EQ(HeroPosHelper::GetLockFeatLevel(3), 1);
  EXPECT_TRUE(HeroPosHelper::GetCoudUsePos(3));
  EXPECT_FALSE(HeroPosHelper::GetCoudUsePos(4));
  lineups.AddLineup(Line::Attack, {.attackIndex = 4, .heroId = 11});
  EXPECT_TRUE(HeroPosHelper::GetCoudUsePos(4));
}

class HeroRequestsTest : public WithHeroes<MessagesTest> {
protected:
  HeroRequestsTest() {
    cityHooks().buildingId = [](const std::string& tid) { return tid == "TID_BUILDING_TOWNHALL" ? 7 : 8; };
    cityHooks().buildingRow = [](const std::string& tid) {
      return tid == "TID_BUILDING_TOWNHALL" ? "TownHall1" : "TrainHero1";
    };
  }

  // Waits for `count` new lineup requests. Returns all requests since the last call, such as "Remove 2 11".
  std::vector<std::string> sentLineups(size_t count) {
    const auto now = [&] {
      std::vector<std::string> lines;
      for (const JsonObject& request : local().requests()) {
        const std::string message = jsonText(request.at("message"));
        if (!message.starts_with("C2S_Hanger_")) continue;
        EXPECT_EQ(request.at("building"), 7);
        std::string line = message.substr(11, message.rfind('_') - 11);
        for (int i = 0; request.contains(fmt::format("param{}", i)); ++i)
          line += " " + jsonText(request.at(fmt::format("param{}", i)));
        lines.push_back(line);
      }
      return lines;
    };
    EXPECT_TRUE(stepUntil([&] { return now().size() >= seen_ + count; }));
    std::vector<std::string> lines = now();
    lines.erase(lines.begin(), lines.begin() + static_cast<std::ptrdiff_t>(seen_));
    seen_ += lines.size();
    return lines;
  }

private:
  size_t seen_ = 0;
};

TEST_F(HeroRequestsTest, HeroThatLeavesOneLineupLeavesTheOthers) {
  const Hero first = add(11, "Her_yunque"), second = add(12, "Her_shizhu");
  const auto put = [](int64_t hero, int32_t place) {
    LineupHelper::UpdateTargetLineupAndOtherLineup(Line::Arena, hero, place);
  };
  LineupServerMessage& server = LineupServerMessage::Instance();

  put(11, 1);
  put(11, 2);  // hero 11 is already in this lineup
  server.SendC2S_Hanger_Add_Lineup(Line::Attack, 11, 0, 0, 4);
  server.SendC2S_Hanger_Add_Lineup(Line::Defend, 11, 5, 6, 1);
  EXPECT_THAT(sentLineups(3), ElementsAre("Add 4 11 0 0 1", "Add 1 11 0 0 4", "Add 2 11 5 6 1"));
  EXPECT_TRUE(first->IsAttackStatus() && first->IsDefense1Status() && first->IsArenaStatus());

  put(12, 1);  // hero 12 replaces hero 11 in all lineups
  EXPECT_THAT(sentLineups(3), ElementsAre("Update 1 12 11 5 6 4", "Update 2 12 11 5 6 1", "Update 4 12 11 0 0 1"));
  EXPECT_EQ(lineups.GetPos(Line::Defend, 12), (GameData::Pos{5, 6}));
  EXPECT_EQ(second->PosX, 5);
  EXPECT_FALSE(first->IsAttackStatus() || first->IsDefense1Status() || first->IsArenaStatus());

  put(0, 1);
  EXPECT_THAT(sentLineups(3), ElementsAre("Remove 1 12", "Remove 2 12", "Remove 4 12"));
  EXPECT_TRUE(LineupHelper::GetHeroDataList(Line::Arena).empty());
}

TEST_F(HeroRequestsTest, DefendersSwapTheirCells) {
  const Hero first = add(11, "Her_yunque"), second = add(12, "Her_shizhu");
  LineupServerMessage& server = LineupServerMessage::Instance();
  server.SendC2S_Hanger_Add_Lineup(Line::Defend, 11, 1, 1, 1);
  server.SendC2S_Hanger_Add_Lineup(Line::Defend, 12, 2, 2, 2);
  server.SendC2S_Hanger_Replace_Lineup(Line::Defend, 11, -1, 5, 7, 1);
  server.SendC2S_Hanger_Replace_Lineup(Line::Defend, 11, 12, 2, 2, 2);
  EXPECT_THAT(
      sentLineups(4), ElementsAre(testing::_, testing::_, "Replace 2 11 2 -1 5 7 1", "Replace 2 11 2 12 2 2 2"));
  EXPECT_EQ(lineups.GetPos(Line::Defend, 12), (GameData::Pos{5, 7}));
  EXPECT_EQ(second->PosY, 7);
  EXPECT_EQ(first->PosX, 2);
}

TEST_F(HeroRequestsTest, RebirthResetsOnlyTheRequestedHero) {
  local().add(R"({"when": {"message": "C2S_Trainhero_Train_Hero_Rebirth"}, "answer": {"data": []}})");
  const Hero first = add(11, "Her_yunque", 20), second = add(12, "Her_shizhu", 20);
  second->tupoCount = 3;
  int refreshed = 0;
  KvEventManager::Inst().AddEventHandler("InternalHeroCtrl.RefreshHeroInfo", [&](const ValueList&) { ++refreshed; });
  HeroServerMessage& server = HeroServerMessage::Instance();
  server.SendC2S_Trainhero_Train_Hero_Rebirth(HeroRebirthType::LevelRebirth, *first);
  server.SendC2S_Trainhero_Train_Hero_Rebirth(HeroRebirthType::TupoRebirth, *second);
  ASSERT_TRUE(stepUntil([&] { return refreshed == 2; }));
  EXPECT_EQ(first->Level, 1);
  EXPECT_EQ(second->Level, 20);
  EXPECT_EQ(second->tupoCount, 0);

  server.SendC2S_Trainhero_Train_Hero_Awaken(*first, 2);  // changes the hero before the server has answered
  EXPECT_EQ(first->AwakenCount, 2);
  EXPECT_EQ(sent("C2S_Trainhero_Train_Hero_Awaken").at("building"), 8);
}

}  // namespace Ostra
