#include "script/RT.h"

#include <boost/container/small_vector.hpp>

#include "assets/AssetManager.h"
#include "core/EventHelper.h"
#include "script/CoreFunction.h"
#include "script/LispError.h"

namespace Ostra::KvLisp {

namespace {

Global<std::vector<RT::Macro>> macros;

// Returns the name of an argument in functions without a parameter list, such as #(+ % %2): %, %2, %3 ...
const Name& argumentName(size_t index) {
  static Global<std::vector<Name>> names;
  while (names->size() <= index) names->emplace_back(names->empty() ? "%" : fmt::format("%{}", names->size() + 1));
  return (*names)[index];
}

[[gnu::noinline]] NodeRef logEmptyCall(const ListNode& form) {
  const auto position = form.Position();
  Log::error("list first element must  symbolNode{}", position ? " " + position->text() : "");
  return {};
}

// Keeps a node and its scope alive while the node is evaluated. A function may release the last other reference, or
// change the list by which it was called.
struct NodeAndScopeRefs {
  NodeAndScopeRefs(ASTNode& form, Context& scope) : form(&form), scope(&scope) {}
  const NodeRef form;
  const ContextRef scope;
};

// Not inlined into Evaluate: most nodes are plain values and shouldn't pay for the stack frame of calls.
[[gnu::noinline]] NodeRef call(ListNode& form, Context& context, Unit* src_unit, Ability* src_ability) {
  if (form.nodes.empty()) return logEmptyCall(form);
  const NodeAndScopeRefs kept(form, context);
  const EvaluationGuard evaluating(form);
  const boost::container::small_vector<NodeRef, 6> nodes(form.nodes.begin(), form.nodes.end());
  // `head` keeps the called function alive, even if the function redefines its own name.
  const auto* name = as<SymbolNode>(nodes.front());
  const NodeRef head =
      name ? context.findWithScope(name->Val).node : RT::Evaluate(nodes.front(), context, src_unit, src_ability);
  auto* function = as<FunctionNode>(head);
  return function ? function->Exec(Args(nodes).subspan(1), context, src_unit, src_ability) : NodeRef();
}

[[gnu::noinline]] NodeRef evaluateMap(MapNode& map, Context& context, Unit* src_unit, Ability* src_ability) {
  const NodeAndScopeRefs kept(map, context);
  const EvaluationGuard evaluating(map);
  auto result = makeNode<MapNode>(map.Values);
  for (auto& [key, value] : result->Values) value = RT::Evaluate(value, context, src_unit, src_ability);
  return result;
}

[[gnu::noinline]] NodeRef evaluateVector(VectorNode& vector, Context& context, Unit* src_unit, Ability* src_ability) {
  const NodeAndScopeRefs kept(vector, context);
  const EvaluationGuard evaluating(vector);
  auto result = makeNode<VectorNode>(vector.nodes);
  for (NodeRef& node : result->nodes) node = RT::Evaluate(node, context, src_unit, src_ability);
  return result;
}

std::shared_ptr<ScriptMap> toScriptMap(const MapNode& node, const Context& context) {
  const EvaluationGuard converting(node, node.Values.size());
  auto map = std::make_shared<ScriptMap>();
  map->reserve(node.Values.size());
  // As long as all keys are keywords, no key occurs twice. So the faster append() can be used.
  bool areKeywords = true;
  for (const auto& [key, value] : node.Values) {
    const auto* keyword = as<KeywordNode>(key.node);
    areKeywords &= keyword != nullptr;
    if (areKeywords)
      map->append(ScriptMapKey(keyword->Val), RT::EvalNode(value, context));
    else
      (*map)[ScriptMapKey(RT::EvalNode(key.node, context))] = RT::EvalNode(value, context);
  }
  return map;
}

}  // namespace

void RT::InitRuntime() {
  if (!*MainContext) *MainContext = CreateMainContext();
}

Context& RT::Main() {
  if (*MainContext) return **MainContext;
  throw Error("The main scope of the scripts doesn't exist. Call InitRuntime first.");
}

ContextRef RT::CreateMainContext() {
  ContextRef context = makeContext();
  CoreFunction::SetCoreFunction(*context);
  return context;
}

void RT::Clear() {
  if (const ContextRef main = std::exchange(*MainContext, {})) main->ClearAll();
  ClearMacros();
}

void RT::DefineMacro(Macro macro) { macros->push_back(std::move(macro)); }
void RT::ClearMacros() { macros->clear(); }

void RT::ApplyMacro(const NodeRef& node, ASTNode* parentNode) {
  if (!node) return;
  const NodeRef held = node;  // a macro may replace the node
  for (size_t i = 0; i < macros->size(); ++i) (*macros)[i](*held, parentNode);

  // By index, because a macro may change the list of children.
  const auto walk = [&held](const auto& children, const auto& apply) {
    const EvaluationGuard walking(*held);
    for (size_t i = 0; i < children.size(); ++i) apply(*std::next(children.begin(), static_cast<std::ptrdiff_t>(i)));
  };
  const auto apply = [&held](const NodeRef& child) { ApplyMacro(child, held.get()); };
  if (auto* list = as<ListNode>(held)) {
    walk(list->nodes, apply);
  } else if (auto* vector = as<VectorNode>(held)) {
    walk(vector->nodes, apply);
  } else if (auto* quote = as<QuoteNode>(held)) {
    walk(std::span(&quote->Node, 1), apply);
  } else if (auto* map = as<MapNode>(held)) {
    walk(map->Values, [&apply](const MapNode::Map::Entry& entry) {
      const auto [key, value] = entry;
      apply(key.node);
      apply(value);
    });
  }
}

ASTTree RT::LoadASTTree(const std::string& filePath) {
  const std::string text = RTTextManager::Instance().GetText(filePath);
  if (text.empty()) throw Error("Loading the script {}: the file is missing or empty", filePath);
  return LoadASTTreeFromTxt(filePath, text);
}

ASTTree RT::LoadASTTreeFromTxt(const std::string& fileName, std::string_view txt) {
  ASTTree tree = ASTTree::ParseString(fileName, txt);
  for (const NodeRef& root : tree.Roots) ApplyMacro(root, nullptr);
  return tree;
}

void RT::EvaluateTree(const ASTTree& tree, Unit* src_unit, Ability* src_ability) {
  EvaluateTree(tree, Main(), src_unit, src_ability);
}

void RT::EvaluateTree(const ASTTree& tree, Context& context, Unit* src_unit, Ability* src_ability) {
  for (const NodeRef& root : tree.Roots) Run(root, context, src_unit, src_ability);
}

NodeRef RT::Evaluate(const NodeRef& node, Context& context, Unit* src_unit, Ability* src_ability) {
  if (!node) return {};
  switch (node->NodeType) {
    case ASTNodeType::SymbolNode: return context.Find(static_cast<SymbolNode&>(*node).Val);
    case ASTNodeType::ListNode: return call(static_cast<ListNode&>(*node), context, src_unit, src_ability);
    case ASTNodeType::MapNode: return evaluateMap(static_cast<MapNode&>(*node), context, src_unit, src_ability);
    case ASTNodeType::VectorNode:
      return evaluateVector(static_cast<VectorNode&>(*node), context, src_unit, src_ability);
    case ASTNodeType::KeywordNode:
    case ASTNodeType::NilNode:
    case ASTNodeType::QuoteNode:
    case ASTNodeType::StringNode:
    case ASTNodeType::FnLiteralNode:
    case ASTNodeType::FunctionNode:
    case ASTNodeType::ObjectNode:
    case ASTNodeType::BoolNode:
    case ASTNodeType::IntNode:
    case ASTNodeType::FloatNode:
    case ASTNodeType::Vector3Node: return node;
    default: EventHelper::DoException("未处理的类型:{}", className(node->NodeType)); return {};
  }
}

void RT::Run(const NodeRef& node, Context& context, Unit* src_unit, Ability* src_ability) {
  if (!node || node->NodeType == ASTNodeType::SymbolNode) return;
  if (auto* vector = as<VectorNode>(node)) {
    const NodeAndScopeRefs kept(*vector, context);
    const EvaluationGuard evaluating(*vector);
    for (size_t i = 0; i < vector->nodes.size(); ++i) Run(vector->nodes[i], context, src_unit, src_ability);
    return;
  }
  Evaluate(node, context, src_unit, src_ability);
}

Value RT::EvalNode(const NodeRef& node, const Context& context) {
  if (!node) return {};
  const auto each = [&](const std::vector<NodeRef>& nodes) {
    const EvaluationGuard converting(*node, nodes.size());
    ValueList values;
    values.reserve(nodes.size());
    for (const NodeRef& element : nodes) values.push_back(EvalNode(element, context));
    return values;
  };
  switch (node->NodeType) {
    case ASTNodeType::CharacterNode: return static_cast<CharacterNode&>(*node).detail();
    case ASTNodeType::CommentNode: return static_cast<CommentNode&>(*node).Text;
    case ASTNodeType::KeywordNode: return static_cast<KeywordNode&>(*node).Val.text();
    case ASTNodeType::StringNode: return static_cast<StringNode&>(*node).Val.text();
    case ASTNodeType::BoolNode: return static_cast<BoolNode&>(*node).Val;
    case ASTNodeType::IntNode: return static_cast<IntNode&>(*node).Value;
    case ASTNodeType::FloatNode: return static_cast<FloatNode&>(*node).Value;
    case ASTNodeType::Vector3Node: return static_cast<Vector3Node&>(*node).Value;
    case ASTNodeType::ObjectNode: return static_cast<ObjectNode&>(*node).Val;
    case ASTNodeType::QuoteNode:
    case ASTNodeType::FunctionNode: return nodeValue(node);
    case ASTNodeType::SymbolNode: {
      const EvaluationGuard converting(*node);
      const Name& name = static_cast<SymbolNode&>(*node).Val;
      Context::ValueWithScope found = context.findWithScope(name);
      // Functions get their arguments unevaluated. So the value of a parameter `x` can be the symbol `x` itself. The
      // real value is then in the caller's scope.
      for (auto* same = as<SymbolNode>(found.node); same && same->Val == name; same = as<SymbolNode>(found.node))
        found = found.scope->Parent() ? found.scope->Parent()->findWithScope(name) : Context::ValueWithScope();
      return EvalNode(found.node, context);
    }
    case ASTNodeType::ListNode: return std::make_shared<ScriptList>(each(static_cast<ListNode&>(*node).nodes));
    case ASTNodeType::VectorNode: return each(static_cast<VectorNode&>(*node).nodes);
    case ASTNodeType::MapNode: return toScriptMap(static_cast<MapNode&>(*node), context);
    default: return {};
  }
}

int32_t RT::EvalNode_Int(const NodeRef& node) {
  if (const auto* number = as<IntNode>(node)) return number->Value;
  throwWrongType(node);
}

float RT::EvalNode_Float(const NodeRef& node) {
  if (const auto* number = as<FloatNode>(node)) return number->Value;
  throwWrongType(node);
}

bool RT::EvalNode_Bool(const NodeRef& node) {
  if (const auto* truth = as<BoolNode>(node)) return truth->Val;
  throwWrongType(node);
}

vec3 RT::EvalNode_Vector3(const NodeRef& node) {
  if (const auto* vector = as<Vector3Node>(node)) return vector->Value;
  throwWrongType(node);
}

float RT::EvalNode_IntOrFloat(const NodeRef& node) {
  if (const auto* number = as<FloatNode>(node)) return number->Value;
  return static_cast<float>(EvalNode_Int(node));
}

NodeRef FunctionNode::execScript(Args args, Context& context, Unit* src_unit, Ability* src_ability) {
  // The caller's scope is the parent: it has the values of variables that the function doesn't define.
  const ContextRef scope = makeContext(&context);
  if (vecArgNode) {
    if (args.size() < vecArgNode->nodes.size())
      throw LispError(fmt::format(
          "Calling a function with {} parameters: there are {} arguments", vecArgNode->nodes.size(), args.size()));
    for (size_t i = 0; i < vecArgNode->nodes.size(); ++i)
      scope->Define(need<SymbolNode>(vecArgNode->nodes[i], "a parameter").Val, args[i]);
  } else {
    for (size_t i = 0; i < args.size(); ++i) scope->Define(argumentName(i), args[i]);
  }
  return RT::Evaluate(lstNode, *scope, src_unit, src_ability);
}

Global<ContextRef> RT::MainContext;

}  // namespace Ostra::KvLisp
