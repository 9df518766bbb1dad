#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ai/Task.h"
#include "script/ASTTree.h"

namespace Ostra {

class TestFunction;

namespace GameBattle {

// A behaviour tree, shared by all fighters with the same AI id. It never changes: each FighterAI keeps its own position
// in it. README.md describes the text format.
class BehaviorTree {
public:
  explicit BehaviorTree(const KvLisp::NodeRef& form);  // throws a ScriptFailure with the position of a mistake

  // A fighter's position is the index of its running leaf, or kNowhere.
  static constexpr int32_t kNowhere = -1;

  // Updates the running leaf. If the leaf ends, runs the leaves that follow. Returns false at the end of the tree.
  bool GoOn(Fighter& fighter, int32_t& at) const;
  void Begin(Fighter& fighter, int32_t& at) const;  // starts at the top
  void Leave(Fighter& fighter, int32_t& at) const;  // ends the running leaf

private:
  enum class Kind { Leaf, First, All, While };
  struct Node {
    Kind kind = Kind::Leaf;
    int32_t parent = kNowhere, next = kNowhere;  // `next`: the following sibling
    std::shared_ptr<const Task> task;            // null: not a leaf
    TestFunction* counter = nullptr;             // counts and measures the calls; shared by all leaves of this name

    void begin(Fighter& fighter) const;
    TaskStatus goOn(Fighter& fighter) const;
  };

  int32_t read(const KvLisp::NodeRef& form, int32_t parent);
  const Node& node(int32_t index) const { return nodes_[static_cast<size_t>(index)]; }
  int32_t leafFrom(int32_t branch) const;
  int32_t after(int32_t branch, TaskStatus status) const;
  int32_t endedWhile(Fighter& fighter, int32_t at) const;
  void ask(Fighter& fighter, int32_t& at, int32_t leaf) const;

  std::vector<Node> nodes_;  // each node comes before its branches
};

}  // namespace GameBattle
}  // namespace Ostra
