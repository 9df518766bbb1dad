#include "../../city/town/TownTest.h"
#include "buildings/MapRawData.h"
#include "heroes/HeroData.h"
#include "match/GameBattleHelper.h"
#include "resources/Archive.h"
#include "tables/ContentTables.h"
#include "world/Files.h"

namespace Ostra {
namespace {

constexpr const char* kStage = R"({"MapName": "Map2", "JsonName": "pve_Map2",
    "Build": [{"ListID": "Monster_TownHall1", "GUID": 5, "PosX": 20, "PosY": 20, "AppearTime": 7},
        {"ListID": "Monster_Vault", "GUID": 6, "PosX": 3, "PosY": 4},
        {"ListID": "Monster_Vault", "GUID": 7, "PosX": 8, "PosY": 4},
        {"ListID": "Monster_Vault", "GUID": 8, "PosX": 12, "PosY": 4}],
    "Heros": [{"ListID": "Enemy_1", "GUID": 9, "PosX": 10, "PosY": 11, "DefendsType": 2}],
    "Obstacles": [], "Decorates": []})";

class StagesTest : public TownTest {
protected:
  StagesTest() {
    loadTables();
    loadTable("MonsterBuild",
        "ListID BuildingCodenameClient TID Level Width Height\nMonster_TownHall1 TownHall TID_BUILDING_TOWNHALL 1 4 4\n"
        "Monster_Vault GoldVault TID_BUILDING_VAULT 1 3 3");
    replaceFile(dataFolder() / "package/gameassets/pvejsondata/stage", Archive::write({{"stage.json", kStage}}));
  }
};

TEST_F(StagesTest, StageFileIsLoadedAsACityWithDefenders) {
  GameBattle::BattleDefenderItem city;
  EXPECT_EQ(city.FromPVEData("Stage_1", 3, "桃林", "stage", "Pnt_AP", 4), "pve_Map2");
  EXPECT_EQ(city.MapName, "Map2");
  EXPECT_EQ(city.PlayerData.level, 3);
  ASSERT_EQ(city.GetCastleHeroList().size(), 1u);
  EXPECT_EQ(city.GetCastleHeroList()[0]->GUID, 9);
  EXPECT_TRUE(city.GetOutCastleHeroList().empty());
  const auto hall = city.PlayerMapRawData->GetByBuildID(5);
  ASSERT_TRUE(hall);
  EXPECT_EQ(hall->AppearTime, 7);
  EXPECT_EQ(hall->gridW, 4);
  EXPECT_ANY_THROW(city.FromPVEData("Stage_1", 3, "", "nothing", "", 0));
  log.take("nothing");
}

TEST_F(StagesTest, CampSplitsItsGoldBetweenTheStorages) {
  loadTable("PlunderStage",
      "ListID StageFile max_combat_number time VaultGoldNum VaultElixirNum HonorStar3 CostReq\n"
      "Plunder_1 stage 5 180 100 400 15 req_plunder_1");
  const auto param = GameBattleHelper::FillBattleData_PVEByPlunderStageTable<BattleSceneParam>(
      BattleModeType::PlunderMonster, "Plunder_1");
  EXPECT_EQ(param->BattleMode, BattleModeType::PlunderMonster);
  EXPECT_EQ(param->MaxHeroNumber, 5);
  EXPECT_EQ(param->Defender->MaxPlunderCoin, 99);  // 33 in each of the three storage buildings
  EXPECT_EQ(param->Defender->MaxPlunderFood, 0);   // the stage has no building that stores food
  EXPECT_EQ(param->Defender->CityWinHonor(), 15);
}

// The column BattleType of the quest decides whether it lends heroes, tactics or soldiers.
TEST_F(StagesTest, QuestCanLendTacticsSoldiersOrHeroes) {
  loadTable("QuestStage",
      "ListID StageFile Time CostReq BattleType HelpHero_2 Spell_1 UnitID_1 UnitNum_1 StrategyPoint LevelType\n"
      "Help stage 150 req_stage_ap_4 1 Help_1 Spe_huojian3 Uni_qibing1 6 5 0\n"
      "Spell stage 150 req_stage_ap_4 2 Help_1 Spe_huojian3 Uni_qibing1 6 5 1\n"
      "Mercenary stage 150 req_stage_ap_4 3 Help_1 Spe_huojian3 Uni_qibing1 6 5 1");
  const auto quest = [](const char* id) {
    return GameBattleHelper::FillBattleData_PVEByQuestStageTable<BattleSceneParam>(
        BattleModeType::MissionEventStagePve, id);
  };
  const auto helped = quest("Help");
  EXPECT_EQ(helped->MaxHeroNumber, 9);
  EXPECT_TRUE(helped->Attacker->GetHeroByGUID(1001));
  EXPECT_EQ(helped->BattleSort, BattleSort::HeroBattle);

  const auto tactics = quest("Spell");
  EXPECT_EQ(tactics->MaxHeroNumber, 0);
  EXPECT_EQ(tactics->MaxSearchTime, 3);
  EXPECT_TRUE(tactics->Attacker->GetBattleSkillByID("Spe_huojian3"));
  EXPECT_EQ(tactics->BattleSort, BattleSort::AttackCity);

  const auto lent = quest("Mercenary");
  ASSERT_TRUE(lent->Attacker->GetSoldierByListID("Uni_qibing1"));
  EXPECT_EQ(lent->Attacker->GetSoldierByListID("Uni_qibing1")->RemainingNum(), 6);
  EXPECT_ANY_THROW(quest("Unknown"));
  log.take("Unknown");
}

}  // namespace
}  // namespace Ostra
