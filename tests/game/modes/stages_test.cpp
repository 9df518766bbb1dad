#include "../BattleTest.h"
#include "Finger.h"
#include "field/BattleManager.h"
#include "match/BattleState.h"
#include "modes/Outings.h"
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

// A camp, and the first city of an expedition.
TEST_F(StageTest, BeginWhenTheServiceGrantsIt) {
  haveRole();
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  const auto scene = [] { return KvLib::GameSceneManager::Instance().Cur<BattleScene>(); };
  const struct {
    const char* name;
    std::function<void()> open, fight;
  } kBattles[] = {
      {"a camp", [] { StageOffers::fight(BattleModeType::PlunderMonster, "Plunder_1"); },
          [this] { Finger().click(freeGround()); }},
      {"an expedition", [] { Outings::expedition(); }, [this] { tap("Button_StartPlunder"); }},
  };
  for (const auto& battle : kBattles) {
    battle.open();
    waitUntil([&] { return scene() && scene()->IsInitOutHot; }, battle.name);
    battle.fight();
    waitUntil([&] { return scene()->IsInBattle; }, "the fight");
    GameBattle::BattleManager::Instance().KillAllEnemy();
    tap("Panel_BattleResultUI/Button_OK");
    waitUntil([&] { return isInTheGame(); }, "the way home");
  }
}

}  // namespace
}  // namespace Ostra
