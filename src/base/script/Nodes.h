#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "script/IntrusivePtr.h"
#include "script/Name.h"
#include "script/NodePool.h"
#include "values/OrderedMap.h"
#include "values/Value.h"

namespace Ostra::GameLib::KvUnit {
class Unit;
class Ability;
}  // namespace Ostra::GameLib::KvUnit

namespace Ostra::KvLisp {

using GameLib::KvUnit::Ability;
using GameLib::KvUnit::Unit;

class ASTNode;
class Context;
using NodeRef = IntrusivePtr<ASTNode>;

// A place in a script text.
struct ASTPos {
  std::string Name;    // of the file
  int32_t Line = 1;    // from 1
  int32_t Col = 1;     // from 1
  int32_t Offset = 0;  // in characters, from 0

  std::string text() const;  // "File:Hero Line:3 :Col7 :Offset120"
};

// A text that was read. Its nodes hold it and know their offset, which is enough to tell the line and column.
class Source {
public:
  explicit Source(std::string name) : name_(std::move(name)) {}

  void addLine(int32_t offset) { lines_.push_back(offset); }
  ASTPos position(int32_t offset) const;

  void hold() { ++holders_; }
  void release() {
    if (--holders_ == 0) delete this;
  }

private:
  std::string name_;
  std::vector<int32_t> lines_{0};  // where each begins
  uint32_t holders_ = 0;
};

// What script text consists of, what evaluating it gives, and how script code holds things of the host. Nodes are
// shared and can change: a scope binds the very node, so who wants to change a value copies it first.
class ASTNode {
public:
  enum class ASTNodeType : uint8_t {
    CharacterNode,
    CommentNode,
    DerefNode,
    KeywordNode,
    ListNode,
    MapNode,
    MetadataNode,
    NewlineNode,
    NilNode,
    SymbolNode,
    QuoteNode,
    StringNode,
    SyntaxQuoteNode,
    UnquoteNode,
    UnquoteSpliceNode,
    VectorNode,
    FnLiteralNode,
    IgnoreFormNode,
    RegexNode,
    SetNode,
    VarQuoteNode,
    TagNode,
    FunctionNode,
    ObjectNode,
    BoolNode,
    IntNode,
    FloatNode,
    Vector3Node,
  };

  ASTNode(const ASTNode&) = delete;

  const ASTNodeType NodeType;

  // Where the reader found it; none for nodes built by code.
  std::optional<ASTPos> Position() const;
  void setPosition(Source& source, int32_t offset);

  // A new node of the same value, for numbers, symbols and vectors of space; none for all others.
  virtual NodeRef CopyNode() const { return {}; }
  std::string String() const;  // "list(length=3)": for people who look for faults

  // Comments and line feeds mean nothing.
  static bool isSemantic(const ASTNode* node);
  static int countSemantic(std::span<const NodeRef> nodes);

  void hold() { ++holders_; }
  void release() {
    if (--holders_ == 0) end();
  }

  static void* operator new(size_t size) { return NodePool::take(size); }
  static void operator delete(void* node, size_t size) { NodePool::give(node, size); }

protected:
  explicit ASTNode(ASTNodeType type) : NodeType(type) {}
  virtual ~ASTNode() = default;
  virtual std::string detail() const { return {}; }  // what String() says beyond the kind

private:
  void end();

  uint32_t holders_ = 0;
  int32_t offset_ = 0;
  union {
    Source* source_ = nullptr;
    ASTNode* nextEnding_;  // once nobody holds the node
  };
};

using ASTNodeType = ASTNode::ASTNodeType;

std::string_view className(ASTNodeType type);  // "IntNode"

template <class N, class... A>
IntrusivePtr<N> makeNode(A&&... arguments) {
  static_assert(sizeof(N) <= NodePool::kLargest);
  return new N(std::forward<A>(arguments)...);
}

template <ASTNodeType Type>
struct NodeOf : ASTNode {
  static constexpr ASTNodeType kType = Type;

protected:
  NodeOf() : ASTNode(Type) {}
};

struct NilNode final : NodeOf<ASTNodeType::NilNode> {};

struct BoolNode final : NodeOf<ASTNodeType::BoolNode> {
  explicit BoolNode(bool value = false) : Val(value) {}
  std::string detail() const override { return Val ? "true" : "false"; }
  bool Val;
};

struct IntNode final : NodeOf<ASTNodeType::IntNode> {
  explicit IntNode(int32_t value = 0) : Value(value) {}
  NodeRef CopyNode() const override { return new IntNode(Value); }
  std::string detail() const override { return std::to_string(Value); }
  int32_t Value;
};

struct FloatNode final : NodeOf<ASTNodeType::FloatNode> {
  explicit FloatNode(float value = 0) : Value(value) {}
  NodeRef CopyNode() const override { return new FloatNode(Value); }
  std::string detail() const override;
  float Value;
};

struct Vector3Node final : NodeOf<ASTNodeType::Vector3Node> {
  explicit Vector3Node(vec3 value = vec3(0)) : Value(value) {}
  NodeRef CopyNode() const override { return new Vector3Node(Value); }
  std::string detail() const override;
  vec3 Value;
};

struct StringNode final : NodeOf<ASTNodeType::StringNode> {
  explicit StringNode(Name value = {}) : Val(std::move(value)) {}
  std::string detail() const override { return Val; }
  Name Val;
};

struct SymbolNode final : NodeOf<ASTNodeType::SymbolNode> {
  explicit SymbolNode(Name value = {}) : Val(std::move(value)) {}
  NodeRef CopyNode() const override { return new SymbolNode(Val); }
  std::string detail() const override { return Val; }
  Name Val;
};

struct KeywordNode final : NodeOf<ASTNodeType::KeywordNode> {
  explicit KeywordNode(Name value = {}) : Val(std::move(value)) {}
  std::string detail() const override { return Val; }
  Name Val;  // with its colon: ":Area"
};

struct ListNode final : NodeOf<ASTNodeType::ListNode> {
  ListNode() = default;
  explicit ListNode(std::vector<NodeRef> elements) : nodes(std::move(elements)) {}
  std::string detail() const override { return std::to_string(nodes.size()); }
  std::vector<NodeRef> nodes;
};

struct VectorNode final : NodeOf<ASTNodeType::VectorNode> {
  VectorNode() = default;
  explicit VectorNode(std::vector<NodeRef> elements) : nodes(std::move(elements)) {}
  std::string detail() const override { return std::to_string(nodes.size()); }
  std::vector<NodeRef> nodes;
};

// Keywords are the same key when they have the same text, any other node is a key only for itself.
struct MapKey {
  MapKey(NodeRef key) : node(std::move(key)) {}
  friend bool operator==(const MapKey& a, const MapKey& b) {
    return a.node == b.node || (a.keyword() && a.keyword() == b.keyword());
  }
  const Name::Entry* keyword() const;
  NodeRef node;
};

}  // namespace Ostra::KvLisp

template <>
struct std::hash<Ostra::KvLisp::MapKey> {
  size_t operator()(const Ostra::KvLisp::MapKey& key) const;
};

namespace Ostra::KvLisp {

struct MapNode final : NodeOf<ASTNodeType::MapNode> {
  using Map = OrderedMap<MapKey, NodeRef>;
  MapNode() = default;
  explicit MapNode(Map values) : Values(std::move(values)) {}
  std::string detail() const override { return std::to_string(Values.size()); }
  Map Values;
};

struct QuoteNode final : NodeOf<ASTNodeType::QuoteNode> {
  explicit QuoteNode(NodeRef node = {}) : Node(std::move(node)) {}
  NodeRef Node;
};

// The forms of a call's arguments as they were written: a function evaluates itself what it needs. Who wants to keep
// them copies them.
using Args = std::span<const NodeRef>;

struct FunctionNode final : NodeOf<ASTNodeType::FunctionNode> {
  using Plain = NodeRef(Args args, Context& context, Unit* src_unit, Ability* src_ability);
  using ASTFunc = std::function<Plain>;
  enum class FuncType : uint8_t { Core, KvLisp };

  explicit FunctionNode(ASTFunc function) : mFunc(std::move(function)) {
    if (Plain* const* plain = mFunc.target<Plain*>()) plain_ = *plain;
  }
  // Written in script. Without parameters the arguments are called %, %2, %3 ...
  FunctionNode(IntrusivePtr<ListNode> body, IntrusivePtr<VectorNode> parameters)
      : FnType(FuncType::KvLisp), lstNode(std::move(body)), vecArgNode(std::move(parameters)) {}

  NodeRef Exec(Args args, Context& context, Unit* src_unit, Ability* src_ability) {
    if (plain_) return plain_(args, context, src_unit, src_ability);
    if (FnType == FuncType::Core) return mFunc(args, context, src_unit, src_ability);
    return execScript(args, context, src_unit, src_ability);
  }

  const FuncType FnType = FuncType::Core;
  const ASTFunc mFunc;
  const IntrusivePtr<ListNode> lstNode;
  const IntrusivePtr<VectorNode> vecArgNode;

private:
  NodeRef execScript(Args args, Context& context, Unit* src_unit, Ability* src_ability);

  Plain* plain_ = nullptr;  // the same as mFunc when that is a plain function: called without a detour
};

// Holds anything of the host: a Ref to a unit, which reads none once the unit is gone, a shared effect, a text ...
struct ObjectNode final : NodeOf<ASTNodeType::ObjectNode> {
  explicit ObjectNode(Value value = {}) : Val(std::move(value)) {}
  Value Val;
};

struct CommentNode final : NodeOf<ASTNodeType::CommentNode> {
  explicit CommentNode(std::string text = {}) : Text(std::move(text)) {}
  std::string detail() const override { return Text; }
  std::string Text;  // with its ";"
};

struct NewlineNode final : NodeOf<ASTNodeType::NewlineNode> {};

// Kinds that have a name and a text form, but that neither the reader nor any function makes.
struct CharacterNode final : NodeOf<ASTNodeType::CharacterNode> {
  std::string detail() const override;
  char16_t Val = 0;
  std::string Text;
};

struct FnLiteralNode final : NodeOf<ASTNodeType::FnLiteralNode> {
  std::string detail() const override { return std::to_string(countSemantic(nodes)); }
  std::vector<NodeRef> nodes;
};

template <ASTNodeType Type>
struct HoldingNode final : NodeOf<Type> {
  NodeRef node;
};
using DerefNode = HoldingNode<ASTNodeType::DerefNode>;
using MetadataNode = HoldingNode<ASTNodeType::MetadataNode>;
using SyntaxQuoteNode = HoldingNode<ASTNodeType::SyntaxQuoteNode>;
using UnquoteNode = HoldingNode<ASTNodeType::UnquoteNode>;
using UnquoteSpliceNode = HoldingNode<ASTNodeType::UnquoteSpliceNode>;
using IgnoreFormNode = HoldingNode<ASTNodeType::IgnoreFormNode>;

template <ASTNodeType Type>
struct TextNode final : NodeOf<Type> {
  std::string detail() const override { return Val; }
  std::string Val;
};
using RegexNode = TextNode<ASTNodeType::RegexNode>;
using VarQuoteNode = TextNode<ASTNodeType::VarQuoteNode>;
using TagNode = TextNode<ASTNodeType::TagNode>;

struct SetNode final : NodeOf<ASTNodeType::SetNode> {};

// The node as one of class N; none when it is of another.
template <class N>
N* as(const NodeRef& node) {
  return node && node->NodeType == N::kType ? static_cast<N*>(node.get()) : nullptr;
}

// At most 7 significant digits, with a point in every locale, never with an exponent.
std::string floatText(float value);

}  // namespace Ostra::KvLisp
