#include "../PlayerTest.h"
#include "heroes/BattleUnitModel.h"
#include "heroes/BuildingAddress.h"
#include "heroes/PlayerHeroData.h"
#include "match/GameBattleHelper.h"
#include "net/messages/Battles.h"
#include "rules/HeroStats.h"
#include "tables/ExcelData.h"
#include "tables/PVE_LEVELTableItem.h"

namespace Ostra {
namespace {

// The player's first hero has many kinds of bonuses.
constexpr const char* kStrong = R"({"level": 60, "exp": 9000000, "gold": 90000,
    "units": [{"instanceId": 1, "codeName": "Uni_daodun", "level": 2, "isLock": 0,
        "speciality": [{"codeName": "Eff_unit_speciality_1", "id": 1, "status": 0}]}],
    "equipments": [{"instanceId": 11, "codeName": "Equ_longyin", "level": 21, "advanceCount": 2, "speciality": []},
        {"instanceId": 12, "codeName": "Equ_chitu", "level": 5, "advanceCount": 2, "speciality": []}],
    "userArmour": {"places": {"1": {"level": 3, "stars": 1, "piece": 5}, "2": {"level": 1, "stars": 0, "piece": 0},
        "3": {"level": 1, "stars": 0, "piece": 0}, "4": {"level": 1, "stars": 0, "piece": 0}},
        "pieces": [{"instanceId": 5, "codeName": "Arm_tou_2"}]},
    "attackLineup": {"spells": [], "lineupHeros": [
        {"attackIndex": 1, "heroId": 1000000, "instanceId": 0, "pos": {"x": 0, "y": 0}},
        {"attackIndex": 2, "heroId": 1000001, "instanceId": 0, "pos": {"x": 0, "y": 0}}]},
    "instances": [{"codename": "FeiTing", "pos": {"x": 33, "y": 10}}, {"codename": "Shenqi", "pos": {"x": 9, "y": 20}, "shenqiId": 3}, {"instanceId": 10002, "heros": [
        {"instanceId": 1000000, "codeName": "Her_yunque", "level": 40, "advanceCount": 3, "tupoCount": 2, "awakenCount": 2,
            "attackStatus": 1, "fosterStair": 1, "fosterSlot": {"1": true, "2": false, "3": true, "4": false, "5": false},
            "potentialMap": {"MaxHP": 3, "SecondAttack": 2, "Technique": 0, "SecondCityAttack": 0, "Defence": 1},
            "masteryMap": {"Mastery_MaxHP": {"level": 12}, "Mastery_SecondAttack": {"level": 11}},
            "supportUnitIds": [1, 0, 0, 0, 0], "equipmentIds": [11, 12, 0, 0, 0]},
        {"instanceId": 1000001, "codeName": "Her_xiaoman", "level": 20, "attackStatus": 1}]}]})";

class Match : public PlayerTest {
protected:
  void SetUp() override {
    local().player("ann", kStrong);
    local().add(R"({"when": {"path": "*/getSysNoticeByServer"}, "answer": []})");
    start();
    ASSERT_EQ(goOn(), "ann");
    BuildingAddress::townHall().ask<Json>(
        C2S_Search_opponents(), Callback<const Json&>([this](const Json& found) { match = found; }));
    waitUntil([&] { return !match.is_null(); }, "an opponent");
  }
  Json match;
};

TEST_F(Match, ServiceAndClientComputeTheSameHeroStats) {
  const auto param = GameBattleHelper::FillBattleData_PVP<PlunderSceneParam>(BattleModeType::PVP, match);
  ASSERT_EQ(param->Attacker->BattleHeroDatas.size(), 2u);
  static const StatColumns<BattleUnitModel> stats;
  for (const auto& entry : param->Attacker->BattleHeroDatas) {
    const auto own = GameData::PlayerHeroData::Instance().GetDataByKey(entry.HeroData->GUID);
    const auto here = own->GetBattleUnitModel(BattleLineupType::Attack), there = entry.HeroData->BattleData();
    for (size_t stat = 0; stat < kHeroStats; ++stat)
      EXPECT_FLOAT_EQ(stats(*here, stat), stats(*there, stat)) << own->ListID << " " << kHeroStatNames[stat];
  }
}

TEST_F(Match, SearchResultContainsACityWithLootAndHeroes) {
  const auto param = GameBattleHelper::FillBattleData_PVP<PlunderSceneParam>(BattleModeType::PVP, match);
  const GameBattle::BattleDefenderItem& city = *param->Defender;
  EXPECT_NE(city.PlayerData.name, "");
  EXPECT_GT(city.PlayerData.userId, 0);
  EXPECT_EQ(city.CityWinHonor(), 30);
  EXPECT_GT(city.MaxPlunderCoin, 0);
  EXPECT_GT(city.MaxPlunderFood, 0);
  EXPECT_GT(city.GetCastleHeroList().size(), 0u);
}

// The service refuses a result with more loot than the limit of the level.
TEST_F(Match, LevelsContainNoMoreLootThanTheirLimit) {
  for (const PVE_LEVELTableItem& row : ExcelData::GetPVE_LEVELDic()) {
    const auto level = GameBattleHelper::FillBattleData_PVEByPVE_LEVELTable<BattleSceneParam>(
        BattleModeType::PVE, std::string(row.ListID));
    EXPECT_LE(level->Defender->MaxPlunderCoin, row.gold_limit) << row.ListID.view();
    EXPECT_LE(level->Defender->MaxPlunderFood, row.food_limit) << row.ListID.view();
  }
}

}  // namespace
}  // namespace Ostra
