#include "ServiceCityTest.h"
#include "service/Lords.h"
#include "service/requests/Buildings.h"

namespace Ostra {
namespace {

using std::chrono::seconds;

class Raids : public ServiceCity {
protected:
  void SetUp() override {
    ServiceCity::SetUp();
    send("C2S_Hanger_Add_Lineup", {"1", "1000000", "0", "0", "1"});
  }
  JsonObject search(const std::string& met = "0", const char* direction = "0") {
    const Json found = send("C2S_Search_opponents", {met, direction}).back().at("data");
    return found.is_null() ? JsonObject() : found.as_object();
  }
  JsonArray log(int state, const std::string& result = "") {
    const Json said = {{"cmds", {{{"testData", "battleState:0"}}, {{"testData", result}}}}};
    return send("C2S_Battle_Log", {std::to_string(state), writeJson(said)});
  }
  static std::string result(int stars, int gold, int food) {
    return fmt::format("cityResult:1,cityStars:{},cityHonor:30,endFrame:900,cityWin:1,cityGold:{},cityFood:{},userID:7",
        stars, gold, food);
  }
  static int32_t loot(const JsonObject& match, const char* resource) {
    int32_t sum = 0;
    for (const Json& building : match.at("oppCity").at("instances").as_array())
      for (const Json& store : building.at("sg").as_array())
        if (store.at("t") == resource) sum += store.at("m").to_number<int32_t>();
    return sum;
  }
  int32_t honour() { return city().at("propertyIntValue").at("Honor").to_number<int32_t>(); }
};

TEST_F(Raids, TheFirstOpponentIsFreeTheNextCostsAndIsAnother) {
  const int64_t gold = kept("gold");
  const JsonObject first = search();
  EXPECT_EQ(kept("gold"), gold);
  EXPECT_EQ(first.at("heros").at(0).at("codeName"), "Her_yunque");
  EXPECT_GT(first.at("oppHeros").as_array().size(), 0u);
  const std::string met = jsonText(first.at("oppCity").at("userId"));
  const JsonObject next = search(met);
  EXPECT_EQ(kept("gold"), gold - 50);
  EXPECT_NE(jsonText(next.at("oppCity").at("userId")), met);
  have(R"({"gold": 10})");
  EXPECT_THROW(search(met), Refusal);
}

TEST_F(Raids, TheWinnerComesHomeWithLootAndHonour) {
  const JsonObject match = search();
  const int32_t gold = loot(match, "Gold"), food = loot(match, "Elixir");
  ASSERT_GT(gold, 0);
  have(R"({"buffs": [{"codename": "Shield", "buffId": "Buff_Shield", "endTime": 0}]})");
  EXPECT_TRUE(log(0).empty());  // any answer would be taken for the result
  EXPECT_TRUE(log(3).empty());
  now += seconds(60);
  const JsonArray told = log(4, result(2, gold, food));
  EXPECT_EQ(pushes(told), fmt::format("Gold {}, Elixir {}, Honor 20", gold, food));
  EXPECT_EQ(told.back().at("data").at("honor"), 20);
  EXPECT_EQ(honour(), 20);
  EXPECT_EQ(city().at("buffs"), JsonArray());  // who attacks gives up his own protection
  EXPECT_THROW(log(4, result(2, gold, food)), Refusal);

  search();  // who runs away while he looks has lost, too
  log(0);
  EXPECT_EQ(pushes(log(4, result(0, 0, 0))), "-Honor 15");
}

TEST_F(Raids, WhatNobodyCanHaveDoneIsRefused) {
  EXPECT_THROW(log(4, result(3, 0, 0)), Refusal);  // no raid at all
  const JsonObject match = search();
  const int32_t gold = loot(match, "Gold");
  EXPECT_THROW(log(4, result(3, 0, 0)), Refusal);  // it didn't begin
  log(0);
  const JsonObject before = cities.get(kAnn);
  EXPECT_THROW(log(4, result(3, 0, 0)), Refusal);  // won at once
  now += seconds(60);
  for (const std::string& said : {result(4, 0, 0), result(3, gold + 1, 0), result(3, -1, 0), std::string("nothing")})
    EXPECT_THROW(log(4, said), Refusal) << said;
  EXPECT_TRUE(cities.get(kAnn) == before);
}

TEST_F(Raids, WhoeverIsMetIsOfOnesKindAndNeverTheSameTwiceInARow) {
  for (const int hall : {1, 5, 10}) {
    have(fmt::format(R"({{"gold": 100000000, "instances": [{{"instanceId": 10000, "level": {}}}]}})", hall));
    int64_t last = 0;
    for (int i = 0; i < 30; ++i) {
      const Json opponent = search().at("oppCity");
      const int64_t id = opponent.at("userId").to_number<int64_t>();
      EXPECT_NE(std::exchange(last, id), id);
      EXPECT_LE(std::abs(Lords::hallOf(id) - hall), 1);
      EXPECT_GT(opponent.at("instances").as_array().size(), 15u);
    }
    EXPECT_EQ(Lords::hallOf(search("0", "1").at("oppCity").at("userId").to_number<int64_t>()), std::min(10, hall + 1));
  }
}

// By the rules that players build by.
TEST_F(Raids, CitiesThatAreMadeUpCouldBeAPlayers) {
  for (int64_t id = Lords::kAbove + 1; id <= Lords::kAbove + Lords::kCount; id += 37) {
    JsonObject city = cities.neighbour(id);
    EXPECT_TRUE(city == cities.neighbour(id));
    JsonArray things = std::exchange(city["instances"].as_array(), JsonArray());
    const City::Request nothing;
    City built(cities, tablesOfContent(), city, nothing);
    for (Json& thing : things) {
      const JsonObject at = thing.at("pos").as_object();
      EXPECT_NO_THROW(place(built, thing.as_object(), number(at, "x"), number(at, "y")));
      built.things().push_back(thing);
    }
  }
}

}  // namespace
}  // namespace Ostra
