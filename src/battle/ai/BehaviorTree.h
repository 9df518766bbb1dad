#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ai/Task.h"
#include "script/ASTTree.h"

namespace Ostra {

class TestFunction;

namespace GameBattle {

// What fighters of one kind decide, as its text says: see README.md. It never changes, and each FighterAI keeps where
// in it he is.
class BehaviorTree {
public:
  explicit BehaviorTree(const KvLisp::NodeRef& form);  // fails with the place of a mistake

  // Where somebody is: at a leaf that goes on, or nowhere.
  static constexpr int32_t kNowhere = -1;

  bool GoOn(Fighter& fighter, int32_t& at) const;  // with what he does; false: he has come to the end of the tree
  void Begin(Fighter& fighter, int32_t& at) const;
  void Leave(Fighter& fighter, int32_t& at) const;  // whatever he was doing is over

private:
  enum class Kind { Leaf, First, All, While };
  struct Node {
    Kind kind = Kind::Leaf;
    int32_t parent = kNowhere, next = kNowhere;  // `next`: the branch after it
    std::shared_ptr<const Task> task;            // of a leaf
    TestFunction* counter = nullptr;             // of all leaves of this name

    void begin(Fighter& fighter) const;
    TaskStatus goOn(Fighter& fighter) const;
  };

  int32_t read(const KvLisp::NodeRef& form, int32_t parent);
  const Node& node(int32_t index) const { return nodes_[static_cast<size_t>(index)]; }
  int32_t leafFrom(int32_t branch) const;
  int32_t after(int32_t branch, TaskStatus status) const;
  int32_t endedWhile(Fighter& fighter, int32_t at) const;
  void ask(Fighter& fighter, int32_t& at, int32_t leaf) const;

  std::vector<Node> nodes_;  // each before its branches
};

}  // namespace GameBattle
}  // namespace Ostra
