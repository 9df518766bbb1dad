#include "world/Files.h"

#include "WorldTest.h"
#include "match/BattleData.h"
#include "match/BattleState.h"
#include "record/BattleReportModel.h"
#include "record/LocalRecordModel.h"
#include "record/Recorder.h"
#include "tables/ContentTables.h"

namespace Ostra {
namespace {

class RecordFiles : public WorldTest {
protected:
  static constexpr int64_t kHero = 214748364800 * 100 + 11;  // ids can exceed 32 bits

  RecordFiles() {
    dataFolder();  // creates the data folder, which will contain the records
    loadTable("globals", readFile("content/tables/globals.tsv").value());
    battleState().isRecorded = true;
    recorder().isOnField = [](int64_t) { return true; };
  }

  static Recorder& recorder() { return Recorder::Instance(); }
  std::filesystem::path folder() { return dataFolder() / "Record/0"; }

  // Records a short battle: random numbers, damage and the result.
  static void fight() {
    recorder().InitRandomSeed(7);
    recorder().SetCurRandomList(false);
    recorder().matchJson = R"({"heros":[]})";
    for (int32_t frame : {3, 4, 9}) {
      battleState().Frame = frame;
      recorder().GetRandomValue(kHero, "");
      recorder().Add(RecordFactory::CreateDoDamageRecord(1530, kHero, {1, 2, 3}, true, 12500));
    }
    recorder().cityResult = {.CityBattleResult = 1,
        .isCityBattleWin = true,
        .CityStars = 3,
        .CityOverFrame = 10,
        .PlunderGold = 400,
        .UserID = "6012954214403100711",
        .PlunderArchievementList = {7, 9}};
  }
  std::vector<std::string> marks() {
    std::vector<std::string> marks;
    for (const auto& each : std::filesystem::directory_iterator(folder()))
      if (const std::string name = each.path().filename(); name.ends_with("_ro.json"))
        marks.push_back(name.substr(0, name.size() - 8));
    return marks;
  }
};

TEST_F(RecordFiles, SavedBattleIsLoadedUnchanged) {
  fight();
  const std::string text = recorder().MakeJson();
  ASSERT_EQ(marks().size(), 1u);
  const std::string mark = marks().front();
  EXPECT_TRUE(readFile(folder() / "record.json")->ends_with("," + mark));
  const std::vector<LocalRecordModel> listed = LocalRecordModel::all();
  ASSERT_EQ(listed.size(), 1u);
  EXPECT_EQ(listed.front().GetGold, 400);

  recorder().Clear();
  recorder().LoadLocal(mark);
  EXPECT_EQ(recorder().matchJson, R"({"heros":[]})");
  EXPECT_EQ(recorder().cityResult.PlunderArchievementList, (std::vector<int32_t>{7, 9}));
  EXPECT_EQ(recorder().MakeJson(), text);
}

TEST_F(RecordFiles, DamagedRecordIsRefusedCompletely) {
  fight();
  const std::string text = recorder().MakeJson(), mark = marks().front();
  const std::filesystem::path file = folder() / (mark + "_ro.json");
  for (size_t cut = 0; cut + 1 < text.size(); cut += 7) {
    replaceFile(file, text.substr(0, cut));
    EXPECT_THROW(recorder().LoadLocal(mark), Error) << cut;
    EXPECT_TRUE(recorder().castle.records.empty() && recorder().castle.random.empty()) << cut;
  }
  EXPECT_THROW(recorder().LoadLocal("none"), Error);
}

TEST_F(RecordFiles, RecordFromTheServiceEqualsTheSavedRecord) {
  fight();
  battleState().Frame = 10;
  std::vector<std::string> log = {"incityStatFlag" + recorder().StartString(), recorder().RecordString(),
      recorder().RandomRecordString(), recorder().CityEndString()};
  const std::string text = recorder().MakeJson();
  recorder().Clear();
  recorder().LoadServer(log, false);
  EXPECT_EQ(recorder().MakeJson(), text);

  recorder().Clear();
  log.pop_back();  // the last message is missing, because the connection was lost
  recorder().LoadServer(log, false);
  EXPECT_EQ(recorder().cityResult.CityOverFrame, 9);
  log[1] += "x";
  EXPECT_THROW(recorder().LoadServer(log, false), Error);
}

TEST_F(RecordFiles, ClearedRecorderKeepsTheSeedAndTheLoot) {
  fight();
  recorder().Clear();
  EXPECT_TRUE(recorder().castle.records.empty() && recorder().castle.random.empty());
  EXPECT_EQ(recorder().RandomSeed, 7);
  const CityFightResult& result = recorder().cityResult;
  EXPECT_EQ(result.PlunderGold, 400);
  EXPECT_FALSE(result.isCityBattleWin);
  EXPECT_EQ(result.CityBattleResult + result.CityStars + result.CityOverFrame, 0);
  EXPECT_TRUE(result.PlunderArchievementList.empty());
}

// The files of battles that are no longer listed stay on the device.
TEST_F(RecordFiles, OnlyTheLatestBattlesAreListed) {
  replaceFile(folder() / "1_ro.json", "");
  for (const auto& [index, rest] : {std::pair<std::string, std::string>{"", ""}, {"99,1,2", "99,1,2,"}, {"-1,1,2", ""},
           {"broken", ""}, {"99,1,2,3,4,5,6,7,8,9,10,11,12,13,14,15,16,17,18,19,20", "99,2,3,"}}) {
    replaceFile(folder() / "record.json", index);
    recorder().MakeJson();
    const std::string now = readFile(folder() / "record.json").value();
    EXPECT_TRUE(now.starts_with(rest)) << index << " gave " << now;
    if (rest.empty()) EXPECT_EQ(std::ranges::count(now, ','), 1) << now;
  }
  EXPECT_TRUE(std::filesystem::exists(folder() / "1_ro.json"));
}

TEST_F(RecordFiles, BattlesOfAnOlderVersionAreNotListed) {
  fight();
  recorder().MakeJson();
  const std::string mark = marks().front();
  for (const auto& [version, listed] : {std::pair(0, 0u), {1, 1u}, {2, 1u}}) {
    replaceFile(folder() / "record.json", fmt::format("{},{}", version, mark));
    EXPECT_EQ(LocalRecordModel::all().size(), listed) << version;
  }
}

// The service can send numbers as texts, and the clan can be missing.
TEST(BattleReport, ReportOfTheServiceIsRead) {
  const BattleReportModel report(parseJson(R"({"time": "1766500000000", "id": "7", "attackerId": 6012954214403100711,
      "attackerName": "甲", "attackerLevel": "12", "attackerHonor": "30", "title": "", "activityTitle": "", "head": "",
      "res": [{"type": "Elixir", "num": 34}], "sneakSucceed": "true", "gateStar": 0, "gateRewardHonor": 0,
      "buidingScore": "37.5", "star": 0, "rewardHonor": 15, "revenge": 2, "replayVersion": 1,
      "heros": [{"codeName": "Her_yunque", "advanceCount": 2, "level": 9, "tupoCount": 1}]})",
      "a report"));
  EXPECT_EQ(report.ReportTime, 1'766'500'000'000);
  EXPECT_EQ(report.TargetUserId, 6'012'954'214'403'100'711);
  EXPECT_EQ(report.IncityDestory, 38);
  EXPECT_EQ(report.GetGold, 0);
  EXPECT_EQ(report.GetFood, 34);
  EXPECT_TRUE(report.IsSneakWin && report.IsHaveIncityBattle);
  EXPECT_FALSE(report.IsWin || report.IsHaveGateBattle);
  ASSERT_EQ(report.TargetHeroList.size(), 1u);
  EXPECT_EQ(report.TargetHeroList[0].HeroLevel, 9);
}

}  // namespace
}  // namespace Ostra
