#pragma once

#include "ai/BehaviorTree.h"
#include "fighters/FighterPart.h"

namespace Ostra::GameBattle {

// Decides what a fighter does. The scene asks a tenth of them in each step, so what takes time is told by the clock of
// the battle, never by how often he was asked.
class FighterAI : public FighterPart {
public:
  std::shared_ptr<const BehaviorTree> tree;  // from the text that his AIId names
  float kept = 0;                            // what the leaf at which he is wants to remember

  void StartAI(bool isStart) override;
  void Think() override;
  void OnDieOver() override { isAwake_ = false; }

private:
  bool isAwake_ = false, isThinking_ = false, knowsOfHisDeath_ = false;
  int32_t at_ = BehaviorTree::kNowhere;
};

}  // namespace Ostra::GameBattle
