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
  Stages::Filler* fill = nullptr;
  void (*begin)(const StageScene& scene) = nullptr;         // tells the service; none: it needn't know
  void (*end)(StageScene& scene, int32_t stars) = nullptr;  // reports the result, which is answered with gains or not

  static const StageMode* of(BattleModeType mode);  // none for battles that are no stages
};

// A battle against what the computer holds: the campaign, the tower, events.
class StageScene : public CityAttackScene {
public:
  static void open(const StageMode& mode, const std::string& stage, std::shared_ptr<BattleSceneParam> param);

  explicit StageScene(const StageMode& mode) : mode_(mode) {}
  KvLib::GameSceneType SceneType() const override { return mode_.scene; }

  const std::string& stage() const;
  void BattleStart() override;
  void EnterBattle() override;
  // The service's answer to the result. Some come under several names, such as those of a whole mission.
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  void take(const Gains& gains);
  void takeAll(const OrderedMap<std::string, Gains>& named);

protected:
  void begin() override;
  void onBattleOver(bool isWin, BattleEndStyle style) override;

private:
  const StageMode& mode_;
};

// To a stage, as the city asks for it.
void startModes();

}  // namespace Ostra
