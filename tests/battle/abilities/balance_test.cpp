#include "../fighters/SiegeTest.h"

namespace Ostra::GameBattle {
namespace {

class BalanceTest : public SiegeTest {
protected:
  static constexpr int kTroop = 5;

  // Lets two groups of five soldiers fight until one of the groups is dead, for at most 100 seconds. Returns true if
  // the attackers win.
  bool attackersWin(const std::string& attackers, const std::string& defenders, int seed) {
    Recorder::Instance().InitRandomSeed(seed);
    std::vector<Ref<Fighter>> ours, theirs;
    for (int i = 0; i < kTroop; ++i) {
      ours.push_back(soldier(attackers, Camp::Self, vec2(20, 20 + i)));
      theirs.push_back(soldier(defenders, Camp::Enemy, vec2(28, 20 + i)));
    }
    const auto stand = [](const auto& troop) { return !std::ranges::all_of(troop, isGone); };
    for (int i = 0; i < 100 && stand(ours) && stand(theirs); ++i) steps(30);
    const bool isWon = stand(ours) && !stand(theirs);
    for (const auto* troop : {&ours, &theirs})
      for (const Ref<Fighter>& fighter : *troop)
        if (fighter) onDying(*fighter, {}), scene.RemoveUnit(fighter), destroy(fighter->object());
    steps(1);
    return isWon;
  }
};

TEST_F(BalanceTest, EachSoldierTypeBeatsAnother) {
  constexpr int kFights = 6, kMost = 4;
  const std::string spears = "Uni_changqiang1", riders = "Uni_qibing1", archers = "Uni_gongshou1";
  for (const auto& [strong, weak] : {std::pair{spears, riders}, {riders, archers}, {archers, spears}}) {
    int won = 0, lost = 0;
    for (int seed = 1; seed <= kFights; ++seed) {
      won += attackersWin(strong, weak, seed);
      lost += attackersWin(weak, strong, seed);
    }
    EXPECT_GE(won, kMost) << strong << " against " << weak;
    EXPECT_LE(lost, kFights - kMost) << weak << " against " << strong;
  }
}

}  // namespace
}  // namespace Ostra::GameBattle
