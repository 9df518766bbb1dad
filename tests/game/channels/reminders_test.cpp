#include "WorldTest.h"
#include "account/PlayerInfo.h"
#include "app/OperatingSystem.h"
#include "app/Platform.h"
#include "buildings/WorkShopModel.h"
#include "channels/PushManager.h"
#include "core/Session.h"
#include "heroes/PlayerBattleSkillData.h"
#include "heroes/RecruitModel.h"
#include "tables/ContentTables.h"
#include "tables/TimeHelper.h"

namespace Ostra {
namespace {

using std::chrono::hours, std::chrono::minutes;
using testing::ElementsAre;

class RemindersTest : public WorldTest {
protected:
  RemindersTest() {
    deviceSDKs().remind = [this](const std::vector<Reminder>& reminders, int32_t badge) {
      for (const Reminder& each : reminders) told.push_back(fmt::format("{} in {}", each.title, each.seconds));
      told.push_back(fmt::format("badge {}", badge));
    };
  }
  std::vector<std::string> told;
};

TEST_F(RemindersTest, OnlyTheFirstReminderWithinTwoHoursIsShown) {
  const auto chosen = [](std::vector<double> seconds) {
    std::vector<PushManager::DueReminder> all;
    for (const double each : seconds) all.push_back({nullptr, each});
    std::vector<double> left;
    for (const PushManager::DueReminder& due : PushManager::choose(all)) left.push_back(due.seconds);
    return left;
  };
  EXPECT_THAT(chosen({7199, 7000, 20000}), ElementsAre(7000, 20000));
  // The next ten hours are divided into five periods. Reminders exactly at the limit of a period, or after ten hours,
  // are never chosen.
  EXPECT_THAT(chosen({0, 7200, 36000, 36001}), ElementsAre());
}

TEST_F(RemindersTest, ReminderForAPassedTimeOfDayComesTomorrow) {
  const auto left = [this](const char* time, minutes present) {
    return PushManager::secondsToTime(time, TimeHelper::StartOfDay(wallTime) + present);
  };
  EXPECT_EQ(left("9.30", minutes(9 * 60 + 29)), 61);
  EXPECT_EQ(left("9.30", minutes(14 * 60 + 5)), (19 * 60 + 25) * 60 + 1);
  EXPECT_EQ(left("18.0", minutes(14 * 60 + 50)), (3 * 60 + 10) * 60 + 1);
}

TEST_F(RemindersTest, EachPlatformShowsItsOwnReminders) {
  loadTable("PushInfo",
      "ListID PushType PushTitle PushTime PushParameter PusDevice\n1 10 day 0 3600\n2 11 foreign 0 90 Android\n"
      "3 0 mine 0 0\n4 15 recruit 0 0\n5 8 shield 0 600");
  loadTable("globals", "ListID NumberValue\nHERO_MIDTIME 10000");
  session().setUserId(7);
  session().setLogin(true);
  const WallTime now = session().serverNow();
  *RecruitModel::LastHeroNormalFreeTimeStamp = now;
  const auto end = [&](PlatformKind platform) {
    told.clear();
    service<Platform>().kind = platform;
    service<OperatingSystem>().exiting += &PushManager::PushLocalNotifications;
    service<OperatingSystem>().quitting = false;
    service<OperatingSystem>().quit();
    service<OperatingSystem>().exiting -= &PushManager::PushLocalNotifications;
    return told;
  };
  EXPECT_THAT(end(PlatformKind::Ios), ElementsAre("day in 3600", "recruit in 10000", "badge 1"));
  EXPECT_THAT(end(PlatformKind::Android), ElementsAre("recruit in 10000", "badge 0"));
  EXPECT_THAT(end(PlatformKind::Editor), ElementsAre());
}

// During a visit, the client has the jobs of the visited player's workshop.
TEST_F(RemindersTest, VisitorGetsNoRemindersForTheVisitedCity) {
  loadTables();
  loadTable("PushInfo", "ListID PushType PushTitle\n1 19 made\n2 18 studied");
  session().setUserId(7);
  session().setLogin(true);
  PlayerInfo& info = PlayerInfo::Instance();
  const WallTime now = session().serverNow();
  info.PlayersWorks[0] = std::make_shared<WorkShopModel>(0, "Work_1", now, now + minutes(10), false);
  PlayerBattleSkillData::Instance().StartStudySkill("Spe_huojian", 1, now, 3 * 60 * 60);
  for (const bool isMine : {true, false}) {
    told.clear();
    info.IsMyCity(isMine);
    PushManager::PushLocalNotifications();
    const std::vector<std::string> atHome{"made in 600", "studied in 10800", "badge 0"}, away{"badge 0"};
    EXPECT_EQ(told, isMine ? atHome : away);
  }
}

// "9.0-22.0" allows a reminder that is due at 11:00, but not one that is due at 03:00.
TEST_F(RemindersTest, RemindersSkipTheNight) {
  loadTable("PushInfo",
      "ListID PushType PushTitle PushAllDay PushTime PushParameter\n1 10 day 0 9.0-22.0 3600\n2 11 always 1 9.0-22.0 "
      "9000");
  session().setUserId(7);
  session().setLogin(true);
  service<Platform>().kind = PlatformKind::Ios;
  const auto toldAt = [this](int hour) {
    wallTime = TimeHelper::StartOfDay(wallTime) + hours(hour);
    told.clear();
    PushManager::PushLocalNotifications();
    return told;
  };
  EXPECT_THAT(toldAt(10), ElementsAre("day in 3600", "always in 9000", "badge 0"));
  EXPECT_THAT(toldAt(2), ElementsAre("always in 9000", "badge 0"));
  EXPECT_THAT(toldAt(22), ElementsAre("always in 9000", "badge 0"));
}

}  // namespace
}  // namespace Ostra
