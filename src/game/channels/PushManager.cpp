#include "channels/PushManager.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "account/PlayerInfo.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "buildings/ProducedResource.h"
#include "buildings/WorkShopModel.h"
#include "core/GameResType.h"
#include "core/RunPlatformHelper.h"
#include "core/Session.h"
#include "heroes/DraftModel.h"
#include "heroes/PlayerBattleSkillData.h"
#include "heroes/RecruitModel.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerSpoilData.h"
#include "state/BuffContainer.h"
#include "state/RecoverManager.h"
#include "state/UserBuffManager.h"
#include "tables/ExcelData.h"
#include "tables/PushInfoTableItem.h"
#include "tables/TimeHelper.h"

namespace Ostra {

namespace {

using SecondsUntilReminder = std::optional<double>;  // seconds from now; none: no reminder

WallTime now() { return session().serverNow(); }
double secondsTo(WallTime time) { return std::chrono::duration<double>(time - now()).count(); }
SecondsUntilReminder ifAny(double seconds) { return seconds > 0 ? SecondsUntilReminder(seconds) : std::nullopt; }

std::vector<PlayerInfo::Building> buildings() {
  const auto city = PlayerInfo::Instance().MapRawData();
  return city ? city->GetBuildingDatas() : std::vector<PlayerInfo::Building>();
}

// Returns the seconds until all buildings that produce this resource are full.
template <const char* const& resource>
SecondsUntilReminder toFull(const PushInfoTableItem&) {
  float longest = 0;
  for (const auto& building : buildings())
    if (producedResource(*building) == resource) longest = std::max(longest, building->GetLeftProduceTime(now()));
  return longest;
}

SecondsUntilReminder atTime(const PushInfoTableItem& row) {
  return PushManager::secondsToTime(row.PushTime, World::current().clock.now());
}

SecondsUntilReminder after(const PushInfoTableItem& row) { return row.PushParameter; }

SecondsUntilReminder beforeShieldEnds(const PushInfoTableItem& row) {
  const auto shield = GameData::ServerBuffData::Instance().GetBuffByAction(UserBuff::BuffAction::BUFF_TYPE_SHIELD);
  if (!shield) return {};
  return secondsTo(TimeHelper::JavaLongTimeToDateTime(shield->endTime)) - row.PushParameter;
}

SecondsUntilReminder toFullPoints(const PushInfoTableItem&) {
  const auto& points = PlayerApRecoverManager::Instance();
  return points.RecoverAllAddSeconds() + points.RecoverSeconds();
}

SecondsUntilReminder toFreeRecruit(const PushInfoTableItem&) {
  return ifAny(RecruitModel::GetLastHeroNormalFreeTimeSeconds());
}
SecondsUntilReminder toDraft(const PushInfoTableItem&) { return ifAny(DraftModel::GetLastDraftSeconds()); }

SecondsUntilReminder toSpoil(const PushInfoTableItem&) {
  const auto& spoils = HotScriptClassMapping::PlayerSpoilData;
  int32_t seconds = 0;
  if (spoils && spoils->IsInit()) spoils->SetSum(seconds);
  return ifAny(seconds);
}

SecondsUntilReminder toBuilt(const PushInfoTableItem&) {
  for (const auto& building : buildings())
    if (const TimeSpan left = building->GetLeftBuildTime(now()); building->is_Creating != 0 && left > TimeSpan(0))
      return std::chrono::floor<std::chrono::seconds>(left).count();
  return {};
}

SecondsUntilReminder toStudied(const PushInfoTableItem&) {
  const auto& tactics = PlayerBattleSkillData::Instance();
  return tactics.IsStudingSkill() ? ifAny(std::floor(secondsTo(tactics.StudyTime.FinishTime))) : std::nullopt;
}

SecondsUntilReminder toMade(const PushInfoTableItem&) {
  const auto& jobs = PlayerInfo::Instance().PlayersWorks;
  return jobs.empty() ? std::nullopt : ifAny(std::floor(secondsTo(jobs.rbegin()->second->FinishTimeStamp)));
}

// During a visit, the loaded data belongs to another player. Then there is no reminder.
template <SecondsUntilReminder (*due)(const PushInfoTableItem&)>
SecondsUntilReminder atHome(const PushInfoTableItem& row) {
  return PlayerInfo::Instance().IsMyCity() ? due(row) : std::nullopt;
}

struct PhoneReminderConfig {
  int32_t type;
  SecondsUntilReminder (*due)(const PushInfoTableItem& row);
  // True: the reminder appears on all phones; false: only on iPhones, and only if the column PusDevice is empty.
  bool isEverywhere = false;
  bool isCounted = false;  // adds 1 to the badge on the game's icon, even if the reminder isn't due
};
constexpr PhoneReminderConfig kReminderConfigs[] = {
    {.type = PushManager::goldMine, .due = &atHome<&toFull<GameResType::Gold>>, .isCounted = true},
    {.type = PushManager::oilWell, .due = &atHome<&toFull<GameResType::Elixir>>, .isCounted = true},
    {PushManager::forenoon, &atTime},
    {PushManager::afternoon, &atTime},
    {PushManager::vitality, &atHome<&toFullPoints>, true},
    {PushManager::threeDays, &after},
    {PushManager::sevenDays, &after},
    {PushManager::tenDays, &after},
    {PushManager::shieldEnd, &beforeShieldEnds},
    {PushManager::shieldRemaining, &beforeShieldEnds},
    {PushManager::oneDays, &after},
    {PushManager::twoDays, &after},
    {PushManager::fiveDays, &after},
    {PushManager::fifteenDays, &after},
    {PushManager::thirtyDays, &after},
    {PushManager::freeRecruit, &toFreeRecruit, true},
    {PushManager::spoilsOfWar, &atHome<&toSpoil>, true},
    {PushManager::mainCity, &atHome<&toBuilt>, true},
    {PushManager::science, &atHome<&toStudied>, true},
    {PushManager::workshop, &atHome<&toMade>, true},
    {PushManager::conscription, &toDraft, true},
    {PushManager::closeAnReward, &atTime},
};

}  // namespace

double PushManager::secondsToTime(const std::string& hourAndMinute, WallTime now) {
  using std::chrono::minutes, std::chrono::seconds;
  const size_t point = std::min(hourAndMinute.find('.'), hourAndMinute.size());
  const auto numberIn = [&](size_t from, size_t to) {
    int number = 0;
    if (from < to) std::from_chars(hourAndMinute.data() + from, hourAndMinute.data() + to, number);
    return number;
  };
  const minutes wanted(numberIn(0, point) * 60 + numberIn(point + 1, hourAndMinute.size()));
  const minutes present = std::chrono::floor<minutes>(now - TimeHelper::StartOfDay(now));
  const minutes left = wanted - present + minutes(wanted < present ? 24 * 60 : 0);
  return std::chrono::duration<double>(left + seconds(1)).count();
}

// The column PushTime may contain a period, such as "9.0-22.0" for 9:00 to 22:00. A single time, such as "9.30", allows
// the reminder at all hours.
bool PushManager::IsPushNotification(const PushInfoTableItem& row, WallTime at) {
  const std::string_view hours = row.PushTime;
  const size_t dash = hours.find('-');
  if (row.PushAllDay == 1 || dash == std::string_view::npos) return true;
  if (hours.find('-', dash + 1) != std::string_view::npos) return false;
  const auto numberOf = [](std::string_view text) {
    double number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
  };
  const auto minutes = std::chrono::floor<std::chrono::minutes>(at - TimeHelper::StartOfDay(at)).count();
  const double time = static_cast<double>(minutes / 60) + static_cast<double>(minutes % 60) / 100;
  return numberOf(hours.substr(0, dash)) < time && time < numberOf(hours.substr(dash + 1));
}

// Returns the first reminder of each of the next five periods of two hours.
std::vector<PushManager::DueReminder> PushManager::choose(std::vector<DueReminder> all) {
  constexpr double kWindow = 2 * 60 * 60;
  constexpr int kWindows = 5;
  std::ranges::stable_sort(all, {}, &DueReminder::seconds);
  std::vector<DueReminder> chosen;
  for (int i = 0; i < kWindows; ++i) {
    const auto first = std::ranges::find_if(
        all, [&](const DueReminder& due) { return due.seconds > i * kWindow && due.seconds < (i + 1) * kWindow; });
    if (first != all.end()) chosen.push_back(*first);
  }
  return chosen;
}

void PushManager::PushLocalNotifications() {
  if (!deviceSDKs().remind || RunPlatformHelper::IsEditor() || !session().isLogin()) return;
  Log::info("=-----设置本地推送-----=");
  int32_t badge = 0;
  std::vector<DueReminder> all;
  for (const PushInfoTableItem& row : ExcelData::GetPushInfoDic()) {
    const PhoneReminderConfig* const kind =
        std::ranges::find(kReminderConfigs, row.PushType, &PhoneReminderConfig::type);
    if (kind == std::end(kReminderConfigs)) {
      Log::error("Get Push Type Error,Check PushInfo List");
      continue;
    }
    if (!kind->isEverywhere && !(row.PusDevice.empty() && RunPlatformHelper::IsIPhone())) continue;
    badge += kind->isCounted;
    if (const SecondsUntilReminder seconds = kind->due(row)) all.push_back({&row, *seconds});
  }
  std::vector<Reminder> reminders;
  // The choice ignores the allowed hours: a reminder that isn't allowed still takes the place of later ones.
  for (const DueReminder& due : choose(std::move(all)))
    if (IsPushNotification(
            *due.row, World::current().clock.now() + std::chrono::seconds(static_cast<int64_t>(due.seconds))))
      reminders.push_back({due.row->PushTitle, due.row->PushContent, toInt(due.seconds)});
  deviceSDKs().remind(reminders, badge);
}

}  // namespace Ostra
