#include <gmock/gmock.h>

#include "ServiceCityTest.h"
#include "service/BotPlayers.h"
#include "service/requests/Buildings.h"
#include "service/requests/Raids.h"

namespace Ostra {
namespace {

using std::chrono::seconds;

class Raids : public ServiceCity {
protected:
  void SetUp() override {
    ServiceCity::SetUp();
    have(kRaider);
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
    return fmt::format(
        "cityResult:1,cityStars:{},cityHonor:30,endFrame:900,cityWin:1,cityGold:{},cityFood:{},destroyed:99,buildings:"
        "9,heroes:2,soldiers:30,userID:7",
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

TEST_F(Raids, FirstOpponentIsFreeAndTheNextCostsGold) {
  const int64_t gold = amountOf("gold");
  const JsonObject first = search();
  EXPECT_EQ(amountOf("gold"), gold);
  EXPECT_EQ(first.at("heros").at(0).at("codeName"), "Her_yunque");
  EXPECT_GT(first.at("oppHeros").as_array().size(), 0u);
  const std::string met = jsonText(first.at("oppCity").at("userId"));
  const JsonObject next = search(met);
  EXPECT_EQ(amountOf("gold"), gold - 50);
  search();
  EXPECT_EQ(amountOf("gold"), gold - 100) << "the price doesn't depend on the ids that the client sends";
  city();
  search();
  EXPECT_EQ(amountOf("gold"), gold - 100);
  EXPECT_NE(jsonText(next.at("oppCity").at("userId")), met);
  have(R"({"gold": 10})");
  EXPECT_THROW(search(met), Refusal);
}

TEST_F(Raids, MissingHeroDoesntBlockTheSearch) {
  have(R"({"attackLineup": {"spells": [], "lineupHeros": [{"heroId": 77, "attackIndex": 1, "pos": {"x": 0, "y": 0}},
      {"heroId": 1000000, "attackIndex": 2, "pos": {"x": 0, "y": 0}}]}})");
  EXPECT_NO_THROW(city());
  EXPECT_EQ(search().at("heros").as_array().size(), 1u);
}

TEST_F(Raids, WinnerGetsLootAndHonour) {
  const JsonObject match = search();
  const int32_t gold = loot(match, "Gold"), food = loot(match, "Elixir");
  ASSERT_GT(gold, 0);
  have(R"({"buffs": [{"codename": "Shield", "buffId": "Buff_Shield", "endTime": 0}]})");
  EXPECT_TRUE(log(0).empty());  // the client would treat any answer as the result of the battle
  EXPECT_TRUE(log(3).empty());
  now += seconds(60);
  const JsonArray told = log(4, result(2, gold, food));
  EXPECT_EQ(pushes(told), fmt::format("Gold {}, Elixir {}, Honor 20", gold, food));
  EXPECT_EQ(told.back().at("data").at("honor"), 20);
  EXPECT_EQ(honour(), 20);
  EXPECT_EQ(city().at("buffs"), JsonArray());  // an attack ends the attacker's own protection
  EXPECT_THROW(log(4, result(2, gold, food)), Refusal);

  // A retreat right after the start of the raid is a defeat, too.
  search();
  log(0);
  EXPECT_EQ(pushes(log(4, result(0, 0, 0))), "-Honor 15");
}

TEST_F(Raids, RaidedPlayerGetsAReplayAndRevenge) {
  constexpr Cities::Player kBob{8, 1};
  const auto bob = [&](std::string_view message, std::vector<std::string> parameters = {}) {
    return cities.answer(kBob, {message, 0, now, "Bob", std::move(parameters)});
  };
  bob("C2S_Return_Home");
  cities.change(kBob, {{"gold", 40}, {"food", 5000}, {"propertyIntValue", {{"Honor", 20}}},
                          {"instances", JsonArray{{{"codename", "Gate"}, {"pos", {{"x", 2}, {"y", 22}}}}}}});
  const JsonObject match = search();  // players are found before bots
  ASSERT_EQ(match.at("oppCity").at("userId"), kBob.longId());
  EXPECT_EQ(loot(match, "Gold"), 40) << "the loot can't exceed the defender's gold";
  const int32_t food = loot(match, "Elixir");
  ASSERT_GT(food, 0);
  send("C2S_Battle_Log", {"0", R"({"cmds": [{"testData": "battleState:0"}]})"});
  send("C2S_Battle_Log", {"3", R"({"cmds": [{"testData": "incityStatFlag"}], "cmdHeros": [{"uid": 1000000}]})"});
  // Refused: this hero doesn't belong to the player.
  EXPECT_THROW(send("C2S_Battle_Log", {"3", R"({"cmds": [], "cmdHeros": [{"uid": 77}]})"}), Refusal);
  send("C2S_Battle_Log", {"3", R"({"cmds": [{"testData": "5,1,2,"}]})"});
  now += seconds(60);
  log(4, result(3, 40, food));
  EXPECT_TRUE(send("C2S_Battle_Log", {"3", R"({"cmds": [{"testData": "late"}]})"}).empty());

  const JsonArray news = cities.takeMessages(kBob);
  EXPECT_EQ(pushes(news), fmt::format("-Gold 40, -Elixir {}, -Honor 20", food));
  EXPECT_EQ(news.back().at("messageType"), "S2C_City_Attacked");
  EXPECT_EQ(news.front().at("data").at("mgsId"), "S2C_City_Attacked") << "Bob's own request didn't cause the costs";
  const Json report = bob("C2S_Return_Home").back().at("data").at("city").at("reports").at(0);
  EXPECT_EQ(news.back().at("data").at("raid"), report);
  EXPECT_EQ(report.at("star"), 3);
  EXPECT_EQ(report.at("rewardHonor"), 20) << "the defender had only 20 honour to lose";
  const WallTime repaired = fromMs(news.back().at("data").at("gateEndTime"));
  EXPECT_GT(repaired, now) << "the broken gate needs a repair";
  const std::string raid = jsonText(report.at("id"));
  const Json replay = cities.replays.find(PlayerId::read(raid));
  EXPECT_EQ(replay.at("gate"), (JsonArray{"battleState:0"}));
  EXPECT_EQ(replay.at("city"), (JsonArray{"incityStatFlag", "5,1,2,", "battleState:0", Json(result(3, 40, food))}));
  EXPECT_GT(parseJson(jsonText(replay.at("cityInfo")), "").at("instances").as_array().size(), 5u);

  EXPECT_NE(search().at("oppCity").at("userId"), kBob.longId()) << "the defender is protected for a while";
  EXPECT_EQ(bob("C2S_Revenge", {raid, "0", "0"}).back().at("data").at("oppCity").at("userId"), kAnn.longId());
  bob("C2S_Battle_Log", {"0", R"({"cmds": []})"});
  try {
    bob("C2S_Revenge", {raid, "0", "0"});
    FAIL() << "only one revenge per raid is allowed";
  } catch (const Refusal& refusal) {
    EXPECT_EQ(refusal.status, -5);
  }
  now += std::chrono::hours(9);
  city();
  EXPECT_EQ(search().at("oppCity").at("userId"), kBob.longId());
}

// The attacker may have a shield by now, because another player has raided the attacker's city.
TEST_F(Raids, RevengeTakesLootInSpiteOfAShield) {
  constexpr Cities::Player kBob{8, 1};
  cities.answer(kBob, {"C2S_Return_Home", 0, now, "Bob", {}});
  const JsonObject shield = {{"codename", "Shield"}, {"buffId", "Buff_Shield"}, {"instanceId", 1}, {"scope", "City"},
      {"startTime", 0}, {"endTime", toMs(now + std::chrono::hours(8))}};
  cities.change(kBob, {{"gold", 6000}, {"buffs", JsonArray{shield}}});
  have(fmt::format(R"({{"reports": [{{"id": "77", "revenge": 0, "attackerId": {}}}]}})", kBob.longId()));
  const int gold = loot(send("C2S_Revenge", {"77", "0", "0"}).back().at("data").as_object(), "Gold");
  ASSERT_GT(gold, 0);
  send("C2S_Battle_Log", {"0", R"({"cmds": []})"});
  now += seconds(60);
  log(4, result(3, gold, 0));
  EXPECT_EQ(cities.get(kBob).at("gold"), 6000 - gold);
}

TEST_F(Raids, SecondOfTwoSimultaneousRaidsTakesNoLoot) {
  constexpr Cities::Player kBob{8, 1}, kCid{9, 1};
  const auto as = [&](const Cities::Player& who, std::string_view message, std::vector<std::string> parameters = {}) {
    return cities.answer(who, {message, 0, now, "", std::move(parameters)});
  };
  as(kBob, "C2S_Return_Home");
  cities.change(kBob, {{"gold", 600}, {"food", 0}});
  as(kCid, "C2S_Return_Home");
  const auto meetBob = [&](const Cities::Player& who) {
    const std::string others = who == kAnn ? "9,90000001" : "7,70000001";
    const JsonArray found = as(who, "C2S_Search_opponents", {others, "0"});
    EXPECT_EQ(found.back().at("data").at("oppCity").at("userId"), kBob.longId());
    as(who, "C2S_Battle_Log", {"0", R"({"cmds": []})"});
    return loot(found.back().at("data").as_object(), "Gold");
  };
  const auto win = [&](const Cities::Player& who, int gold) {
    const Json said = {{"cmds", {{{"testData", result(3, gold, 0)}}}}};
    return pushes(as(who, "C2S_Battle_Log", {"4", writeJson(said)}));
  };
  const int most = meetBob(kAnn);
  cities.change(kCid, parseJson(kRaider, "a raider").as_object());
  cities.change(kCid, {{"gold", 9000}});
  meetBob(kCid);
  now += seconds(60);
  cities.change(kBob, {{"gold", 7}});  // Bob has spent most of the gold
  EXPECT_EQ(win(kAnn, most), "Gold 7, Honor 30");
  EXPECT_EQ(cities.get(kBob).at("gold"), 0);
  cities.change(kBob, {{"gold", 600}});
  EXPECT_EQ(win(kCid, most), "Honor 30") << "the defender is protected for a while";
  EXPECT_EQ(cities.get(kBob).at("gold"), 600);
  EXPECT_EQ(as(kBob, "C2S_Return_Home").back().at("data").at("city").at("reports").as_array().size(), 1u);
}

// The device may sleep while the player views a city. The player can still fight, but another player then loses
// nothing.
TEST_F(Raids, LateRaidTakesLootOnlyFromBots) {
  constexpr Cities::Player kBob{8, 1};
  cities.answer(kBob, {"C2S_Return_Home", 0, now, "Bob", {}});
  for (const bool isBot : {false, true}) {  // after the first raid, Bob is protected
    const JsonObject match = search();
    ASSERT_EQ(match.at("oppCity").at("userId") != kBob.longId(), isBot);
    const int32_t gold = loot(match, "Gold"), food = loot(match, "Elixir");
    ASSERT_GT(gold, 0);
    now += std::chrono::minutes(20);
    log(0);
    now += seconds(60);
    const JsonArray told = log(4, result(3, gold, food));
    EXPECT_EQ(pushes(told), isBot ? fmt::format("Gold {}, Elixir {}, Honor 30", gold, food) : "Honor 30");
    // The client replaces only the loot in this list.
    EXPECT_EQ(told.back().at("data").at("reqs").at(0).at("num"), isBot ? gold : 0);
    city();
  }
  search();
  city();
  EXPECT_THROW(log(0), Refusal) << "the player returned home in between";
}

TEST_F(Raids, OversizedBattleLogIsRefused) {
  search();
  log(0);
  JsonArray texts;
  for (int i = 0; i < 20'000; ++i) texts.push_back({{"testData", ""}});
  EXPECT_THROW(send("C2S_Battle_Log", {"3", writeJson(JsonObject{{"cmds", texts}})}), Refusal);
}

TEST_F(Raids, InterruptedRaidIsReportedToBothPlayers) {
  constexpr Cities::Player kBob{8, 1};
  cities.answer(kBob, {"C2S_Return_Home", 0, now, "Bob", {}});
  have(R"({"propertyIntValue": {"Honor": 100}})");
  ASSERT_EQ(search().at("oppCity").at("userId"), kBob.longId());
  log(0);
  log(3, "5,1,2,");
  now += seconds(10);
  city();  // the player returns to the city without a result, as after a lost connection
  const Json told = cities.takeMessages(kAnn).back();
  EXPECT_EQ(told.at("messageType"), "S2C_Raid_Broken_Off");
  EXPECT_EQ(told.at("data"), "Bob");
  EXPECT_EQ(honour(), 85) << "a retreat is always a defeat";
  EXPECT_EQ(city().at("record").at("attackCount"), 1);
  EXPECT_EQ(cities.get(kBob).at("record").at("fightCount"), 1) << "defences count, too";
  const JsonArray news = cities.takeMessages(kBob);
  EXPECT_EQ(pushes(news), "Honor 15") << "a successful defence";
  const Json report = news.back().at("data").at("raid");
  EXPECT_EQ(report.at("star"), 0);
  EXPECT_EQ(report.at("rewardHonor"), -15);
  EXPECT_EQ(cities.replays.find(PlayerId::read(jsonText(report.at("id")))).at("city"),
      (JsonArray{"battleState:0", "5,1,2,"}));
}

// While a screen is open, raids can take the gold that an offer costs, or the honour that it needs.
TEST_F(Raids, RaidsDontBlockWhatAScreenStillOffers) {
  constexpr Cities::Player kBob{8, 1};
  const auto bob = [&](std::string_view message, std::vector<std::string> parameters = {}) {
    return cities.answer(kBob, {message, 0, now, "Bob", std::move(parameters)});
  };
  bob("C2S_Return_Home");
  cities.change(kBob, parseJson(kRaider, "a raider").as_object());
  JsonObject raided = cities.get(kBob);
  raided["gold"] = 100;
  raided["level"] = 16;
  raided["propertyIntValue"].as_object()["Honor"] = 300;
  raided["userExInfoVO"].as_object()["featLevel"] = 3;
  JsonObject& hero = raided["instances"].as_array()[1].as_object()["heros"].as_array()[0].as_object();
  hero["level"] = 60;
  hero["advanceCount"] = 5;
  cities.set(kBob, raided);
  bob("C2S_Search_opponents", {"0", "0"});
  while (search().at("oppCity").at("userId") != kBob.longId()) {
  }
  const auto raid = [&] {
    log(0);
    now += seconds(60);
    log(4, result(3, 40, 0));
  };
  raid();
  have(fmt::format(R"({{"reports": [{{"id": "77", "revenge": 0, "attackerId": {}}}]}})", kBob.longId()));
  send("C2S_Revenge", {"77", "0", "0"});  // possible in spite of Bob's new shield
  raid();
  ASSERT_EQ(cities.get(kBob).at("gold"), 20);
  for (int search = 1; search <= 2; ++search)
    EXPECT_NO_THROW(bob("C2S_Search_opponents", {"1", "0"})) << "each search costs 50 gold";
  EXPECT_EQ(cities.get(kBob).at("gold"), 0);
  EXPECT_THROW(bob("C2S_Search_opponents", {"1", "0"}), Refusal) << "nobody can spend the loss twice";
  EXPECT_NO_THROW(bob("C2S_USEREXINFO_UPGRADE")) << "the next official rank needs 300 honour";
}

TEST_F(Raids, AbsentPlayerGetsOneSummaryOfAllRaids) {
  constexpr Cities::Player kBob{8, 1};
  cities.answer(kBob, {"C2S_Return_Home", 0, now, "Bob", {}});
  cities.change(kBob, {{"gold", 5000}});
  for (int raid = 0; raid < 3; ++raid, now += std::chrono::hours(9)) {
    city();
    while (search().at("oppCity").at("userId") != kBob.longId()) {  // the same player is never found twice in a row
    }
    log(0);
    now += seconds(60);
    log(4, result(1, 20, 0));
  }
  EXPECT_EQ(cities.answer(kBob, {"C2S_Return_Home", 0, now, "Bob", {}})
                .back()
                .at("data")
                .at("city")
                .at("reports")
                .as_array()
                .size(),
      3u);
  const JsonArray news = cities.takeMessages(kBob);
  ASSERT_EQ(news.size(), 1u);
  EXPECT_EQ(news[0].at("data").at("gold"), 60);
}

// Returns the buffs of the city's tower in the data for a battle.
JsonArray buffsOfTower(const JsonObject& match) {
  for (const Json& building : match.at("oppCity").at("instances").as_array())
    if (building.at("c") == "Tower") return building.at("buffEffectIds").as_array();
  return {"there is no tower"};
}

constexpr const char* kTower =
    R"({"gem": 60, "instances": [{"codename": "Tower", "instanceId": 10060, "pos": {"x": 5, "y": 9}}]})";

TEST_F(Raids, BoughtDefenceStrengthensTheTowerUntilItsEnd) {
  constexpr Cities::Player kBob{8, 1};
  const auto bob = [&](std::string_view message, std::vector<std::string> parameters = {}, int64_t building = 0) {
    cities.answer(kBob, {message, building, now, "Bob", std::move(parameters)});
  };
  bob("C2S_Return_Home");
  cities.change(kBob, parseJson(kTower, "a tower").as_object());
  bob("C2S_Building_Add_Buff", {"7"}, 10060);
  const auto buffs = [&] {
    JsonObject match = search();
    while (match.at("oppCity").at("userId") != kBob.longId()) match = search();
    return buffsOfTower(match);
  };
  EXPECT_EQ(buffs(), JsonArray{"7"});
  now += std::chrono::hours(8);
  EXPECT_EQ(buffs(), JsonArray());
}

// Bots come after eight hours at the earliest, and the defence lasts eight hours.
TEST_F(Raids, BoughtDefenceProtectsAPlayerWhoLeaves) {
  std::vector<BotRaid> raids;
  cities.simulateRaid = [&](const BotRaid& raid) { raids.push_back(raid); };
  now += std::chrono::hours(50);
  have(kTower);
  city();
  raids.clear();
  send("C2S_Building_Add_Buff", {"7"}, 10060);
  for (int night = 0; night < 2; ++night) {
    now += std::chrono::hours(10);
    city();
  }
  ASSERT_EQ(raids.size(), 2u);
  EXPECT_EQ(buffsOfTower(raids[0].match), JsonArray{"7"});
  EXPECT_EQ(buffsOfTower(raids[1].match), JsonArray()) << "the defence had ended before the player left";
}

TEST_F(Raids, AbsentPlayerIsRaidedByBots) {
  std::vector<BotRaid> raids;
  cities.simulateRaid = [&](const BotRaid& raid) { raids.push_back(raid); };
  const auto comeBackAfter = [&](int hours) {
    now += std::chrono::hours(hours);
    city();
    return raids.size();
  };
  EXPECT_EQ(comeBackAfter(30), 0u) << "no raids in the first two days";
  EXPECT_EQ(comeBackAfter(7), 0u) << "no raids during a short absence";
  have(fmt::format(R"({{"buffs": [{{"codename": "Shield", "buffId": "Buff_Shield", "endTime": {}}}]}})",
      toMs(now + std::chrono::hours(24))));
  EXPECT_EQ(comeBackAfter(20), 0u) << "no raids under a shield";
  JsonObject old = cities.get(kAnn);  // from a version that didn't store the gate's repair
  old["instances"].as_array().push_back(
      {{"codename", "Gate"}, {"instanceId", 10100}, {"level", 1}, {"pos", {{"x", 2}, {"y", 22}}}});
  cities.set(kAnn, old);
  ASSERT_EQ(comeBackAfter(20), 1u);
  EXPECT_TRUE(raids[0].match.at("oppCity").at("instances").as_array().back().as_object().contains("endTime"));
  const int gold = loot(raids[0].match, "Gold"), food = loot(raids[0].match, "Elixir");
  EXPECT_GT(gold, 0);
  EXPECT_LE(gold, amountOf("gold") / 10);

  // While the raid is being simulated, the player lets a hero defend the city.
  have(R"({"defenseLineup1": {"spells": [], "lineupHeros": [
      {"heroId": 1000000, "attackIndex": 0, "pos": {"x": 20, "y": 20}}]}})");
  city();  // a second login doesn't disturb it
  const int64_t before = amountOf("gold");
  now += std::chrono::minutes(20);  // simulating a raid can take this long on a slow machine
  endRaid(
      cities, raids[0], {"battleState:0", "incityStatFlagbattleState:0", "5,1,2,", Json(result(2, gold, food))}, now);
  EXPECT_EQ(amountOf("gold"), before - gold);
  const JsonArray news = cities.takeMessages(kAnn);
  ASSERT_FALSE(news.empty());
  const Json report = news.back().at("data").at("raid");
  EXPECT_EQ(report.at("attackerId"), raids[0].bot);
  const Json replay = cities.replays.find(PlayerId::read(jsonText(report.at("id"))));
  EXPECT_EQ(replay.at("city").as_array().size(), 3u);
  EXPECT_EQ(parseJson(jsonText(replay.at("exInfo")), "").at("oppHeros"), raids[0].match.at("oppHeros"));
  const Json match = send("C2S_Revenge", {jsonText(report.at("id")), "0", "0"}).back().at("data");
  EXPECT_EQ(match.at("oppCity").at("userId"), raids[0].bot);
  // Refused: this is more loot than there was.
  EXPECT_THROW(endRaid(cities, raids[0], {"", "", Json(result(3, 90000, 0))}, now), Refusal);
}

// Every tenth paid search finds a camp. Camps are the rows PVE_2, PVE_4, PVE_6 and so on of the table PVE_LEVEL.
TEST_F(Raids, EveryTenthPaidSearchFindsACamp) {
  for (int i = 0; i < 20; ++i, city()) EXPECT_TRUE(search().contains("oppCity")) << "the search is free";
  search();  // free
  for (int i = 1; i < 10; ++i) EXPECT_TRUE(search().contains("oppCity")) << i;
  EXPECT_EQ(search().at("stageCodename"), "PVE_2");
  const int64_t gold = amountOf("gold");
  EXPECT_TRUE(search().contains("oppCity"));
  EXPECT_LT(amountOf("gold"), gold) << "the next opponent costs gold, as after a player's city";
  have(R"({"level": 12})");
  for (int i = 12; i < 20; ++i) search();
  EXPECT_EQ(search().at("stageCodename"), "PVE_6");
  now += seconds(60);
  EXPECT_THAT(pushes(send("C2S_PVE_Level_Result", {"1", "0", "300", "0", "0"})), testing::StartsWith("Gold 300, Gold"));
}

TEST_F(Raids, SearchWithoutAResultIsFreeAndKeepsTheFoundCamp) {
  for (int i = 0; i < 10; ++i) search();
  EXPECT_EQ(search().at("stageCodename"), "PVE_2");
  const int64_t gold = amountOf("gold");
  std::string everybody = "0";
  for (int32_t bot = 1; bot <= BotPlayers::kCount; ++bot) everybody += fmt::format(",{}", BotPlayers::kAbove + bot);
  EXPECT_TRUE(search(everybody).empty());
  EXPECT_EQ(amountOf("gold"), gold);
  now += seconds(60);
  EXPECT_NO_THROW(send("C2S_PVE_Level_Result", {"1", "0", "300", "0", "0"}));
}

TEST_F(Raids, CountersOfTheBattleRecordDontOverflow) {
  constexpr int32_t kMost = std::numeric_limits<int32_t>::max();
  constexpr const char* kCounters[] = {"fightCount", "attackCount", "tmpWinCount", "killHero", "destroyBuildCount",
      "killEnemy", "goldGainsTotal", "oilGainsTotal"};
  JsonObject record = {{"attacks", {{{"star", 3}, {"count", kMost}}}}};
  for (const char* const counter : kCounters) record[counter] = kMost;
  have(writeJson(JsonObject{{"record", record}}));
  const JsonObject match = search();
  log(0);
  now += seconds(60);
  log(4, result(3, loot(match, "Gold"), loot(match, "Elixir")));
  const JsonObject after = city().at("record").as_object();
  for (const char* const counter : kCounters) EXPECT_EQ(after.at(counter), kMost) << counter;
  EXPECT_EQ(after.at("attacks").at(0).at("count"), kMost);
}

// A returning player gets the whole city, which already contains the gains. So no further message reports them.
TEST_F(Raids, GainsDuringAbsenceAreOnlyReportedWithTheCity) {
  constexpr Cities::Player kBob{8, 1};
  const auto bobComesHome = [&] { cities.answer(kBob, {"C2S_Return_Home", 0, now, "Bob", {}}); };
  const auto give = [&] {
    StoredCity kept = cities.get(kAnn);
    const City::Request request{.time = now};
    City ann(cities, tablesOfContent(), kept, request, kAnn.longId());
    cities.visit(ann, kBob.longId(), [](City& bob) { bob.gain({{"Gem", "Gem", 7}}); });
  };
  bobComesHome();
  give();
  EXPECT_EQ(pushes(cities.takeMessages(kBob)), "Gem 7") << "a player who is online gets the push";
  give();
  bobComesHome();
  EXPECT_EQ(pushes(cities.takeMessages(kBob)), "");
}

TEST_F(Raids, SurpriseAttackCostsItsItemAndWorksOnce) {
  have(R"({"item": {"goods": [{"type": "Ite_sneak_3", "num": 2}]}})");
  EXPECT_THROW(send("C2S_Sneak_Raid", {"Ite_sneak_3"}), Refusal);  // there is no opponent yet
  search();
  const JsonArray told = send("C2S_Sneak_Raid", {"Ite_sneak_3"});
  EXPECT_EQ(pushes(told), "-Ite_sneak_3 1");
  EXPECT_THAT(jsonText(told.back().at("data")), testing::AnyOf("0", "1"));
  EXPECT_THROW(send("C2S_Sneak_Raid", {"Ite_sneak_3"}), Refusal);
}

TEST_F(Raids, HeroesOfTheLineupGainExperienceForTheirMasteries) {
  const JsonArray heroes{{{"instanceId", 1000000}, {"codeName", "Her_yunque"}, {"level", 21}},
      {{"instanceId", 1000001}, {"codeName", "Her_yunque"}, {"level", 21}},
      {{"instanceId", 1000002}, {"codeName", "Her_yunque"}, {"level", 9}}};
  have(writeJson(JsonObject{{"instances", {{{"instanceId", 10002}, {"heros", heroes}}}}}));
  send("C2S_Hanger_Add_Lineup", {"1", "1000002", "0", "0", "2"});
  for (int raid = 0; raid < 4; ++raid) {
    search();
    log(0);
    now += seconds(60);
    EXPECT_EQ(log(4, result(3, 0, 0)).back().at("data").at("heroMasteryExp"), 30);
  }
  const auto experience = [&](size_t hero) {
    const Json told = thing(10002).at("heros").at(hero);
    const Json* const gained = told.as_object().if_contains("masteryExp");
    return gained ? gained->to_number<int32_t>() : 0;
  };
  EXPECT_EQ(experience(0), 120);
  EXPECT_EQ(experience(1), 0) << "the hero isn't in the lineup";
  EXPECT_EQ(experience(2), 0) << "the hero's level is too low";
  // The hero pays for a level with its own experience. The player would have to pay the rest.
  const std::vector<std::string> upgrade = {"1000000", "Mastery_MaxHP", "3", "1"};
  EXPECT_EQ(pushes(send("C2S_Hero_Mastery_Upgrade", upgrade)), "");
  EXPECT_EQ(experience(0), 20);
  EXPECT_THROW(send("C2S_Hero_Mastery_Upgrade", upgrade), Refusal);
}

TEST_F(Raids, ImpossibleRaidResultsAreRefused) {
  EXPECT_THROW(log(4, result(3, 0, 0)), Refusal);  // there is no opponent yet
  const JsonObject match = search();
  const int32_t gold = loot(match, "Gold");
  EXPECT_THROW(log(4, result(3, 0, 0)), Refusal);  // the fight hasn't begun
  log(0);
  const JsonObject before = cities.get(kAnn);
  EXPECT_THROW(log(4, result(3, 0, 0)), Refusal);  // the player can't have won so quickly
  now += seconds(60);
  std::string slaughter = result(3, 0, 0);
  // No city has so many soldiers.
  slaughter.replace(slaughter.find("soldiers:30"), 11, "soldiers:2000000000");
  for (const std::string& said :
      {result(4, 0, 0), result(3, gold + 1, 0), result(3, -1, 0), slaughter, std::string("nothing")})
    EXPECT_THROW(log(4, said), Refusal) << said;
  slaughter.replace(slaughter.find("2000000000"), 10, "4294967296");
  EXPECT_THROW(log(4, slaughter), Error) << "the number is too large for an int32_t";
  EXPECT_TRUE(cities.get(kAnn) == before);
}

TEST_F(Raids, AttackerCanRetreatAtOnceWithLoot) {
  const int32_t gold = loot(search(), "Gold");
  log(0);
  EXPECT_THAT(pushes(log(4, result(0, gold, 0))), testing::HasSubstr(fmt::format("Gold {}", gold)));
}

// The client reports impossible numbers. The defender's report and the attacker's record contain only possible ones.
TEST_F(Raids, ExaggeratedResultsAreLimited) {
  constexpr Cities::Player kBob{8, 1};
  cities.answer(kBob, {"C2S_Return_Home", 0, now, "Bob", {}});
  cities.change(kBob, {{"propertyIntValue", {{"Honor", 100}}}});
  ASSERT_EQ(search().at("oppCity").at("userId"), kBob.longId());
  log(0);
  now += seconds(60);
  log(4,
      "cityResult:1,cityStars:3,cityHonor:2147483647,endFrame:900,cityWin:1,cityGold:0,cityFood:0,destroyed:10000,"
      "buildings:10000,heroes:10000,soldiers:10000,userID:7");
  const Json report = cities.takeMessages(kBob).back().at("data").at("raid");
  EXPECT_EQ(report.at("rewardHonor"), 30);
  EXPECT_EQ(report.at("buidingScore"), 100);
  const JsonObject record = city().at("record").as_object();
  const JsonObject bobs = cities.get(kBob);
  EXPECT_EQ(number(record, key::kKilledHeroes), 0) << "Bob has no defenders";
  EXPECT_LE(number(record, key::kDestroyedBuildings), bobs.at("instances").as_array().size());
  EXPECT_LE(number(record, key::kKilledSoldiers), 200);
}

TEST_F(Raids, OpponentsAreSimilarAndNeverRepeatInARow) {
  constexpr int64_t kPlayers = 100;
  for (int64_t i = 0; i < kPlayers; ++i) {
    const StoredCity other = cities.cityOf(BotPlayers::ofHall(static_cast<int32_t>(i / 10) + 1, i));
    cities.set({1000 + i, 1}, other);
  }
  const City::Request nothing;
  std::map<int64_t, int32_t> halls;
  const auto hallOf = [&](int64_t id) {
    if (halls.contains(id)) return halls[id];
    StoredCity theirs = cities.cityOf(id);
    City city(cities, tablesOfContent(), theirs, nothing);
    EXPECT_GT(city.things().size(), 15u) << "the city is too empty";
    return halls[id] = city.hallLevel();
  };
  for (int hall = 1; hall <= 10; ++hall) {
    have(fmt::format(R"({{"instances": [{{"instanceId": 10000, "level": {}}}]}})", hall));
    StoredCity kept = cities.get(kAnn);
    City ann(cities, tablesOfContent(), kept, nothing, kAnn.longId());
    std::vector<int64_t> met;
    for (int i = 0; i < 100; ++i) {
      met.push_back(cities.findOpponent(ann, met, 0));
      EXPECT_LE(std::abs(hallOf(met.back()) - hall), 1);
    }
    EXPECT_FALSE(BotPlayers::isBot(met.front()));  // players are found before bots
    EXPECT_EQ(std::set(met.begin(), met.end()).size(), met.size());
    for (const int32_t direction : {1, -1})
      EXPECT_LE(std::abs(hallOf(cities.findOpponent(ann, {}, direction)) - hall), 1);
  }
  int64_t last = 0;
  for (int i = 0; i < 9; ++i) {  // separate searches never find the same opponent twice in a row
    city();
    const int64_t id = search().at("oppCity").at("userId").to_number<int64_t>();
    EXPECT_NE(std::exchange(last, id), id);
  }
  ServiceDatabase::Query records(store, "SELECT count(*) FROM raids");
  records.next();
  EXPECT_EQ(records.number(0), 1) << "a search deletes the record of the last one";
}

TEST_F(Raids, SearchSkipsPlayersWithoutACity) {
  constexpr Cities::Player kGhost{8, 1};
  cities.answer(kGhost, {"C2S_Return_Home", 0, now, "", {}});
  store.run("DELETE FROM cities WHERE user = ?", kGhost.user);
  EXPECT_TRUE(BotPlayers::isBot(search().at("oppCity").at("userId").to_number<int64_t>()));
}

TEST_F(Raids, PlayerWithoutHonourMeetsBeginners) {
  have(R"({"instances": [{"instanceId": 10000, "level": 2}]})");
  for (int i = 0; i < 20; ++i) {
    const JsonObject match = search();
    if (match.contains("oppHeros")) EXPECT_EQ(match.at("oppHeros").as_array().size(), 1u);
  }
}

// In the cities of bots, each building stands where a player could place it, too.
TEST_F(Raids, BotCitiesFollowTheBuildingRules) {
  for (int64_t id = BotPlayers::kAbove + 1; id <= BotPlayers::kAbove + BotPlayers::kCount; id += 37) {
    StoredCity city = cities.cityOf(id);
    EXPECT_TRUE(city.text() == cities.cityOf(id).text());
    JsonArray things = std::exchange(listIn(city, field::kThings), JsonArray());
    const City::Request nothing;
    City built(cities, tablesOfContent(), city, nothing);
    for (Json& thing : things) {
      const JsonObject at = thing.at("pos").as_object();
      EXPECT_NO_THROW(place(built, thing.as_object(), number(at, key::kX), number(at, key::kY)));
      built.things().push_back(thing);
    }
  }
}

}  // namespace
}  // namespace Ostra
