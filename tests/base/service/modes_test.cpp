#include <gmock/gmock.h>

#include "ServiceCityTest.h"
#include "rules/Days.h"
#include "service/BotPlayers.h"
#include "tables/heroTableItem.h"

namespace Ostra {
namespace {

using std::chrono::hours, std::chrono::seconds;

using Message = std::pair<const char*, std::vector<std::string>>;

class Modes : public ServiceCity {
protected:
  void SetUp() override {
    ServiceCity::SetUp();
    have(kRaider);
    have(
        R"({"level": 9, "instances": [{"codename": "Altar", "pos": {"x": 5, "y": 9}}], "propertyIntValue": {"Honor": 500},
        "recoverAtts": [{"codename": "Pnt_AP", "curPoint": 200, "maxPoint": 62, "lastRecoverMs": 0}]})");
    for (const char* const lineup : {"1", "4"}) send("C2S_Hanger_Add_Lineup", {lineup, "1000000", "0", "0", "1"});
  }
  JsonArray say(const Message& message) { return send(message.first, message.second); }
  Json data(const Message& message) { return say(message).back().at("data"); }
  // Begins and ends a battle, and returns the costs and the gains. The service restarts in between.
  std::string fight(const Message& begins, const Message& ends) {
    const std::string price = pushes(say(begins));
    now += seconds(90);
    return price + " / " + pushes(open(store).answer(kAnn, {ends.first, 0, now, "", ends.second}));
  }
  int32_t held(std::string_view kind, std::string_view what) {
    const JsonObject all = cities.get(kAnn);
    for (const Json& each : all.at(kind).as_array())
      for (const char* const name : {"type", "codename"})
        if (const Json* const called = each.as_object().if_contains(name); called && jsonText(*called) == what)
          return each.at(kind == "tokens" ? "num" : "curPoint").to_number<int32_t>();
    return 0;
  }
};

const std::string kFirst = "Exp_Mission_1_Small_1", kSecond = "Exp_Mission_1_Small_2";
const std::string kWeakestBot = std::to_string(BotPlayers::kAbove + BotPlayers::kCount);  // user id of the weakest bot

struct ModeCase {
  Message begins, ends;
  std::string pushes;
  size_t stars = 0;  // which parameter of the result message is the number of stars, counted from 0
};
const ModeCase kModeCases[] = {
    {{"C2S_PVE_Init", {kFirst}}, {"C2S_PVE_Result", {"3"}},
        "-Pnt_AP 4 / Tok_4 5, Ite_trainhero_1 1, Gem 5, Tok_1 20, Gold 400"},
    {{"C2S_PVE_Event_Init", {"Event_1"}}, {"C2S_PVE_Event_Result", {"3"}}, "-Pnt_AP 4 / Tok_6 3, Ite_AP_2 1"},
    {{"C2S_ClimbingTower_Init", {"Tower_1"}}, {"C2S_ClimbingTower_Result", {"3"}},
        " / Tok_4 5, Fra_Equ_tiejian 5, Fra_Equ_huangma 5"},
    {{"C2S_PVE_Level_InitUnit", {"PVE_1"}}, {"C2S_PVE_Level_Result", {"3", "0", "100", "50", "0"}},
        "-Pnt_AP 4 / Gold 100, Elixir 50, Gold 400, Elixir 400, Gem 5"},
    {{"C2S_Battle_Begin", {"200", "Plunder_1"}},
        {"C2S_Explore_Stage_Log", {"2", "3", "100", "50", "0", "0", "0", "0", "99"}},
        "-Pnt_AP 10 / Gold 100, Elixir 50, Honor 15", 1},
    {{"C2S_Battle_Begin", {"107", kWeakestBot}}, {"C2S_BattleCityPvp_Result", {"3"}}, " / Honor 30"},
    {{"C2S_Battle_Begin", {"105", kWeakestBot}}, {"C2S_UserBattle_Attack_Result", {"2"}}, " / Honor 20"},
    {{"C2S_Battle_Begin", {"106", ""}}, {"C2S_Expedition_Attack_Result", {"1"}},
        " / Tok_6 2, Fra_Arm_tou_2 10, Fra_Arm_tou_4 1"},
    {{"C2S_Battle_Begin", {"101", kWeakestBot}}, {"C2S_Arena_Battle_Result", {kWeakestBot, "3"}}, " / Tok_6 10", 1},
};

TEST_F(Modes, EachBattleHasItsCostsAndRewards) {
  for (const ModeCase& mode : kModeCases) EXPECT_EQ(fight(mode.begins, mode.ends), mode.pushes) << mode.begins.first;
}

TEST_F(Modes, TalentForLootAlsoCountsInCamps) {
  have(R"({"userExInfoVO": {"featTalent": {"LootTank": "3"}}})");
  EXPECT_EQ(fight(kModeCases[4].begins, kModeCases[4].ends), "-Pnt_AP 10 / Gold 112, Elixir 56, Honor 15");
  EXPECT_THAT(fight(kModeCases[3].begins, kModeCases[3].ends), testing::HasSubstr("/ Gold 112, Elixir 56, "));
}

TEST_F(Modes, ImpossibleResultsAreRefused) {
  for (const ModeCase& mode : kModeCases) {
    const auto refused = [&](const Message& message, const char* why) {
      const JsonObject before = cities.get(kAnn);
      EXPECT_THROW(say(message), Refusal) << message.first << ": " << why;
      EXPECT_TRUE(cities.get(kAnn) == before) << message.first << ": " << why;
    };
    refused(mode.ends, "the battle hasn't begun");
    say(mode.begins);
    refused(mode.ends, "the battle has just begun");
    now += seconds(90);
    Message tooMany = mode.ends;
    tooMany.second[mode.stars] = "4";
    refused(tooMany, "four stars");
    say(mode.ends);
    refused(mode.ends, "the result was already sent");
  }
  say(kModeCases[3].begins);
  now += seconds(90);
  EXPECT_THROW(say({"C2S_PVE_Level_Result", {"3", "0", "501", "0", "0"}}), Refusal);  // more loot than there was
  EXPECT_THROW(say({"C2S_PVE_Result", {"3"}}), Refusal);                              // the result of another mode
  EXPECT_THROW(say({"C2S_PVE_Init", {"Exp_Mission_1_Small_3"}}), Refusal);  // the stage before it isn't passed
  EXPECT_THROW(say({"C2S_Battle_Begin", {"101", "0"}}), Refusal);
}

TEST_F(Modes, InvalidBattleRequestsChangeNothing) {
  have(R"({"item": {"goods": [{"type": "Ite_sneak_3", "num": 2}]}})");
  const Message kNeverSent[] = {
      {"C2S_Battle_Begin", {"999", kWeakestBot}},        // unknown scene
      {"C2S_Battle_Begin", {"101", "someone"}},          // not a user id
      {"C2S_Battle_Begin", {"107", "7"}},                // unknown player
      {"C2S_Battle_Begin", {"200", "Plunder_99"}},       // unknown camp
      {"C2S_Battle_Use_Drug", {"PVE_ITEM_HALFREVIVE"}},  // no battle is running
      {"C2S_Revenge", {"77", "0", "0"}},
      {"C2S_Sneak_Raid", {"Ite_sneak_3"}},
      {"C2S_Explore_Event_Start", {"77", "PVE_1"}},
      {"C2S_Explore_Event_End", {"PVE_1", "77", "3", "1"}},
      {"C2S_PVE_Event_Init", {"Event_99"}},
      {"C2S_ClimbingTower_Init", {"Tower_2"}},  // the first floor isn't passed
      {"C2S_PVE_Level_InitUnit", {""}},
      {"C2S_Affair_Init", {"0", "Quest_99"}},
      {"C2S_Affair_Reward", {"", ""}},
      {"C2S_Majia_PVE_Result", {"Examine_99"}},
      {"C2S_ArenaRank_Set_Lineup", {"1", "77", "1"}},
      {"C2S_Random_Task_Finish", {"99"}},
      {"C2S_Access_Random_Taske", {"99"}},
      {"C2S_Give_Up_Random_Task", {"99"}},
      {"C2S_Random_Task_Add", {"99"}},
      {"C2S_Random_Task_Reward_Receive", {"TaskReward_1"}},
      {"C2S_Guide_Receive", {"", ""}},
      {"C2S_Guide_Receive", {std::string(1000, 'x'), ""}},
  };
  for (const Message& message : kNeverSent) {
    const JsonObject before = cities.get(kAnn);
    EXPECT_THROW(say(message), Refusal) << message.first << " " << message.second.front();
    EXPECT_TRUE(cities.get(kAnn) == before) << message.first;
  }
}

// In a duel, as in a raid, the player sees the opponent's city before the fight.
TEST_F(Modes, DuelAllowsOneSurpriseAttackAndEndsThePlayersShield) {
  have(R"({"item": {"goods": [{"type": "Ite_sneak_3", "num": 9}]}})");
  const Message surprises = {"C2S_Sneak_Raid", {"Ite_sneak_3"}};
  const auto isShielded = [this] { return !city().at("buffs").as_array().empty(); };
  for (const size_t mode : {5, 6, 7}) {
    have(R"({"buffs": [{"codename": "Shield", "buffId": "Buff_Shield", "endTime": 0}]})");
    say(kModeCases[mode].begins);
    EXPECT_EQ(pushes(say(surprises)), "-Ite_sneak_3 1");
    EXPECT_THROW(say(surprises), Refusal);  // only one surprise attack is allowed
    now += seconds(30);
    EXPECT_TRUE(isShielded()) << "viewing a city doesn't end the player's own shield";
    fight(kModeCases[mode].begins, kModeCases[mode].ends);
    EXPECT_FALSE(isShielded());
  }
  EXPECT_EQ(data(kModeCases[5].begins).at("stars"), 3);  // the most stars won against this rival today
  const std::string before = writeJson(cities.get(kAnn));
  EXPECT_EQ(data({"C2S_Battle_Begin", {"107", "000" + kWeakestBot + std::string(60'000, 'x')}}).at("stars"), 3);
  EXPECT_LT(writeJson(cities.get(kAnn)).size(), before.size() + 1000)
      << "the text behind the number must not be stored";
  say(kModeCases[8].begins);
  EXPECT_THROW(say(surprises), Refusal);  // surprise attacks aren't possible in the arena
}

TEST_F(Modes, ReviveItemIsSpentInABattle) {
  have(R"({"item": {"goods": [{"type": "Ite_fuhuo", "num": 1}]}})");
  say({"C2S_PVE_Init", {kFirst}});
  const Message revives = {"C2S_Battle_Use_Drug", {"PVE_ITEM_HALFREVIVE"}};
  EXPECT_EQ(pushes(say(revives)), "-Ite_fuhuo 1");
  EXPECT_THROW(say(revives), Refusal);  // the player has no revive item left
  EXPECT_THROW(say({"C2S_Battle_Use_Drug", {"RAID_HONOR_WIN"}}), Refusal);
}

// If the client ends or the connection breaks, and the player returns within a minute after the start of the battle,
// the battle is cancelled and its costs are refunded. Later it counts as lost. Raids are an exception: they are always
// lost.
TEST_F(Modes, BattleWithoutAResultIsLostAfterAMinute) {
  const int32_t points = held("recoverAtts", "Pnt_AP");
  const Json exp = city().at("exp");
  say({"C2S_PVE_Init", {kFirst}});
  EXPECT_EQ(held("recoverAtts", "Pnt_AP"), points - 4);
  now += seconds(50);
  EXPECT_EQ(city().at("exp"), exp);
  EXPECT_EQ(held("recoverAtts", "Pnt_AP"), points);
  EXPECT_THROW(say({"C2S_PVE_Result", {"3"}}), Refusal);

  say({"C2S_PVE_Init", {kFirst}});
  now += seconds(61);
  EXPECT_EQ(city().at("stages").at(kFirst).at("times"), 1);
  EXPECT_EQ(held("recoverAtts", "Pnt_AP"), points - 4);
  say({"C2S_Battle_Begin", {"107", kWeakestBot}});
  now += seconds(61);
  say({"C2S_PVE_Init", {kFirst}});  // a new battle also ends the duel, which is lost
  EXPECT_EQ(city().at("propertyIntValue").at("Honor"), 485);
}

TEST_F(Modes, ReturnWithinAMinuteCancelsTheBattleAndRefundsItsCosts) {
  const auto all = [this] {
    const JsonObject told = city();
    JsonObject purse = {{"points", held("recoverAtts", "Pnt_AP")}, {"honour", told.at("propertyIntValue").at("Honor")}};
    for (const char* const what :
        {"level", "exp", "gem", "tokens", "item", "instances", "arena", "tower", "expedition"})
      purse[what] = told.at(what);
    return writeJson(purse);
  };
  for (const ModeCase& mode : kModeCases) {
    const std::string before = all();
    say(mode.begins);
    EXPECT_NE(cities.get(kAnn).at("secrets").at("battle").at("mode"), "");
    now += seconds(30);
    EXPECT_EQ(all(), before) << mode.begins.first;
    fight(mode.begins, mode.ends);  // a new battle is possible after the cancelled one
  }
}

TEST_F(Modes, StagesUnlockInOrderAndStarsOpenChests) {
  EXPECT_THROW(say({"C2S_PVE_Init", {kSecond}}), Refusal);
  const auto win = [&](const std::string& stage, const char* stars) {
    say({"C2S_PVE_Init", {stage}});
    now += seconds(90);
    return data({"C2S_PVE_Result", {stars}});
  };
  const auto count = [](const Json& list) { return list.as_array().size(); };
  EXPECT_EQ(count(win(kFirst, "1").at("MissionReward")), 1u);
  EXPECT_EQ(count(win(kFirst, "3").at("MissionReward")), 2u);  // one reward for each of the two new stars
  EXPECT_EQ(count(win(kFirst, "3").at("MissionReward")), 0u);
  const Json fifth = win(kSecond, "2");
  EXPECT_EQ(fifth.at("MissionStairReward").at(0).at("type"), "Ite_trainhero_1");
  EXPECT_EQ(city().at("stages").at(kSecond), (Json{{"times", 1}, {"star", 2}}));
}

TEST_F(Modes, LimitsResetDailyAndWeekly) {
  const auto duel = [&] {
    return fight({"C2S_Battle_Begin", {"107", kWeakestBot}}, {"C2S_BattleCityPvp_Result", {"0"}});
  };
  for (int i = 0; i < 5; ++i) duel();
  EXPECT_THROW(duel(), Refusal);
  fight({"C2S_ClimbingTower_Init", {"Tower_1"}}, {"C2S_ClimbingTower_Result", {"1"}});
  EXPECT_THROW(say({"C2S_ClimbingTower_Init", {"Tower_1"}}), Refusal);
  now = rules::beginningOfWeek(rules::weekOf(now) + 1) - seconds(1);
  city();
  now += seconds(1);
  // The limits are reset even if the player hasn't returned to the city since midnight.
  EXPECT_EQ(duel(), " / -Honor 15");
  EXPECT_EQ(fight({"C2S_ClimbingTower_Init", {"Tower_1"}}, {"C2S_ClimbingTower_Result", {"3"}}),
      " / Tok_4 1, Fra_Equ_tiejian 5, Fra_Equ_huangma 5");
  EXPECT_EQ(rules::dayOf(now), rules::dayOf(now + hours(23)));
  EXPECT_NE(rules::dayOf(now), rules::dayOf(now - hours(1)));
}

TEST_F(Modes, MilitaryAffairsLastAWeekAndTheirRewardIsTakenOnce) {
  const Json affair = city().at("affairVO").at(0);
  const std::string event = jsonText(affair.at("codeName")), stage = "Quest_" + event.substr(event.size() - 1) + "_1";
  const Message takes = {"C2S_Affair_Reward", {event, stage}};
  EXPECT_EQ(fromMs(affair.at("endTime")), rules::beginningOfWeek(rules::weekOf(now) + 1));
  EXPECT_THROW(say(takes), Refusal);
  fight({"C2S_Affair_Init", {"0", stage}}, {"C2S_Affair_Result", {"2"}});
  EXPECT_EQ(pushes(say(takes)), "Gem 10, Ite_miji 1");
  EXPECT_THROW(say(takes), Refusal);
  const std::string second = stage.substr(0, stage.size() - 1) + "2";
  fight({"C2S_Affair_Init", {"0", second}}, {"C2S_Affair_Result", {"2"}});
  now += hours(24 * 7);
  // The first request of a new week also returns the new military affairs, and the reward that wasn't taken.
  const JsonArray told = say({"C2S_Get_Point_Count", {"Pnt_AP"}});
  EXPECT_TRUE(pushes(told).starts_with("Gem 20, Ite_miji 1")) << pushes(told);
  EXPECT_EQ(
      std::ranges::count(told, Json("C2S_Affair_Push"), [](const Json& each) { return each.at("messageType"); }), 1);
  EXPECT_THROW(say({"C2S_Affair_Init", {"0", stage}}), Refusal);
  // The player may have tapped before the client got the new military affairs.
  EXPECT_EQ(pushes(say({"C2S_Affair_Reward", {event, second}})), "");
}

// The first request after midnight comes from the client during the battle.
TEST_F(Modes, BattleOverMidnightGivesItsRewardAndKeepsTheProgressOfTheNewDay) {
  const auto passMidnight = [this] {
    now += seconds(60);
    say({"C2S_Get_Point_Count", {"Pnt_AP"}});
  };
  const auto progress = [this] {
    const JsonObject all = cities.get(kAnn);
    const Json& hidden = all.at("secrets");
    return writeJson(JsonArray{all.at("tower"), all.at("expedition"), all.at("affairVO"), all.at("explore"),
        all.at("arena"), hidden.at("duelStars")});
  };
  const auto goToSunday = [this](seconds beforeMidnight = seconds(30)) {
    now = rules::beginningOfWeek(rules::weekOf(now) + 1) - beforeMidnight;
    return city();
  };
  const auto expectGains = [&](const Message& begins, const Message& ends, std::string_view gains) {
    say(begins);
    passMidnight();
    const std::string before = progress();
    const std::string gained = pushes(say(ends));  // a stage may also have a random drop
    EXPECT_TRUE(gained.starts_with(gains)) << begins.first << ": " << gained;
    EXPECT_EQ(progress(), before) << begins.first;
  };
  for (const ModeCase& mode : kModeCases) {
    goToSunday();
    expectGains(mode.begins, mode.ends, std::string_view(mode.pushes).substr(mode.pushes.find(" / ") + 3));
  }

  const std::string event = jsonText(goToSunday().at("affairVO").at(0).at("codeName"));
  expectGains({"C2S_Affair_Init", {"0", "Quest_" + event.substr(event.size() - 1) + "_1"}},
      {"C2S_Affair_Result", {"1"}}, "Gem 10, Ite_miji 1");

  goToSunday(hours(1));
  const ModeCase& expedition = kModeCases[7];
  fight(expedition.begins, expedition.ends);
  goToSunday();
  expectGains(expedition.begins, expedition.ends, "Tok_6 4, Fra_Arm_jia_2 10, Fra_Arm_jia_4 1");
}

// The player may have opened the battlefield of the second floor before the floors were closed. Then the device may
// have slept for some days.
TEST_F(Modes, ClosedStageCanBeFoughtOnce) {
  const Message begins = {"C2S_ClimbingTower_Init", {"Tower_2"}}, ends = {"C2S_ClimbingTower_Result", {"1"}};
  for (const hours after : {hours(0), hours(75)}) {
    fight({"C2S_ClimbingTower_Init", {"Tower_1"}}, ends);
    now = rules::beginningOfWeek(rules::weekOf(now) + 1) + after;
    fight(begins, ends);
    EXPECT_THROW(say(begins), Refusal);
    EXPECT_EQ(city().at("tower"), 0);
  }
}

TEST_F(Modes, FoundLevelCostsExploringPointsAndCanBeFoughtOnce) {
  const Json find = city().at("explore").at(0);
  const std::string uuid = jsonText(find.at("uuid")), event = jsonText(find.at("event"));
  const Message begins = {"C2S_Explore_Event_Start", {uuid, event}},
                ends = {"C2S_Explore_Event_End", {event, uuid, "1", "1"}};
  EXPECT_EQ(city().at("explore").as_array().size(), 3u);
  EXPECT_THAT(fight(begins, ends), testing::StartsWith("-Pnt_EP 4 / "));
  EXPECT_THROW(say(begins), Refusal);
  now += hours(24);
  // The first request of a new day also returns the new daily levels.
  const Json told = say({"C2S_Get_Point_Count", {"Pnt_AP"}}).front();
  EXPECT_EQ(told.at("messageType"), "C2S_Explore_Push");
  EXPECT_EQ(told.at("data"), city().at("explore"));
  EXPECT_NE(told.at("data").at(0).at("uuid"), find.at("uuid"));
}

TEST_F(Modes, ArenaWinnerTakesTheRankOfTheOpponent) {
  const auto rank = [&] { return city().at("arena").at("rank"); };
  EXPECT_EQ(rank(), 1001);
  const std::string strong = std::to_string(BotPlayers::kAbove + 501);
  // The battle doesn't begin if the opponent's rank is too high or too low, or if the opponent has left the ladder.
  const auto begins = [&](const std::string& opponent) {
    return !data({"C2S_Battle_Begin", {"101", opponent}}).is_null();
  };
  EXPECT_FALSE(begins(std::to_string(BotPlayers::kAbove + 1)));
  const Json sides = data({"C2S_Battle_Begin", {"101", strong}});
  EXPECT_EQ(sides.at("oppArena").at("index"), 501);
  now += seconds(90);
  EXPECT_EQ(data({"C2S_Arena_Battle_Result", {strong, "2"}}), 501);
  EXPECT_FALSE(begins(strong));
  EXPECT_FALSE(begins(kWeakestBot));
  const std::string weak = std::to_string(BotPlayers::kAbove + 751);
  fight({"C2S_Battle_Begin", {"101", weak}}, {"C2S_Arena_Battle_Result", {weak, "3"}});
  EXPECT_EQ(rank(), 501);  // a victory over a lower rank doesn't change the player's rank
}

// An opponent without a lineup for the drill fights with another lineup, here that of the arena. Its heroes move to
// positions that exist in the drill. Heroes that are barred this week are left out if there are others.
TEST_F(Modes, DrillUsesOnlyAllowedHeroesInValidPositions) {
  constexpr Cities::Player kBob{8, 1};
  cities.answer(kBob, {"C2S_Return_Home", 0, now, "Bob", {}});
  const Json season = data({"C2S_ArenaRank_Get_Info", {}});
  JsonArray two;
  for (const bool isBarred : {true, false})
    for (const heroTableItem& kind : tablesOfContent().get<heroTableItem>())
      if (two.size() == (isBarred ? 0 : 1) &&
          (season.at("heroType").at(0) == Json(std::to_string(kind.PVPLimitCareer))) == isBarred)
        two.push_back({{"instanceId", 1000000 + two.size()}, {"codeName", kind.ListID.view()}, {"level", 1}});
  cities.change(kBob, {{"instances", {{{"instanceId", 10002}, {"heros", two}}}}});
  for (const char* const hero : {"1000000", "1000001"})
    cities.answer(kBob, {"C2S_Hanger_Add_Lineup", 0, now, "Bob", {"4", hero, "0", "0", hero[6] == '0' ? "7" : "8"}});

  // The drill allows all these heroes this week, but forbids the career (class) of at least one next week.
  JsonArray heroes;
  std::vector<std::string> lineup = {"5"};
  for (const bool isBarredNext : {true, false})
    for (const heroTableItem& kind : tablesOfContent().get<heroTableItem>()) {
      const std::string career = std::to_string(kind.PVPLimitCareer);
      if ((career == "1" || career == "5") != isBarredNext || season.at("heroType").at(0) == Json(career) ||
          heroes.size() == 5)
        continue;
      const int64_t id = 1000000 + static_cast<int64_t>(heroes.size());
      heroes.push_back({{"instanceId", id}, {"codeName", kind.ListID.view()}, {"level", 1}});
      lineup.insert(lineup.end(), {std::to_string(id), std::to_string(heroes.size())});
    }
  cities.change(kAnn, {{"instances", {{{"instanceId", 10002}, {"heros", heroes}}}}});
  JsonObject ann = cities.get(kAnn);
  ann.at("drill").as_object()["opponent"] = kBob.longId();
  cities.set(kAnn, ann);
  say({"C2S_ArenaRank_Set_Lineup", lineup});

  const Json told = data({"C2S_ArenaRank_Get_Info", {}}).at("oppArenaSimVO");
  const Json fought = data({"C2S_Battle_Begin", {"102", ""}}).at("oppArena");
  for (const Json& side : {told, fought}) EXPECT_EQ(side.at("userId"), kBob.longId());
  ASSERT_EQ(fought.at("heros").as_array().size(), 1u);
  EXPECT_EQ(fought.at("heros").at(0).at("codeName"), two[1].at("codeName"));
  EXPECT_EQ(fought.at("heros").at(0).at("index"), 1);
  EXPECT_EQ(told.at("heros").at(0).at("attackIndex"), 1);

  now += hours(24 * 7);
  data({"C2S_ArenaRank_Get_Info", {}});
  EXPECT_THROW(say({"C2S_Battle_Begin", {"102", ""}}), Refusal);  // the drill now forbids one of the heroes
}

class Drill : public Modes {
protected:
  // Gives the player a hero of each kind, and sets the members below.
  void SetUp() override {
    Modes::SetUp();
    drill = data({"C2S_ArenaRank_Get_Info", {}});
    JsonArray heroes;
    for (const heroTableItem& kind : tablesOfContent().get<heroTableItem>()) {
      const std::string id = std::to_string(1000000 + heroes.size());
      heroes.push_back({{"instanceId", 1000000 + heroes.size()}, {"codeName", kind.ListID.view()}, {"level", 1}});
      if (std::ranges::count(drill.at("heroType").as_array(), Json(std::to_string(kind.PVPLimitCareer))))
        barred = {"5", id, "1"};
      else if (lineup.size() < 11)
        lineup.insert(lineup.end(), {id, std::to_string(lineup.size() / 2 + 1)});
    }
    cities.change(kAnn, {{"instances", {{{"instanceId", 10002}, {"heros", heroes}}}}});
  }
  Json drill;  // the data of the first season
  // Parameters of C2S_ArenaRank_Set_Lineup: a valid lineup, and one with a hero that this season forbids.
  std::vector<std::string> lineup = {"5"}, barred;
};

TEST_F(Drill, BattleCountsForTheSeasonInWhichItBegan) {
  say({"C2S_ArenaRank_Set_Lineup", lineup});
  now = fromMs(drill.at("endTime")) - seconds(30);
  const int64_t season = rules::weekOf(now),
                place = data({"C2S_Battle_Begin", {"102", ""}}).at("oppArena").at("index").to_number<int64_t>();
  now += seconds(60);
  say({"C2S_ArenaRank_Battle_Result", {"3"}});
  EXPECT_EQ(cities.ladder(kAnn.longId(), season).find(kAnn.longId()), place);
  const Json next = data({"C2S_ArenaRank_Get_Info", {}});
  EXPECT_NE(next.at("endTime"), drill.at("endTime"));
  EXPECT_EQ(next.at("battleRankVO").at("value"), 1001);
  EXPECT_EQ(next.at("battleRankVO").at("rewardValue"), 0);
  EXPECT_EQ(next.at("winTimes"), 0);
}

TEST_F(Drill, ResetsWeeklyAndGivesPrizesAtItsEnd) {
  EXPECT_EQ(drill.at("battleRankVO").at("value"), 1001);
  EXPECT_THROW(say({"C2S_Battle_Begin", {"102", ""}}), Refusal);  // there is no lineup yet
  ASSERT_EQ(barred.size(), 3u);
  barred.insert(barred.end(), lineup.begin() + 3, lineup.end());
  std::vector<std::string> twice = lineup, outside = lineup;
  twice[3] = twice[1];
  outside[2] = "7";
  for (const auto& wrong : {twice, outside}) EXPECT_THROW(say({"C2S_ArenaRank_Set_Lineup", wrong}), Refusal);
  for (const auto& ofAnotherSeason : {barred, std::vector<std::string>{"1", lineup[1], "1"}}) {
    say({"C2S_ArenaRank_Set_Lineup", ofAnotherSeason});  // ignored
    EXPECT_THROW(say({"C2S_Battle_Begin", {"102", ""}}), Refusal);
  }
  say({"C2S_ArenaRank_Set_Lineup", lineup});

  const Json sides = data({"C2S_Battle_Begin", {"102", ""}});
  EXPECT_EQ(sides.at("selfArena").at("heros").as_array().size(), 5u);
  EXPECT_EQ(sides.at("oppArena").at("userId"), drill.at("oppArenaSimVO").at("userId"));
  now += seconds(90);
  EXPECT_NE(data({"C2S_ArenaRank_Battle_Result", {"3"}}).at("userId"), sides.at("oppArena").at("userId"));
  const int64_t rank = data({"C2S_ArenaRank_Get_Info", {}}).at("battleRankVO").at("value").to_number<int64_t>();
  EXPECT_EQ(rank, sides.at("oppArena").at("index").to_number<int64_t>());

  const auto tryIt = [&] { fight({"C2S_Battle_Begin", {"102", ""}}, {"C2S_ArenaRank_Battle_Result", {"0"}}); };
  for (int i = 1; i < 5; ++i) tryIt();
  EXPECT_THROW(tryIt(), Refusal);
  EXPECT_EQ(pushes(say({"C2S_ArenaRank_Buy", {}})), "-Gem 20");
  tryIt();
  EXPECT_THROW(tryIt(), Refusal);

  EXPECT_FALSE(data({"C2S_ArenaRank_Get_Info", {}}).at("selfLineupVO").is_null());
  say({"C2S_Trainhero_Train_Hero_Resolve", {lineup[3]}});  // a dismissed hero can't fight
  EXPECT_TRUE(data({"C2S_ArenaRank_Get_Info", {}}).at("selfLineupVO").is_null());

  cities.ladder(kAnn.longId(), rules::weekOf(now + hours(2))).climb(kAnn.longId(), 3);
  const Json third = data({"C2S_ArenaRank_Get_Info", {}}).at("battleRankVO").at("top").at(2);
  EXPECT_EQ(third.at("userId"), kAnn.longId());
  const int32_t gems = city().at("gem").to_number<int32_t>();
  now = fromMs(drill.at("endTime")) - seconds(1);
  EXPECT_EQ(city().at("gem"), gems);
  now += seconds(1);
  EXPECT_GT(city().at("gem").to_number<int32_t>(), gems);
  EXPECT_EQ(data({"C2S_ArenaRank_Get_Info", {}}).at("battleRankVO").at("value"), 1001);
}

}  // namespace
}  // namespace Ostra
