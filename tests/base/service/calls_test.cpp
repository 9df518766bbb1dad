#include "ServiceCityTest.h"
#include "service/WebHandlers.h"
#include "tables/exp_levelsTableItem.h"

namespace Ostra {
namespace {

// Requests to plain web addresses, without a connection to the game server.
class WebCalls : public ServiceCity {
protected:
  Json call(std::string_view name, JsonObject parameters = {}) {
    return WebHandlers::find(fmt::format("/server/1/jsonp/XqUserCenterDwr/{}", name))
        ->answer({cities, parameters, now});
  }
  const std::string ann = std::to_string(kAnn.longId());
};

TEST_F(WebCalls, RankingsShowTheBestHundredAndTheAskingPlayer) {
  have(R"({"propertyIntValue": {"Honor": 2000}})");
  city();
  for (const char* const list : {"getRankList", "getRankBattleList", "getRankLevelList"}) {
    const JsonArray rows = call(list, {{"param0", ann}}).as_array();
    ASSERT_EQ(rows.size(), 101u) << list;
    for (size_t i = 1; i < 100; ++i)
      EXPECT_GE(rows[i - 1].at("score").to_number<int64_t>(), rows[i].at("score").to_number<int64_t>());
    EXPECT_EQ(rows[100].at("userId"), kAnn.longId());
    EXPECT_GT(rows[100].at("rank").to_number<int64_t>(), 100);
    EXPECT_GT(rows[0].at("heros").as_array().size(), 0u);
    EXPECT_EQ(rows[0].at("rank"), 1);
  }
  // The player has the same honour as the bot at rank 500, so they share this rank.
  EXPECT_EQ(call("getRankList", {{"param0", ann}}).at(100).at("rank"), 500);
  have(R"({"propertyIntValue": {"Honor": 9000}, "userExInfoVO": {"featLevel": 2, "head": "1"}})");
  city();
  const JsonArray rows = call("getRankList", {{"param0", ann}}).as_array();
  EXPECT_EQ(rows.size(), 100u);
  // The title of the player's official rank, because the player has chosen none.
  EXPECT_EQ(rows[0].at("title"), "Tit_2");
  EXPECT_NE(rows[1].at("title"), "Tit_1");  // the best bot doesn't have the lowest title
  EXPECT_EQ(rows[0].at("userId"), kAnn.longId());
}

// In a ranking, the row of the asking player is up to date. The row of another player has the values from the last time
// when that player returned to the city or looked at a ranking.
TEST_F(WebCalls, RankingsShowTheCurrentValuesOfTheAskingPlayer) {
  city();
  const auto own = [&](const char* list) { return call(list, {{"param0", ann}}).as_array().back(); };
  const int64_t before = own("getRankBattleList").at("score").to_number<int64_t>();
  have(R"({"level": 9, "exp": 700, "tokens": [{"type": "Tok_1", "num": 900}]})");
  send("C2S_Trainhero_Train_Hero_Upgrade", {"1000000", "1"});
  EXPECT_GT(own("getRankBattleList").at("score").to_number<int64_t>(), before);
  EXPECT_EQ(own("getRankLevelList").at("score"), 700);
  EXPECT_EQ(call("getRankList").as_array().size(), 100u) << "without a player id, the list has no extra row";
}

// The client computes the level from the score, and doesn't know more levels than the table.
TEST_F(WebCalls, ExperienceInARankingEndsWithTheLastLevel) {
  const auto& levels = tablesOfContent().get<exp_levelsTableItem>();
  int64_t most = 0;
  for (const exp_levelsTableItem& level : levels) most += level.ExpPoints;
  have(fmt::format(R"({{"level": {}, "exp": {}}})", levels.size(), most + 500));
  const Json first = call("getRankLevelList", {{"param0", ann}}).at(0);
  EXPECT_EQ(first.at("userId"), kAnn.longId());
  EXPECT_EQ(first.at("score"), most - 1);
}

TEST_F(WebCalls, PlayersOfOtherServersAreHidden) {
  constexpr Cities::Player kBob{8, 2};
  cities.answer(kBob, {"C2S_Return_Home", 0, now, "Bob", {}});
  cities.change(kBob, {{"propertyIntValue", {{"Honor", 9000}}}});
  cities.answer(kBob, {"C2S_Return_Home", 0, now, "Bob", {}});
  cities.ladder(kBob.longId(), 0).climb(kBob.longId(), 1);
  for (const char* const list : {"getRankList", "getRankLadder"}) {
    const auto sees = [&](const std::string& who) {
      return std::ranges::any_of(
          call(list, {{"param0", who}}).as_array(), [&](const Json& row) { return row.at("userId") == kBob.longId(); });
    };
    EXPECT_FALSE(sees(ann)) << list;
    EXPECT_TRUE(sees(std::to_string(kBob.longId()))) << list;
  }
  have(kRaider);
  const Json met = send("C2S_Search_opponents", {"0", "0"}).back().at("data");
  EXPECT_NE(met.at("oppCity").at("userId"), kBob.longId());
}

TEST_F(WebCalls, LadderShowsPossibleOpponents) {
  have(R"({"level": 4})");
  city();
  const JsonArray rows = call("getRankLadder", {{"param0", ann}}).as_array();
  ASSERT_EQ(rows.size(), 106u);
  EXPECT_EQ(rows.back().at("ranking"), 1001);
  const auto standing = [&] { return call("getRankLadder", {{"param0", ann}}).as_array().back().at("heros"); };
  EXPECT_EQ(standing(), JsonArray());  // empty: the player has a lineup for raids, but none for the arena
  send("C2S_Hanger_Add_Lineup", {"4", "1000000", "0", "0", "1"});
  for (size_t i = 100; i < 105; ++i) {
    EXPECT_NO_THROW(send("C2S_Battle_Begin", {"101", jsonText(rows[i].at("userId"))}));
    city();  // ends the battle before it is fought
  }
  EXPECT_EQ(standing().as_array().size(), 1u);
}

TEST_F(WebCalls, VisitorsDontSeeTheResourcesOfACity) {
  have(R"({"cityVipInfo": {"vipLevel": 3, "vipExp": 6480, "charge": 648}})");
  const Json seen = call("visitPlayer", {{"param0", ann}});
  EXPECT_EQ(seen.at("gem"), 0);
  EXPECT_EQ(seen.at("tokens"), JsonArray());
  EXPECT_EQ(seen.at("cityVipInfo").at("vipExp"), 0);
  EXPECT_FALSE(seen.as_object().contains("secrets"));
  EXPECT_GT(seen.at("instances").as_array().size(), 5u);
  EXPECT_THROW(call("visitPlayer", {{"param0", "12"}}), Refusal);
}

TEST_F(WebCalls, OrderGivesItsProductOnceAndOnlyToItsPlayer) {
  const std::string wanted = fmt::format(R"({{"a": {}, "b": "pay_2", "c": "", "d": "", "e": null}})", ann);
  const std::string order = jsonText(call("AliPayCreate", {{"passback", wanted}, {"amount", "0.01"}}));
  EXPECT_EQ(amountOf("gem"), 50);
  EXPECT_EQ(pushes(cities.answer({8, 1}, {"C2S_Charge", 0, now, "", {order}})), "");
  // The first purchase of this product gives twice as many gems.
  EXPECT_EQ(pushes(send("C2S_Charge", {order})), "Gem 600, Exp_Vip 300");
  EXPECT_EQ(pushes(send("C2S_Charge", {order})), "");
  EXPECT_EQ(pushes(send("C2S_Charge", {jsonText(call("WechatPayCreate", {{"passback", wanted}}).at("prepayid"))})),
      "Gem 300, Exp_Vip 300");
  EXPECT_GT(city().at("cityVipInfo").at("vipLevel").to_number<int>(), 0);
  EXPECT_THROW(call("TevCreate", {{"uid", ann}, {"productID", "pay_99"}}), Refusal);
  const std::string old = jsonText(call("TevCreate", {{"uid", ann}, {"productID", "pay_1"}}).at("orderid"));
  for (int i = 0; i < 20; ++i) call("luntacreate", {{"extension", wanted}});
  EXPECT_EQ(pushes(send("C2S_Charge", {old})), "Gem 120, Exp_Vip 60")
      << "20 later orders must not displace an older order";
  EXPECT_EQ(pushes(send("C2S_Charge", {"pay_2" + old.substr(old.find('-'))})), "")
      << "the player has paid for a cheaper offer";
}

}  // namespace
}  // namespace Ostra
