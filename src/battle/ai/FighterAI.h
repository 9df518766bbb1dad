#pragma once

#include "ai/BehaviorTree.h"
#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// Decides what a fighter does, with a behaviour tree. A battle step doesn't run the trees of all fighters, but usually
// of a tenth. So leaves measure time by the clock of the battle, not by the number of calls.
class FighterAI : public FighterPart {
public:
  std::shared_ptr<const BehaviorTree> tree;  // null: the AI was never started
  float leafState = 0;  // a value that the running leaf stores for itself, such as the time at which it ends

  void StartAI(bool isStart) override;
  void Think() override;
  void OnDieOver() override { isAwake_ = false; }

private:
  bool isAwake_ = false, isThinking_ = false, hasNoticedDeath_ = false;
  int32_t at_ = BehaviorTree::kNoLeaf;
};

}  // namespace Ostra::GameBattle
