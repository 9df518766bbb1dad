#pragma once

#include "fighters/Fighter.h"
#include "net/ServerJsonPackage.h"
#include "raids/CityAttackScene.h"

namespace Ostra {

// A raid on a camp of monsters outside the city. The scene reports each star, each dead enemy and each destroyed
// building to the service. The answer to the last report contains the loot, and then the result is shown.
class PlunderMonsterScene : public CityAttackScene {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::PlunderMonsterScene; }

  bool breaksGate() const override { return false; }

protected:
  void load() override;
  void onBattleOver(bool isWin, BattleEndStyle style) override;
  bool awaitsAnswer() const override { return true; }

private:
  enum class LogType : int32_t { Progress = 1, End };

  void handleOnBattleStarChange() { SendBattleLog(LogType::Progress); }
  void handleOnDying(GameBattle::Fighter& dying, Ref<Unit> by);
  void SendBattleLog(LogType type);
  void OnBattleLog(const ServerJsonPackage& reply);
  void finish();  // shows the result, also if the service doesn't answer for some time

  // Meant to be the number of enemies that were killed by the player's tactics. But handleOnDying doesn't count these
  // enemies.
  int32_t useSpellCount_ = 0;
  bool isFinished_ = false;
};

}  // namespace Ostra
