#pragma once

#include "match/Stages.h"
#include "raids/CityAttackScene.h"

namespace Ostra {

class StageScene;

struct PveSceneParam : BattleSceneParam {
  std::string ExploreGUID, ExploreEventId;  // of what was found; empty: it is a level like others
};

// What a kind of stage has of its own. A new one is a row in StageModes.cpp.
struct StageMode {
  BattleModeType mode = {};
  KvLib::GameSceneType scene = {};
  std::shared_ptr<BattleSceneParam> (*fill)(BattleModeType mode, const std::string& stage) = nullptr;
  bool (*begin)(const StageScene& scene) = nullptr;         // tells the service, if at all. False: its day is over
  void (*end)(StageScene& scene, int32_t stars) = nullptr;  // reports the result
  bool isAnswered = false;                                  // with gains, which the player sees with the end
  int32_t thoughts = 1;                                     // 2: fighters decide twice as often
  void (*open)() = nullptr;                                 // what else is seen; none: nothing

  static const StageMode* of(BattleModeType mode);  // none for battles that are no stages
};

// A battle against what the computer holds: the campaign, the tower, events.
class StageScene : public CityAttackScene {
public:
  static void open(const StageMode& mode, std::shared_ptr<BattleSceneParam> param);

  explicit StageScene(const StageMode& mode) : mode_(mode) {}
  KvLib::GameSceneType SceneType() const override { return mode_.scene; }
  bool breaksGate() const override { return false; }
  int32_t thoughts() const override { return mode_.thoughts; }

  const std::string& stage() const;
  const PveSceneParam* found() const;  // none for a level that wasn't found, but stands in the way
  void BattleStart() override;
  void EnterBattle() override;
  // The service's answer to the result. Some gains come under several names, such as those of the mission's chest.
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  void take(const Gains& gains);
  void takeAll(const OrderedMap<std::string, Gains>& named);
  Gains gainsOf(const std::string& name) const;  // of those; nothing before the answer
  // Shows what deserves more than a line in the result: each hero who has joined the player, then the chest that the
  // stars have opened. Calls `then` when the player has seen all.
  void celebrate(Callback<> then);

  // Soldiers come to the defender's help: each group at its time, and all of them when he would lose without.
  bool callHelp() override;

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
  std::vector<GameBattle::HelpUnit> helpUnitList_;  // who is still on the way
  std::vector<Ref<GameBattle::Fighter>> helpers_;   // who has come
};

// To a stage, as the city asks for it.
void startModes();

}  // namespace Ostra
