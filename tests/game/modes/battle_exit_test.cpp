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

// A kind of battle: how to start it, and the requests that tell the service of its beginning and its end.
struct BattleCase {
  const char* name;
  void (*open)(BattleExitTest& player);
  JsonObject begins, ends;
};

// After every battle the player gets home, however it ends, and has the right data.
class BattleExitTest : public PlayerTest {
public:
  template <BattleModeType mode>
  static void stage(BattleExitTest&) {  // starts the first open stage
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
    // More action points than a player normally has, so that all battles can be started.
    for (const char* const kind : {"Pnt_AP", "Pnt_EP", "Pnt_FP"})
      points.push_back({{"codename", kind}, {"curPoint", 500}, {"maxPoint", 62}, {"lastRecoverMs", 0}});
    restartService();
    local().player("ann", writeJson(JsonObject{{"level", 9}, {"recoverAtts", points},
                              {"attackLineup", {{"lineupHeros", lineup}, {"spells", JsonArray()}}},
                              {"instances", JsonArray{{{"codename", "FeiTing"}, {"pos", {{"x", 33}, {"y", 10}}}},
                                                tavern({"Her_yunque", "Her_tiechui", "Her_liehuo", "Her_baizhi",
                                                    "Her_shizhu", "Her_hanshuang", "Her_xiaoman", "Her_moyan"})}}}));
  }

  void begin(const BattleCase& way) {
    way.open(*this);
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
  std::ptrdiff_t told(const JsonObject& request) {  // counts the requests with these values
    const std::vector<JsonObject> all = local().requests();
    return std::ranges::count_if(all, [&](const JsonObject& heard) {
      return std::ranges::all_of(request, [&](const auto& part) {
        const Json* const said = heard.if_contains(part.key());
        return said && *said == part.value();
      });
    });
  }
  void mishap(const JsonObject& request, JsonObject row) {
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
    if (sees("Dialog_MessageUI")) tap("Dialog_MessageUI/Button_OK");  // the message that a raid was lost
  }
};

const BattleCase kWays[] = {
    {"a raid", &BattleExitTest::raid, {{"message", "C2S_Battle_Log"}, {"param0", "0"}},
        {{"message", "C2S_Battle_Log"}, {"param0", "4"}}},
    {"a find", &BattleExitTest::stage<PlunderMonster>, {{"message", "C2S_Explore_Event_Start"}},
        {{"message", "C2S_Explore_Event_End"}}},
    {"a duel", &BattleExitTest::duel, {{"message", "C2S_Battle_Begin"}}, {{"message", "C2S_BattleCityPvp_Result"}}},
    {"a city", &BattleExitTest::cityBattle, {{"message", "C2S_Battle_Begin"}},
        {{"message", "C2S_UserBattle_Attack_Result"}}},
    {"a camp", &BattleExitTest::camp, {{"message", "C2S_Battle_Begin"}},
        {{"message", "C2S_Explore_Stage_Log"}, {"param0", "2"}}},
    {"an expedition", &BattleExitTest::expedition, {{"message", "C2S_Battle_Begin"}},
        {{"message", "C2S_Expedition_Attack_Result"}}},
    {"the campaign", &BattleExitTest::stage<WorldMapStagePve>, {{"message", "C2S_PVE_Init"}},
        {{"message", "C2S_PVE_Result"}}},
    {"an event", &BattleExitTest::stage<MissionEventStagePve>, {{"message", "C2S_PVE_Event_Init"}},
        {{"message", "C2S_PVE_Event_Result"}}},
    {"an affair", &BattleExitTest::stage<EventStagePev>, {{"message", "C2S_Affair_Init"}},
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
  for (const BattleCase& way : kWays) {
    SCOPED_TRACE(way.name);
    const auto begun = told(way.begins), ended = told(way.ends);
    begin(way);
    win();
    battle()->BattleOver(false, GameBattle::BattleEndStyle::ButtonTrigger);  // ignored: the battle has already ended
    pass(std::chrono::minutes(0));
    EXPECT_EQ(told(way.begins), begun + 1);
    EXPECT_EQ(told(way.ends), ended + 1);
    const Json reckoned = playerData();
    comeHome();
    EXPECT_EQ(differences(playerData(), reckoned), "");
  }
}

// Each battle breaks off at four moments: the connection is lost after the service has received the beginning, or the
// end; the service restarts during the fight; or it refuses the end. Only a victory that the service has accepted
// changes the player's data, and a raid that breaks off counts as lost. The next battle can always begin.
TEST_F(BattleExitTest, PlayerReturnsAfterEachInterruption) {
  // A player without honour couldn't lose honour in a raid.
  enterCity(R"({"propertyIntValue":
      {"ResetTownHallLevel": 1, "UnitDraft1": 0, "UnitDraft2": 0, "UnitDraft3": 0, "Honor": 500}})");
  const JsonObject kLostAnswer = {{"but", {{"refuse", true}}}};  // the service has processed the request
  const JsonObject kRefused = {{"but", {{"status", -1}}}, {"answer", JsonObject()}};
  enum Moment { kBeginning, kFight, kEnd, kRefusal, kMoments };
  const auto purse = [] {
    Json all = playerData();
    all.as_object().erase("lineups");  // the battle may have changed the lineup
    return all;
  };
  for (const BattleCase& way : kWays)
    for (int moment = 0; moment < kMoments; ++moment) {
      SCOPED_TRACE(fmt::format("{}, moment {}", way.name, moment));
      const Json before = purse();
      const auto begun = told(way.begins);
      if (moment == kBeginning) {
        mishap(way.begins, kLostAnswer);
        way.open(*this);
        waitUntil([this] { return sees("Dialog_MessageUI") || (battle() && battle()->IsInitOutHot); }, "the battle");
        if (!sees("Dialog_MessageUI")) GameBattle::BattleManager::Instance().StartBattle();
      } else {
        begin(way);
      }
      if (moment == kFight) {
        // A raid begins before the service has answered.
        waitUntil([&] { return told(way.begins) > begun; }, "the service to get the first message of the battle");
        restartService();
        haveRole();
      }
      if (moment == kEnd || moment == kRefusal) {
        mishap(way.ends, moment == kEnd ? kLostAnswer : kRefused);
        win();
      }
      comeBack();
      const std::string change = differences(purse(), before);
      const bool isRaid = way.open == &BattleExitTest::raid;  // a raid that breaks off counts as lost
      EXPECT_EQ(change != "", isRaid || moment == kEnd) << change;
    }
  while (log.take("SocketError")) {
  }
}

// If the service doesn't answer, the player sees the result or a message about the lost connection, but never a frozen
// field.
TEST_F(BattleExitTest, PlayerReturnsIfTheServiceDoesntAnswer) {
  constexpr int kPatience = 250;  // tenths of a second
  enterCity();
  for (const BattleCase& way : kWays) {
    SCOPED_TRACE(way.name);
    begin(way);
    mishap(way.ends, {{"but", {{"silent", true}}}});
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
