#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ai/BehaviorTreeTask.h"
#include "script/ASTTree.h"

namespace Ostra {

class TestFunction;

namespace GameBattle {

// A behaviour tree, shared by all fighters with the same AI id. A tree never changes. The running leaf of each fighter
// is stored in its FighterAI. README.md describes the text format.
class BehaviorTree {
public:
  explicit BehaviorTree(const KvLisp::NodeRef& form);  // throws a LispError with the position of a mistake

  // The functions below take the index of the fighter's running leaf as `at`. kNoLeaf: no leaf is running.
  static constexpr int32_t kNoLeaf = -1;

  // Updates the running leaf. If the leaf ends, or the condition of a `While` around it is false, runs the following
  // leaves. Returns false if no leaf is running afterwards.
  bool Continue(Fighter& fighter, int32_t& at) const;
  void Begin(Fighter& fighter, int32_t& at) const;  // starts with the first leaf
  void Leave(Fighter& fighter, int32_t& at) const;  // ends the running leaf

private:
  // First: runs its branches until one succeeds. All: runs them until one fails. While: like All, but only as long as
  // its first branch, a condition, is true.
  enum class Kind { Leaf, First, All, While };
  struct Node {
    Kind kind = Kind::Leaf;
    int32_t parent = kNoLeaf, next = kNoLeaf;      // `next`: the following sibling
    std::shared_ptr<const BehaviorTreeTask> task;  // null: not a leaf
    TestFunction* counter = nullptr;  // counts the calls and measures their time; shared by all leaves with this name

    void begin(Fighter& fighter) const;
    TaskStatus update(Fighter& fighter) const;
  };

  int32_t read(const KvLisp::NodeRef& form, int32_t parent);
  const Node& node(int32_t index) const { return nodes_[static_cast<size_t>(index)]; }
  int32_t firstLeafOf(int32_t branch) const;
  int32_t nextLeafAfter(int32_t branch, TaskStatus status) const;
  int32_t endedWhile(Fighter& fighter, int32_t at) const;
  void runFrom(Fighter& fighter, int32_t& at, int32_t leaf) const;

  std::vector<Node> nodes_;  // each node is stored before its branches
};

}  // namespace GameBattle
}  // namespace Ostra
