#include <gmock/gmock.h>

#include "service/Cities.h"
#include "world/Files.h"

namespace Ostra {
namespace {

using std::chrono::hours, std::chrono::seconds;

constexpr Cities::Player kAnn{7, 1};

// A new player's city, as the service keeps it.
class ServiceCity : public testing::Test {
protected:
  static const GameTables& tables() {
    static const GameTables tables("content");
    return tables;
  }
  static Cities open(const std::filesystem::path& file = {}) {
    return Cities(tables(), parseJson(*readFile("content/service/cities/new.json"), "new.json"), file);
  }

  JsonArray send(std::string_view message, std::vector<std::string> parameters = {}, int64_t building = 0) {
    return cities.answer(kAnn, {message, building, now, std::move(parameters)});
  }
  JsonObject city() { return send("C2S_Return_Home").back().at("data").at("city").as_object(); }
  Json thing(int64_t id) {
    for (const Json& each : city()["instances"].as_array())
      if (each.at("instanceId") == id) return each;
    return {};
  }
  int64_t kept(const char* what) { return cities.get(kAnn).at(what).to_number<int64_t>(); }
  // "-Gold 200, Exp_City 10": what the pushes before a reply say.
  static std::string pushes(const JsonArray& replies) {
    std::string all;
    for (const Json& push : replies)
      if (const JsonObject* data = push.at("data").if_object(); data && data->contains("mgsId"))
        for (const Json& entry : data->at("data").as_array())
          all += fmt::format("{}{}{} {}", all.empty() ? "" : ", ", push.at("messageType") == "C2S_Cost_Push" ? "-" : "",
              jsonText(entry.at("type")), jsonText(entry.at("num")));
    return all;
  }

  static constexpr int64_t kHall = 10000, kVault = 10003, kMine = 10005, kTree = 10007;

  Cities cities = open();
  WallTime now{hours(24 * 365 * 50)};
};

TEST_F(ServiceCity, AnUpgradeIsPaidTakesItsTimeAndStays) {
  const std::string before = pushes(send("C2S_Building_Upgrade", {"0", "2"}, kHall));
  EXPECT_THAT(before, testing::StartsWith("-Gold"));
  EXPECT_EQ(thing(kHall).at("level"), 1);
  EXPECT_THROW(send("C2S_Building_Upgrade", {"0", "2"}, kHall), Refusal);
  EXPECT_THROW(send("C2S_Building_Complete", {"10000", "0"}), Refusal);
  now += seconds(180);
  EXPECT_EQ(pushes(send("C2S_Building_Complete", {"10000", "0"})), "Exp_City 20");
  EXPECT_EQ(thing(kHall).at("level"), 2);
}

TEST_F(ServiceCity, WhatWasDoneMeanwhileIsDoneAtTheNextLogin) {
  send("C2S_Building_Upgrade", {"0", "2"}, kHall);
  now += hours(1);
  EXPECT_EQ(thing(kHall).at("level"), 2);
  EXPECT_EQ(thing(kHall).at("taskList"), JsonArray());
  EXPECT_EQ(kept("exp"), 20);
}

TEST_F(ServiceCity, WorkThatIsGivenUpPaysHalfBack) {
  const int64_t gold = kept("gold");
  send("C2S_Building_Upgrade", {"0", "2"}, kHall);
  const int64_t price = gold - kept("gold");
  ASSERT_GT(price, 0);
  send("C2S_Building_Create_Upgrade_Cancel", {"10000", "0"});
  EXPECT_EQ(kept("gold"), gold - price + price / 2);
  EXPECT_EQ(thing(kHall).at("taskList"), JsonArray());
}

TEST_F(ServiceCity, AMineGivesWhatItHeldAndStartsAnew) {
  city();
  now += hours(2);
  EXPECT_EQ(pushes(send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine)), "Gold 4800");
  now += hours(1);
  EXPECT_EQ(pushes(send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine)), "Gold 600");
  EXPECT_EQ(pushes(send("C2S_Collect_Resource", {"10005", "600", "0"}, kMine)), "");
  const Json stored = thing(kVault).at("num");
  EXPECT_EQ(stored, kept("gold"));
}

TEST_F(ServiceCity, ATreeMakesRoom) {
  const Json place = thing(kTree).at("pos");
  const std::vector<std::string> there{"10000", jsonText(place.at("x")), jsonText(place.at("y"))};
  EXPECT_THROW(send("C2S_Building_Move", {there[1], there[2]}, kVault), Refusal);
  send("C2S_Obstacle_Complete", {}, kTree);
  send("C2S_Building_Move", {there[1], there[2]}, kVault);
  EXPECT_EQ(thing(kVault).at("pos"), place);
}

TEST_F(ServiceCity, WhatNoHonestClientAsksChangesNothing) {
  struct Case {
    const char* message;
    std::vector<std::string> parameters;
    int64_t building = 0;
  };
  city();
  const JsonObject before = cities.get(kAnn);
  for (const Case& each : std::initializer_list<Case>{
           {"C2S_Building_Upgrade", {"0", "2"}, 99},                           // not his
           {"C2S_Building_Create", {"TownHall", "10200", "5", "5", "-1"}},     // one is all
           {"C2S_Building_Create", {"GoldMine", "10003", "5", "5", "-1"}},     // a number that is taken
           {"C2S_Building_Create", {"NoSuchThing", "10200", "5", "5", "-1"}},  // in no table
           {"C2S_Building_Complete", {"10000", "0"}},                          // nobody works there
           {"C2S_Building_Move", {"20", "20"}, kVault},                        // into the hall
           {"C2S_Gem_Buy_Res", {"Gold", "100000000", "1", "0"}},               // more than the gems buy
           {"C2S_Gem_Buy_Res", {"Gold", "-5", "0", "0"}},
           {"C2S_Obstacle_Complete", {}, kHall},
       }) {
    EXPECT_THROW(send(each.message, each.parameters, each.building), Refusal) << each.message;
    EXPECT_EQ(cities.get(kAnn), before) << each.message;
  }
}

TEST_F(ServiceCity, IsThereAfterARestart) {
  const std::filesystem::path file = std::filesystem::temp_directory_path() / fmt::format("cities{}", getpid());
  {
    Cities first = open(file);
    first.answer(kAnn, {"C2S_Building_Move", kVault, now, {"9", "9"}});
  }
  const Cities second = open(file);
  EXPECT_EQ(second.get(kAnn).at("instances").at(3).at("pos"), (Json{{"x", 9}, {"y", 9}}));
  std::filesystem::remove(file);
}

}  // namespace
}  // namespace Ostra
