#pragma once

#include "match/Stages.h"
#include "raids/CityAttackScene.h"

namespace Ostra {

class StageScene;

struct PveSceneParam : BattleSceneParam {
  // Ids of a level that was found outside the city today; empty: any other level.
  std::string ExploreGUID, ExploreEventId;
};

// The differences between the kinds of stages. A new kind needs a row in StageModes.cpp.
struct StageMode {
  BattleModeType mode = {};
  KvLib::GameSceneType scene = {};
  std::shared_ptr<BattleSceneParam> (*fill)(BattleModeType mode, const std::string& stage) = nullptr;
  // Tells the server that the battle begins, if it needs to know. Returns false if the stage is no longer available.
  bool (*begin)(const StageScene& scene) = nullptr;
  void (*end)(StageScene& scene, int32_t stars) = nullptr;  // reports the result to the server
  bool isAnswered = false;   // the server answers with the gains, and the result screen waits for them
  int32_t thoughts = 1;      // 2: fighters decide twice as often
  void (*open)() = nullptr;  // shows additional UI; null: none

  static const StageMode* of(BattleModeType mode);  // null for battles that aren't stages
};

// A battle against the computer, such as a stage of the campaign, the tower or an event.
class StageScene : public CityAttackScene {
public:
  static void open(const StageMode& mode, std::shared_ptr<BattleSceneParam> param);

  explicit StageScene(const StageMode& mode) : mode_(mode) {}
  KvLib::GameSceneType SceneType() const override { return mode_.scene; }
  bool breaksGate() const override { return false; }
  int32_t thoughts() const override { return mode_.thoughts; }

  const std::string& stage() const;
  const PveSceneParam* found() const;  // null: the level isn't one that was found today
  void BattleStart() override;
  void EnterBattle() override;
  // The gains that the server reports after the battle. `takeAll` takes several lists by name, such as the gains of the
  // mission's chest.
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  void take(const Gains& gains);
  void takeAll(const OrderedMap<std::string, Gains>& named);
  Gains gainsOf(const std::string& name) const;  // gains from takeAll; empty before the answer
  // Shows the gains that need more than a line in the result: each new hero, then the chest that the stars have opened.
  // Calls `then` when the player has closed all of them.
  void celebrate(Callback<> then);

  // Soldiers help the defender. Each group arrives at its time. If the defender would lose, all remaining groups arrive
  // at once. Returns true if any of the soldiers is alive.
  bool summonReinforcements() override;

protected:
  void begin() override;
  void onStep() override;
  void onBattleOver(bool isWin, BattleEndStyle style) override;
  bool awaitsAnswer() const override { return mode_.isAnswered; }

private:
  void call(const GameBattle::HelpUnit& help);
  Routine showPrizes(Callback<> then);

  const StageMode& mode_;
  OrderedMap<std::string, Gains> named_;
  std::vector<GameBattle::HelpUnit> helpUnitList_;  // groups that haven't arrived yet
  std::vector<Ref<GameBattle::Fighter>> helpers_;   // soldiers that have arrived
};

// Connects the stages with the city and the battles, so that the city can open a stage.
void startModes();

}  // namespace Ostra
