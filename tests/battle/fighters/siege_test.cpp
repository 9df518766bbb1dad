#include "SiegeTest.h"

namespace Ostra::GameBattle {
namespace {

TEST_F(SiegeTest, AttackersDestroyOneBuildingAfterAnother) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  const Ref<Fighter> field = building(BuildTID::OilWell, 1, {12, 10}), mine = building(BuildTID::GoldMine, 1, {18, 20});
  hero("Her_tiechui", Camp::Self, {3, 10});
  for (float y = 6; y < 12; ++y) soldier("Uni_daodun1", Camp::Self, {2, y});
  for (int seconds = 0; seconds < 60 && !isGone(mine); ++seconds) steps(30);
  EXPECT_TRUE(isGone(field));
  EXPECT_TRUE(isGone(mine));
}

}  // namespace
}  // namespace Ostra::GameBattle
