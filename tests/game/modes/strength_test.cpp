#include "../OfferTest.h"
#include "heroes/LineupHelper.h"
#include "modes/StageViewModel.h"

namespace Ostra {
namespace {

using enum BattleModeType;

// Eight heroes are in the lineup, but a floor of the tower lets only five of them fight. The last three don't count.
TEST_F(OfferTest, RecommendedCombatPowerIsGreenIfTheHeroesThatMayFightReachIt) {
  JsonArray heroes, lineup;
  for (int64_t id = 101; id <= 108; ++id) {
    heroes.push_back({{"instanceId", id}, {"codeName", "Her_yunque"}, {"level", 10}, {"attackStatus", 1}});
    lineup.push_back({{"heroId", id}, {"attackIndex", id - 100}, {"pos", {{"x", 0}, {"y", 0}}}});
  }
  become(writeJson(JsonObject{{"instances", JsonArray{{{"instanceId", 10002}, {"heros", heroes}}}},
      {"attackLineup", {{"spells", JsonArray()}, {"lineupHeros", lineup}}}}));
  const int32_t all = LineupHelper::GetLineupBattleValue(BattleLineupType::Attack), five = all / 8 * 5;
  EXPECT_EQ(StageViewModel::ownStrength(WorldMapStagePve), all);
  EXPECT_EQ(StageViewModel::ownStrength(ZivozideThreeArmyPve), five);

  loadTable("PVE_Challenge_Mission",
      fmt::format("ListID HeroNum BattleValue\nTower_1 5 {}\nTower_2 5 {}\nTower_3 8 {}", five, five + 1, all));
  const std::vector<Offer> floors = StageViewModel::of(ZivozideThreeArmyPve);
  constexpr const char *kGreen = "<color=#87FF7E>", *kRed = "<color=#FF6161>";
  EXPECT_THAT(floors.at(0).info, testing::HasSubstr(kGreen));
  EXPECT_THAT(floors.at(1).info, testing::HasSubstr(kRed));
  EXPECT_THAT(floors.at(2).info, testing::HasSubstr(kGreen));
}

}  // namespace
}  // namespace Ostra
