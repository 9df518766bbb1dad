#include "ai/BehaviorTree.h"

#include <map>

#include "ai/LeafTasks.h"
#include "core/Stopwatch.h"
#include "script/LispError.h"

namespace Ostra::GameBattle {

using namespace KvLisp;

// --- Reading the text.

BehaviorTree::BehaviorTree(const NodeRef& form) { read(form, kNoLeaf); }

namespace {

std::vector<NodeRef> partsOf(const NodeRef& form) {
  if (!as<ListNode>(form)) return {form};
  std::vector<NodeRef> parts = as<ListNode>(form)->nodes;
  std::erase_if(parts, [](const NodeRef& part) { return !ASTNode::isSemantic(part.get()); });
  if (parts.empty()) throw LispError("A behaviour tree can't contain an empty list", form.get());
  return parts;
}

Value valueOf(const NodeRef& node) {
  if (const IntNode* whole = as<IntNode>(node)) return whole->Value;
  if (const FloatNode* number = as<FloatNode>(node)) return number->Value;
  if (const StringNode* text = as<StringNode>(node)) return std::string(text->Val);
  throw LispError("The value of a field must be a number or a text", node.get());
}

// Creates a leaf from an expression such as (WaitRandomTime :minTime 1 :maxTime 2.5).
std::shared_ptr<const BehaviorTreeTask> leafOf(const std::string& name, const std::vector<NodeRef>& parts) {
  ValueMap fields;
  for (size_t i = 1; i < parts.size(); i += 2) {
    const KeywordNode* const field = as<KeywordNode>(parts[i]);
    if (!field || i + 1 == parts.size())
      throw LispError(
          fmt::format("{} can't have branches: only fields and their values can follow it", name), parts[i].get());
    fields[std::string(field->Val).substr(1)] = valueOf(parts[i + 1]);
  }
  try {
    if (auto task = makeLeaf(name, fields)) return task;
  } catch (const Error& failure) {
    throw LispError(failure.what(), parts[0].get());
  }
  throw LispError(fmt::format("No leaf is called {}", name), parts[0].get());
}

struct LeafCounters {
  std::map<std::string, TestFunction> ofLeaves;
};

// Counts a call of a leaf and measures its time, even if the leaf throws.
struct AITaskProfiler {
  explicit AITaskProfiler(TestFunction& function) : counter(function) { counter.Call(); }
  ~AITaskProfiler() { counter.Finished(); }
  AITaskProfiler(const AITaskProfiler&) = delete;
  AITaskProfiler& operator=(const AITaskProfiler&) = delete;
  TestFunction& counter;
};

}  // namespace

int32_t BehaviorTree::read(const NodeRef& form, int32_t parent) {
  const std::vector<NodeRef> parts = partsOf(form);
  const SymbolNode* const head = as<SymbolNode>(parts[0]);
  if (!head)
    throw LispError("A branch of a behaviour tree begins with First, All, While or the name of a leaf", form.get());
  const std::string name = head->Val;
  const auto here = static_cast<int32_t>(nodes_.size());
  nodes_.push_back({Kind::Leaf, parent});
  if (name != "First" && name != "All" && name != "While") {
    nodes_.back().task = leafOf(name, parts);
    nodes_.back().counter = &service<LeafCounters>().ofLeaves.try_emplace(name, name).first->second;
    return here;
  }
  if (parts.size() == 1) throw LispError(fmt::format("{} needs branches", name), form.get());
  nodes_.back().kind = name == "First" ? Kind::First : name == "All" ? Kind::All : Kind::While;
  for (size_t i = 1, before = 0; i < parts.size(); ++i) {
    const int32_t branch = read(parts[i], here);
    if (before) nodes_[before].next = branch;
    before = static_cast<size_t>(branch);
  }
  if (name == "While" && nodes_[static_cast<size_t>(here) + 1].kind != Kind::Leaf)
    throw LispError("The first branch of While must be a condition", form.get());
  return here;
}

// --- Running.

void BehaviorTree::Node::begin(Fighter& fighter) const {
  const AITaskProfiler timer(*counter);
  task->OnStart(fighter);
}

TaskStatus BehaviorTree::Node::update(Fighter& fighter) const {
  const AITaskProfiler timer(*counter);
  return task->OnUpdate(fighter);
}

bool BehaviorTree::Continue(Fighter& fighter, int32_t& at) const {
  if (at == kNoLeaf) return false;
  if (const int32_t ended = endedWhile(fighter, at); ended != kNoLeaf) {
    Leave(fighter, at);
    runFrom(fighter, at, nextLeafAfter(ended, TaskStatus::Failure));
  } else if (const TaskStatus status = node(at).update(fighter); status != TaskStatus::Running) {
    const int32_t next = nextLeafAfter(at, status);
    Leave(fighter, at);
    runFrom(fighter, at, next);
  }
  return at != kNoLeaf;
}

void BehaviorTree::Begin(Fighter& fighter, int32_t& at) const { runFrom(fighter, at, firstLeafOf(0)); }

void BehaviorTree::Leave(Fighter& fighter, int32_t& at) const {
  if (const int32_t leaf = std::exchange(at, kNoLeaf); leaf != kNoLeaf) node(leaf).task->OnEnd(fighter);
}

// Starts the leaf, and then one leaf after another, until one of them keeps running or the end of the tree is reached.
void BehaviorTree::runFrom(Fighter& fighter, int32_t& at, int32_t leaf) const {
  while (leaf != kNoLeaf) {
    at = leaf;
    node(leaf).begin(fighter);
    const TaskStatus status = node(leaf).update(fighter);
    if (status == TaskStatus::Running) return;
    Leave(fighter, at);
    leaf = nextLeafAfter(leaf, status);
  }
}

int32_t BehaviorTree::firstLeafOf(int32_t branch) const {
  while (node(branch).kind != Kind::Leaf) ++branch;
  return branch;
}

// Returns the leaf that runs after a branch has ended with `status`. kNoLeaf: the tree has ended.
int32_t BehaviorTree::nextLeafAfter(int32_t branch, TaskStatus status) const {
  for (; node(branch).parent != kNoLeaf; branch = node(branch).parent) {
    const bool isEnough = (status == TaskStatus::Success) == (node(node(branch).parent).kind == Kind::First);
    if (!isEnough && node(branch).next != kNoLeaf) return firstLeafOf(node(branch).next);
  }
  return kNoLeaf;
}

// Returns the innermost `While` node with a false condition around the running leaf, or kNoLeaf if there is none.
int32_t BehaviorTree::endedWhile(Fighter& fighter, int32_t at) const {
  for (int32_t branch = at, parent = node(at).parent; parent != kNoLeaf; branch = parent, parent = node(parent).parent)
    if (node(parent).kind == Kind::While && branch != parent + 1 &&
        node(parent + 1).update(fighter) != TaskStatus::Success)
      return parent;
  return kNoLeaf;
}

}  // namespace Ostra::GameBattle
