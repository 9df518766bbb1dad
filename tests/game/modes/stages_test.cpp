#include "../BattleTest.h"
#include "Finger.h"
#include "match/BattleState.h"
#include "modes/StageScene.h"
#include "scenes/GameSceneManager.h"
#include "town/PlayerScene.h"

namespace Ostra {
namespace {

class StageTest : public BattleTest {
protected:
  static std::shared_ptr<StageScene> stage() { return KvLib::GameSceneManager::Instance().Cur<StageScene>(); }
};

constexpr vec2 kMarkedPlace{568, 200};

// Heroes alone on open ground, and a camp with its robbers.
TEST_F(StageTest, AreFoughtAndBringTheirGains) {
  haveRole();
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  for (const char* const id : {"Exp_Mission_1_Small_1", "Exp_Mission_1_Small_2"}) {
    PlayerScene::ChangeToBattleScene(BattleModeType::WorldMapStagePve, id);
    waitFor("Panel_BattleMainView/Card_4");
    waitUntil([] { return stage()->IsInitOutHot; }, "the cards to stand still");
    const bool isOnOpenGround = stage()->sceneParam->BattleSort == BattleSort::HeroBattle;
    Finger().click(isOnOpenGround ? kMarkedPlace : freeGround());
    waitUntil([] { return stage()->IsInBattle; }, "the fight");
    for (int i = 0; i < 6000 && !battleState().isBattleOver; ++i) step();
    EXPECT_TRUE(stage()->IsBattleWin) << id;
    tap("Panel_BattleResultUI/Button_OK");
    waitUntil([&] { return isInTheGame(); }, "the way home");
  }
}

}  // namespace
}  // namespace Ostra
