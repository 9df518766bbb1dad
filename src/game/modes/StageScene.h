#pragma once

#include "match/Stages.h"
#include "raids/CityAttackScene.h"

namespace Ostra {

class StageScene;

struct PveSceneParam : BattleSceneParam {
  // The `uuid` and the `event` of the DailyBonusStage that is fought. Both are empty for all other levels.
  std::string ExploreGUID, ExploreEventId;
};

// The differences between the kinds of stages. A new kind needs a row in StageModes.cpp.
struct StageModeConfig {
  BattleModeType mode = {};
  KvLib::GameSceneType scene = {};
  // Creates the data of the battle from the stage's row.
  std::shared_ptr<BattleSceneParam> (*fill)(BattleModeType mode, const std::string& stage) = nullptr;
  void (*begin)(const StageScene& scene) = nullptr;  // tells the server that the battle begins; null: it needn't know
  void (*end)(StageScene& scene, int32_t stars) = nullptr;  // reports the result to the server
  bool waitsForGains = false;  // the server answers `end` with the gains, and the result screen waits for them
  // Updates of the fighters' AI in each step of the battle; 2: fighters decide twice as often.
  int32_t aiUpdatesPerStep = 1;
  void (*open)() = nullptr;                                                        // shows additional UI; null: none
  KvLib::GameSceneManager::AnimType animation = KvLib::GameSceneManager::kHeroes;  // covers the change of scenes

  static const StageModeConfig* of(BattleModeType mode);  // null for battles that aren't stages
};

// A battle against the computer, such as a stage of the campaign, the tower or an event.
class StageScene : public CityAttackScene {
public:
  static void open(const StageModeConfig& mode, std::shared_ptr<BattleSceneParam> param);

  explicit StageScene(const StageModeConfig& mode) : mode_(mode) {}
  KvLib::GameSceneType SceneType() const override { return mode_.scene; }
  bool breaksGate() const override { return false; }
  bool isFoundLevel() const override { return found() != nullptr; }
  bool paysLoot() const override { return mode_.scene == KvLib::GameSceneType::PveScene && !found(); }
  int32_t aiUpdatesPerStep() const override { return mode_.aiUpdatesPerStep; }

  const std::string& stage() const;
  // Returns the battle's parameters if the player fights a DailyBonusStage. In all other battles, returns null.
  const PveSceneParam* found() const;
  void BattleStart() override;
  void EnterBattle() override;
  // The gains that the server reports after a battle. `receiveGains` gets a single list. `receiveNamedGains` gets
  // several lists with names, such as the gains of the mission's chest.
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  void receiveGains(const Gains& gains);
  void receiveNamedGains(const OrderedMap<std::string, Gains>& named);
  // Returns the list of gains with this name, such as "MissionReward". If the server hasn't sent it, the list is empty.
  Gains gainsOf(const std::string& name) const;
  // Shows the gains for which a line in the result isn't enough: first each new hero, then the chest that the stars
  // have opened. Calls `then` when the player has closed all of these screens.
  void celebrate(Callback<> then);

  // Called when the defender would lose. Lets all groups of helpers that haven't arrived yet arrive at once. Returns
  // false if there were none. Without this call, each group arrives at its own time.
  bool summonReinforcements() override;

protected:
  void begin() override;
  void onStep() override;
  void onBattleOver(bool isWin, BattleEndStyle style) override;
  bool awaitsAnswer() const override { return mode_.waitsForGains; }

private:
  void summonHelpers(const GameBattle::HelpUnit& help);
  Routine showGainScreens(Callback<> then);

  const StageModeConfig& mode_;
  OrderedMap<std::string, Gains> namedGains_;
  std::vector<GameBattle::HelpUnit> helpUnitList_;  // groups of helpers for the defender that haven't arrived yet
};

// Connects the stages with the city and the battles, so that the city can open a stage.
void startModes();

}  // namespace Ostra
