#include "script/Nodes.h"

#include <utf8proc.h>

#include <algorithm>
#include <charconv>

namespace Ostra::KvLisp {

namespace {

// The class names and debug texts of all kinds of nodes, in the order of ASTNodeType.
constexpr struct {
  std::string_view name, text;
} kNodeTypes[] = {
    {"CharacterNode", "char({})"},
    {"CommentNode", "comment({})"},
    {"DerefNode", "deref"},
    {"KeywordNode", "keyword({})"},
    {"ListNode", "list(length={})"},
    {"MapNode", "map(length={})"},
    {"MetadataNode", "metadata"},
    {"NewlineNode", "newline"},
    {"NilNode", "nil"},
    {"SymbolNode", "sym({})"},
    {"QuoteNode", "quote"},
    {"StringNode", "string({})"},
    {"SyntaxQuoteNode", "syntax quote"},
    {"UnquoteNode", "unquote"},
    {"UnquoteSpliceNode", "unquote splice"},
    {"VectorNode", "vector(length={})"},
    {"FnLiteralNode", "lambda(length={})"},
    {"IgnoreFormNode", "ignore"},
    {"RegexNode", "regex({})"},
    {"SetNode", "set()"},
    {"VarQuoteNode", "varquote({})"},
    {"TagNode", "tag({})"},
    {"FunctionNode", ""},
    {"ObjectNode", ""},
    {"BoolNode", "{}"},
    {"IntNode", "int({})"},
    {"FloatNode", "float({})"},
    {"Vector3Node", "Vector3({})"},
};

}  // namespace

std::string ASTPos::text() const { return fmt::format("File:{} Line:{} :Col{} :Offset{}", Name, Line, Col, Offset); }

ASTPos SourcePositions::position(int32_t offset) const {
  const auto next = std::upper_bound(lines_.begin(), lines_.end(), offset);
  return {name_, static_cast<int32_t>(next - lines_.begin()), offset - *std::prev(next) + 1, offset};
}

std::optional<ASTPos> ASTNode::Position() const {
  return source_ ? std::optional(source_->position(offset_)) : std::nullopt;
}

void ASTNode::setPosition(SourcePositions& source, int32_t offset) {
  source.addReference();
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

// A node that is released during the destruction of another one is queued. So destroying a value with a million levels,
// which a short script can build, doesn't overflow the stack.
void ASTNode::destroyNode() {
  static constinit thread_local ASTNode* waiting = nullptr;
  static constinit thread_local bool ending = false;

  if (source_) source_->release();
  // Numbers are by far the most frequent nodes and have no children.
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

std::string_view className(ASTNodeType type) { return kNodeTypes[static_cast<size_t>(type)].name; }

std::string ASTNode::String() const {
  return fmt::format(fmt::runtime(kNodeTypes[static_cast<size_t>(NodeType)].text), detail());
}

const Name::Entry* ASTMapKey::keyword() const {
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

std::string FloatNode::detail() const { return floatText(Value); }
std::string Vector3Node::detail() const { return fmt::format("({:.1f}, {:.1f}, {:.1f})", Value.x, Value.y, Value.z); }

std::string CharacterNode::detail() const {
  uint8_t bytes[4];
  const auto count = utf8proc_encode_char(Val, bytes);
  return {bytes, bytes + count};
}

}  // namespace Ostra::KvLisp

size_t std::hash<Ostra::KvLisp::ASTMapKey>::operator()(const Ostra::KvLisp::ASTMapKey& key) const {
  const auto* keyword = key.keyword();
  return keyword ? keyword->hash : std::hash<const void*>()(key.node.get());
}
