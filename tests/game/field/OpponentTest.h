#pragma once

#include "../BattleTest.h"
#include "field/BattleScene.h"
#include "fighters/BattleUnits.h"
#include "heroes/HeroData.h"
#include "match/BattleData.h"

namespace Ostra {

using GameBattle::BattleData, GameBattle::BattleManager, GameBattle::battleUnits;

// A test in which the player searches for opponents.
class OpponentTest : public BattleTest {
protected:
  void search() {
    tap("Panel_PlayerMainView/Button_Attack");
    waitUntil([] { return battle() && battle()->IsLoad(); }, "another city");
  }

  static auto& lineup() { return BattleData::Instance().Attacker->BattleHeroDatas; }
  // Lets the test deploy heroes before all hero cards are visible. Chooses the first hero.
  static void openCards() {
    battle()->IsInitOutHot = BattleManager::Instance().IsShowHelpHeroEffectFinish = true;
    battle()->CurSelectDropUnitGUID = std::to_string(lineup()[0].HeroData->GUID);
  }
  void wait(float seconds) { step(toInt(seconds * BattleState::kStepsASecond)); }
};

}  // namespace Ostra
