#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "script/IntrusivePtr.h"
#include "script/Name.h"
#include "script/ScriptNodePool.h"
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

// A position in a script.
struct ASTPos {
  std::string Name;    // name of the script file
  int32_t Line = 1;    // number of the line, from 1
  int32_t Col = 1;     // number of the column, from 1
  int32_t Offset = 0;  // position in the whole file in characters, from 0

  std::string text() const;  // "File:Hero Line:3 :Col7 :Offset120"
};

// Identifies a script file and computes positions in it. Nodes refer to it and store only their offset. The line and
// the column are computed from the offset.
class SourcePositions {
public:
  explicit SourcePositions(std::string name) : name_(std::move(name)) {}

  void addLine(int32_t offset) { lines_.push_back(offset); }
  ASTPos position(int32_t offset) const;

  void addReference() { ++references_; }
  void release() {
    if (--references_ == 0) delete this;
  }

private:
  std::string name_;
  std::vector<int32_t> lines_{0};  // offsets at which lines start
  uint32_t references_ = 0;
};

// A node of a script's syntax tree, or a value at run time. Nodes are shared and mutable: a scope binds the node
// itself, so copy it before changing its value.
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

  // The position in the source; none for quotes, functions and nodes that code created.
  std::optional<ASTPos> Position() const;
  void setPosition(SourcePositions& source, int32_t offset);

  // Copies numbers, symbols and 3D vectors; returns null for other kinds.
  virtual NodeRef CopyNode() const { return {}; }
  std::string String() const;  // "list(length=3)", for debugging

  // False for null, comments and line breaks.
  static bool isSemantic(const ASTNode* node);
  static int countSemantic(std::span<const NodeRef> nodes);

  void addReference() { ++references_; }
  void release() {
    if (--references_ == 0) destroyNode();
  }

  static void* operator new(size_t size) { return ScriptNodePool::allocate(size); }
  static void operator delete(void* node, size_t size) { ScriptNodePool::deallocate(node, size); }

protected:
  explicit ASTNode(ASTNodeType type) : NodeType(type) {}
  virtual ~ASTNode() = default;
  virtual std::string detail() const { return {}; }  // additional text for String()

private:
  void destroyNode();

  uint32_t references_ = 0;
  int32_t offset_ = 0;
  union {
    SourcePositions* source_ = nullptr;
    ASTNode* nextEnding_;  // next node to delete; used after the last reference was released
  };
};

using ASTNodeType = ASTNode::ASTNodeType;

std::string_view className(ASTNodeType type);  // for example "IntNode"

template <class N, class... A>
IntrusivePtr<N> makeNode(A&&... arguments) {
  static_assert(sizeof(N) <= ScriptNodePool::kLargest);
  return new N(std::forward<A>(arguments)...);
}

template <ASTNodeType Type>
struct TypedASTNode : ASTNode {
  static constexpr ASTNodeType kType = Type;

protected:
  TypedASTNode() : ASTNode(Type) {}
};

struct NilNode final : TypedASTNode<ASTNodeType::NilNode> {};

struct BoolNode final : TypedASTNode<ASTNodeType::BoolNode> {
  explicit BoolNode(bool value = false) : Val(value) {}
  std::string detail() const override { return Val ? "true" : "false"; }
  bool Val;
};

struct IntNode final : TypedASTNode<ASTNodeType::IntNode> {
  explicit IntNode(int32_t value = 0) : Value(value) {}
  NodeRef CopyNode() const override { return new IntNode(Value); }
  std::string detail() const override { return std::to_string(Value); }
  int32_t Value;
};

struct FloatNode final : TypedASTNode<ASTNodeType::FloatNode> {
  explicit FloatNode(float value = 0) : Value(value) {}
  NodeRef CopyNode() const override { return new FloatNode(Value); }
  std::string detail() const override;
  float Value;
};

struct Vector3Node final : TypedASTNode<ASTNodeType::Vector3Node> {
  explicit Vector3Node(vec3 value = vec3(0)) : Value(value) {}
  NodeRef CopyNode() const override { return new Vector3Node(Value); }
  std::string detail() const override;
  vec3 Value;
};

struct StringNode final : TypedASTNode<ASTNodeType::StringNode> {
  explicit StringNode(Name value = {}) : Val(std::move(value)) {}
  std::string detail() const override { return Val; }
  Name Val;
};

struct SymbolNode final : TypedASTNode<ASTNodeType::SymbolNode> {
  explicit SymbolNode(Name value = {}) : Val(std::move(value)) {}
  NodeRef CopyNode() const override { return new SymbolNode(Val); }
  std::string detail() const override { return Val; }
  Name Val;
};

struct KeywordNode final : TypedASTNode<ASTNodeType::KeywordNode> {
  explicit KeywordNode(Name value = {}) : Val(std::move(value)) {}
  std::string detail() const override { return Val; }
  Name Val;  // including the colon: ":Area"
};

struct ListNode final : TypedASTNode<ASTNodeType::ListNode> {
  ListNode() = default;
  explicit ListNode(std::vector<NodeRef> elements) : nodes(std::move(elements)) {}
  std::string detail() const override { return std::to_string(nodes.size()); }
  std::vector<NodeRef> nodes;
};

struct VectorNode final : TypedASTNode<ASTNodeType::VectorNode> {
  VectorNode() = default;
  explicit VectorNode(std::vector<NodeRef> elements) : nodes(std::move(elements)) {}
  std::string detail() const override { return std::to_string(nodes.size()); }
  std::vector<NodeRef> nodes;
};

// Keywords with equal text are the same key. Any other node only equals itself.
struct ASTMapKey {
  ASTMapKey(NodeRef key) : node(std::move(key)) {}
  friend bool operator==(const ASTMapKey& a, const ASTMapKey& b) {
    return a.node == b.node || (a.keyword() && a.keyword() == b.keyword());
  }
  const Name::Entry* keyword() const;
  NodeRef node;
};

}  // namespace Ostra::KvLisp

template <>
struct std::hash<Ostra::KvLisp::ASTMapKey> {
  size_t operator()(const Ostra::KvLisp::ASTMapKey& key) const;
};

namespace Ostra::KvLisp {

struct MapNode final : TypedASTNode<ASTNodeType::MapNode> {
  using Map = OrderedMap<ASTMapKey, NodeRef>;
  MapNode() = default;
  explicit MapNode(Map values) : Values(std::move(values)) {}
  std::string detail() const override { return std::to_string(Values.size()); }
  Map Values;
};

struct QuoteNode final : TypedASTNode<ASTNodeType::QuoteNode> {
  explicit QuoteNode(NodeRef node = {}) : Node(std::move(node)) {}
  NodeRef Node;
};

// The unevaluated arguments of a call. The function evaluates those that it needs. Copy them to keep them beyond the
// call.
using Args = std::span<const NodeRef>;

struct FunctionNode final : TypedASTNode<ASTNodeType::FunctionNode> {
  using Plain = NodeRef(Args args, Context& context, Unit* src_unit, Ability* src_ability);
  using ASTFunc = std::function<Plain>;
  enum class FuncType : uint8_t { Core, KvLisp };

  explicit FunctionNode(ASTFunc function) : mFunc(std::move(function)) {
    if (Plain* const* plain = mFunc.target<Plain*>()) plain_ = *plain;
  }
  // A function that is written in script. Without a parameter list, its arguments are called %, %2, %3 ...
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

  Plain* plain_ = nullptr;  // set if mFunc is a plain function, so that it can be called directly
};

// Holds any value of the client, e.g. a Ref to a unit, a shared effect or a text.
struct ObjectNode final : TypedASTNode<ASTNodeType::ObjectNode> {
  explicit ObjectNode(Value value = {}) : Val(std::move(value)) {}
  Value Val;
};

struct CommentNode final : TypedASTNode<ASTNodeType::CommentNode> {
  explicit CommentNode(std::string text = {}) : Text(std::move(text)) {}
  std::string detail() const override { return Text; }
  std::string Text;  // the whole comment, including the ";"
};

struct NewlineNode final : TypedASTNode<ASTNodeType::NewlineNode> {};

// Nothing creates the following kinds of nodes. They only have a name and a text form.
struct CharacterNode final : TypedASTNode<ASTNodeType::CharacterNode> {
  std::string detail() const override;
  char16_t Val = 0;
  std::string Text;
};

struct FnLiteralNode final : TypedASTNode<ASTNodeType::FnLiteralNode> {
  std::string detail() const override { return std::to_string(countSemantic(nodes)); }
  std::vector<NodeRef> nodes;
};

template <ASTNodeType Type>
struct ASTSingleChildNode final : TypedASTNode<Type> {
  NodeRef node;
};
using DerefNode = ASTSingleChildNode<ASTNodeType::DerefNode>;
using MetadataNode = ASTSingleChildNode<ASTNodeType::MetadataNode>;
using SyntaxQuoteNode = ASTSingleChildNode<ASTNodeType::SyntaxQuoteNode>;
using UnquoteNode = ASTSingleChildNode<ASTNodeType::UnquoteNode>;
using UnquoteSpliceNode = ASTSingleChildNode<ASTNodeType::UnquoteSpliceNode>;
using IgnoreFormNode = ASTSingleChildNode<ASTNodeType::IgnoreFormNode>;

template <ASTNodeType Type>
struct ASTTextNode final : TypedASTNode<Type> {
  std::string detail() const override { return Val; }
  std::string Val;
};
using RegexNode = ASTTextNode<ASTNodeType::RegexNode>;
using VarQuoteNode = ASTTextNode<ASTNodeType::VarQuoteNode>;
using TagNode = ASTTextNode<ASTNodeType::TagNode>;

struct SetNode final : TypedASTNode<ASTNodeType::SetNode> {};

// Returns the node as class N; null if it is of another class.
template <class N>
N* as(const NodeRef& node) {
  return node && node->NodeType == N::kType ? static_cast<N*>(node.get()) : nullptr;
}

// Writes at most 7 significant digits without an exponent. The decimal separator is a point in every locale.
std::string floatText(float value);

}  // namespace Ostra::KvLisp
