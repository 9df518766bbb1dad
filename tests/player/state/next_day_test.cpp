#include "WorldTest.h"
#include "core/Session.h"
#include "state/GameTimeManager.h"

namespace Ostra {
namespace {

using namespace std::chrono_literals;

TEST_F(WorldTest, NextDayIsReportedWhileThePlayerIsLoggedIn) {
  int days = 0;
  wallTime += 16h - 30s;  // 23:59:30 in Shanghai
  frames(1);
  session().setLogin(true);
  GameTimeManager::Instance().OnNextDay += Callback<>([&] { ++days; });  // the manager is created here, after the login
  frames(29, 1);
  EXPECT_EQ(days, 0);
  frames(5, 1);
  EXPECT_EQ(days, 1);
  wallTime += 72h;
  frames(5, 1);
  EXPECT_EQ(days, 2);
  session().setLogin(false);
  wallTime += 72h;
  frames(5, 1);
  EXPECT_EQ(days, 2);
}

}  // namespace
}  // namespace Ostra
