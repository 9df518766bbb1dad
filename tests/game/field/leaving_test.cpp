#include "../PlayerTest.h"
#include "account/CommonMessageHandle.h"
#include "field/BattleScene.h"
#include "fighters/Rosters.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"
#include "objects/Objects.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {
namespace {

using GameBattle::BattleData, GameBattle::BattleManager, GameBattle::rosters;

// Who leaves a battle, at whatever moment, finds his city as it was: nothing of the battle goes on there.
class Leaving : public PlayerTest {
protected:
  Leaving() {
    local().player("ann", R"({"instances": [{"instanceId": 10002, "heros": [
            {"instanceId": 1, "codeName": "Her_yunque", "level": 30}, {"instanceId": 2, "codeName": "Her_liehuo", "level": 30}]}],
        "attackLineup": {"spells": [], "lineupHeros": [{"heroId": 1, "attackIndex": 1, "pos": {"x": 0, "y": 0}},
            {"heroId": 2, "attackIndex": 2, "pos": {"x": 0, "y": 0}}]}})");
  }

  static std::shared_ptr<BattleScene> battle() { return KvLib::GameSceneManager::Instance().Cur<BattleScene>(); }

  void search() {
    tap("Panel_PlayerMainView/Button_Attack");
    waitUntil([] { return battle() && battle()->IsLoad(); }, "another city");
  }
  void fight() {
    BattleManager::Instance().StartBattle();
    waitUntil([] { return battle()->IsInBattle; }, "the fight");
    battle()->IsInitOutHot = BattleManager::Instance().IsShowHelpHeroEffectFinish = true;
    battle()->CurSelectDropUnitGUID =
        std::to_string(BattleData::Instance().Attacker->BattleHeroDatas[0].HeroData->GUID);
    battle()->DropUnit(rosters().AllEnemys.front()->transform().position() + vec3(-6, 0, 0));
  }
  void wait(float seconds) {
    for (int i = 0; i < toInt(seconds * 30); ++i) step();
  }
  void comeHome() {
    CommonMessageHandle::Instance().SendOnC2S_Return_Home();
    waitUntil([this] { return !battle() && isInTheGame(); }, "the way home");
    wait(6);  // longer than anything in a battle waits
  }

  static int countBelow(const Object& object) {
    int all = 1;
    for (const Ref<Object>& child : object.children()) all += countBelow(*child);
    return all;
  }
  // But for models and boxes that are kept for other scenes.
  static int objects() {
    int all = 0;
    for (const Object* const root : World::current().objects().roots())
      if (!root->name.ends_with("Pool")) all += countBelow(*root);
    return all;
  }
};

TEST_F(Leaving, AtAnyMomentLeavesNothing) {
  haveRole();
  start();
  ASSERT_EQ(goOn(), kInTheGame);
  const std::pair<const char*, std::function<void()>> kMoments[] = {
      {"looking", [] {}},
      {"setting out", [] { BattleManager::Instance().StartBattle(); }},
      {"the fight", [this] { fight(), wait(3); }},
      {"the last wall", [this] { fight(), wait(1), BattleManager::Instance().KillAllEnemy(), wait(1); }},
      {"the end", [this] { fight(), wait(1), battle()->BattleOver(false, GameBattle::BattleEndStyle::ButtonTrigger); }},
  };
  int before = 0;
  for (int round = 0; round < 2; ++round)
    for (const auto& [moment, goThere] : kMoments) {
      search();
      goThere();
      comeHome();
      const Clock& clock = World::current().clock;
      EXPECT_FALSE(clock.isEven()) << moment;
      EXPECT_EQ(clock.timeScale(), 1) << moment;
      EXPECT_TRUE(rosters().Players.empty() && rosters().AllEnemys.empty() && !battleState().IsInBattle) << moment;
      if (round == 0)
        before = std::max(before, objects());
      else
        EXPECT_LE(objects(), before) << moment;
    }
}

}  // namespace
}  // namespace Ostra
