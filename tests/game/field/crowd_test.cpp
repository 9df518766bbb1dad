#include "Finger.h"
#include "OpponentTest.h"
#include "abilities/Ability.h"
#include "fighters/FighterStatusEffects.h"
#include "hud/SoldierSelectBar.h"

namespace Ostra {
namespace {

// Even with 300 fighters on the field, a button must react in the frame in which the player lifts the finger.
TEST_F(OpponentTest, ButtonsReactAtOnceInACrowd) {
  constexpr int kCrowd = 300;
  enterCity();
  search();
  waitUntil([] { return battle()->IsInitOutHot; }, "the cards");
  BattleManager::Instance().StartBattle();
  waitUntil([] { return battle()->IsInBattle; }, "the fight");
  openCards();
  const vec3 place = battleUnits().AllEnemys.front()->transform().position() + vec3(-6, 0, 0);
  battle()->DropUnit(place);
  waitUntil([] { return battleUnits().Players.size() >= lineup().size(); }, "all heroes");
  for (const Ref<GameBattle::Fighter>& hero : battleUnits().Players) hero->states->isGodLike = true;
  for (int i = 0; i < kCrowd; ++i)
    BattleManager::Instance().AddDefendArmy(
        place + vec3(i % 20, 0, i / 20), lineup()[static_cast<size_t>(i) % lineup().size()].HeroData);
  wait(1);
  EXPECT_GT(battleUnits().AllEnemys.size(), 300u);

  const auto press = [this](const char* thing) {
    wait(0.5f);  // a click blocks all buttons for a moment
    Finger().click(Finger::middleOf(*findObject(thing)));
  };
  const float speed = World::current().clock.timeScale();
  press("Button_Accelerate");
  EXPECT_NE(World::current().clock.timeScale(), speed);
  press("Rect_UIAutoBtn");
  const Ref<BattleUIUnitItem> card = SoldierSelectBar::Instance()->UnitItems().front();
  EXPECT_EQ(card->IsAutoBattle(), card->Unit()->ActiveATKAbility->IsAutoCast);
  EXPECT_TRUE(card->IsAutoBattle());
  press("Button_Exit");
  EXPECT_TRUE(sees("Dialog_MessageUI"));
}

}  // namespace
}  // namespace Ostra
