#include "tables/TimeHelper.h"

#include <date/tz.h>

#include <cmath>

#include "core/FormatText.h"
#include "core/Session.h"
#include "tables/LanguageManager.h"

namespace Ostra {

namespace {

using namespace std::chrono_literals;
using Days = std::chrono::days;

constexpr int32_t kDay = 86400, kHour = 3600, kMinute = 60;

std::string text(int number, const ValueList& arguments = {}) {
  return LanguageManager::GetLanguageText(fmt::format("TimeHelper_{:02}", number), arguments);
}

WallTime deviceNow() { return World::current().clock.now(); }

const date::time_zone* here() {
  const std::string& name = World::current().clock.timeZone;
  return name.empty() ? date::current_zone() : date::locate_zone(name);
}

date::local_time<TimeSpan> toLocal(WallTime date) { return here()->to_local(date); }
WallTime fromLocal(date::local_time<TimeSpan> time) { return here()->to_sys(time, date::choose::earliest); }

// Splits a duration into days, hours, minutes and seconds. For a negative duration, none of them is positive.
struct DurationParts {
  explicit DurationParts(TimeSpan span)
      : days(static_cast<int32_t>(span / Days(1))),
        hours(static_cast<int32_t>(span % Days(1) / 1h)),
        minutes(static_cast<int32_t>(span % 1h / 1min)),
        seconds(static_cast<int32_t>(span % 1min / 1s)) {}
  int32_t days, hours, minutes, seconds;
};

std::string ago(WallTime date, int minutes, int hours, int days) {
  const TimeSpan span = deviceNow() - date;
  const DurationParts parts(span);
  if (span < 1min) {
    const double seconds = std::nearbyint(std::chrono::duration<double>(span).count());
    return text(3, {static_cast<int32_t>(std::max(seconds, 0.0))});
  }
  if (span < 1h) return text(minutes, {parts.minutes, parts.seconds});
  if (span < 24h) return text(hours, {parts.hours, parts.minutes});
  return text(days, {parts.days, parts.hours});
}

std::string roundedUp(int32_t seconds, int32_t unit) {
  return fmt::format("{:.0f}", std::ceil(static_cast<double>(seconds) / unit) + 0.0);
}

std::string replaced(std::string_view pattern, std::string_view mark, const std::string& with) {
  std::string text(pattern);
  for (size_t at = 0; (at = text.find(mark, at)) != std::string::npos; at += with.size())
    text.replace(at, mark.size(), with);
  return text;
}

std::string padded(int32_t number) { return fmt::format("{:0>2}", number); }

}  // namespace

WallTime TimeHelper::JavaLongTimeToDateTime(int64_t milliseconds) { return TypeConverter<WallTime>::at(milliseconds); }

int64_t TimeHelper::DateTimeToJavaLongTime(WallTime date) { return date.time_since_epoch() / 1ms; }
int64_t TimeHelper::GetCurrentTimeUnix() { return DateTimeToJavaLongTime(session().serverNow()); }

int64_t TimeHelper::GetCurrentTimeUnix(WallTime date) {
  return static_cast<int64_t>(std::nearbyint(std::chrono::duration<double>(date.time_since_epoch()).count())) * 1000;
}

double TimeHelper::GetCurrentToTarget(int64_t milliseconds) {
  return std::chrono::duration<double>(JavaLongTimeToDateTime(milliseconds) - session().serverNow()).count();
}

double TimeHelper::AllSecs(int64_t milliseconds) { return GetCurrentToTarget(milliseconds); }

std::string TimeHelper::GetDateText(WallTime date) { return ago(date, 4, 5, 6); }
std::string TimeHelper::GetDateText2(WallTime date) { return ago(date, 7, 8, 9); }

std::string TimeHelper::ToTimeText(int32_t seconds) {
  std::string written = seconds > 59 ? text(1, {seconds / 60}) : "";
  if (seconds % 60 > 0 || written.empty()) written += text(2, {seconds % 60});
  return written;
}

std::string TimeHelper::ToTimeText2(int32_t seconds) {
  return (seconds > 59 ? fmt::format("{:02}:", seconds / 60) : "") + formatText("{0:00}", {seconds % 60});
}

std::string TimeHelper::ToTimeText3(float seconds) {
  const float minutes = std::trunc(seconds / 60);
  return (minutes >= 1 ? fmt::format("{:02.0f}:", minutes) : "") + formatText("{0:00.0}", {std::fmod(seconds, 60.0f)});
}

std::string TimeHelper::ToTimeText4(int32_t seconds) {
  struct Unit {
    int32_t length, next;
    int text;
  };
  static constexpr Unit kUnits[] = {{kDay, kHour, 10}, {kHour, kMinute, 11}, {kMinute, 1, 12}};
  for (const Unit& unit : kUnits)
    if (seconds >= unit.length)
      return fmt::format("{}{}{:02}{}", seconds / unit.length, text(unit.text), seconds % unit.length / unit.next,
          text(unit.text + 1));
  return seconds % 60 < 0 ? "" : fmt::format("{}{}", seconds % 60, text(13));
}

std::string TimeHelper::ToTimeText5(int32_t seconds) {
  if (seconds >= kDay) return text(14, {seconds / kDay});
  if (seconds >= kHour) return text(15, {seconds / kHour});
  if (seconds >= kMinute) return text(16, {seconds / kMinute});
  return seconds % 60 < 0 ? "00:00" : text(17, {seconds % 60});
}

std::string TimeHelper::ToTimeText6(int32_t seconds) { return roundedUp(seconds, kMinute); }
std::string TimeHelper::ToTimeText7(int32_t seconds) { return roundedUp(seconds, kHour); }

std::string TimeHelper::TimeFormatHead(int32_t seconds) {
  if (seconds < kMinute) return text(18);
  return seconds < kHour ? text(19, {seconds / kMinute}) : ToTimeText4(seconds);
}

std::string TimeHelper::DateDiff(int64_t milliseconds) {
  const DurationParts left(JavaLongTimeToDateTime(milliseconds) - deviceNow());
  return text(21, {left.days, left.hours, left.minutes, left.seconds});
}

std::string TimeHelper::DateDiffDayHour(int64_t milliseconds) {
  const DurationParts left(JavaLongTimeToDateTime(milliseconds) - deviceNow());
  return text(22, {left.days, left.hours});
}

std::string TimeHelper::ShowM_D_H_M(int64_t begin, int64_t end) {
  const std::string pattern = text(20);
  return FormatDate(JavaLongTimeToDateTime(begin), pattern) + "-" + FormatDate(JavaLongTimeToDateTime(end), pattern);
}

TimeSpan TimeHelper::GetOverlayTime(WallTime start0, WallTime end0, WallTime start1, WallTime end1) {
  return std::max(std::min(end0, end1) - std::max(start0, start1), TimeSpan(0));
}

WallTime TimeHelper::GetMonday(WallTime date) {
  const auto day = date::floor<date::days>(toLocal(date));
  return fromLocal(day - (date::weekday(day) - date::Monday));
}

WallTime TimeHelper::StartOfDay(WallTime date) { return fromLocal(date::floor<date::days>(toLocal(date))); }

std::string TimeHelper::FormatDate(WallTime date, std::string_view pattern) {
  const auto local = toLocal(date);
  const auto day = date::floor<date::days>(local);
  const date::year_month_day calendar(day);
  const date::hh_mm_ss time(local - day);
  const auto field = [&](char letter) -> int {
    switch (letter) {
      case 'y': return static_cast<int>(calendar.year());
      case 'M': return static_cast<int>(static_cast<unsigned>(calendar.month()));
      case 'd': return static_cast<int>(static_cast<unsigned>(calendar.day()));
      case 'H': return static_cast<int>(time.hours().count());
      case 'm': return static_cast<int>(time.minutes().count());
      case 's': return static_cast<int>(time.seconds().count());
      default: return -1;
    }
  };

  std::string text;
  for (size_t at = 0, end; at < pattern.size(); at = end) {
    end = std::min(pattern.find_first_not_of(pattern[at], at), pattern.size());
    const int value = field(pattern[at]);
    if (value < 0)
      text.append(pattern, at, end - at);
    else
      text += fmt::format("{:0{}}", end - at == 2 ? value % 100 : value, end - at);
  }
  return text;
}

namespace GameUtility {

std::string TimeFormatDD_HH_MM_SS(int32_t seconds, std::string_view pattern) {
  const std::string_view from = seconds >= kDay ? "dd" : "hh";
  pattern.remove_prefix(std::min(pattern.find(from), pattern.size()));
  if (seconds >= kDay) pattern = pattern.substr(0, pattern.find("ss"));
  std::string text = replaced(pattern, "dd", padded(seconds / kDay));
  text = replaced(text, "hh", padded(seconds % kDay / kHour));
  text = replaced(text, "mm", padded(seconds % kHour / kMinute));
  return replaced(text, "ss", padded(seconds % kMinute));
}

std::string TimeFormat_HH_MM_SS(int32_t seconds, std::string_view pattern, bool daytohour) {
  const int32_t hours = daytohour ? seconds / kHour : seconds % kDay / kHour;
  const std::string text = replaced(pattern, "hh", std::to_string(hours));
  return replaced(replaced(text, "mm", padded(seconds % kHour / kMinute)), "ss", padded(seconds % kMinute));
}

std::string TimeFormat_MM_SS(int32_t seconds, std::string_view pattern) {
  return replaced(replaced(pattern, "mm", padded(seconds / kMinute)), "ss", padded(seconds % kMinute));
}

int64_t GetLocalTimeTicksByTamp(int64_t milliseconds) {
  constexpr int64_t kTicksAt1970 = 621355968000000000;
  if (milliseconds == -1) return -1;
  return kTicksAt1970 + toLocal(TimeHelper::JavaLongTimeToDateTime(milliseconds)).time_since_epoch().count() * 10;
}

}  // namespace GameUtility

const MemberTable<TimeHelper> kTimeHelper =
    Members<&TimeHelper::JavaLongTimeToDateTime, &TimeHelper::DateTimeToJavaLongTime,
        taking<>(&TimeHelper::GetCurrentTimeUnix), taking<WallTime>(&TimeHelper::GetCurrentTimeUnix),
        &TimeHelper::GetCurrentToTarget, &TimeHelper::AllSecs, &TimeHelper::GetDateText, &TimeHelper::GetDateText2,
        &TimeHelper::ToTimeText, &TimeHelper::ToTimeText2, &TimeHelper::ToTimeText3, &TimeHelper::ToTimeText4,
        &TimeHelper::ToTimeText5, &TimeHelper::ToTimeText6, &TimeHelper::ToTimeText7, &TimeHelper::TimeFormatHead,
        &TimeHelper::DateDiff, &TimeHelper::DateDiffDayHour, &TimeHelper::ShowM_D_H_M, &TimeHelper::GetOverlayTime,
        &TimeHelper::GetMonday, &TimeHelper::StartOfDay, &TimeHelper::FormatDate, &GameUtility::TimeFormatDD_HH_MM_SS,
        &GameUtility::TimeFormat_HH_MM_SS, &GameUtility::TimeFormat_MM_SS, &GameUtility::GetLocalTimeTicksByTamp>{};

}  // namespace Ostra
