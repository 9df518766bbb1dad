#include "Finger.h"
#include "OpponentTest.h"
#include "account/CommonMessageHandle.h"
#include "modes/StageViewModel.h"
#include "objects/Objects.h"

namespace Ostra {
namespace {

// The player can leave a battle at any moment. After that, the city must be as before, and nothing of the battle may
// continue.
class Leaving : public OpponentTest {
protected:
  void fight() {
    BattleManager::Instance().StartBattle();
    waitUntil([] { return battle()->IsInBattle; }, "the fight");
    openCards();
    battle()->DropUnit(battleUnits().AllEnemys.front()->transform().position() + vec3(-6, 0, 0));
  }
  void flee() {
    CommonMessageHandle::Instance().SendOnC2S_Return_Home();
    waitUntil([this] { return !battle() && isInTheGame(); }, "the return to the city");
    wait(6);  // gives delayed calls of the battle time to run
    // The service reports an earlier raid that had no result.
    if (sees("Dialog_MessageUI")) tap("Dialog_MessageUI/Button_OK");
  }

  static int countBelow(const Object& object) {
    int all = 1;
    for (const Ref<Object>& child : object.children()) all += countBelow(*child);
    return all;
  }
  // Counts all objects, except for those that pools keep for reuse.
  static int objects() {
    int all = 0;
    for (const Object* const root : World::current().objects().roots())
      if (!root->name.ends_with("Pool")) all += countBelow(*root);
    return all;
  }
};

TEST_F(Leaving, LeavingABattleRemovesAllItsObjects) {
  enterCity();
  const std::pair<const char*, std::function<void()>> kMoments[] = {
      {"viewing the city", [] {}},
      {"the attack on the gate", [] { BattleManager::Instance().StartBattle(); }},
      {"the fight", [this] { fight(), wait(3); }},
      // The service refuses a victory that comes too soon after the start of the fight. On a busy machine, the message
      // about the start arrives late.
      {"the victory", [this] { fight(), wait(5), BattleManager::Instance().KillAllEnemy(), wait(1); }},
      {"the end", [this] { fight(), wait(1), battle()->BattleOver(false, GameBattle::BattleEndStyle::ButtonTrigger); }},
  };
  int before = 0;
  for (int round = 0; round < 2; ++round)
    for (const auto& [moment, goThere] : kMoments) {
      search();
      goThere();
      flee();
      const FrameClock& clock = World::current().clock;
      EXPECT_FALSE(clock.hasConstantDelta()) << moment;
      EXPECT_EQ(clock.timeScale(), 1) << moment;
      EXPECT_TRUE(battleUnits().Players.empty() && battleUnits().AllEnemys.empty() && !battleState().IsInBattle)
          << moment;
      if (round == 0)
        before = std::max(before, objects());
      else
        EXPECT_LE(objects(), before) << moment;
    }
}

// When the player leaves, the service ends the battle. If the client began a fight after that, the service would refuse
// it, and the player would have to log in again. So the test delays the answer to C2S_Return_Home. The delay is longer
// than the way to the walls (7 s of game time) but shorter than the client's time-out (20 s).
TEST_F(Leaving, LeavingBeforeTheFightPreventsIt) {
  enterCity();
  search();
  BattleManager::Instance().StartBattle();
  longestFrameOfWaiting = 5;
  local().add(JsonObject{{"when", {{"message", "C2S_Return_Home"}}}, {"times", 1}, {"but", {{"wait", 2000}}}});
  flee();
  EXPECT_EQ(local().count("C2S_Battle_Log"), 0);
}

// The player taps the exit button while viewing the city, but confirms only when the attack on the gate has begun.
TEST_F(Leaving, LeavingDuringTheAttackOnTheGateEndsTheBattle) {
  enterCity();
  search();
  tap("Panel_BattleMainView/Button_Exit");
  BattleManager::Instance().StartBattle();
  wait(0.3f);
  tap("Dialog_MessageUI/Button_OK");
  waitFor("Panel_BattleResultUI");
  wait(8);
  EXPECT_FALSE(battle()->IsInBattle);
  EXPECT_FALSE(sees("Panel_BattleMainView"));
  comeHome();
}

// While the battle is loading, the back key must not open the question whether to leave. The question would be hidden
// by the clouds, so the player couldn't answer it.
TEST_F(Leaving, BackKeyDuringLoadingDoesntStopTheBattle) {
  enterCity();
  tap("Panel_PlayerMainView/Button_Attack");
  waitUntil([] { return bool(battle()); }, "the clouds");
  press(Key::Escape);
  waitUntil([] { return battle()->IsLoad(); }, "the other city");
}

// If the player leaves a stage before the attack, the client must report nothing, and no fight may begin later.
class StageExitTest : public BattleTest {
protected:
  static constexpr const char* kBack = "Panel_BattleMainView/Button_Exit";
  void go() {
    enterCity();
    StageViewModel::fight(BattleModeType::WorldMapStagePve, "Exp_Mission_1_Small_1");
  }
  void expectNoFight() {
    waitFor("Panel_WorldMap/Button_Take");
    for (const JsonObject& heard : local().requests())
      if (const Json* const message = heard.if_contains("message"))
        EXPECT_FALSE(message->as_string().starts_with("C2S_PVE_")) << writeJson(heard);
  }
};

TEST_F(StageExitTest, LeavingAStageBeforeTheAttackReportsNothing) {
  go();
  const auto isOnHisWay = [this] {
    if (isInReach(kBack)) Finger().click(kBack);
    if (sees("Dialog_MessageUI")) tap("Dialog_MessageUI/Button_OK");
    return sees("Panel_WorldMap");
  };
  waitUntil(isOnHisWay, "the return to the map");
  expectNoFight();
}

TEST_F(StageExitTest, LeavingAStageAtTheLastMomentPreventsTheFight) {
  go();
  waitUntil([] { return battle() && battle()->IsInitOutHot; }, "the field");
  // Half a second later, the attack would begin automatically.
  battle()->CurBattleTime = static_cast<float>(battle()->MaxBattleTime) - 0.5f;
  tap(kBack);
  expectNoFight();
}

}  // namespace
}  // namespace Ostra
