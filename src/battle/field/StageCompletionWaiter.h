#pragma once

#include <array>
#include <string>

#include "world/Event.h"
#include "world/Global.h"

namespace Ostra::GameBattle {

// Waits for the rewards, the chest and the conversation after a stage. When all three are complete, raises an event
// with which the tutorial continues.
class StageCompletionWaiter : public CallbackReceiver {
public:
  static StageCompletionWaiter& Instance() { return service<StageCompletionWaiter>(); }

  void IsCompleteRecoverMissionReward(bool isComplete) { complete(0, isComplete); }  // the rewards have arrived
  // The rewards of the stage's chest have arrived. At present, they arrive together with the other rewards.
  void IsCompleteRecoverMissionStairReward(bool isComplete) { complete(1, isComplete); }
  void IsCompleteConversation(bool isComplete) { complete(2, isComplete); }
  void begin() { parts_ = {}; }  // call it when a battle begins

  Event<std::string, int32_t> OnTiggerGuide_BattleEnd;  // arguments: id of the stage, number of stars

private:
  void complete(size_t part, bool isComplete);

  std::array<bool, 3> parts_{};
};

}  // namespace Ostra::GameBattle
