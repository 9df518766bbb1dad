#include "../PlayerTest.h"
#include "field/BattleManager.h"
#include "field/BattleScene.h"
#include "fighters/BattleUnits.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"
#include "match/BattleState.h"
#include "modes/BattleRequests.h"
#include "modes/StageViewModel.h"
#include "modes/arena/ArenaViewModel.h"
#include "raids/Raids.h"
#include "service/BotPlayers.h"
#include "town/PlayerScene.h"

namespace Ostra {
namespace {

using enum BattleModeType;

class BattleExitTest;

// A kind of battle: the function that starts it, and the requests by which the service learns of its beginning and its
// end.
struct BattleCase {
  const char* name;
  void (*open)(BattleExitTest& player);
  JsonObject begins, ends;
};

// Checks that the player gets home from each battle in kBattles, even if it is interrupted, and that the player's data
// is right.
class BattleExitTest : public PlayerTest {
public:
  template <BattleModeType mode>
  static void stage(BattleExitTest&) {  // starts the first stage that the player can fight now
    for (const Offer& offer : StageViewModel::of(mode))
      if (offer.missing.empty() && StageViewModel::fight(mode, offer.tid)) return;
    FAIL() << "no stage is open";
  }
  static void raid(BattleExitTest&) { Raids::Search(); }
  static void level(BattleExitTest&) { PlayerScene::ChangeToBattleScene(PVE, "PVE_1"); }
  static void camp(BattleExitTest&) { StageViewModel::fight(PlunderMonster, "Plunder_1"); }
  static void expedition(BattleExitTest&) { BattleRequests::expedition(); }
  static constexpr int64_t kWeakest = BotPlayers::kAbove + BotPlayers::kCount;
  static void duel(BattleExitTest&) { BattleRequests::duel(kWeakest); }
  static void cityBattle(BattleExitTest&) { BattleRequests::cityBattle(kWeakest); }
  template <BattleModeType mode>
  static void arena(BattleExitTest& player) {
    ArenaViewModel& offers = ArenaViewModel::Instance();
    offers.ask(mode);
    player.waitUntil([&] { return !offers.opponents(mode).empty(); }, "opponents");
    if (!offers.missing(mode).empty()) offers.lineUp(mode);
    offers.challenge(mode, offers.opponents(mode).back().UserID);
  }

protected:
  BattleExitTest() {
    constexpr int kInLine = 5;
    JsonArray lineup, points;
    for (int id = 1; id <= kInLine; ++id)
      lineup.push_back({{"heroId", id}, {"attackIndex", id}, {"pos", {{"x", 0}, {"y", 0}}}});
    // More points than a player normally has, so that all battles can be started.
    for (const char* const kind : {"Pnt_AP", "Pnt_EP", "Pnt_FP"})
      points.push_back({{"codename", kind}, {"curPoint", 500}, {"maxPoint", 62}, {"lastRecoverMs", 0}});
    restartService();
    local().player("ann", writeJson(JsonObject{{"level", 9}, {"recoverAtts", points},
                              {"attackLineup", {{"lineupHeros", lineup}, {"spells", JsonArray()}}},
                              {"instances", JsonArray{{{"codename", "FeiTing"}, {"pos", {{"x", 33}, {"y", 10}}}},
                                                tavern({"Her_yunque", "Her_tiechui", "Her_liehuo", "Her_baizhi",
                                                    "Her_shizhu", "Her_hanshuang", "Her_xiaoman", "Her_moyan"})}}}));
  }

  void begin(const BattleCase& battleKind) {
    battleKind.open(*this);
    waitUntil([] { return battle() && battle()->IsInitOutHot; }, "the battle");
    GameBattle::BattleManager::Instance().StartBattle();
    waitUntil([this] { return battle()->IsInBattle || sees("Dialog_MessageUI"); }, "the fight");
  }
  void win() {
    if (const Ref<Object> field = findObject("OutCityPutArea"); field && GameBattle::battleUnits().Players.empty())
      GameBattle::BattleManager::Instance().AddHeroPlayer(
          field->transform.position(), GameBattle::BattleData::Instance().Attacker->BattleHeroDatas.at(0).HeroData);
    beatEverybody();
    EXPECT_TRUE(battle()->IsBattleWin);
    waitUntil([this] { return sees("Panel_BattleResultUI") || sees("Dialog_MessageUI"); }, "the result");
  }
  std::ptrdiff_t countRequests(const JsonObject& request) {  // returns the number of requests with these values
    const std::vector<JsonObject> all = local().requests();
    return std::ranges::count_if(all, [&](const JsonObject& heard) {
      return std::ranges::all_of(request, [&](const auto& part) {
        const Json* const said = heard.if_contains(part.key());
        return said && *said == part.value();
      });
    });
  }
  void failOnce(const JsonObject& request, JsonObject row) {
    row["when"] = request;
    row["times"] = 1;
    local().add(row);
  }
  void comeBack() {
    EXPECT_NE(message(), "");
    tap("Button_OK");
    waitUntil([this] { return !sees(kLord); }, "the return to the login");
    ASSERT_EQ(goOn(), kInTheGame);
    pass(std::chrono::minutes(0));
    step(30);
    if (sees("Dialog_MessageUI")) tap("Dialog_MessageUI/Button_OK");  // the message that the raid was lost
  }
};

const BattleCase kBattles[] = {
    {"a raid", &BattleExitTest::raid, {{"message", "C2S_Battle_Log"}, {"param0", "0"}},
        {{"message", "C2S_Battle_Log"}, {"param0", "4"}}},
    {"a found level", &BattleExitTest::stage<PlunderMonster>, {{"message", "C2S_Explore_Event_Start"}},
        {{"message", "C2S_Explore_Event_End"}}},
    {"a duel", &BattleExitTest::duel, {{"message", "C2S_Battle_Begin"}}, {{"message", "C2S_BattleCityPvp_Result"}}},
    {"a visited city", &BattleExitTest::cityBattle, {{"message", "C2S_Battle_Begin"}},
        {{"message", "C2S_UserBattle_Attack_Result"}}},
    {"a camp", &BattleExitTest::camp, {{"message", "C2S_Battle_Begin"}},
        {{"message", "C2S_Explore_Stage_Log"}, {"param0", "2"}}},
    {"an expedition", &BattleExitTest::expedition, {{"message", "C2S_Battle_Begin"}},
        {{"message", "C2S_Expedition_Attack_Result"}}},
    {"the campaign", &BattleExitTest::stage<WorldMapStagePve>, {{"message", "C2S_PVE_Init"}},
        {{"message", "C2S_PVE_Result"}}},
    {"an event stage", &BattleExitTest::stage<MissionEventStagePve>, {{"message", "C2S_PVE_Event_Init"}},
        {{"message", "C2S_PVE_Event_Result"}}},
    {"the military affairs", &BattleExitTest::stage<EventStagePev>, {{"message", "C2S_Affair_Init"}},
        {{"message", "C2S_Affair_Result"}}},
    {"the tower", &BattleExitTest::stage<ZivozideThreeArmyPve>, {{"message", "C2S_ClimbingTower_Init"}},
        {{"message", "C2S_ClimbingTower_Result"}}},
    {"a level", &BattleExitTest::level, {{"message", "C2S_PVE_Level_InitUnit"}}, {{"message", "C2S_PVE_Level_Result"}}},
    {"the arena", &BattleExitTest::arena<Arena>, {{"message", "C2S_Battle_Begin"}},
        {{"message", "C2S_Arena_Battle_Result"}}},
    {"the drill", &BattleExitTest::arena<Preforming>, {{"message", "C2S_Battle_Begin"}},
        {{"message", "C2S_ArenaRank_Battle_Result"}}},
};

TEST_F(BattleExitTest, ServiceConfirmsTheGainsOfEachBattle) {
  enterCity();
  for (const BattleCase& battleKind : kBattles) {
    SCOPED_TRACE(battleKind.name);
    const auto begun = countRequests(battleKind.begins), ended = countRequests(battleKind.ends);
    begin(battleKind);
    win();
    battle()->BattleOver(false, GameBattle::BattleEndStyle::ButtonTrigger);  // ignored: the battle has already ended
    pass(std::chrono::minutes(0));
    EXPECT_EQ(countRequests(battleKind.begins), begun + 1);
    EXPECT_EQ(countRequests(battleKind.ends), ended + 1);
    const Json reckoned = playerData();
    comeHome();
    EXPECT_EQ(differences(playerData(), reckoned), "");
  }
}

// Each battle is interrupted at four moments: when the service has received the message of its beginning, during the
// fight, when the service has received the result, and when the service refuses the result. Only a result that the
// service has accepted changes the player's data, and an interrupted raid counts as lost. The next battle can always
// begin.
TEST_F(BattleExitTest, PlayerReturnsAfterEachInterruption) {
  // The player needs honour, because a lost raid costs honour.
  enterCity(R"({"propertyIntValue":
      {"ResetTownHallLevel": 1, "UnitDraft1": 0, "UnitDraft2": 0, "UnitDraft3": 0, "Honor": 500}})");
  // The service processes the request, but then resets the connection instead of answering.
  const JsonObject kLostAnswer = {{"but", {{"refuse", true}}}};
  const JsonObject kRefused = {{"but", {{"status", -1}}}, {"answer", JsonObject()}};
  enum Moment { kBeginning, kFight, kEnd, kRefusal, kMoments };
  const auto purse = [] {
    Json all = playerData();
    all.as_object().erase("lineups");  // arena() may have chosen a lineup for the player
    return all;
  };
  for (const BattleCase& battleKind : kBattles)
    for (int moment = 0; moment < kMoments; ++moment) {
      SCOPED_TRACE(fmt::format("{}, moment {}", battleKind.name, moment));
      const Json before = purse();
      const auto begun = countRequests(battleKind.begins);
      if (moment == kBeginning) {
        failOnce(battleKind.begins, kLostAnswer);
        battleKind.open(*this);
        waitUntil([this] { return sees("Dialog_MessageUI") || (battle() && battle()->IsInitOutHot); }, "the battle");
        if (!sees("Dialog_MessageUI")) GameBattle::BattleManager::Instance().StartBattle();
      } else {
        begin(battleKind);
      }
      if (moment == kFight) {
        // The client doesn't always wait for an answer to the first message of a battle.
        waitUntil([&] { return countRequests(battleKind.begins) > begun; },
            "the service to get the first message of the battle");
        restartService();
        haveRole();
      }
      if (moment == kEnd || moment == kRefusal) {
        failOnce(battleKind.ends, moment == kEnd ? kLostAnswer : kRefused);
        win();
      }
      comeBack();
      const std::string change = differences(purse(), before);
      const bool isRaid = battleKind.open == &BattleExitTest::raid;  // an interrupted raid counts as lost
      EXPECT_EQ(change != "", isRaid || moment == kEnd) << change;
    }
  while (log.take("SocketError")) {
  }
}

// If the service doesn't answer, the player must see the result or an error message. The battle must not freeze.
TEST_F(BattleExitTest, PlayerReturnsIfTheServiceDoesntAnswer) {
  constexpr int kPatience = 250;  // tenths of a second
  enterCity();
  for (const BattleCase& battleKind : kBattles) {
    SCOPED_TRACE(battleKind.name);
    begin(battleKind);
    failOnce(battleKind.ends, {{"but", {{"silent", true}}}});
    beatEverybody();
    for (int i = 0; i < kPatience && !sees("Panel_BattleResultUI") && !sees("Dialog_MessageUI"); ++i) frames(1, 0.1);
    if (sees("Panel_BattleResultUI")) {
      comeHome();
      continue;
    }
    comeBack();
    log.take("消息返回超时");
  }
}

}  // namespace
}  // namespace Ostra
