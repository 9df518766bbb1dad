#include "Activities.h"

#include <algorithm>
#include <charconv>

#include "../Cities.h"
#include "../Handlers.h"
#include "net/messages/City.h"
#include "rules/Days.h"
#include "tables/TimeCountTableItem.h"
#include "tables/payTableItem.h"
#include "tables/reqTableItem.h"

namespace Ostra {

namespace {

constexpr std::string_view kGrowth = "Growth", kPrivilege = "Tequan", kGift = "Gift";
constexpr int32_t kMonth = 30;

JsonObject* find(City& city, std::string_view name) {
  for (Json& each : listIn(city.stored, field::kActivities))
    if (each.at(key::kCodename) == Json(name)) return &each.as_object();
  return nullptr;
}

// A goal of an activity: the number that the player must reach, and the id of the reward in the table req.
struct ActivityGoal {
  int32_t num;
  std::string gains;
};

bool isDaily(const GameTables& tables, std::string_view name) {  // the activity has the same reward for each day
  return tables.get<reqTableItem>().find(fmt::format("act_{}_day", name)) != nullptr;
}

std::vector<ActivityGoal> goalsOf(const GameTables& tables, std::string_view name, int32_t days) {
  const std::string start = fmt::format("act_{}_", name);
  const auto rows = tables.get<reqTableItem>();
  std::vector<ActivityGoal> goals;
  if (isDaily(tables, name)) {
    for (int32_t day = 1; day <= days; ++day) goals.push_back({day, start + "day"});
    return goals;
  }
  for (const reqTableItem& row : rows) {
    const std::string_view id = row.ListID.view();
    if (!id.starts_with(start)) continue;
    int32_t num = 0;
    std::from_chars(id.data() + start.size(), id.data() + id.size(), num);
    goals.push_back({num, std::string(id)});
  }
  return goals;
}

// Leaves out the days before the last one that the player has collected. Otherwise, a monthly card that is always
// renewed would have a goal for each day since it was bought first.
std::vector<ActivityGoal> goalsOf(City& city, const JsonObject& activity) {
  const auto day = [&](JsonKey time) { return rules::dayOf(fromMs(activity.at(time))); };
  std::vector<ActivityGoal> goals =
      goalsOf(city.tables, nameOf(activity), static_cast<int32_t>(day(key::kEndTime) - day(key::kBeginTime)));
  const JsonArray& taken = activity.at(key::kRewards).as_array();
  if (!taken.empty() && isDaily(city.tables, nameOf(activity)))
    std::erase_if(
        goals, [last = jsonInteger<int32_t>(taken.back())](const ActivityGoal& goal) { return goal.num < last; });
  return goals;
}

int32_t progressIn(City& city, const JsonObject& activity) {
  const std::string name = nameOf(activity);
  if (name == kGrowth) return city.level();
  if (std::ranges::count(WeekEvent::kAll, name) > 0) return number(activity, key::kValue);
  return static_cast<int32_t>(rules::dayOf(city.now) - rules::dayOf(timeIn(activity, key::kBeginTime))) + 1;
}

void add(City::Prices& all, const City::Prices& more) {
  for (const rules::Price& each : more) {
    const auto same = std::ranges::find_if(
        all, [&](const rules::Price& held) { return held.catalog == each.catalog && held.type == each.type; });
    if (same == all.end())
      all.push_back(each);
    else
      same->num += each.num;
  }
}

// Returns the earned rewards that the player hasn't collected yet, and marks them as collected.
City::Prices takeDue(City& city, JsonObject& activity) {
  City::Prices due;
  JsonArray& taken = listIn(activity, key::kRewards);
  const int32_t reached = progressIn(city, activity);
  for (const ActivityGoal& goal : goalsOf(city, activity)) {
    const Json mark(std::to_string(goal.num));
    if (goal.num > reached || std::ranges::count(taken, mark) > 0) continue;
    taken.push_back(mark);
    add(due, city.prices(goal.gains));
  }
  // Days are always collected together with all days before, so the last one is enough.
  if (!taken.empty() && isDaily(city.tables, nameOf(activity))) taken.erase(taken.begin(), taken.end() - 1);
  return due;
}

// Starts an activity. Its time ends at midnight after this number of days; 0: it has no end time. Some activities end
// earlier, when the player reaches a level.
void begin(City& city, std::string_view name, WallTime begun, int32_t days) {
  const int64_t day = rules::dayOf(begun), from = toMs(rules::midnight(day)),
                to = days > 0 ? toMs(rules::endAfterDays(begun, days)) : 0;
  listIn(city.stored, field::kActivities)
      .push_back({{key::kEntryId, day}, {key::kCodename, name}, {key::kBeginTime, from}, {key::kEndTime, to},
          {key::kDisplayBeginTime, from}, {key::kDisplayEndTime, to}, {key::kValue, 0}, {key::kRewards, JsonArray()}});
}

bool isOver(City& city, const JsonObject& activity) {
  const auto* const count = city.tables.get<TimeCountTableItem>().find(nameOf(activity));
  const bool isOutgrown = count && count->OverLevel != -1 && city.level() >= count->OverLevel;
  const Json& end = activity.at(key::kEndTime);
  return isOutgrown || (end != 0 && city.isOver(fromMs(end)));
}

// Ends activities that are over. The player gets all earned rewards that they haven't collected yet.
void endExpiredActivities(City& city) {
  City::Prices left;
  JsonArray& running = listIn(city.stored, field::kActivities);
  for (Json& each : running)
    if (isOver(city, each.as_object())) add(left, takeDue(city, each.as_object()));
  eraseIf(running, [&](const Json& each) { return isOver(city, each.as_object()); });
  groupIn(city.stored, field::kWho)[key::kPrivilege] = find(city, kPrivilege) ? 1 : 0;
  if (!left.empty()) city.gain(left);
}

Json definitionOf(City& city, const JsonObject& activity) {
  const Json& name = activity.at(key::kCodename);
  JsonArray contents;
  for (const ActivityGoal& goal : goalsOf(city, activity)) {
    JsonArray gains;
    for (const rules::Price& gain : city.prices(goal.gains))
      gains.push_back({{"type", gain.type}, {"num", gain.num}, {"store", gain.catalog}});
    contents.push_back({{"codeName", name}, {"num", goal.num}, {"reward", {{"storage", gains}}}});
  }
  return {{"activityId", activity.at(key::kEntryId)}, {"codename", name}, {"noticeInfo", ""}, {"repairCount", 0},
      {"repairCostType", ""}, {"repairCostBaseNum", 0}, {"repairCostUpdateNum", 0}, {"contents", contents},
      {"days", JsonObject()}};
}

// Tells the client if the player has just reached a goal, so that a red dot appears at once.
void tellIfReached(City& city, const JsonObject& activity, int32_t before, int32_t now) {
  const auto isReached = [&](const ActivityGoal& goal) { return before < goal.num && goal.num <= now; };
  if (std::ranges::any_of(goalsOf(city, activity), isReached)) city.tell("C2S_Activity_Update", activitiesOf(city));
}

Json tellActivities(City& city, const C2S_Activity_Update&) { return activitiesOf(city); }

JsonArray takeReward(City& city, const C2S_Activity_Reward& asked) {
  JsonObject* const activity = find(city, asked.codename);
  if (!activity) return {};  // the activity has just ended, and the player has got its rewards
  const City::Prices due = takeDue(city, *activity);
  if (due.empty()) throw Refusal("The activity '{}' has no reward now", asked.codename);
  JsonArray gained = city.gain(due);
  city.tell("C2S_Activity_Update", activitiesOf(city));
  return gained;
}

const Handlers kActivities = {tellActivities, takeReward};

}  // namespace

int32_t WeekEvent::lastGoal(const GameTables& tables, std::string_view name) {
  int32_t last = 0;
  for (const ActivityGoal& goal : goalsOf(tables, name, 0)) last = std::max(last, goal.num);
  return last;
}

void countForEvent(City& city, std::string_view event, int32_t amount) {
  JsonObject* const running = find(city, event);
  if (!running || amount <= 0) return;
  // On Monday, unclaimed prizes of the last week are paid out before its event ends: they count for that event.
  const int64_t week = rules::weekOf(timeIn(*running, key::kBeginTime));
  const int32_t score = addTo(*running, key::kValue, amount);
  city.cities.ranks.storeEventScore(city.id, week, score);
  tellIfReached(city, *running, score - amount, score);
}

void beginActivitiesOfDay(City& city) {
  endExpiredActivities(city);
  const int64_t week = rules::weekOf(city.now);
  const std::string_view event = WeekEvent::ofWeek(week);
  if (!find(city, event)) begin(city, event, rules::beginningOfWeek(week), 7);
  markLevels(city, city.level());
  // If the player was online at midnight, there may be a new reward.
  city.tell("C2S_Activity_Update", activitiesOf(city));
}

void markLevels(City& city, int32_t before) {
  endExpiredActivities(city);
  const std::string time = std::to_string(toMs(city.now));
  for (const TimeCountTableItem& row : city.tables.get<TimeCountTableItem>()) {
    if (city.level() < row.Num) continue;
    const std::string key = fmt::format("{}{}", row.Action.view(), row.Num);
    Json& mark = groupIn(city.stored, field::kLongValues)[key];
    if (mark.is_number() && mark != 0) continue;
    mark = toMs(city.now);
    city.tell("C2S_Remember_Time_Push", {{"type", "Long"}, {"key", key}, {"value", time}});
    const bool isOutgrown = row.OverLevel != -1 && city.level() >= row.OverLevel;
    if (!isOutgrown && !goalsOf(city.tables, row.ListID, row.OverDays).empty())
      begin(city, row.ListID, city.now, row.OverDays);
  }
  if (const JsonObject* const fund = find(city, kGrowth)) tellIfReached(city, *fund, before, city.level());
}

// Returns whether the player has ever paid for this product. It has a row for each edition of the client.
static bool hasPaidFor(City& city, const payTableItem& product) {
  return std::ranges::any_of(city.stored.serverOnly.charged, [&](const std::string& id) {
    const auto* const paid = city.tables.get<payTableItem>().find(id);
    return id == product.ListID.view() ||
           (paid && !product.PayID_Alias.empty() && paid->PayID_Alias == product.PayID_Alias);
  });
}

// Some purchases can be made only once. If the player pays for one a second time, returns gems of the same value
// instead.
City::Prices deliver(City& city, const payTableItem& bought) {
  constexpr int32_t kPriceOfGem = 10;
  const std::string_view kind = bought.Action;
  const bool isFirst = !hasPaidFor(city, bought);
  if (isFirst) city.stored.serverOnly.charged.push_back(bought.ListID.str());
  const bool isOnce = kind == kGrowth || kind == kGift;
  if (isOnce && !isFirst) return {{"Gem", "Gem", bought.CostNumber / kPriceOfGem}};

  const int32_t times = isFirst && bought.isFirstDouble ? 2 : 1;
  City::Prices gains;
  if (bought.ResNumber > 0) gains.push_back({bought.ResType, bought.ResType, bought.ResNumber * times});
  if (kind == kGift) add(gains, city.prices(bought.LimitedGiftID));
  if (kind.empty() || kind == kGift) return gains;
  JsonObject* const running = find(city, kind);
  if (running && kind != kGrowth)  // a monthly purchase that is still running: extends it by a month
    (*running)[key::kEndTime] = (*running)[key::kDisplayEndTime] = toMs(endOf(*running) + std::chrono::days(kMonth));
  if (!running) begin(city, kind, city.now, kind == kGrowth ? 0 : kMonth);
  if (kind == kPrivilege) groupIn(city.stored, field::kWho)[key::kPrivilege] = 1;
  return gains;
}

Json activitiesOf(City& city) {
  JsonArray definitions;
  for (const Json& each : listIn(city.stored, field::kActivities))
    definitions.push_back(definitionOf(city, each.as_object()));
  JsonArray running = listIn(city.stored, field::kActivities);
  for (Json& each : running) each.as_object()[key::kValue] = progressIn(city, each.as_object());
  JsonArray charged;
  for (const payTableItem& product : city.tables.get<payTableItem>())
    if (hasPaidFor(city, product)) charged.push_back(Json(product.ListID.str()));
  return {{"clientActivityDefs", definitions}, {"activitys", running}, {"charged", charged},
      {"privilege", groupIn(city.stored, field::kWho)[key::kPrivilege]}};
}

}  // namespace Ostra
