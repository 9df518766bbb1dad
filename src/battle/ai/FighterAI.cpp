#include "ai/FighterAI.h"

#include "ai/AIManager.h"
#include "match/BattleState.h"

namespace Ostra::GameBattle {

// In a replay the records control the fighter, so its AI stays off.
void FighterAI::StartAI(bool isStart) {
  if (battleState().isReplay) return;
  if (isStart && !tree) tree = AIManager::Instance().GetAIBehavior(fighter->AIId);
  if (!isStart && tree) tree->Leave(*fighter, at_);
  isAwake_ = isStart;
}

// An action of the behaviour tree may call Think. Such a call is ignored, because the tree is already running.
void FighterAI::Think() {
  if (!isAwake_ || !tree || isThinking_ || !fighter->hasAppeared()) return;
  struct ThinkGuard {
    bool& on;
    ~ThinkGuard() { on = false; }
  } thinking{isThinking_ = true};
  if (fighter->IsDie() && !std::exchange(hasNoticedDeath_, true)) tree->Leave(*fighter, at_);
  if (!tree->Continue(*fighter, at_) && isAwake_) tree->Begin(*fighter, at_);
}

const MemberTable<FighterAI> kFighterAI = {};

}  // namespace Ostra::GameBattle
