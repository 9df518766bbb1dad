#include "ai/AIManager.h"

#include "assets/AssetManager.h"
#include "core/EventHelper.h"
#include "script/LispError.h"

namespace Ostra::GameBattle {

using namespace KvLisp;

void AIManager::Load() {
  constexpr const char* kText = "BehaviorTrees";
  const std::string text = RTTextManager::Instance().GetText(kText);
  if (text.empty()) return Log::errorOnce("The text asset {} is missing: fighters do nothing", kText);
  EventHelper::Do([&] { Read(kText, text); });  // logs mistakes in the text
}

std::shared_ptr<const BehaviorTree> AIManager::GetAIBehavior(int32_t aiId) {
  if (aiList_.empty()) return {};
  const auto found = aiList_.find(aiId);
  return (found == aiList_.end() ? aiList_.begin() : found)->second;
}

// Reads a text of the form (BehaviorTrees 0 TREE 1 TREE ...), where the numbers are AI ids.
void AIManager::Read(std::string_view fileName, std::string_view text) {
  const ASTTree tree = ASTTree::ParseString(std::string(fileName), text);
  const NodeRef& form = tree.root(0);
  std::vector<NodeRef> parts = need<ListNode>(form, "BehaviorTrees").nodes;
  std::erase_if(parts, [](const NodeRef& part) { return !ASTNode::isSemantic(part.get()); });
  if (parts.size() < 3 || parts.size() % 2 == 0)
    throw LispError("BehaviorTrees needs pairs of an id and a tree", form.get());
  aiList_.clear();
  for (size_t i = 1; i < parts.size(); i += 2) {
    const int32_t id = need<IntNode>(parts[i], "BehaviorTrees").Value;
    if (!aiList_.emplace(id, std::make_shared<BehaviorTree>(parts[i + 1])).second)
      throw LispError(fmt::format("Two behaviour trees have the id {}", id), parts[i].get());
  }
}

}  // namespace Ostra::GameBattle
