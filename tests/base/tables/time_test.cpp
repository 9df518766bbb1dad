#include "WorldTest.h"
#include "core/Session.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"
#include "tables/PeriodUpdater.h"
#include "tables/RealTimer.h"
#include "tables/ReckonByTimeModel.h"
#include "tables/TimeHelper.h"

namespace Ostra {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class TimeTest : public WorldTest {
protected:
  void loadTexts() {
    LanguageManager::SetLanguageType(LanguageType::CN);
    std::string rows = "ListID CN\n";
    const char* texts[] = {"{0}m", "{0}s", "{0}s-ago", "{0}m{1}s-ago", "{0}h{1}m-ago", "{0}d{1}h-ago", "{0}m-ago",
        "{0}h{1}m~ago", "{0}d-ago", "D", "H", "M", "S", "{0}days", "{0}hours", "{0}minutes", "{0}seconds", "now",
        "{0}min", "M/d_HH:mm", "{0}d{1}h{2}m{3}s", "{0}d{1}h"};
    for (int i = 0; i < 22; ++i) rows += fmt::format("TimeHelper_{:02} {}\n", i + 1, texts[i]);
    loadTable("Language", rows);
  }
  int64_t after(TimeSpan span) const { return (wallTime + span).time_since_epoch() / 1ms; }
};

TEST_F(TimeTest, DurationsAreFormatted) {
  loadTexts();
  const struct {
    int32_t seconds;
    const char *text, *text2, *text4, *text5, *head;
  } kCases[] = {
      {0, "0s", "00", "0S", "0seconds", "now"},
      {5, "5s", "05", "5S", "5seconds", "now"},
      {60, "1m", "01:00", "1M00S", "1minutes", "1min"},
      {75, "1m15s", "01:15", "1M15S", "1minutes", "1min"},
      {3599, "59m59s", "59:59", "59M59S", "59minutes", "59min"},
      {3600, "60m", "60:00", "1H00M", "1hours", "1H00M"},
      {6000, "100m", "100:00", "1H40M", "1hours", "1H40M"},
      {86399, "1439m59s", "1439:59", "23H59M", "23hours", "23H59M"},
      {90061, "1501m1s", "1501:01", "1D01H", "1days", "1D01H"},
  };
  for (const auto& each : kCases) {
    EXPECT_EQ(TimeHelper::ToTimeText(each.seconds), each.text);
    EXPECT_EQ(TimeHelper::ToTimeText2(each.seconds), each.text2);
    EXPECT_EQ(TimeHelper::ToTimeText4(each.seconds), each.text4);
    EXPECT_EQ(TimeHelper::ToTimeText5(each.seconds), each.text5);
    EXPECT_EQ(TimeHelper::TimeFormatHead(each.seconds), each.head);
  }
  EXPECT_EQ(TimeHelper::ToTimeText4(-5), "");
  EXPECT_EQ(TimeHelper::ToTimeText4(-60), "0S");
  EXPECT_EQ(TimeHelper::ToTimeText5(-1), "00:00");
  EXPECT_EQ(TimeHelper::ToTimeText3(75.5f), "01:15.5");
  EXPECT_EQ(TimeHelper::ToTimeText3(75.25f), "01:15.3");
  EXPECT_EQ(TimeHelper::ToTimeText6(61), "2");
  EXPECT_EQ(TimeHelper::ToTimeText6(0), "0");
  EXPECT_EQ(TimeHelper::ToTimeText7(3600), "1");
}

TEST_F(TimeTest, PastAndRemainingTimesAreFormatted) {
  loadTexts();
  const struct {
    TimeSpan ago;
    const char *text, *text2;
  } kCases[] = {
      {-1h, "0s-ago", "0s-ago"},
      {30s, "30s-ago", "30s-ago"},
      {61s, "1m1s-ago", "1m-ago"},
      {23h + 59min, "23h59m-ago", "23h59m~ago"},
      {49h, "2d1h-ago", "2d-ago"},
  };
  for (const auto& each : kCases) {
    EXPECT_EQ(TimeHelper::GetDateText(wallTime - each.ago), each.text);
    EXPECT_EQ(TimeHelper::GetDateText2(wallTime - each.ago), each.text2);
  }
  EXPECT_EQ(TimeHelper::DateDiff(after(25h + 61s)), "1d1h1m1s");
  EXPECT_EQ(TimeHelper::DateDiffDayHour(after(25h)), "1d1h");
  EXPECT_EQ(TimeHelper::ShowM_D_H_M(after(0s), after(90min)), "3/14_08:00-3/14_09:30");
}

// This time zone has summer time, and its offset was different in 1970.
TEST_F(TimeTest, SummerTimeDoesntShortenCountdowns) {
  World::current().clock.timeZone = "Europe/London";
  EXPECT_EQ(TimeHelper::AllSecs(after(1h)), 3600);
  session().setServerNow(after(10s));
  EXPECT_EQ(TimeHelper::GetCurrentToTarget(after(1h)), 3590);
  EXPECT_EQ(TimeHelper::AllSecs(after(1h)), 3590);
  EXPECT_EQ(TimeHelper::GetCurrentTimeUnix(), after(10s));
  EXPECT_EQ(TimeHelper::DateTimeToJavaLongTime(TimeHelper::JavaLongTimeToDateTime(1234567890123)), 1234567890123);
  const WallTime sunday = std::chrono::sys_days{std::chrono::year{2026} / 3 / 29} + 12h;  // summer time begins
  EXPECT_EQ(TimeHelper::GetMonday(sunday), WallTime(std::chrono::sys_days{std::chrono::year{2026} / 3 / 23}));
}

TEST_F(TimeTest, FormatsDurationsByPatternAndComputesOverlapsOfPeriods) {
  EXPECT_EQ(GameUtility::TimeFormatDD_HH_MM_SS(90061, "left dd:hh:mm:ss"), "01:01:01:");
  EXPECT_EQ(GameUtility::TimeFormatDD_HH_MM_SS(3661, "dd:hh:mm:ss"), "01:01:01");
  EXPECT_EQ(GameUtility::TimeFormat_HH_MM_SS(90061, "hh:mm:ss", true), "25:01:01");
  EXPECT_EQ(GameUtility::TimeFormat_HH_MM_SS(90061, "hh:mm:ss", false), "1:01:01");
  EXPECT_EQ(GameUtility::TimeFormat_MM_SS(3661, "mm:ss"), "61:01");
  EXPECT_EQ(GameUtility::GetLocalTimeTicksByTamp(-1), -1);
  EXPECT_EQ(GameUtility::GetLocalTimeTicksByTamp(0), 621355968000000000 + 8 * 36000000000);

  const auto at = [&](int hour) { return wallTime + std::chrono::hours(hour); };
  EXPECT_EQ(TimeHelper::GetOverlayTime(at(10), at(12), at(12), at(14)), 0h);
  EXPECT_EQ(TimeHelper::GetOverlayTime(at(10), at(12), at(11), at(14)), 1h);
  EXPECT_EQ(TimeHelper::GetOverlayTime(at(10), at(14), at(11), at(12)), 1h);
}

TEST_F(TimeTest, CountdownEndsByTheServerClock) {
  int finished = 0;
  ReckonByTimeModel countdown{Callback<>([&] { ++finished; })};
  countdown.FinishTime = countdown.StartTime + 1h;
  EXPECT_EQ(countdown.GetAllSecond(), 3600);
  countdown.Start();
  frames(30);
  EXPECT_EQ(finished, 0);
  session().setServerNow(after(59min));
  frames(5, 10);
  EXPECT_EQ(countdown.LeftTime(), 7s);  // 1 hour, minus the 3 s, 59 min and 50 s that have passed above
  frames(20, 1);
  EXPECT_EQ(finished, 1);
  EXPECT_EQ(countdown.GetAllSecond(), 0);

  ReckonByTimeModel past(std::to_string(after(-1h)), 0);
  frames(2);
  EXPECT_EQ(past.GetAllSecond(), 0);
  EXPECT_THROW(ReckonByTimeModel("soon", 5), Error);
}

struct Listener : RealTimerListener {
  std::vector<int64_t> spans;
  void RealTimerUpdate(TimeSpan delta) override { spans.push_back(delta / 1ms); }
};

TEST_F(TimeTest, RealTimerIgnoresTheTimeScale) {
  Listener listener;
  World::current().clock.setTimeScale(0);
  RealTimer::Instance().AddListener(&listener);
  RealTimer::Instance().AddListener(&listener);
  frames(8, 0.3);
  RealTimer::Instance().RemoveListener(&listener);
  frames(8, 0.3);
  EXPECT_THAT(listener.spans, ElementsAre(0, 0, 1200, 1200));
}

TEST_F(TimeTest, PeriodUpdaterSpreadsItsCallsOverTheDuration) {
  const Ref<Object> object = makeObject("object");
  const Ref<PeriodUpdater> updater = object->add<PeriodUpdater>();
  std::vector<std::pair<int, uint64_t>> calls;
  updater->Begin(5, 1.25f, 0,
      Callback<int32_t>([&](int32_t number) { calls.emplace_back(number, World::current().clock.frame()); }));
  frames(20);
  EXPECT_THAT(
      calls, ElementsAre(std::pair(0, 3), std::pair(1, 6), std::pair(2, 9), std::pair(3, 12), std::pair(4, 15)));
  EXPECT_FALSE(updater);
  EXPECT_TRUE(object);
}

}  // namespace
}  // namespace Ostra
