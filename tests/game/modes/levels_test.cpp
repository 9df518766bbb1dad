#include "WorldTest.h"
#include "modes/PveData.h"
#include "tables/ContentTables.h"

namespace Ostra {
namespace {

class LevelsTest : public WorldTest {
protected:
  LevelsTest() { loadTables(); }
};

TEST_F(LevelsTest, OnlyNewStarsGiveRewards) {
  PveData& levels = PveData::Instance();
  const struct {
    int32_t held, won;
    std::vector<std::string> brings;
  } kBattles[] = {
      {0, 3, {"req_pve_1_1", "req_pve_1_2", "req_pve_1_3"}},
      {1, 3, {"req_pve_1_2", "req_pve_1_3"}},
      {3, 2, {}},
  };
  for (const auto& battle : kBattles) {
    levels.InitPveMapData({{"pveLevelVO", {{"PVE_1", {{"star", battle.held}, {"battleTime", 1'700'000'000'000}}}}}});
    levels.SetLevelStar("PVE_1", battle.won);
    EXPECT_EQ(levels.ReqList, battle.brings) << battle.held;
    EXPECT_EQ(levels.starsOf("PVE_1"), battle.won);
  }
  EXPECT_EQ(levels.PveDataStores().MapDataDic.find("PVE_1")->battleTime, 1'700'000'000'000);
  EXPECT_TRUE(levels.IsLevelOver("PVE_1"));
  EXPECT_FALSE(levels.IsLevelOver("PVE_2"));
  levels.SetLevelStar("PVE_2", 3);  // ignored: the player has never played this level
  EXPECT_EQ(levels.starsOf("PVE_2"), 0);
}

}  // namespace
}  // namespace Ostra
