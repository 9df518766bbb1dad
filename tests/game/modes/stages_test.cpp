#include "../BattleTest.h"
#include "Finger.h"
#include "match/BattleState.h"
#include "modes/StageOffers.h"
#include "modes/StageScene.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {
namespace {

class StageTest : public BattleTest {
protected:
  static std::shared_ptr<StageScene> stage() { return KvLib::GameSceneManager::Instance().Cur<StageScene>(); }

  void win() {
    constexpr vec2 kMarkedPlace{568, 200};
    waitFor("Panel_BattleMainView/Card_4");
    waitUntil([] { return stage()->IsInitOutHot; }, "the cards to stand still");
    const bool isOnOpenGround = stage()->sceneParam->BattleSort == BattleSort::HeroBattle;
    Finger().click(isOnOpenGround ? kMarkedPlace : freeGround());
    waitUntil([] { return stage()->IsInBattle; }, "the fight");
    for (int i = 0; i < 6000 && !battleState().isBattleOver; ++i) step();
    EXPECT_TRUE(stage()->IsBattleWin);
    waitFor("Panel_BattleResultUI/Gain_1");  // the service's word
    tap("Panel_BattleResultUI/Button_OK");
    waitUntil([&] { return isInTheGame(); }, "the way home");
  }
};

// Heroes alone on open ground, a camp with its robbers, and a floor of the tower.
TEST_F(StageTest, AreFoughtAndBringTheirGains) {
  haveRole();
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  for (const char* const id : {"Exp_Mission_1_Small_1", "Exp_Mission_1_Small_2"}) {
    SCOPED_TRACE(id);
    tap("Panel_PlayerMainView/Button_Map");
    tapFirst("Panel_WorldMap/Box/List_Offers", "Button_Take");  // what comes next stands first
    win();
    EXPECT_TRUE(StageOffers::hasPassed(id));
  }
  StageOffers::fight(BattleModeType::ZivozideThreeArmyPve, "Tower_1");
  win();
  EXPECT_TRUE(StageOffers::hasPassed("Tower_1"));
}

}  // namespace
}  // namespace Ostra
