#include "SiegeTest.h"

namespace Ostra::GameBattle {
namespace {

TEST_F(SiegeTest, TheyWalkToABuildingBreakItAndChooseTheNext) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  const Ref<Fighter> well = building(BuildTID::OilWell, 1, {12, 10}), mine = building(BuildTID::GoldMine, 1, {18, 20});
  std::vector<Ref<Fighter>> attackers = {hero("Her_tiechui", Camp::Self, {3, 10})};
  for (float y = 6; y < 12; ++y) attackers.push_back(soldier("Uni_daodun1", Camp::Self, {2, y}));
  for (int second = 0; second < 120 && !(well->IsDie() && mine->IsDie()); ++second) {
    steps(30);
    if (second % 10 == 0)
      for (const Ref<Fighter>& he : {attackers[0], attackers[1]})
        std::printf("%d %s %.2f %.2f hp %.0f target %s\n", second, he->object().name.c_str(), he->legs->place().x,
            he->legs->place().y, he->HP(), he->targets->target() ? he->targets->target()->object().path().c_str() : "-");
  }
  EXPECT_TRUE(well->IsDie());
  EXPECT_TRUE(mine->IsDie());
}

}  // namespace
}  // namespace Ostra::GameBattle
