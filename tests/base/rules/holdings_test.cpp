#include "../service/GameTablesOfContent.h"
#include "rules/JobTimes.h"
#include "rules/Levels.h"
#include "rules/Purse.h"
#include "rules/RefillingPoints.h"
#include "tables/exp_levelsTableItem.h"
#include "tables/vip_levelsTableItem.h"

namespace Ostra::rules {

using std::chrono::minutes, std::chrono::seconds;

constexpr WallTime kNoon = WallTime(std::chrono::hours(12));

TEST(Purse, GainIsAddedInFullBelowTheCapacity) {
  EXPECT_EQ(changed(90, 50, 100), 140);
  EXPECT_EQ(changed(100, 50, 100), 100);
  EXPECT_EQ(changed(140, -50, 100), 90);
  EXPECT_EQ(changed(10, -50, 100), 0);
  EXPECT_EQ(changed(kBoundless - 1, 50), kBoundless);
}

TEST(Purse, SpreadFillsStorageBuildingsEvenly) {
  using Stores = std::vector<int32_t>;
  EXPECT_EQ(spread(800, Stores{1000, 2000}), (Stores{400, 400}));
  EXPECT_EQ(spread(2500, Stores{1000, 2000}), (Stores{1000, 1500}));
  EXPECT_EQ(spread(5, Stores{10, 10, 10}), (Stores{3, 1, 1}));
  EXPECT_EQ(spread(9000, Stores{1000, 2000}), (Stores{1000, 2000}));
  EXPECT_EQ(spread(9, {}), Stores());
}

TEST(Levels, LevelFollowsFromTotalExperience) {
  const Table<exp_levelsTableItem> levels = tablesOfContent().get<exp_levelsTableItem>();
  const int32_t first = levels.find("1")->ExpPoints, second = levels.find("2")->ExpPoints;
  EXPECT_EQ(levelAfter(1, first - 1, levels), 1);
  EXPECT_EQ(levelAfter(1, first, levels), 2);
  EXPECT_EQ(levelAfter(2, first + second - 1, levels), 2);
  EXPECT_EQ(levelAfter(1, first + second, levels), 3);
  EXPECT_EQ(levelAfter(1, kBoundless, levels), static_cast<int32_t>(levels.size()));

  const Table<vip_levelsTableItem> vip = tablesOfContent().get<vip_levelsTableItem>();
  EXPECT_EQ(vipLevel(0, vip), 0);
  EXPECT_EQ(vipLevel(vip.find("2")->chargeAmount, vip), 2);
  EXPECT_EQ(vipLevel(kBoundless, vip), static_cast<int32_t>(vip.size()) - 1);
}

TEST(Points, PointsRefillInIntervals) {
  const auto after = [](RefillingPoints held, seconds passed) {
    return refilled(held, 100, 3, minutes(5), kNoon + passed);
  };
  EXPECT_EQ(after({90, kNoon}, seconds(299)), (RefillingPoints{90, kNoon}));
  EXPECT_EQ(after({90, kNoon}, seconds(660)), (RefillingPoints{96, kNoon + minutes(10)}));
  EXPECT_EQ(after({95, kNoon}, minutes(60)), (RefillingPoints{100, kNoon + minutes(10)}));
  EXPECT_EQ(after({130, kNoon}, minutes(60)), (RefillingPoints{130, kNoon}));
}

TEST(Waits, SpeedUpShortensEachJobOnce) {
  WorkshopJob jobs[] = {{kNoon - seconds(200), kNoon + seconds(1000), 1200},
      {kNoon + seconds(1000), kNoon + seconds(1600), 600}, {kNoon + seconds(1600), kNoon + seconds(2000), 800, true}};
  EXPECT_TRUE(canShorten(jobs, kNoon));
  EXPECT_FALSE(canShorten(jobs, kNoon + seconds(1600))) << "only the job is left that was already shortened";
  shorten(jobs, kNoon, 0.5f);
  EXPECT_EQ(jobs[0].finish, kNoon + seconds(500));
  EXPECT_EQ(jobs[1].start, kNoon + seconds(500));
  EXPECT_EQ(jobs[1].finish, kNoon + seconds(800));
  EXPECT_EQ(jobs[2].start, kNoon + seconds(800));
  EXPECT_EQ(jobs[2].finish, kNoon + seconds(1200));
  shorten(jobs, kNoon, 0.5f);
  EXPECT_EQ(jobs[2].finish, kNoon + seconds(1200));
}

TEST(Waits, RecruitIsFreeAfterTheInterval) {
  EXPECT_EQ(secondsToFree(kNoon, kNoon + std::chrono::milliseconds(3'599'700), 3600), 1);
  EXPECT_EQ(secondsToFree(kNoon, kNoon + std::chrono::milliseconds(3'600'400), 3600), 0);
  EXPECT_EQ(shortened(3600, 0.15f), 3060);
  EXPECT_EQ(secondsToOpen(3600, {.altar = 0.5f, .artefact = 0.1f, .bought = 0.5f}), 810);
}

}  // namespace Ostra::rules
