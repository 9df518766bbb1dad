#include "service/requests/Activities.h"
#include "ServiceCityTest.h"
#include "rules/Days.h"

namespace Ostra {
namespace {

using std::chrono::hours;

class Activities : public ServiceCity {
protected:
  std::string take(const char* name) { return pushes(send("C2S_Activity_Reward", {name})); }
  std::string buy(const char* item) { return pushes(send("C2S_Charge", {cities.orders.add(kAnn.longId(), item)})); }
  Json find(std::string_view name) {
    const JsonArray told = send("C2S_Activity_Update");
    for (const Json& each : told.back().at("data").at("activitys").as_array())
      if (each.at("codename") == Json(name)) return each;
    return {};
  }
  void passDays(int days) {
    now += hours(24 * days);
    city();
  }
  int64_t privilege() { return city().at("userExInfoVO").at("privilege").to_number<int64_t>(); }
};

TEST_F(Activities, MonthCardGivesGemsOncePerDay) {
  EXPECT_EQ(buy("pay_MonthCard"), "Gem 300, Exp_Vip 300");
  EXPECT_EQ(take("MonthCard"), "Gem 100");
  EXPECT_THROW(take("MonthCard"), Refusal);
  passDays(3);
  EXPECT_EQ(take("MonthCard"), "Gem 300");  // 100 gems for each of the three days
  EXPECT_EQ(buy("pay_MonthCard"), "Gem 300, Exp_Vip 300");
  const int64_t before = amountOf("gem");
  passDays(100);  // when the card ends, the player gets the gems that weren't taken
  EXPECT_EQ(find("MonthCard"), Json());
  EXPECT_GE(amountOf("gem"), before + 56 * 100);
}

// Otherwise, a card that is always renewed would make the login's answer longer each day. Older versions stored all
// collected days.
TEST_F(Activities, RenewedMonthCardOmitsDaysBeforeTheLastCollectedOne) {
  constexpr int kMonths = 36, kFirstDays = 1000;
  for (int i = 0; i < kMonths; ++i) buy("pay_MonthCard");
  passDays(kFirstDays - 1);
  EXPECT_EQ(take("MonthCard"), "Gem 100000");
  const auto firstDay = [this] {
    const JsonArray told = send("C2S_Activity_Update");
    for (const Json& each : told.back().at("data").at("clientActivityDefs").as_array())
      if (each.at("codename") == "MonthCard") return each.at("contents").at(0).at("num").to_number<int>();
    return 0;
  };
  EXPECT_EQ(firstDay(), kFirstDays);

  JsonObject old = cities.get(kAnn);
  for (Json& each : old["activitys"].as_array())
    if (each.at("codename") == "MonthCard")
      for (int day = kFirstDays - 1; day > 0; --day)
        each.at("rewards").as_array().insert(each.at("rewards").as_array().begin(), Json(std::to_string(day)));
  cities.set(kAnn, old);
  passDays(3);
  EXPECT_EQ(firstDay(), kFirstDays);
  EXPECT_EQ(take("MonthCard"), "Gem 300");
  EXPECT_EQ(firstDay(), kFirstDays + 3);
  EXPECT_EQ(find("MonthCard").at("rewards").as_array().size(), 1u);
}

TEST_F(Activities, PurchasedPrivilegesLastThirtyDays) {
  EXPECT_EQ(privilege(), 0);
  buy("pay_Tequan");
  EXPECT_EQ(privilege(), 1);
  passDays(29);
  EXPECT_EQ(privilege(), 1);
  passDays(1);
  EXPECT_EQ(privilege(), 0);
}

// If a player buys a product again that is sold only once, they get its price in gems.
TEST_F(Activities, SecondPurchaseOfAGiftOrGrowthFundGivesGems) {
  EXPECT_EQ(buy("pay_Gift_1"), "Gem 60, Ite_trainhero_1 2, Ite_AP_2 3, Exp_Vip 60");
  EXPECT_EQ(buy("pay_Gift_1"), "Gem 60, Exp_Vip 60");
  EXPECT_EQ(buy("pay_Gift_1_12200AJ33000000100"), "Gem 60, Exp_Vip 60") << "the same gift, bought with another edition";
  buy("pay_Growth");
  EXPECT_THROW(take("Growth"), Refusal);
  have(R"({"level": 15})");
  EXPECT_EQ(take("Growth"), "Gem 500");
  EXPECT_EQ(buy("pay_Growth"), "Gem 980, Exp_Vip 980");
  EXPECT_THROW(take("Growth"), Refusal);
}

// A different event runs each week. The service counts, ranks and rewards the actions of players for the event.
TEST_F(Activities, DifferentEventRunsEachWeek) {
  have(R"({"gem": 5000})");
  std::set<std::string_view> seen;
  for (size_t week = 0; week < WeekEvent::kAll.size(); ++week, passDays(7)) {
    const std::string_view event = WeekEvent::ofWeek(rules::weekOf(now));
    seen.insert(event);
    EXPECT_NE(find(event), Json()) << event;
    for (const std::string_view other : WeekEvent::kAll)
      if (other != event) EXPECT_EQ(find(other), Json()) << other;
    if (event != WeekEvent::kCost) continue;
    const int64_t before = amountOf("gem");
    send("C2S_Gem_Buy_Res", {"Gold", "100", "0", "0"});
    const int64_t spent = before - amountOf("gem");
    EXPECT_GT(spent, 0);
    EXPECT_EQ(find(event).at("value"), Json(spent));
    const JsonArray best = cities.ranks.eventList(kAnn.longId(), now);
    const auto own = std::ranges::find(best, Json(kAnn.longId()), [](const Json& row) { return row.at("userId"); });
    ASSERT_NE(own, best.end());
    EXPECT_EQ(own->at("score"), Json(spent));
    EXPECT_GT(best.size(), 50u);  // the ranking also contains bots
  }
  EXPECT_EQ(seen.size(), WeekEvent::kAll.size());
}

// The client can then show a red dot without asking.
TEST_F(Activities, ReachedGoalIsToldAtOnce) {
  const auto isTold = [](const JsonArray& replies) {
    return std::ranges::any_of(
        replies, [](const Json& reply) { return reply.at("messageType") == "C2S_Activity_Update"; });
  };
  while (WeekEvent::ofWeek(rules::weekOf(now)) != WeekEvent::kCost) passDays(7);
  buy("pay_Growth");
  have(R"({"level": 11, "exp": 10890, "gold": 9000, "gem": 5000})");  // 20 points below level 12
  const auto spend = [this] { return send("C2S_Gem_Buy_Res", {"Gold", "100", "0", "0"}); };
  EXPECT_FALSE(isTold(spend()));
  JsonArray running = city().at("activitys").as_array();
  for (Json& each : running)
    if (each.at("codename") == Json(WeekEvent::kCost)) each.as_object()["value"] = 99;
  have(writeJson(JsonObject{{"activitys", running}}));
  EXPECT_TRUE(isTold(spend()));
  EXPECT_FALSE(isTold(spend()));

  send("C2S_Building_Upgrade", {"0", "2"}, kHall);
  now += std::chrono::minutes(3);
  EXPECT_TRUE(isTold(send("C2S_Building_Complete", {"10000", "0"})));
  EXPECT_EQ(take("Growth"), "Gem 200");
}

TEST_F(Activities, CountersDontOverflow) {
  constexpr int32_t kMost = std::numeric_limits<int32_t>::max();
  while (WeekEvent::ofWeek(rules::weekOf(now)) != WeekEvent::kAdd) passDays(7);
  JsonArray running = city().at("activitys").as_array();
  for (Json& each : running) each.as_object()["value"] = kMost;
  have(writeJson(JsonObject{{"activitys", running}, {"cityVipInfo", {{"vipLevel", 1}, {"vipExp", kMost}}}}));
  buy("pay_MonthCard");
  EXPECT_EQ(find(WeekEvent::kAdd).at("value"), kMost);
  EXPECT_EQ(city().at("cityVipInfo").at("vipExp"), kMost);
}

TEST_F(Activities, TimeOfReachingACityLevelIsRecordedOnce) {
  const auto mark = [this](const char* level) { return city().at("propertyLongValue").as_object()[level]; };
  const Json first = mark("CityLevel1");
  EXPECT_EQ(first, Json(toMs(now)));
  passDays(1);
  EXPECT_EQ(mark("CityLevel1"), first);
  EXPECT_EQ(mark("CityLevel10"), Json());
  EXPECT_EQ(take("newbie"), "Gold 1000, Gem 10, Elixir 1000, Ite_AP_1 2");  // the gifts of two days
}

}  // namespace
}  // namespace Ostra
