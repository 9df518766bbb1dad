#include "../../service/SimulatedPlayer.h"
#include "GameTablesOfContent.h"
#include "tables/StageTableItem.h"
#include "world/Files.h"

namespace Ostra {
namespace {

// Checks the prices and rewards in the tables: simulated players must progress neither too fast nor too slowly. The
// program `month` prints the progress of simulated players.
TEST(Week, PlayersReachTheIntendedProgress) {
  const Json newCity = parseJson(*readFile("content/service/cities/new.json"), "new.json");
  using Progress = SimulatedPlayer::Progress;
  const WinningLevels strengths("content/strengths.txt");
  struct Case {
    int visits;
    std::map<int, Progress> reached;  // by day
  };
  const Case kCases[] = {
      {4, {{1, {4, 5, 3, 7}}, {3, {6, 8, 7, 10}}, {7, {8, 11, 12, 17}}}},
      {1, {{1, {4, 5, 3, 7}}, {3, {4, 6, 4, 7}}, {7, {6, 8, 7, 10}}}},
  };
  for (const Case& each : kCases) {
    SimulatedPlayer player(tablesOfContent(), newCity, strengths, {.visits = each.visits});
    for (int day = 1; day <= 7; ++day) {
      player.day();
      const std::string when = fmt::format("day {} with {} visits", day, each.visits);
      EXPECT_GT(player.today.built + player.today.upgraded, 0) << when;
      EXPECT_GT(player.today.won, 0) << when;
      if (!each.reached.contains(day)) continue;
      const Progress wanted = each.reached.at(day), reached = player.progress();
      for (const auto& [part, name] : {std::pair(&Progress::hall, "hall"), std::pair(&Progress::level, "level"),
               std::pair(&Progress::heroes, "heroes"), std::pair(&Progress::stage, "stage")})
        EXPECT_LE(std::abs(reached.*part - wanted.*part), std::max(1, wanted.*part / 4)) << name << ", " << when;
    }
  }
}

// After ten stages, heroes gain about one level per day. If the next stage needed many more levels, players would wait
// for days.
TEST(Week, HeroesNeedAtMostTwoMoreLevelsForEachLaterStage) {
  constexpr int kFirstStages = 10, kHeroes = 5, kMostLevels = 2;
  const WinningLevels strengths("content/strengths.txt");
  int number = 0, reached = 0;
  for (const StageTableItem& stage : tablesOfContent().get<StageTableItem>()) {
    if (stage.Mission.empty()) continue;  // skips the first battle
    const int needed = strengths.against(stage.ListID.str(), kHeroes).level;
    if (++number > kFirstStages) EXPECT_LE(needed, reached + kMostLevels) << stage.ListID.view();
    reached = std::max(reached, needed);
  }
}

}  // namespace
}  // namespace Ostra
