#pragma once

#include <map>

#include "field/BattleScene.h"
#include "heroes/HeroHelper.h"
#include "net/ServerJsonPackage.h"
#include "raids/PlunderResult.h"
#include "rules/Loot.h"

namespace Ostra {

// An attack on the city of a player, a bot or a stage. The player can view the city before the fight begins. Arena
// battles use this class, too.
class CityAttackScene : public BattleScene {
public:
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override {
    return KvLib::GameSceneAfterAnimEndCameraAnimType::Normal;
  }

  virtual bool paysLoot() const { return true; }  // false: the player doesn't get the loot of `result`

  PlunderResult result;
  rules::Loot resourcesBefore;  // the player's gold and food before the fight
  // The mastery experience that each hero gets for this battle, by hero id.
  std::map<int64_t, MasteryExperienceGain> masteryGains;
  std::string newRankText;  // text with the old and the new rank after an arena battle, such as "名次：501 → 250"

protected:
  using Gains = ServerDataSynchronize::ReqPushVO;

  void init(const Value& objParam) override;
  void load() override;
  virtual void begin();  // called when everything is loaded, so that the player can view the city
  void onBattleOver(bool isWin, BattleEndStyle style) override;
  void applyMasteryExperience();  // adds the mastery experience of the result to the heroes of the lineup

private:
  void OnSneakHandler(const ServerJsonPackage& reply);
  void handleGains(const Gains& received);
  void handleCosts(const Gains& received);
};

}  // namespace Ostra
