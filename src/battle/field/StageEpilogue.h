#pragma once

#include <array>
#include <string>

#include "values/Event.h"
#include "world/Global.h"

namespace Ostra::GameBattle {

// What follows the end of a stage. When all three parts are complete, a guide may go on.
class StageEpilogue : public Bindable {
public:
  static StageEpilogue& Instance() { return service<StageEpilogue>(); }

  void IsCompleteRecoverMissionReward(bool isComplete) { complete(0, isComplete); }       // its gains have come
  void IsCompleteRecoverMissionStairReward(bool isComplete) { complete(1, isComplete); }  // and those of its stair
  void IsCompleteConversation(bool isComplete) { complete(2, isComplete); }
  void begin() { parts_ = {}; }  // another battle

  Event<std::string, int32_t> OnTiggerGuide_BattleEnd;  // the stage and its stars

private:
  void complete(size_t part, bool isComplete);

  std::array<bool, 3> parts_{};
};

}  // namespace Ostra::GameBattle
