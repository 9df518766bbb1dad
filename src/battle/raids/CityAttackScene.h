#pragma once

#include "field/BattleScene.h"
#include "raids/PlunderResult.h"

namespace Ostra {

// An attack on a city, whoever's it is. The player looks at it first, then fights.
class CityAttackScene : public BattleScene {
public:
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override {
    return KvLib::GameSceneAfterAnimEndCameraAnimType::Normal;
  }

  PlunderResult result;

protected:
  using Gains = ServerDataSynchronize::ReqPushVO;

  void init(const Value& objParam) override;
  void load() override;
  virtual void begin();  // everything is there
  void onBattleOver(bool isWin, BattleEndStyle style) override;

private:
  void handleGains(const Gains& told);
};

}  // namespace Ostra
