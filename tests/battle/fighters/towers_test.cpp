#include "SiegeTest.h"

namespace Ostra::GameBattle {
namespace {

using TowersTest = SiegeTest;

TEST_F(TowersTest, TowerOnATerraceHitsEnemiesFartherAway) {
  for (const char ground : {'.', '6'}) {
    std::vector<std::string> rows(24, std::string(24, '.'));
    for (int x = 12; x < 24; ++x) rows[x] = std::string(24, ground);
    draw(rows);
    building("TID_BUILDING_JIANTA", 5, {14, 10});
    // Stands below the terrace, 10 cells from the tower.
    const Ref<Fighter> attacker = soldier("Uni_daodun5", Camp::Self, {5, 11});
    attacker->StartAI(false);
    steps(3 * BattleState::kStepsASecond);
    EXPECT_EQ(attacker->HP() < attacker->MaxHP(), ground == '6');
    clear();
  }
}

}  // namespace
}  // namespace Ostra::GameBattle
