#pragma once

#include "raids/CityAttackScene.h"

namespace Ostra {

// An attack on another player's city for stars alone: the service hears only how many were won.
class DuelBattleScene : public CityAttackScene {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::DuelBattleScene; }
  int32_t NowStarNum() const { return rules().NowStarNum; }
  int32_t TargetGetStarNum() const { return rules().TargetGetStarNum; }

protected:
  void onBattleOver(bool isWin, BattleEndStyle style) override;
  virtual void tellStars(int32_t stars);

private:
  const DuelBattleSceneParam& rules() const { return dynamic_cast<const DuelBattleSceneParam&>(*sceneParam); }
};

// The same on a city that a mission names.
class CityBattleScene : public DuelBattleScene {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::CityBattleScene; }
  const std::string& TargetMissionListID() const {
    return dynamic_cast<const CityBattleSceneParam&>(*sceneParam).TargetMissionListID;
  }

protected:
  void tellStars(int32_t stars) override;
};

}  // namespace Ostra
