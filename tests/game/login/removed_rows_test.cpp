#include "../OfferTest.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "heroes/PlayerHeroData.h"

namespace Ostra {
namespace {

// The tables don't have the ids that end with "_gone", the level 99, and the unknown offers, as if an update had
// removed them. The tower's level 5 has just returned.
constexpr const char* kOwner = R"({
  "instances": [
    {"instanceId": 10002, "heros": [
      {"instanceId": 101, "codeName": "Her_yunque", "level": 30, "attackStatus": 1, "supportUnitIds": [201, 202, 0, 0, 0],
       "equipmentIds": [301, 302, 0, 0, 0]},
      {"instanceId": 102, "codeName": "Her_tiechui_gone", "level": 30, "attackStatus": 1, "defense1Status": 1,
       "arenaStatus": 1, "supportUnitIds": [203, 0, 0, 0, 0]},
      {"instanceId": 103, "codeName": "Her_liehuo", "level": 30, "attackStatus": 1, "defense1Status": 1}]},
    {"instanceId": 10003, "level": 9, "taskList": [
      {"codename": "TaskBuilding", "taskType": 1, "targetLevel": 99, "startTime": 4000000000000}]},
    {"instanceId": 10004, "level": 99},
    {"instanceId": 1, "taskList": [
      {"codename": "Work_1", "taskType": 14, "startTime": 1, "finishTime": 2, "buffUsed": false},
      {"codename": "Work_2_gone", "taskType": 14, "startTime": 1, "finishTime": 2, "buffUsed": false}]},
    {"instanceId": 2, "type": "1_gone", "endDraftTime": 1, "att": [{"codeName": "draftCount", "value": 3}]},
    {"instanceId": 3, "levelUpCodeName": "Spe_hanliu_gone", "lasttime": 4000000000000, "techLabLevels": [
      {"codeName": "Spe_huojian", "level": 99}, {"codeName": "Spe_zhiliao_gone", "level": 1}]},
    {"instanceId": 11, "codename": "Magic_gone", "level": 3, "pos": {"x": 17, "y": 5}, "taskList": [], "buffs": []},
    {"instanceId": 14, "codename": "Tower", "level": 3, "reachedLevel": 5, "pos": {"x": 12, "y": 13}},
    {"instanceId": 12, "codename": "Statue_gone", "level": 1, "pos": {"x": 29, "y": 5}, "taskList": [], "buffs": []},
    {"instanceId": 13, "codename": "Shenqi", "level": 1, "shenqiId": 99, "pos": {"x": 25, "y": 5}, "taskList": [],
     "buffs": [{"instanceId": "1_gone", "buffId": "1_gone", "codename": "Gold_speedup", "scope": "Instance",
                "startTime": 1, "endTime": 4000000000000}]}],
  "units": [
    {"instanceId": 201, "codeName": "Uni_daodun", "level": 99, "isLock": 0, "speciality": []},
    {"instanceId": 202, "codeName": "Uni_gongshou_gone", "level": 2, "isLock": 0, "speciality": []},
    {"instanceId": 203, "codeName": "Uni_daodun", "level": 1, "isLock": 0, "speciality": []}],
  "equipments": [
    {"instanceId": 301, "codeName": "Equ_tiejian_gone", "level": 5, "advanceCount": 1, "speciality": []},
    {"instanceId": 302, "codeName": "Equ_zhujian", "level": 5, "advanceCount": 1, "speciality": []}],
  "userArmour": {"places": {"1": {"level": 3, "stars": 1, "piece": 401}},
                 "pieces": [{"instanceId": 401, "codeName": "Arm_tou_2_gone"}]},
  "item": {"goods": [{"type": "Ite_AP_1_gone", "num": 5}]},
  "tokens": [{"type": "Tok_12_gone", "num": 6}],
  "spoils": [{"instanceId": 501, "codeName": "Spo_2_gone", "endTime": 0}],
  "heroFragments": [{"codeName": "Fra_Her_shizhu_gone", "num": 3}],
  "buffs": [{"instanceId": 1, "codename": "UnitHP", "buffId": "Buff_Feat_UnitHP_1_gone", "scope": "City", "startTime": 1,
             "endTime": 0}],
  "userExInfoVO": {"featTalent": {"ResProduce": "99"}},
  "rarities": [{"codeName": "unknown goods", "num": 1}],
  "explore": [{"uuid": "7", "event": "unknown level", "times": 0}],
  "affairVO": [{"codeName": "unknown affair", "passStage": [], "rewarded": [], "startTime": 1, "endTime": 2}],
  "randomTaskVO": {"randomTasks": [{"tempId": "unknown task", "num": 0, "state": 1, "startTime": 0, "action": "1"}]},
  "reports": [{"id": "1", "time": 1, "attackerId": 5, "attackerName": "Bob", "attackerLevel": 1, "attackerHonor": 0,
    "title": "", "activityTitle": "", "head": "1", "res": [], "sneakSucceed": "false", "gateStar": 0,
    "gateRewardHonor": 0, "buidingScore": 0, "star": 0, "rewardHonor": 0, "revenge": 0, "replayVersion": 1,
    "heros": [{"codeName": "unknown hero", "level": 1, "advanceCount": 0, "tupoCount": 0}]}],
  "attackLineup": {"spells": ["Spe_huojian", "Spe_zhiliao_gone"]},
  "defenseLineup1": {"lineupHeros": [{"heroId": 102, "attackIndex": 0, "pos": {"x": 22, "y": 16}},
                                     {"heroId": 103, "attackIndex": 0, "pos": {"x": 24, "y": 16}}]},
  "arenaDefenseLineup": {"lineupHeros": [{"heroId": 102, "attackIndex": 1, "pos": {"x": 0, "y": 0}}]}
})";

class RemovedRows : public OfferTest {
protected:
  std::string answerTo(Cities::Player player, std::string_view message, std::vector<std::string> parameters = {}) {
    return writeJson(cities_.answer(player, {message, 0, wallTime, "", std::move(parameters)}).back());
  }
  static int32_t levelOf(int64_t building) {
    return PlayerInfo::Instance().MapRawData()->GetBuildingDataByGUID(building)->level;
  }
};

TEST_F(RemovedRows, PlayersMissTheirThingsUntilTheRowsReturn) {
  become(kOwner);
  EXPECT_THAT(log.faults(), testing::IsEmpty());
  for (const char* const missing :
      {"_gone", "unknown", R"("level":99)", R"("targetLevel":99)", R"("shenqiId":99)", R"("99")"})
    EXPECT_THAT(answerTo(kPlayer, "C2S_Return_Home"), testing::Not(testing::HasSubstr(missing)));
  EXPECT_EQ(levelOf(10004), 10);
  EXPECT_EQ(levelOf(14), 5);
  EXPECT_EQ(GameData::PlayerHeroData::Instance().Length(), 2);

  constexpr Cities::Player kAttacker{8, 1};
  cities_.set(kAttacker, cities_.get(kPlayer));
  answerTo(kAttacker, "C2S_Return_Home");
  EXPECT_THAT(answerTo(kAttacker, "C2S_Search_opponents", {"0", "0"}),
      testing::HasSubstr(fmt::format("\"userId\":{}", kPlayer.longId())));

  std::string stored = writeJson(cities_.get(kPlayer));
  for (const auto& [before, after] : {std::pair("_gone", ""), std::pair("\"targetLevel\":99", "\"targetLevel\":10")})
    for (size_t at = 0; (at = stored.find(before, at)) != stored.npos;)
      stored.replace(at, std::string_view(before).size(), after);
  cities_.set(kPlayer, parseJson(stored, "a city").as_object());
  const std::string city = answerTo(kPlayer, "C2S_Return_Home");
  const std::string_view all = kOwner;
  for (size_t end = 0; (end = all.find("_gone\"", end + 1)) != all.npos;) {
    const size_t start = all.rfind('"', end);
    EXPECT_THAT(city, testing::HasSubstr(fmt::format("{}\"", all.substr(start, end - start))));
  }
  EXPECT_THAT(city, testing::HasSubstr("\"targetLevel\":10"));
}

}  // namespace
}  // namespace Ostra
