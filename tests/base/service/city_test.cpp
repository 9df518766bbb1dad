#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <set>
#include <thread>

#include "ServiceCityTest.h"

namespace Ostra {
namespace {

using std::chrono::hours, std::chrono::minutes, std::chrono::seconds;

TEST_F(ServiceCity, UpgradeCostsGoldAndTime) {
  const std::string before = pushes(send("C2S_Building_Upgrade", {"0", "2"}, kHall));
  EXPECT_THAT(before, testing::StartsWith("-Gold"));
  EXPECT_EQ(thing(kHall).at("level"), 1);
  EXPECT_THROW(send("C2S_Building_Upgrade", {"0", "2"}, kHall), Refusal);
  EXPECT_THROW(send("C2S_Building_Complete", {"10000", "0"}), Refusal);
  now += seconds(180);
  EXPECT_EQ(pushes(send("C2S_Building_Complete", {"10000", "0"})), "Exp_City 20");
  EXPECT_EQ(thing(kHall).at("level"), 2);
}

TEST_F(ServiceCity, FinishedWorkIsCompletedAtTheNextLogin) {
  send("C2S_Building_Upgrade", {"0", "2"}, kHall);
  now += hours(1);
  EXPECT_EQ(thing(kHall).at("level"), 2);
  EXPECT_EQ(thing(kHall).at("taskList"), JsonArray());
  // The return to the city has already completed the upgrade. But the client may still send these messages: the first
  // one when its own countdown ends, the others if the player tapped a button just before the end. They change nothing.
  EXPECT_EQ(pushes(send("C2S_Building_Complete", {"10000", "0"})), "");
  EXPECT_EQ(pushes(send("C2S_Building_Complete_Gem", {"10000", "0", "0"})), "");
  EXPECT_EQ(pushes(send("C2S_Building_Create_Upgrade_Cancel", {"10000", "0"})), "");
  EXPECT_EQ(thing(kHall).at("level"), 2);
  EXPECT_EQ(amountOf("exp"), 20);
}

TEST_F(ServiceCity, CancelledWorkRefundsHalf) {
  const int64_t gold = amountOf("gold");
  send("C2S_Building_Upgrade", {"0", "2"}, kHall);
  const int64_t price = gold - amountOf("gold");
  ASSERT_GT(price, 0);
  send("C2S_Building_Create_Upgrade_Cancel", {"10000", "0"});
  EXPECT_EQ(amountOf("gold"), gold - price + price / 2);
  EXPECT_EQ(thing(kHall).at("taskList"), JsonArray());
}

// On a computer with two operating systems, the clock may show local time as UTC until it is corrected.
TEST_F(ServiceCity, CorrectedClockDoesntBlockThePlayer) {
  const auto endOf = [&](const char* list) { return fromMs(city().at(list).at(0).at("endTime")); };
  const WallTime event = endOf("activitys");
  now += hours(8);
  city();
  have(fmt::format(R"({{"buffs": [{{"codename": "Shield", "buffId": "Buff_Shield", "endTime": {}}}],
                       "reports": [{{"id": "1", "time": {}}}]}})",
      toMs(now + hours(2)), toMs(now)));
  now -= hours(8);
  send("C2S_Building_Upgrade", {"0", "2"}, kHall);
  now += seconds(180);
  EXPECT_NO_THROW(send("C2S_Building_Complete", {"10000", "0"}));
  EXPECT_EQ(thing(kHall).at("level"), 2);
  EXPECT_EQ(endOf("buffs"), now - seconds(180) + hours(2));
  EXPECT_EQ(endOf("activitys"), event) << "the event must still end at midnight";
  EXPECT_EQ(fromMs(city().at("reports").at(0).at("time")), now - seconds(180));
}

TEST_F(ServiceCity, CollectingEmptiesAMine) {
  city();
  now += hours(2);
  EXPECT_EQ(pushes(send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine)), "Gold 4800");
  now += hours(1);
  EXPECT_EQ(pushes(send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine)), "Gold 600");
  const JsonArray declined = send("C2S_Collect_Resource", {"10005", "600", "0"}, kMine);
  EXPECT_EQ(pushes(declined), "");
  EXPECT_EQ(declined.back().at("exInfo"), "-10001");
  const Json stored = thing(kVault).at("num");
  EXPECT_EQ(stored, amountOf("gold"));
}

TEST_F(ServiceCity, MineProducesTheResourceOfItsTableRow) {
  namespace fs = std::filesystem;
  const fs::path content = fs::path(testing::TempDir()) / fmt::format("gem-mine-{}", getpid());
  fs::create_directories(content);
  for (const auto& entry : fs::directory_iterator(fs::absolute("content")))
    if (entry.path().filename() != "tables") fs::create_symlink(entry.path(), content / entry.path().filename());
  fs::copy("content/tables", content / "tables");
  const fs::path rows = content / "tables/buildings.tsv";
  std::string text = readFile(rows).value();
  const std::string gold = "\tGold\t600\t4800\t";  // values in the row GoldMine1
  replaceFile(rows, text.replace(text.find(gold), gold.size(), "\tGem\t600\t4800\t"));

  const GameTables tables(content);
  ServiceDatabase other{{}};
  Cities others(tables, parseJson(*readFile("content/service/cities/new.json"), "new.json"), other);
  others.answer(kAnn, {"C2S_Return_Home", 0, now, "", {}});
  const int64_t gems = others.get(kAnn).at("gem").to_number<int64_t>();
  now += hours(1);
  EXPECT_EQ(pushes(others.answer(kAnn, {"C2S_Collect_Resource", kMine, now, "", {"10005", "500", "0"}})), "Gem 500");
  EXPECT_EQ(others.get(kAnn).at("gem"), gems + 500);
  fs::remove_all(content);
}

// If time went back, the gold of the same hour could be collected again and again.
TEST_F(ServiceCity, TimeNeverGoesBackForAPlayer) {
  send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine);
  now += hours(1);
  EXPECT_EQ(pushes(send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine)), "Gold 600");
  now -= std::chrono::minutes(1);
  EXPECT_EQ(pushes(send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine)), "");
  now += std::chrono::minutes(1);
  EXPECT_EQ(pushes(send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine)), "");
}

// An id of a player can be as large as a time.
TEST(StoredCity, CorrectedClockChangesNoIds) {
  constexpr int64_t kPlayer = 2'000'000'000'001;
  const WallTime now = fromMs(kPlayer);
  StoredCity city({{"drill", {{"opponent", kPlayer}}}, {"reports", {{{"attackerId", kPlayer}, {"time", kPlayer}}}}});
  city.serverOnly.time = now + hours(8);
  city.followClock(now);
  EXPECT_EQ(city.at(field::kDrill).at("opponent"), kPlayer);
  const Json report = city.at(field::kReports).at(0);
  EXPECT_EQ(report.at("attackerId"), kPlayer);
  EXPECT_EQ(fromMs(report.at("time")), now - hours(8));
}

// After an update of the service, players must find everything that they had.
TEST(StoredCity, FieldNamesOfSavedCitiesDontChange) {
  const Json saved = parseJson(R"({"gold": 7, "secrets": {
      "time": 1700000000000, "day": 19675, "week": 2810, "seed": 5, "isForeseen": true,
      "battle": {"mode": "duel", "target": "12", "begun": 1700000000000, "price": [["Pnt", "Pnt_AP", 6]], "tries": "duel",
                 "honour": 15, "level": 4, "gold": 1, "food": 2, "surprise": 0, "isOfLastWeek": true},
      "met": {"id": 12, "time": 1700000000000, "gold": 3, "food": 4, "surprise": 2, "report": "9",
              "raid": 10, "shieldEnd": 1700000000001, "foes": {"buildings": 1, "heroes": 2, "soldiers": 400}},
      "lastMet": 12, "searches": 3, "raid": 8, "isSurprise": true, "isTooLate": true,
      "shieldEnd": 1700000000002, "foes": {"buildings": 5, "heroes": 6, "soldiers": 1200}, "raidsWon": 2,
      "lost": {"time": 1700000000003, "gold": 7, "food": 8, "honour": 9}, "duelStars": {"12": 3},
      "highestFloor": 4, "charged": ["pay_1"], "closedStages": ["Tower_2"],
      "withoutRow": {"spoils": [{"instanceId": 5, "codeName": "Spo_9", "endTime": 0}]}}})",
      "a saved city");
  const StoredCity city(saved.as_object());
  EXPECT_EQ(city.text(), writeJson(saved));
  EXPECT_FALSE(city.clientData().contains("secrets"));
}

TEST_F(ServiceCity, RecruitRepeatedAfterACrashGivesTheSameHero) {
  have(R"({"item": {"goods": [{"type": "Ite_trainhero_1", "num": 1}]}, "level": 9})");
  JsonObject before = cities.get(kAnn);
  before["secrets"].as_object().erase("isForeseen");
  std::set<std::string> come, comeNext;
  for (int i = 0; i < 20; ++i) {
    cities.set(kAnn, before);  // as if the service had been killed before it saved the city
    now += seconds(1);
    come.insert(pushes(send("C2S_Trainhero_Train_Hero", {"0", "1"})));
    comeNext.insert(pushes(send("C2S_Trainhero_Train_Hero", {"0", "0"})));
  }
  EXPECT_EQ(come.size(), 1u);
  EXPECT_GT(comeNext.size(), 1u) << "the next recruit must not be predictable";
}

TEST_F(ServiceCity, RemovedTreeFreesItsPlace) {
  const Json place = thing(kTree).at("pos");
  const std::vector<std::string> there{"10000", jsonText(place.at("x")), jsonText(place.at("y"))};
  EXPECT_THROW(send("C2S_Building_Move", {there[1], there[2]}, kVault), Refusal);
  send("C2S_Obstacle_Complete", {}, kTree);
  send("C2S_Building_Move", {there[1], there[2]}, kVault);
  EXPECT_EQ(thing(kVault).at("pos"), place);
}

TEST_F(ServiceCity, BuildingCantBeMovedOntoADefender) {
  send("C2S_Hanger_Add_Lineup", {"2", "1000000", "6", "6", "0"});
  EXPECT_THROW(send("C2S_Building_Move", {"5", "5"}, kVault), Refusal);
  send("C2S_Hanger_Remove_Lineup", {"2", "1000000"});
  EXPECT_NO_THROW(send("C2S_Building_Move", {"5", "5"}, kVault));
}

TEST_F(ServiceCity, HeroesKeepTheirPositionsInALineup) {
  const auto lineup = [this](const char* name) { return writeJson(city().at(name).at("lineupHeros")); };
  send("C2S_Hanger_Remove_Lineup", {"1", "1000000"});  // at first, this hero is in the attack lineup
  send("C2S_Hanger_Add_Lineup", {"1", "1000000", "0", "0", "2"});
  EXPECT_THAT(lineup("attackLineup"), testing::HasSubstr(R"("attackIndex":2,"heroId":1000000)"));
  EXPECT_THROW(send("C2S_Hanger_Add_Lineup", {"1", "77", "0", "0", "1"}), Refusal);  // not the player's hero
  send("C2S_Hanger_Replace_Lineup", {"1", "1000000", "1", "-1", "3", "4", "0"});
  EXPECT_THAT(lineup("attackLineup"), testing::HasSubstr(R"("attackIndex":0,"heroId":1000000)"));
  send("C2S_Hanger_Remove_Lineup", {"1", "1000000"});
  EXPECT_EQ(lineup("attackLineup"), "[]");
}

TEST_F(ServiceCity, SpeedUpDoublesTheProductionOfAMine) {
  have(R"({"gem": 100})");
  send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine);
  EXPECT_EQ(pushes(send("C2S_Building_Add_Buff", {"1"}, kMine)), "-Gem 10");
  EXPECT_THROW(send("C2S_Building_Add_Buff", {"2"}, kMine), Refusal);  // only one bonus at a time is allowed
  now += hours(1);
  EXPECT_EQ(pushes(send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine)), "Gold 1200");
  now += hours(4);  // the bonus ends after three of these four hours
  EXPECT_EQ(pushes(send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine)), "Gold 4200");
  EXPECT_EQ(thing(kMine).at("buffs"), JsonArray());
}

TEST_F(ServiceCity, SpeedUpOfAWorkshopNeedsAJob) {
  have(R"({"gem": 100, "instances": [{"codename": "Work", "instanceId": 10050, "pos": {"x": 5, "y": 5}}]})");
  EXPECT_THROW(send("C2S_Building_Add_Buff", {"5"}, 10050), Refusal);  // the workshop has no job
  send("C2S_Work_Start", {"Work_1", "1"});
  EXPECT_EQ(pushes(send("C2S_Building_Add_Buff", {"5"}, 10050)), "-Gem 20");
}

// The player collects in the morning, at noon, in the evening and at night.
TEST_F(ServiceCity, SpeedUpOfADayPaysOffAtTheUsualVisits) {
  constexpr minutes kPauses[] = {minutes(270), minutes(360), minutes(210), minutes(600)};
  const auto outputOfADay = [&] {
    int64_t output = 0;
    for (const minutes pause : kPauses) {
      now += pause;
      have(R"({"gold": 0})");
      send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine);
      output += amountOf("gold");
    }
    return output;
  };
  constexpr int64_t kAnHour = 600;
  send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine);
  EXPECT_EQ(outputOfADay(), 22 * kAnHour);
  have(R"({"gem": 30})");
  send("C2S_Building_Add_Buff", {"2"}, kMine);
  EXPECT_EQ(outputOfADay(), 31 * kAnHour);
}

constexpr const char* kWorkshopAndOffice = R"({"gem": 100, "item": {"goods": [{"type": "Ite_unitdraft_1", "num": 1}]},
    "instances": [{"codename": "Work", "instanceId": 10050, "pos": {"x": 5, "y": 5}},
        {"codename": "Draft", "instanceId": 10051, "pos": {"x": 5, "y": 9}}]})";

TEST_F(ServiceCity, WorkshopProducesOneItemAfterAnother) {
  have(kWorkshopAndOffice);
  EXPECT_EQ(pushes(send("C2S_Work_Start", {"Work_1", "2"})), "-Gold 500, -Gold 500");
  send("C2S_Work_Start", {"Work_1", "1"});  // begins after the first order
  EXPECT_THROW(send("C2S_Building_Upgrade", {"0", "2"}, 10050), Refusal);
  EXPECT_THROW(send("C2S_Work_Start", {"Work_1", "2147483647"}), Refusal);
  now += seconds(600);
  EXPECT_EQ(pushes(send("C2S_WORK_GET_REWARD")), "Tok_2 20");
  EXPECT_THROW(send("C2S_WORK_GET_REWARD"), Refusal);
  send("C2S_Building_Add_Buff", {"5"}, 10050);
  now += seconds(300);
  EXPECT_EQ(pushes(send("C2S_WORK_GET_REWARD")), "Tok_2 20");
}

TEST_F(ServiceCity, DraftedSoldiersArriveAfterTheirTime) {
  have(kWorkshopAndOffice);
  EXPECT_EQ(pushes(send("C2S_Unit_Draft", {"1"})), "-Ite_unitdraft_1 1");
  EXPECT_EQ(thing(10051).at("type"), "1");
  EXPECT_THROW(send("C2S_Unit_Draft_Reward"), Refusal);
  now += seconds(600);
  const JsonArray replies = send("C2S_Unit_Draft_Reward");
  EXPECT_EQ(replies.back().at("data").as_array().size(), 5u);
  EXPECT_EQ(city().at("units").as_array().size(), 5u);
  EXPECT_THROW(send("C2S_Unit_Draft_Reward"), Refusal);
}

TEST_F(ServiceCity, FreeRecruitReturnsAfterItsInterval) {
  have(R"({"level": 2, "exp": 40, "tokens": [{"type": "Tok_1", "num": 1000}]})");
  const JsonArray replies = send("C2S_Trainhero_Train_Hero", {"0", "1"});
  const std::string id = jsonText(replies.back().at("data").at(0).at("extend2"));
  EXPECT_THROW(send("C2S_Trainhero_Train_Hero", {"0", "1"}), Refusal);
  EXPECT_THROW(send("C2S_Trainhero_Train_Hero", {"0", "0"}), Refusal);  // the player can't pay for a recruit
  send("C2S_Hanger_Add_Lineup", {"1", id, "0", "0", "1"});
  now += hours(8);
  send("C2S_Trainhero_Train_Hero", {"0", "1"});

  EXPECT_THAT(pushes(send("C2S_Trainhero_Train_Hero_Upgrade", {"1000000", "1"})), testing::StartsWith("-Tok_1"));
  EXPECT_EQ(thing(10002).at("heros").at(0).at("level"), 2);
  EXPECT_THROW(send("C2S_Trainhero_Train_Hero_Upgrade", {"1000000", "90"}), Refusal);
}

constexpr const char* kLabAltarAndMarket = R"({"gem": 100, "tokens": [{"type": "Tok_9", "num": 50}], "instances": [
    {"codename": "TechLab", "instanceId": 10050, "pos": {"x": 5, "y": 5}},
    {"codename": "Altar", "instanceId": 10051, "pos": {"x": 5, "y": 9}},
    {"codename": "Market", "instanceId": 10052, "pos": {"x": 5, "y": 13}}]})";

// On the client, a countdown may end a little earlier than on the service, and the player may act at once.
TEST_F(ServiceCity, RequestsAreAcceptedTwoSecondsBeforeACountdownEnds) {
  struct Case {
    const char* start;
    std::vector<std::string> parameters;
    seconds duration;
    const char* finish;
    std::vector<std::string> finishing;
    int64_t building = 0;
  };
  have(R"({"level": 8, "gem": 100, "food": 2000, "tokens": [{"type": "Tok_9", "num": 50}],
      "item": {"goods": [{"type": "Ite_unitdraft_1", "num": 1}]},
      "spoils": [{"codeName": "Spo_1", "instanceId": 7, "endTime": 0}],
      "instances": [{"codename": "Work", "instanceId": 10050, "pos": {"x": 5, "y": 5}},
          {"codename": "Draft", "instanceId": 10051, "pos": {"x": 5, "y": 9}},
          {"codename": "TechLab", "instanceId": 10052, "pos": {"x": 5, "y": 13}},
          {"codename": "Altar", "instanceId": 10053, "pos": {"x": 9, "y": 5}}]})");
  for (const Case& each : std::initializer_list<Case>{
           {"C2S_Building_Upgrade", {"0", "2"}, seconds(180), "C2S_Building_Complete", {"10000", "0"}, kHall},
           {"C2S_Work_Start", {"Work_1", "1"}, seconds(600), "C2S_WORK_GET_REWARD", {}},
           {"C2S_Unit_Draft", {"1"}, seconds(600), "C2S_Unit_Draft_Reward", {}},
           {"C2S_Upgrade_Spell_Start", {"Spe_huojian"}, seconds(300), "C2S_Upgrade_Spell_Complete", {"Spe_huojian"}},
           {"C2S_Spoil_Open", {"7"}, seconds(1800), "C2S_Spoil_Reward", {"7"}},
           {"C2S_Building_Add_Buff", {"6"}, hours(4), "C2S_Building_Add_Buff", {"6"}, 10053},
           {"C2S_Trainhero_Train_Hero", {"0", "1"}, hours(8), "C2S_Trainhero_Train_Hero", {"0", "1"}},
       }) {
    send(each.start, each.parameters, each.building);
    now += each.duration - seconds(3);
    EXPECT_THROW(send(each.finish, each.finishing, each.building), Refusal) << each.finish;
    now += seconds(1);
    EXPECT_NO_THROW(send(each.finish, each.finishing, each.building)) << each.finish;
  }
}

TEST_F(ServiceCity, GateRepairCanBePaidUntilItsLastMoment) {
  have(fmt::format(R"({{"gem": 10, "instances": [{{"codename": "Gate", "instanceId": 10050, "endTime": {}}}]}})",
      toMs(now + seconds(1))));
  now += std::chrono::milliseconds(700);
  EXPECT_EQ(pushes(send("C2S_Recover_Gate", {"1", "1"})), "-Gem 1");
  const JsonObject before = cities.get(kAnn);
  EXPECT_EQ(pushes(send("C2S_Recover_Gate", {"1", "1"})), "");  // arrives after the end of the repair
  EXPECT_TRUE(cities.get(kAnn) == before);
}

TEST_F(ServiceCity, StudyTakesTimeAndUpgradesTheTactic) {
  have(kLabAltarAndMarket);
  EXPECT_EQ(pushes(send("C2S_Upgrade_Spell_Start", {"Spe_huojian"})), "-Elixir 1000, -Tok_9 5");
  EXPECT_THROW(send("C2S_Upgrade_Spell_Start", {"Spe_zhiliao"}), Refusal);  // only one tactic at a time
  EXPECT_THROW(send("C2S_Upgrade_Spell_Complete", {"Spe_huojian"}), Refusal);
  now += seconds(300);
  send("C2S_Upgrade_Spell_Complete", {"Spe_huojian"});
  EXPECT_EQ(thing(10050).at("techLabLevels"), (JsonArray{{{"codeName", "Spe_huojian"}, {"level", 1}}}));
  EXPECT_EQ(city().at("attackLineup").at("spells"), (JsonArray{"Spe_huojian"}));
  EXPECT_THROW(send("C2S_Upgrade_Spell_Start", {"Spe_huojian"}), Refusal);  // the next level needs a higher lab level

  have(R"({"food": 1000})");
  send("C2S_Upgrade_Spell_Start", {"Spe_zhiliao"});
  EXPECT_EQ(pushes(send("C2S_Upgrade_Spell_Give_Up", {"Spe_zhiliao"})), "Elixir 500");
  have(R"({"food": 1000})");
  send("C2S_Upgrade_Spell_Start", {"Spe_zhiliao"});
  EXPECT_THAT(pushes(send("C2S_Upgrade_Spell_Complete_Gem", {"1"})), testing::StartsWith("-Gem"));
}

// A study may end just when the player pays for its end or cancels it.
TEST_F(ServiceCity, FinishingAFinishedStudyChangesNothing) {
  have(kLabAltarAndMarket);
  send("C2S_Upgrade_Spell_Start", {"Spe_huojian"});
  now += seconds(300);
  send("C2S_Upgrade_Spell_Complete", {"Spe_huojian"});
  const Json before = thing(10050);
  EXPECT_EQ(pushes(send("C2S_Upgrade_Spell_Complete_Gem", {"0"})), "");
  EXPECT_EQ(pushes(send("C2S_Upgrade_Spell_Complete", {"Spe_huojian"})), "");
  EXPECT_EQ(pushes(send("C2S_Upgrade_Spell_Give_Up", {"Spe_huojian"})), "");
  EXPECT_EQ(thing(10050), before);
}

TEST_F(ServiceCity, StudiedTacticsKeepTheirSlots) {
  const auto use = [this](const char* place, const char* tactic) { send("C2S_Hanger_Use_Spell", {place, tactic}); };
  const auto used = [this] { return city().at("attackLineup").at("spells"); };
  have(R"({"instances": [{"instanceId": 10000, "level": 3}, {"codename": "TechLab", "instanceId": 10050, "level": 9,
      "pos": {"x": 5, "y": 5}, "levelUpCodeName": "", "techLabLevels": [{"codeName": "Spe_huojian", "level": 1},
      {"codeName": "Spe_zhiliao", "level": 1}, {"codeName": "Spe_hanliu", "level": 1}]}]})");
  use("0", "Spe_huojian");
  use("1", "Spe_zhiliao");
  use("0", "Spe_zhiliao");
  EXPECT_EQ(used(), (JsonArray{"Spe_zhiliao", "Spe_huojian"}));
  use("1", "Spe_hanliu");
  use("0", "");
  EXPECT_EQ(used(), (JsonArray{"Spe_hanliu"}));
  EXPECT_THROW(use("2", "Spe_huojian"), Refusal);  // the level of this town hall allows only two tactics
  EXPECT_THROW(use("-1", "Spe_huojian"), Refusal);
  EXPECT_THROW(use("0", "Spe_zhangu"), Refusal);  // the player hasn't studied it
}

TEST_F(ServiceCity, ChestsAreBoughtAndOpened) {
  have(kLabAltarAndMarket);
  have(R"({"level": 8, "rarities": [{"codeName": "goods_Mystety_Spo_1", "num": 1}]})");
  EXPECT_EQ(pushes(send("C2S_MysteryShop_Buy", {"goods_Mystety_Spo_1"})), "-Gold 1600, Spo_1 1");
  EXPECT_THROW(send("C2S_MysteryShop_Buy", {"goods_Mystety_Spo_1"}), Refusal);  // sold out
  const std::string id = jsonText(city().at("spoils").at(0).at("instanceId"));
  EXPECT_THROW(send("C2S_Spoil_Reward", {id}), Refusal);
  send("C2S_Spoil_Open", {id});
  now += seconds(1800);
  EXPECT_EQ(pushes(send("C2S_Spoil_Reward", {id})), "Gold 1500, Tok_2 10");
  EXPECT_THROW(send("C2S_Spoil_Reward", {id}), Refusal);
}

TEST_F(ServiceCity, RankIsRewardedOnce) {
  have(R"({"level": 6})");
  EXPECT_THAT(pushes(send("C2S_USEREXINFO_UPGRADE")), testing::StartsWith("Gold 4000"));
  EXPECT_EQ(city().at("userExInfoVO").at("featLevel"), 2);
  EXPECT_THROW(send("C2S_USEREXINFO_UPGRADE"), Refusal);  // the player's level is too low
  EXPECT_EQ(pushes(send("C2S_USEREXINFO_REWARD", {"2", "1"})), "Gem 20");
  EXPECT_THROW(send("C2S_USEREXINFO_REWARD", {"2", "2"}), Refusal);
  EXPECT_THROW(send("C2S_USEREXINFO_REWARD", {"3", "1"}), Refusal);

  const Json promised = city().at("userExInfoVO").at("answer2Req").at(0);
  const JsonArray replies = send("C2S_USEREXINFO_REWARD_GET", {"2"});
  EXPECT_THAT(pushes(replies), testing::StartsWith("-Pnt_FP 5, " + jsonText(promised.at("type"))));
  EXPECT_EQ(replies.back().at("data").at("answer1Req").as_array().size(), 1u);  // a reward for the next question
}

TEST_F(ServiceCity, TalentRaisesTheProduction) {
  have(R"({"level": 5, "tokens": [{"type": "Tok_6", "num": 1000}]})");
  send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine);
  send("C2S_USEREXINFO_TALENT_LIGNTEN", {"ResProduce", "1"});
  EXPECT_THROW(send("C2S_USEREXINFO_TALENT_LIGNTEN", {"ResProduce", "3"}), Refusal);
  now += hours(1);
  EXPECT_NE(pushes(send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine)), "Gold 600");
}

TEST_F(ServiceCity, LayoutIsAppliedCompletelyOrNotAtAll) {
  const std::string vault = "10003,26,20", tank = "10004,15,20";  // each building at the position of the other one
  send("C2S_Save_Building_LineUp", {"1", vault + "-" + tank});
  EXPECT_EQ(send("C2S_Change_Building_LineUp", {"1", "1000000,9,9"}).back().at("data").at("code"), 200);
  EXPECT_EQ(thing(kVault).at("pos"), (Json{{"x", 26}, {"y", 20}}));
  send("C2S_Save_Building_LineUp", {"2", "10003,5,5-10004,20,20"});  // the second position is on the town hall
  EXPECT_NE(send("C2S_Change_Building_LineUp", {"2", "-1"}).back().at("data").at("code"), 200);
  EXPECT_EQ(thing(kVault).at("pos"), (Json{{"x", 26}, {"y", 20}}));

  const Json defenders = city().at("defenseLineup1");
  for (const char* const place : {"1000000,2147483647,9", "1000000,20,20"}) {  // outside the map, and on the town hall
    EXPECT_NE(send("C2S_Change_Building_LineUp", {"0", place}).back().at("data").at("code"), 200) << place;
    EXPECT_EQ(city().at("defenseLineup1"), defenders) << place;
  }
}

TEST_F(ServiceCity, LayoutInUseFollowsMovedBuildings) {
  send("C2S_Building_Move", {"5", "5"}, kVault);  // this place is in no saved layout
  EXPECT_EQ(send("C2S_Change_Building_LineUp", {"0", "-1"}).back().at("data").at("code"), 200);
  EXPECT_EQ(thing(kVault).at("pos"), (Json{{"x", 5}, {"y", 5}}));
  send("C2S_Save_Building_LineUp", {"1", "10003,9,9"});
  send("C2S_Change_Building_LineUp", {"1", "-1"});
  EXPECT_EQ(thing(kVault).at("pos"), (Json{{"x", 9}, {"y", 9}}));
  send("C2S_Change_Building_LineUp", {"0", "-1"});
  EXPECT_EQ(thing(kVault).at("pos"), (Json{{"x", 5}, {"y", 5}}));

  send("C2S_Save_Building_LineUp", {"0", "10003,9,9"});
  send("C2S_Change_Building_LineUp", {"0", "1000000,20,20"});  // refused: the defender would stand on the town hall
  send("C2S_Building_Move", {"5", "6"}, kVault);
  send("C2S_Change_Building_LineUp", {"0", "-1"});
  EXPECT_EQ(thing(kVault).at("pos"), (Json{{"x", 5}, {"y", 6}}));
}

TEST_F(ServiceCity, LayoutMovesDefendersThroughTheGate) {
  const auto places = [this] {
    const JsonObject now = city();
    JsonArray all;
    for (const Json& hero : now.at("defenseLineup1").at("lineupHeros").as_array()) all.push_back(hero.at("pos"));
    return all;
  };
  send("C2S_Trainhero_Train_Hero", {"0", "1"});
  const std::string other = jsonText(thing(10002).at("heros").at(1).at("instanceId"));
  send("C2S_Hanger_Add_Lineup", {"2", "1000000", "-3", "20", "1"});
  send("C2S_Hanger_Add_Lineup", {"2", other, "12", "12", "2"});
  send("C2S_Save_Building_LineUp", {"1", "10003,9,9"});
  const auto apply = [&](const char* slot, const std::string& heroes) {
    return send("C2S_Change_Building_LineUp", {slot, heroes}).back().at("data").at("code");
  };
  EXPECT_EQ(apply("1", "1000000,6,15-" + other + ",-3,20"), 200);
  const JsonArray moved = places();
  EXPECT_THAT(moved, testing::ElementsAre(Json{{"x", 6}, {"y", 15}}, Json{{"x", -3}, {"y", 20}}));
  EXPECT_NE(apply("0", "1000000,-3,20-" + other + ",-3,20"), 200);  // otherwise a defender would be lost
  EXPECT_EQ(places(), moved);
}

TEST_F(ServiceCity, SecondUseOfALawDoesntRaiseItsBonus) {
  have(R"({"level": 10, "userExInfoVO": {"featLevel": 3, "featTalent": {"Law_harvest": "1"}, "lawDailyTimes": 0}})");
  send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine);
  for (const char* const paid : {"Gold 672", "Gold 672"}) {
    send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine);
    send("C2S_USEREXINFO_LAW_USE", {"Feat_Law_harvest_1"});
    // The buff is named after the value that it changes, as in the client.
    EXPECT_EQ(cities.get(kAnn).at("buffs").at(0).at("codename"), "ResProduce");
    now += hours(1);
    EXPECT_EQ(pushes(send("C2S_Collect_Resource", {"10005", "99999", "0"}, kMine)), paid);
  }
}

TEST_F(ServiceCity, ActionPointsRecoverWhileThePlayerIsOffline) {
  have(fmt::format(
      R"({{"recoverAtts": [{{"codename": "Pnt_AP", "curPoint": 50, "maxPoint": 62, "lastRecoverMs": {}}}]}})",
      toMs(now)));
  now += std::chrono::minutes(30) - City::kClientAhead;
  const JsonObject told = city();
  EXPECT_EQ(told.at("recoverAtts").at(0).at("curPoint"), 55);
}

TEST_F(ServiceCity, HigherPointLimitDoesntAddPoints) {
  const auto points = [this] { return city().at("recoverAtts").at(0).at("curPoint"); };
  have(fmt::format(
      R"({{"level": 6, "recoverAtts": [{{"codename": "Pnt_AP", "curPoint": 62, "maxPoint": 62, "lastRecoverMs": {}}}]}})",
      toMs(now)));
  city();
  now += hours(8);
  ASSERT_EQ(points(), 67);
  send("C2S_USEREXINFO_UPGRADE");
  EXPECT_EQ(points(), 67);
  now += hours(1);
  EXPECT_EQ(points(), 69);
}

TEST_F(ServiceCity, BuildingWithoutLevelsCanBeBuilt) {
  have(R"({"instances": [{"instanceId": 10000, "level": 5}]})");
  send("C2S_Building_Create", {"Shenqi", "10200", "5", "5", "-1"});
  EXPECT_EQ(thing(10200).at("codename"), "Shenqi");
  EXPECT_THROW(send("C2S_Building_Create", {"Shenqi", "10201", "5", "9", "-1"}), Refusal);  // only one is allowed
}

TEST_F(ServiceCity, UsedItemGivesItsContents) {
  JsonObject owner = cities.get(kAnn);
  owner["item"].as_object()["goods"] =
      JsonArray{{{"type", "Ite_baoxiang_1"}, {"num", 1}}, {{"type", "Ite_trainhero_1"}, {"num", 1}}};
  cities.set(kAnn, owner);
  EXPECT_EQ(pushes(send("C2S_Item_Use", {"Ite_baoxiang_1", "1"})), "-Ite_baoxiang_1 1, Gold 1000, Tok_1 200");
  EXPECT_THROW(send("C2S_Item_Use", {"Ite_baoxiang_1", "1"}), Refusal);
  EXPECT_THROW(send("C2S_Item_Use", {"Ite_trainhero_1", "1"}), Refusal);
}

// The treasury is full, so the gold is lost. The result screen of a battle tells the player about that.
TEST_F(ServiceCity, OnlyBattlePrizesListGoldThatIsLost) {
  have(R"({"gold": 20000, "item": {"goods": [{"type": "Ite_baoxiang_1", "num": 1}]}})");
  const auto listsGold = [](const Json& gains) {
    return std::ranges::any_of(gains.as_array(), [](const Json& gain) { return gain.at("type") == "Gold"; });
  };
  EXPECT_FALSE(listsGold(send("C2S_Item_Use", {"Ite_baoxiang_1", "1"}).back().at("data")));
  send("C2S_PVE_Init", {"Exp_Mission_1_Small_1"});
  now += minutes(1);
  EXPECT_TRUE(listsGold(send("C2S_PVE_Result", {"3"}).back().at("data").at("Stage")));
  EXPECT_EQ(amountOf("gold"), 20'000);
}

TEST_F(ServiceCity, GemsBuyGoldUpToTheCapacity) {
  const auto buy = [&](const char* amount) { send("C2S_Gem_Buy_Res", {"Gold", amount, "0", "0"}); };
  have(R"({"gold": 9000, "gem": 25})");  // the city can store 20,000 gold
  EXPECT_THROW(buy("11000"), Refusal);   // costs 26 gems
  have(R"({"gem": 5000})");
  EXPECT_THROW(buy("11001"), Refusal);
  buy("11000");
  buy("0");  // the missing gold has arrived in the meantime
  EXPECT_EQ(amountOf("gold"), 20'000);
}

TEST_F(ServiceCity, InvalidRequestsChangeNothing) {
  struct Case {
    const char* message;
    std::vector<std::string> parameters;
    int64_t building = 0;
  };
  city();
  const JsonObject before = cities.get(kAnn);
  for (const Case& each : std::initializer_list<Case>{
           {"C2S_Building_Upgrade", {"0", "2"}, 99},                                      // not the player's building
           {"C2S_Building_Create", {"TownHall", "10200", "5", "5", "-1"}},                // isn't in the shop
           {"C2S_Building_Create", {"GoldMine", "10003", "5", "5", "-1"}},                // this id is taken
           {"C2S_Building_Create", {"NoSuchThing", "10200", "5", "5", "-1"}},             // no table has this building
           {"C2S_Building_Create", {"GoldMine", "9223372036854775807", "5", "5", "-1"}},  // the largest possible id
           {"C2S_Hanger_Add_Lineup", {"2", "1000000", "2147483647", "9", "1"}},
           {"C2S_Hanger_Add_Lineup", {"2", "1000000", "20", "20", "0"}},  // on the town hall
           {"C2S_Hanger_Replace_Lineup", {"2", "1000000", "2", "-1", "9", "9", "2147483647"}},
           {"C2S_Building_Move", {"20", "20"}, kVault},  // on the town hall
           {"C2S_Building_Move", {"-1", "9"}, kVault},   // partly outside the map
           {"C2S_Building_Move", {"9", "39"}, kVault},   // partly outside the map
           {"C2S_Building_Move", {"3", "30"}, kVault},   // partly on the wall
           {"C2S_Building_Move", {"26", "6"}, kVault},   // partly on a stair
           {"C2S_Building_Move", {"27", "10"}, kVault},  // partly on a terrace
           {"C2S_Gem_Buy_Res", {"Gold", "-5", "0", "0"}},
           {"C2S_Obstacle_Complete", {}, kHall},
           {"C2S_Building_Add_Buff", {"3"}, kMine},  // this bonus is for farms
           {"C2S_Recover_Gate", {"0", "0"}},         // there is no gate
           {"C2S_Building_Reform", {"1"}, kVault},   // this building can't be converted
           {"C2S_Work_Start", {"Work_1", "1"}},      // there is no workshop
           {"C2S_Unit_Draft", {"1"}},                // there is no draft office
           {"C2S_Upgrade_Spell_Start", {"Spe_huojian"}},
           {"C2S_Upgrade_Spell_Complete", {""}},
           {"C2S_ShopSpecial_Mall", {"goods_Item_Ite_AP_1", "1"}},
           {"C2S_Spoil_Open", {"7"}},
           {"C2S_USEREXINFO_UPGRADE", {}},
           {"C2S_USEREXINFO_REWARD_GET", {"3"}},
           {"C2S_Trainhero_Train_Hero_10", {"0"}},  // the player can't pay
           {"C2S_Trainhero_Train_Hero_Upgrade", {"1000000", "-3"}},
           {"C2S_Trainhero_Train_Hero_Advanced", {"1000000"}},
           {"C2S_USEREXINFO_LAW_USE", {"Feat_ResProduce_1"}},  // a talent, not a law
           {"C2S_Save_Building_LineUp", {"1", "99,5,5"}},      // not the player's building
           {"C2S_Save_Building_LineUp", {"3", "10003,5,5"}},
           {"C2S_Save_Building_LineUp", {"book", "10003,5,5"}},
           {"C2S_Save_Building_LineUp", {"1", "10003,5,5-10003,5,5"}},
       }) {
    EXPECT_THROW(send(each.message, each.parameters, each.building), Refusal) << each.message;
    EXPECT_TRUE(cities.get(kAnn) == before) << each.message;
  }
  EXPECT_THROW(send("C2S_Save_Building_LineUp", {"1", "10003,5,5x"}), Error) << "the text isn't a number";
}

// Every change that the service has confirmed must be there after a restart, even if the service was killed while
// working.
TEST_F(ServiceCity, KilledServiceKeepsEveryConfirmedChange) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("cities{}", getpid());
  std::filesystem::create_directories(folder);
  const auto place = [](uint8_t number) { return std::vector<std::string>{"5", std::to_string(5 + number % 4)}; };
  uint8_t answered = 0;
  for (const int milliseconds : {0, 3, 20, 50}) {
    int answers[2];
    ASSERT_EQ(pipe(answers), 0);
    const pid_t killed = fork();
    if (killed == 0) {
      try {
        ServiceDatabase store(folder / "cities");
        Cities first = open(store);
        for (uint8_t number = answered + 1;; ++number) {
          first.answer(kAnn, {"C2S_Building_Move", kVault, now, "", place(number)});
          if (write(answers[1], &number, 1) != 1) break;
        }
      } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
      }
      _exit(1);
    }
    close(answers[1]);
    ASSERT_EQ(read(answers[0], &answered, 1), 1);
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
    kill(killed, SIGKILL);
    waitpid(killed, nullptr, 0);
    while (read(answers[0], &answered, 1) == 1) {
    }
    close(answers[0]);

    ServiceDatabase store(folder / "cities");
    const Json kept = open(store).get(kAnn).at("instances").at(2).at("pos").at("y");
    // The service may have saved this change before it was killed, without an answer.
    const auto next = static_cast<uint8_t>(answered + 1);
    EXPECT_TRUE(jsonText(kept) == place(answered)[1] || jsonText(kept) == place(next)[1]) << kept << " " << +answered;
  }
  std::filesystem::remove_all(folder);
}

TEST_F(ServiceCity, DamagedFileIsReplacedByItsCopyAndKept) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("damaged{}", getpid());
  std::filesystem::create_directories(folder);
  const std::filesystem::path file = folder / "cities", copy = folder / "cities.last",
                              aside = folder / "cities.damaged";
  // The service copies its database only when it starts. So the second start is needed to copy the moved building.
  for (int start = 0; start < 2; ++start) {
    ServiceDatabase store(file);
    open(store).answer(kAnn, {"C2S_Building_Move", kVault, now, "", {"5", "7"}});
  }
  const std::string noise(5000, '#');
  replaceFile(file, noise);
  {
    ServiceDatabase store(file);
    EXPECT_EQ(jsonText(open(store).get(kAnn).at("instances").at(2).at("pos").at("y")), "7");
  }
  EXPECT_EQ(readFile(aside), noise);

  const std::string other(5000, '?');
  replaceFile(file, other);
  replaceFile(copy, noise);
  for (int start = 0; start < 2; ++start) EXPECT_THROW(ServiceDatabase{file}, Error);
  EXPECT_EQ(readFile(file), other);
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Ostra
