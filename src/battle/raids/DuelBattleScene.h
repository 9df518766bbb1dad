#pragma once

#include "raids/CityAttackScene.h"

namespace Ostra {

// An attack on the city of another player that brings stars and honour, but no loot. The service gets only the number
// of stars.
class DuelBattleScene : public CityAttackScene {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::DuelBattleScene; }
  int32_t NowStarNum() const { return rules().NowStarNum; }
  int32_t TargetGetStarNum() const { return rules().TargetGetStarNum; }

protected:
  void onBattleOver(bool isWin, BattleEndStyle style) override;
  virtual void reportStars(int32_t stars);

private:
  const DuelBattleSceneParam& rules() const { return dynamic_cast<const DuelBattleSceneParam&>(*sceneParam); }
};

// Like DuelBattleScene, but the attack starts from a visit to the city. The player can visit it for a mission.
class CityBattleScene : public DuelBattleScene {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::CityBattleScene; }
  const std::string& TargetMissionListID() const {
    return dynamic_cast<const CityBattleSceneParam&>(*sceneParam).TargetMissionListID;
  }

protected:
  void reportStars(int32_t stars) override;
};

}  // namespace Ostra
