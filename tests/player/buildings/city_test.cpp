#include "WorldTest.h"
#include "account/PlayerInfo.h"
#include "buildings/BuildHelper.h"
#include "buildings/MapRawData.h"
#include "buildings/WorkShopModel.h"
#include "core/Session.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "tables/ContentTables.h"
#include "tables/buildingsTableItem.h"

namespace Ostra {
namespace {

using testing::ElementsAre;

class CityDataTest : public WorldTest {
protected:
  CityDataTest() { loadTables(); }

  static MapRawData::Building building(const std::string& listId, int64_t id, int32_t x = 0, int32_t y = 0) {
    const auto made = std::make_shared<BuildingData>();
    made->FillFromShortData(BuildingDataType::Normal, listId, x, y, id, 0, "");
    return made;
  }
  static std::shared_ptr<MapRawData> city(std::vector<MapRawData::Building> buildings) {
    return MapRawData::ParseFromLoginJsonData(buildings, {}, {});
  }
};

}  // namespace

TEST_F(CityDataTest, CityHasAGateOrItsRuin) {
  const auto ruin = city({})->GetBuildingDatas();
  ASSERT_EQ(ruin.size(), 1u);
  EXPECT_EQ(ruin[0]->tid, BuildTID::GATE_RUIN);
  EXPECT_EQ(ruin[0]->Guid, 9999);
  EXPECT_EQ(ruin[0]->base_grid_key(), "2@22");

  const auto gate = city({building("Gate1", 7, 30, 30)});
  EXPECT_EQ(gate->GetChengmen()->base_grid_key(), "2@22");
  EXPECT_EQ(gate->GetBuildingDatas().size(), 1u);
}

TEST_F(CityDataTest, BuildingCanBeFoundByMinimumOrMaximumLevel) {
  const auto held = city({building("TownHall2", 1), building("TownHall5", 2), building("TownHall7", 3)});
  const auto level = [&](int32_t wanted, const char* comparer) {
    const auto found = held->GetBuildingDatasByBuildTIDAndBuildLevel(BuildTID::TownHall, wanted, comparer);
    return found ? found->level : 0;
  };
  EXPECT_THAT((std::vector{level(6, "≤"), level(1, "≤"), level(5, "≤")}), ElementsAre(5, 0, 5));
  EXPECT_THAT((std::vector{level(6, "≥"), level(8, "≥"), level(5, "≥")}), ElementsAre(7, 0, 5));
  EXPECT_THAT((std::vector{level(5, "="), level(6, "="), level(5, "<")}), ElementsAre(5, 0, 0));
}

TEST_F(CityDataTest, HeroInTheCityHasItsOwnAltar) {
  const auto hero = HeroDataHelper::NewHeroData(5, "Her_yunque", 3);
  hero->PosX = 4;
  hero->PosY = 9;
  std::vector<MapRawData::Building> buildings;
  const auto held = MapRawData::ParseFromLoginJsonData(buildings, {hero}, {});
  const int64_t altarId = BuildHelper::HeroGUIDToBuildGUID(5);
  EXPECT_EQ(altarId, std::numeric_limits<int64_t>::min() + 5);
  const MapRawData::Building altar = held->GetByBuildID(altarId);
  ASSERT_TRUE(altar);
  EXPECT_EQ(altar->AssocHeroData, hero);
  EXPECT_EQ(altar->base_grid_key(), "4@9");
  held->RemoveHero(5);
  EXPECT_FALSE(held->GetByBuildID(altarId));
}

TEST_F(CityDataTest, ChangesOfBuildingsAreReported) {
  const auto held = city({building("GoldMine1", 1)});
  std::vector<std::string> heard;
  held->BuildAddAndUpdateAction +=
      [&](const std::string& name, int32_t level) { heard.push_back(fmt::format("{} {}", name, level)); };
  held->ObstacleRemoveAction += [&] { heard.push_back("gone"); };
  const MapRawData::Building mine = building("GoldMine3", 1);
  held->AddBuildingData(building("OilWell2", 2));
  held->UpdataBuildingData(mine);
  held->RemoveBuilding(2);
  EXPECT_THAT(heard, ElementsAre("OilWell 1", "GoldMine 3", "gone"));
  EXPECT_EQ(held->GetByBuildID(1), mine);
}

TEST_F(CityDataTest, ProducerStartsFullAndContinuesAfterItsUpgrade) {
  using std::chrono::hours;
  BuildingData mine(BuildTID::GoldMine, 1, BuildingDataType::Normal);
  const WallTime begin = mine.last_collect_time;
  EXPECT_EQ(mine.GetOutPutResource(begin), mine.ResourceMax);
  mine.StartCollectResource(begin);
  EXPECT_EQ(mine.GetOutPutResource(begin + hours(1)), std::min(mine.ResourcePerHour, mine.ResourceMax));

  mine.is_Creating = 2;
  mine.StartBuild(begin + hours(1), 7200);
  EXPECT_EQ(mine.GetLeftBuildTime(begin + hours(2)), hours(1));
  mine.FinishBuild(begin + hours(3));
  EXPECT_EQ(mine.GetOutPutResource(begin + hours(3)), std::min(mine.ResourcePerHour, mine.ResourceMax));
}

TEST_F(CityDataTest, BuildingProducesTheResourceInItsRow) {
  using std::chrono::hours;
  loadTable(
      "buildings", "ListID TID Level ProducesResource ResourcePerHour ResourceMax\nGemMine1 TID_GEMS 1 Gem 10 40");
  BuildingData mine("TID_GEMS", 1, BuildingDataType::Normal);
  const WallTime begin = mine.last_collect_time;
  EXPECT_EQ(mine.GetOutPutResource(begin), 40);
  mine.StartCollectResource(begin);
  BuildingBuffData speedUp;
  speedUp.StartTime = begin;
  speedUp.BuffType = "Gem_speedup";
  speedUp.BuffRate = 1;
  speedUp.EndTime = begin + hours(1);
  mine.AddNewBuff(speedUp);
  EXPECT_EQ(mine.GetOutPutResource(begin + hours(2)), 30);
}

// Three jobs follow each other. The speed-up halves the remaining time of the first job and the duration of the second.
// The third job was already sped up, so it begins earlier but takes as long as before.
TEST_F(CityDataTest, SpeedUpShortensEachWorkshopJobOnce) {
  using std::chrono::seconds;
  loadTable("work", "ListID OutPutReq Time\nPlank req_speedup_1 200");
  const WallTime now = session().serverNow();
  const auto job = [&](int begin, int end, bool isSpedUp) {
    return std::make_shared<WorkShopModel>(begin, "Plank", now + seconds(begin), now + seconds(end), isSpedUp);
  };
  auto& jobs = PlayerInfo::Instance().PlayersWorks;
  jobs = {{1, job(-100, 100, false)}, {2, job(100, 300, false)}, {3, job(300, 400, true)}};
  BuildingBuffData buff;
  buff.BuffRate = 0.5f;
  WorkShopModel::RefreshTimeByBuff(buff);
  EXPECT_EQ(jobs.at(1)->FinishTimeStamp, now + seconds(50));
  EXPECT_EQ(jobs.at(2)->StartTimeStamp, now + seconds(50));
  EXPECT_EQ(jobs.at(2)->FinishTimeStamp, now + seconds(150));
  EXPECT_EQ(jobs.at(3)->FinishTimeStamp, now + seconds(250));
  EXPECT_TRUE(jobs.at(2)->IsUsedBuff);
}

TEST_F(CityDataTest, EnemyBuildingIsReadFromServerData) {
  const auto read = [](const char* text) { return BuildHelper::BattleJsonDataToBuildingData(parseJson(text, "")); };
  const auto mine = read(R"({"pos": {"x": "3", "y": 4}, "c": "GoldMine", "l": 2, "id": "77",
      "sg": [{"t": "Gold", "m": 5}, {"t": "Gold", "m": "6"}, {"t": "Wood", "m": 7}], "buffEffectIds": null})");
  ASSERT_TRUE(mine);
  EXPECT_EQ(mine->tid_level, std::string(BuildTID::GoldMine) + "@2");
  EXPECT_EQ(mine->base_grid_key(), "3@4");
  EXPECT_EQ(mine->Guid, 77);
  EXPECT_EQ(mine->stored_glod, 6);
  EXPECT_FALSE(read(R"({"pos": {"x": 1, "y": 1}, "c": "Castle", "l": 1, "id": 1, "sg": null, "buffEffectIds": null})"));
  EXPECT_THROW(read(R"({"pos": {"x": "here", "y": 1}, "c": "GoldMine", "l": 1, "id": 1, "sg": null,
      "buffEffectIds": null})"),
      Error);
}

}  // namespace Ostra
