#pragma once

#include "ai/BehaviorTree.h"
#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// Decides what a fighter does. Each battle step runs the AI of only a tenth of the fighters. So leaves measure time by
// the clock of the battle, not by the number of calls.
class FighterAI : public FighterPart {
public:
  std::shared_ptr<const BehaviorTree> tree;  // null until StartAI, which sets the tree of Fighter::AIId
  float kept = 0;                            // state of the running leaf, such as the time at which it ends

  void StartAI(bool isStart) override;
  void Think() override;
  void OnDieOver() override { isAwake_ = false; }

private:
  bool isAwake_ = false, isThinking_ = false, hasNoticedDeath_ = false;
  int32_t at_ = BehaviorTree::kNowhere;
};

}  // namespace Ostra::GameBattle
