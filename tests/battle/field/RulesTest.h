#pragma once

#include "../fighters/SiegeTest.h"
#include "buildings/MapRawData.h"
#include "match/BattleData.h"

namespace Ostra::GameBattle {

// A battle in which BattleManager applies the rules for loot, stars and the end of the battle.
class RulesTest : public SiegeTest {
protected:
  RulesTest() {
    draw(std::vector<std::string>(40, std::string(40, '.')));
    scene.sceneParam->Attacker = std::make_shared<BattleAttackerItem>();
    scene.sceneParam->Defender = std::make_shared<BattleDefenderItem>();
    scene.sceneParam->MaxBattleTime = 60;
    begin();
  }
  ~RulesTest() override {
    manager.Dispose();
    // This test has no sounds, so the errors about missing sounds are removed from the log.
    while (log.take("SOUND_")) {
    }
  }

  void begin() {
    BattleData::Instance() = {scene.sceneParam->Attacker, scene.sceneParam->Defender};
    manager.Begin(scene);
    battleState().PlunderGold = 1000;
    battleState().PlunderFood = 500;
    scene.isViewState = false;
    scene.IsInBattle = battleState().IsInBattle = true;
    scene.MaxBattleTime = scene.sceneParam->MaxBattleTime;
    scene.CurBattleTime = 0;
  }

  // Adds a building to the attacked city. `gold` and `food`: what the attacker can plunder there.
  Ref<Fighter> house(const std::string& tid, ivec2 cell, int32_t gold = 0, int32_t food = 0) {
    const Building info = stand(tid, 1, cell);
    info->data->ScoreBuilding = true;
    info->data->stored_glod = info->data->cur_stored_glod = gold;
    info->data->stored_food = info->data->cur_stored_food = food;
    manager.AddBuilding(*info);
    const Ref<Fighter> fighter = info->object().child("Build")->component<Fighter>();
    fighter->StartAI(true);
    return fighter;
  }

  void wait(float seconds) { steps(toInt(seconds * BattleState::kStepsASecond)); }

  BattleManager& manager = BattleManager::Instance();
};

}  // namespace Ostra::GameBattle
