#include "../BattleTest.h"
#include "account/CommonMessageHandle.h"
#include "field/BattleScene.h"
#include "service/BotPlayers.h"

namespace Ostra {
namespace {

constexpr std::chrono::hours kProtected{3};

// The player's city has a shield and the report of a raid.
class ShieldTest : public BattleTest {
public:
  ShieldTest() : BattleTest({{"level", 9}, {"exp", 5000}}) {
    const auto toMs = [](WallTime time) { return time.time_since_epoch() / std::chrono::milliseconds(1); };
    const JsonObject shield{{"codename", "Shield"}, {"buffId", "Buff_Shield"}, {"instanceId", 1}, {"scope", "City"},
        {"startTime", toMs(wallTime)}, {"endTime", toMs(wallTime + kProtected)}};
    const JsonObject report{{"id", "7"}, {"time", toMs(wallTime)}, {"attackerId", BotPlayers::kAbove + 1},
        {"attackerName", ""}, {"attackerLevel", 9}, {"attackerHonor", 0}, {"title", ""}, {"activityTitle", ""},
        {"head", ""}, {"res", JsonArray()}, {"sneakSucceed", "false"}, {"gateStar", 0}, {"gateRewardHonor", 0},
        {"buidingScore", 0}, {"star", 0}, {"rewardHonor", 0}, {"heros", JsonArray()}, {"revenge", 0},
        {"replayVersion", 1}};
    local().player("ann", writeJson(JsonObject{{"buffs", JsonArray{shield}}, {"reports", JsonArray{report}}}));
  }

  // --- The attacks on other players' cities. Each function opens the screen with the button that starts the attack.
  static void mainView(ShieldTest&) {}
  static void reports(ShieldTest& player) { player.tap("Panel_PlayerMainView/Button_Reports"); }
  static void duels(ShieldTest& player) {
    player.tap("Panel_PlayerMainView/Button_Ranks");
    player.tap("Panel_Rank/Button_Duel");
  }
  static void visit(ShieldTest& player) {
    player.tap("Panel_PlayerMainView/Button_Ranks");
    player.tapFirst("Panel_Rank/Box/List_Players", "Row/Button_Take");
  }
  static void expedition(ShieldTest& player) {
    player.tap("Panel_PlayerMainView/Button_Map");
    player.tap("远征");
  }

protected:
  using BattleTest::tap;
  void tap(const std::string& list, const char* button) { list.empty() ? tap(button) : tapFirst(list, button); }
  int countRequests() {  // requests that start an attack
    return local().count("C2S_Search_opponents") + local().count("C2S_Revenge") + local().count("C2S_Battle_Begin");
  }

  // Leaves the preview of the opponent's city before the fight, so the shield stays.
  void goHome() {
    waitUntil([] { return battle() && battle()->IsInitOutHot; }, "the opponent's city");
    CommonMessageHandle::Instance().ComeBackTo = "";
    CommonMessageHandle::Instance().SendOnC2S_Return_Home();
    waitUntil([] { return !battle(); }, "the way home");
    waitFor("Panel_PlayerMainView/Button_Ranks");
  }
};

constexpr struct {
  const char* name;
  void (*open)(ShieldTest& player);
  const char *list, *button;  // the button in the first cell of the list; `list` empty: it isn't in a list
} kAttacks[] = {
    {"a search", &ShieldTest::mainView, "", "Panel_PlayerMainView/Button_Attack"},
    {"a revenge", &ShieldTest::reports, "Panel_BattleReport/Box/List_Reports", "Button_Revenge"},
    {"a duel", &ShieldTest::duels, "Panel_Duel/Box/List_Players", "Row/Button_Take"},
    {"a duel after a visit", &ShieldTest::visit, "", "Panel_PlayerMainView/Button_Duel"},
    {"an expedition", &ShieldTest::expedition, "Dialog_Expedition/Box/List_Offers", "Button_Take"},
};

TEST_F(ShieldTest, PlayerIsAskedBeforeEachAttackThatEndsTheShield) {
  enterCity();
  for (const auto& attack : kAttacks) {
    SCOPED_TRACE(attack.name);
    attack.open(*this);
    tap(attack.list, attack.button);
    EXPECT_THAT(message(), testing::HasSubstr("护盾还剩"));
    const int asked = countRequests();
    tap("取消");
    step(30);
    EXPECT_FALSE(battle());
    EXPECT_EQ(countRequests(), asked);
    tap(attack.list, attack.button);
    tap("Dialog_MessageUI/Button_OK");
    goHome();
  }
  pass(kProtected);
  for (const auto& attack : kAttacks) {
    SCOPED_TRACE(attack.name);
    attack.open(*this);
    tap(attack.list, attack.button);
    goHome();
  }
}

}  // namespace
}  // namespace Ostra
