#include "ai/FighterAI.h"

#include "ai/AIManager.h"
#include "match/BattleState.h"

namespace Ostra::GameBattle {

// In a replay the records drive the fighter, so its AI stays off.
void FighterAI::StartAI(bool isStart) {
  if (battleState().IsRecording) return;
  if (isStart && !tree) tree = AIManager::Instance().GetAIBehavior(fighter->AIId);
  if (!isStart && tree) tree->Leave(*fighter, at_);
  isAwake_ = isStart;
}

void FighterAI::Think() {
  if (!isAwake_ || !tree || isThinking_ || !fighter->isThere()) return;  // an action can call this again
  struct Thinking {
    bool& on;
    ~Thinking() { on = false; }
  } thinking{isThinking_ = true};
  if (fighter->IsDie() && !std::exchange(hasNoticedDeath_, true)) tree->Leave(*fighter, at_);
  if (!tree->GoOn(*fighter, at_) && isAwake_) tree->Begin(*fighter, at_);
}

const Described<FighterAI> kFighterAI = {};

}  // namespace Ostra::GameBattle
