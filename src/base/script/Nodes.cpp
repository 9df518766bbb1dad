#include "script/Nodes.h"

#include <utf8proc.h>

#include <algorithm>
#include <charconv>

namespace Ostra::KvLisp {

std::string ASTPos::text() const {
  return fmt::format("File:{} Line:{} :Col{} :Offset{}", Name, Line, Col, Offset);
}

ASTPos Source::position(int32_t offset) const {
  const auto next = std::upper_bound(lines_.begin(), lines_.end(), offset);
  return {name_, static_cast<int32_t>(next - lines_.begin()), offset - *std::prev(next) + 1, offset};
}

std::optional<ASTPos> ASTNode::Position() const {
  return source_ ? std::optional(source_->position(offset_)) : std::nullopt;
}

void ASTNode::setPosition(Source& source, int32_t offset) {
  source.hold();
  if (source_) source_->release();
  source_ = &source;
  offset_ = offset;
}

bool ASTNode::isSemantic(const ASTNode* node) {
  return node && node->NodeType != ASTNodeType::CommentNode && node->NodeType != ASTNodeType::NewlineNode;
}

int ASTNode::countSemantic(std::span<const NodeRef> nodes) {
  return static_cast<int>(
      std::count_if(nodes.begin(), nodes.end(), [](const NodeRef& node) { return isSemantic(node.get()); }));
}

// A node that dies while another does waits until that one is gone: a value nested a million deep, which a few lines of
// script can build, then needs no stack.
void ASTNode::end() {
  static constinit thread_local ASTNode* waiting = nullptr;
  static constinit thread_local bool ending = false;

  if (source_) source_->release();
  // Numbers are by far the most, and hold nothing.
  if (NodeType == ASTNodeType::FloatNode) return delete static_cast<FloatNode*>(this);
  if (NodeType == ASTNodeType::IntNode) return delete static_cast<IntNode*>(this);
  nextEnding_ = std::exchange(waiting, this);
  if (ending) return;
  ending = true;
  while (waiting) {
    ASTNode* node = waiting;
    waiting = node->nextEnding_;
    delete node;
  }
  ending = false;
}

std::string_view className(ASTNodeType type) {
  static constexpr std::string_view kNames[] = {"CharacterNode", "CommentNode", "DerefNode", "KeywordNode", "ListNode",
      "MapNode", "MetadataNode", "NewlineNode", "NilNode", "SymbolNode", "QuoteNode", "StringNode", "SyntaxQuoteNode",
      "UnquoteNode", "UnquoteSpliceNode", "VectorNode", "FnLiteralNode", "IgnoreFormNode", "RegexNode", "SetNode",
      "VarQuoteNode", "TagNode", "FunctionNode", "ObjectNode", "BoolNode", "IntNode", "FloatNode", "Vector3Node"};
  return kNames[static_cast<size_t>(type)];
}

const Name::Entry* MapKey::keyword() const {
  const auto* keyword = as<KeywordNode>(node);
  return keyword ? &keyword->Val.entry() : nullptr;
}

std::string floatText(float value) {
  char buffer[32];
  const auto end = std::to_chars(buffer, std::end(buffer), value, std::chars_format::general, 7).ptr;
  double rounded = value;
  std::from_chars(buffer, end, rounded);
  return numberText(rounded);
}

std::string NilNode::String() const { return "nil"; }
std::string BoolNode::String() const { return Val ? "true" : "false"; }
std::string IntNode::String() const { return fmt::format("int({})", Value); }
std::string FloatNode::String() const { return fmt::format("float({})", floatText(Value)); }
std::string Vector3Node::String() const {
  return fmt::format("Vector3(({:.1f}, {:.1f}, {:.1f}))", Value.x, Value.y, Value.z);
}
std::string StringNode::String() const { return fmt::format("string({})", Val.text()); }
std::string SymbolNode::String() const { return fmt::format("sym({})", Val.text()); }
std::string KeywordNode::String() const { return fmt::format("keyword({})", Val.text()); }
std::string ListNode::String() const { return fmt::format("list(length={})", nodes.size()); }
std::string VectorNode::String() const { return fmt::format("vector(length={})", nodes.size()); }
std::string MapNode::String() const { return fmt::format("map(length={})", Values.size()); }
std::string QuoteNode::String() const { return "quote"; }
std::string CommentNode::String() const { return fmt::format("comment({})", Text); }
std::string NewlineNode::String() const { return "newline"; }

std::string CharacterNode::String() const { return fmt::format("char({})", text()); }
std::string CharacterNode::text() const {
  uint8_t bytes[4];
  const auto count = utf8proc_encode_char(Val, bytes);
  return {bytes, bytes + count};
}
std::string DerefNode::String() const { return "deref"; }
std::string MetadataNode::String() const { return "metadata"; }
std::string SyntaxQuoteNode::String() const { return "syntax quote"; }
std::string UnquoteNode::String() const { return "unquote"; }
std::string UnquoteSpliceNode::String() const { return "unquote splice"; }
std::string FnLiteralNode::String() const { return fmt::format("lambda(length={})", countSemantic(nodes)); }
std::string IgnoreFormNode::String() const { return "ignore"; }
std::string RegexNode::String() const { return fmt::format("regex({})", Val); }
std::string SetNode::String() const { return "set()"; }
std::string VarQuoteNode::String() const { return fmt::format("varquote({})", Val); }
std::string TagNode::String() const { return fmt::format("tag({})", Val); }

}  // namespace Ostra::KvLisp

size_t std::hash<Ostra::KvLisp::MapKey>::operator()(const Ostra::KvLisp::MapKey& key) const {
  const auto* keyword = key.keyword();
  return keyword ? keyword->hash : std::hash<const void*>()(key.node.get());
}
