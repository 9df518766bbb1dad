#include "ai/FighterAI.h"

#include "ai/AIManager.h"
#include "match/BattleState.h"

namespace Ostra::GameBattle {

// In a replay the records control the fighter, so its AI stays off.
void FighterAI::StartAI(bool isStart) {
  if (battleState().IsRecording) return;
  if (isStart && !tree) tree = AIManager::Instance().GetAIBehavior(fighter->AIId);
  if (!isStart && tree) tree->Leave(*fighter, at_);
  isAwake_ = isStart;
}

void FighterAI::Think() {
  if (!isAwake_ || !tree || isThinking_ || !fighter->hasAppeared())
    return;  // an action of the tree can call Think again
  struct ThinkGuard {
    bool& on;
    ~ThinkGuard() { on = false; }
  } thinking{isThinking_ = true};
  if (fighter->IsDie() && !std::exchange(hasNoticedDeath_, true)) tree->Leave(*fighter, at_);
  if (!tree->Continue(*fighter, at_) && isAwake_) tree->Begin(*fighter, at_);
}

const MemberTable<FighterAI> kFighterAI = {};

}  // namespace Ostra::GameBattle
