#pragma once

#include <map>

#include "field/BattleScene.h"
#include "heroes/HeroHelper.h"
#include "net/ServerJsonPackage.h"
#include "raids/PlunderResult.h"
#include "rules/Loot.h"

namespace Ostra {

// An attack on a city of a player, a bot or a stage. The player can look at the city before the fight begins.
class CityAttackScene : public BattleScene {
public:
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override {
    return KvLib::GameSceneAfterAnimEndCameraAnimType::Normal;
  }

  PlunderResult result;
  rules::Loot storedBefore;                // the player's resources when the battle began
  std::map<int64_t, MasteryExperienceGain> lessons;  // mastery experience from the result, by id of the hero
  std::string newPlace;                    // new rank after an arena battle, such as "名次：501 → 250"

protected:
  using Gains = ServerDataSynchronize::ReqPushVO;

  void init(const Value& objParam) override;
  void load() override;
  virtual void begin();  // called when everything is loaded
  void onBattleOver(bool isWin, BattleEndStyle style) override;
  void learn();  // gives the mastery experience of the result to the heroes of the lineup

private:
  void OnSneakHandler(const ServerJsonPackage& reply);
  static void shootAtGuards();
  void handleGains(const Gains& received);
  void handleCosts(const Gains& received);
};

}  // namespace Ostra
