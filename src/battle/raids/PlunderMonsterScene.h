#pragma once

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
  void exit() override;
  void onBattleOver(bool isWin, BattleEndStyle style) override;
  bool awaitsAnswer() const override { return true; }

private:
  enum class LogType : int32_t { Progress = 1, End };

  void handleOnBattleStarChange() { SendBattleLog(LogType::Progress); }
  void OnUnitEvent(const ValueList& args);
  void SendBattleLog(LogType type);
  void OnBattleLog(const ServerJsonPackage& reply);
  void finish();  // shows the result, also if the service doesn't answer for some time

  // Meant to be the number of enemies that were killed by the player's tactics. But OnUnitEvent doesn't count these
  // enemies.
  int32_t useSpellCount_ = 0;
  // Losses of the defender. BattleState counts them later, when the death animations start.
  int32_t killBuildingCount_ = 0, killUnitCount_ = 0, killTownHall_ = 0;
  Subscription deaths_;
  bool isFinished_ = false;
};

}  // namespace Ostra
