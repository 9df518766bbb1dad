#pragma once

#include "WorldTest.h"
#include "script/Helper.h"
#include "script/LispError.h"
#include "script/RT.h"

namespace Ostra::KvLisp {

// Returns a node as script text; null: "none". Nodes without a text form are described, such as "object".
inline std::string show(const NodeRef& node) {
  const auto all = [](const std::vector<NodeRef>& nodes) {
    std::string text;
    for (const NodeRef& each : nodes) text += (text.empty() ? "" : " ") + show(each);
    return text;
  };
  if (!node) return "none";
  if (auto* list = as<ListNode>(node)) return "(" + all(list->nodes) + ")";
  if (auto* vector = as<VectorNode>(node)) return "[" + all(vector->nodes) + "]";
  if (auto* quote = as<QuoteNode>(node)) return "'" + show(quote->Node);
  if (auto* text = as<StringNode>(node)) return '"' + text->Val.text() + '"';
  if (auto* symbol = as<SymbolNode>(node)) return symbol->Val;
  if (auto* keyword = as<KeywordNode>(node)) return keyword->Val;
  if (auto* whole = as<IntNode>(node)) return std::to_string(whole->Value);
  if (auto* number = as<FloatNode>(node)) return Helper::DataToLispString(number->Value);
  if (auto* map = as<MapNode>(node)) {
    std::string text;
    for (const auto& [key, value] : map->Values) text += (text.empty() ? "" : " ") + show(key.node) + " " + show(value);
    return "{" + text + "}";
  }
  if (auto* function = as<FunctionNode>(node)) return function->lstNode ? "#" + show(function->lstNode) : "function";
  return node->NodeType == ASTNodeType::ObjectNode ? "object" : node->String();
}

// Provides a main scope, and checks that no nodes or scopes are left afterwards.
class ScriptTest : public WorldTest {
protected:
  ScriptTest() { RT::InitRuntime(); }
  ~ScriptTest() override {
    RT::Clear();
    EXPECT_EQ(ScriptNodePool::inUse(), 0u) << "nodes or scopes are left";
  }

  // Returns the value of the last expression.
  NodeRef run(std::string_view text) { return run(text, RT::Main()); }
  NodeRef run(std::string_view text, Context& context) {
    NodeRef value;
    for (const NodeRef& root : ASTTree::ParseString("test", text).Roots) value = RT::Evaluate(root, context);
    return value;
  }
  std::string shown(std::string_view text) { return show(run(text)); }
};

}  // namespace Ostra::KvLisp
