#pragma once

#include "../PlayerTest.h"
#include "field/BattleScene.h"
#include "fighters/Rosters.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {

using GameBattle::BattleData, GameBattle::BattleManager, GameBattle::rosters;

// A player with three strong heroes who are lined up for attack.
class BattleTest : public PlayerTest {
protected:
  BattleTest() {
    local().player("ann", R"({"instances": [{"instanceId": 10002, "heros": [
            {"instanceId": 1, "codeName": "Her_yunque", "level": 60}, {"instanceId": 2, "codeName": "Her_liehuo", "level": 60},
            {"instanceId": 3, "codeName": "Her_baizhi", "level": 60}]}],
        "attackLineup": {"spells": [], "lineupHeros": [{"heroId": 1, "attackIndex": 1, "pos": {"x": 0, "y": 0}},
            {"heroId": 2, "attackIndex": 2, "pos": {"x": 0, "y": 0}}, {"heroId": 3, "attackIndex": 3, "pos": {"x": 0, "y": 0}}]}})");
  }

  void comeIn() {
    haveRole();
    start();
    ASSERT_EQ(goOn(), kInTheGame);
  }
  void search() {
    tap("Panel_PlayerMainView/Button_Attack");
    waitUntil([] { return battle() && battle()->IsLoad(); }, "another city");
  }

  static std::shared_ptr<BattleScene> battle() { return KvLib::GameSceneManager::Instance().Cur<BattleScene>(); }
  static auto& lineup() { return BattleData::Instance().Attacker->BattleHeroDatas; }
  static void openCards() {  // they come in by and by
    battle()->IsInitOutHot = BattleManager::Instance().IsShowHelpHeroEffectFinish = true;
    battle()->CurSelectDropUnitGUID = std::to_string(lineup()[0].HeroData->GUID);
  }
  void wait(float seconds) {
    for (int i = 0; i < toInt(seconds * BattleState::kStepsASecond); ++i) step();
  }
};

}  // namespace Ostra
