#include "script/ASTTree.h"

#include <charconv>

#include "script/Lexer.h"
#include "script/LispError.h"
#include "world/Log.h"

namespace Ostra::KvLisp {

namespace {

using TokenType = ASTToken::TokenType;

bool isCommentOrNewline(TokenType type) { return type == TokenType::tokNewline || type == TokenType::tokComment; }

class Parser {
public:
  Parser(const std::string& fileName, std::string_view text)
      : source_(new SourcePositions(fileName)), lexer_(*source_, text) {}

  // Parses one node. Returns null at the end of the text, and if there is no valid node.
  NodeRef parse();
  void skipCommentsAndNewlines() {
    while (isCommentOrNewline(next().Typ)) {
    }
    backup();
  }

private:
  const ASTToken& next();
  void backup() { isBackedUp_ = true; }  // makes the next call of next() return the current token again

  // Parses expressions up to the closing token. Returns false if the text ends first.
  bool parseForms(TokenType closing, std::vector<NodeRef>& nodes);
  NodeRef parseList();
  NodeRef parseVector();
  NodeRef parseMap();
  NodeRef parseNumber();
  NodeRef parseSymbol();
  NodeRef parseDispatch();
  NodeRef parseFnLiteral();

  NodeRef withPosition(NodeRef node, int32_t offset) {
    node->setPosition(*source_, offset);
    return node;
  }
  NodeRef withPosition(NodeRef node) { return withPosition(std::move(node), token_.Offset); }
  NodeRef unexpected();
  void errorf(std::string_view message);
  [[noreturn]] void throwUnknownForm();

  // Limits nesting, because both parsing and evaluation are recursive.
  static constexpr int kDeepest = 500;
  struct NestingGuard {
    explicit NestingGuard(Parser& parser);
    ~NestingGuard() { --parser.depth_; }
    Parser& parser;
  };

  IntrusivePtr<SourcePositions> source_;
  lexer lexer_;
  ASTToken token_;
  bool isBackedUp_ = false;
  bool isAtEnd_ = false;
  bool isInLambda_ = false;
  int depth_ = 0;
  std::vector<NodeRef> unfinishedNodes_;  // the nodes of all lists that aren't complete yet
};

NodeRef Parser::parse() {
  switch (next().Typ) {
    case TokenType::tokSymbol: return parseSymbol();
    case TokenType::tokLeftParen: return parseList();
    case TokenType::tokNumber: return parseNumber();
    case TokenType::tokKeyWord: return withPosition(makeNode<KeywordNode>(token_.Val));
    case TokenType::tokString: return withPosition(makeNode<StringNode>(token_.Val.substr(1, token_.Val.size() - 2)));
    case TokenType::tokLeftBracket: return parseVector();
    case TokenType::tokLeftBrace: return parseMap();
    case TokenType::tokApostrophe: {
      const NestingGuard nesting(*this);
      return makeNode<QuoteNode>(parse());
    }
    case TokenType::tokDispatch: return parseDispatch();
    case TokenType::tokComment: return withPosition(makeNode<CommentNode>(std::string(token_.Val)));
    case TokenType::tokNewline: return withPosition(makeNode<NewlineNode>());
    case TokenType::tokOctothorpe: throwUnknownForm();
    case TokenType::tokEOF: return {};
    case TokenType::tokError: isAtEnd_ = true; return unexpected();
    case TokenType::tokRightParen:
    case TokenType::tokRightBracket:
    case TokenType::tokRightBrace: return unexpected();
    case TokenType::tokBool:
    case TokenType::tokNil: break;  // the lexer never creates these
  }
  return {};
}

const ASTToken& Parser::next() {
  if (std::exchange(isBackedUp_, false)) return token_;
  token_ = lexer_.nextToken();
  if (token_.Typ == TokenType::tokError) Log::error("{}", token_.Val);
  return token_;
}

bool Parser::parseForms(TokenType closing, std::vector<NodeRef>& nodes) {
  const NestingGuard nesting(*this);
  const size_t first = unfinishedNodes_.size();
  while (next().Typ != closing) {
    if (isCommentOrNewline(token_.Typ)) continue;
    if (token_.Typ == TokenType::tokEOF) {
      // Several nested lists can be unfinished at the end of the text. Only one error is reported for all of them.
      if (!std::exchange(isAtEnd_, true)) unexpected();
      return false;
    }
    backup();
    if (NodeRef node = parse()) unfinishedNodes_.push_back(std::move(node));
  }
  const auto begin = unfinishedNodes_.begin() + static_cast<std::ptrdiff_t>(first);
  nodes.assign(std::move_iterator(begin), std::move_iterator(unfinishedNodes_.end()));
  unfinishedNodes_.erase(begin, unfinishedNodes_.end());
  return true;
}

NodeRef Parser::parseList() {
  const int32_t start = token_.Offset;
  auto list = makeNode<ListNode>();
  return parseForms(TokenType::tokRightParen, list->nodes) ? withPosition(std::move(list), start) : NodeRef();
}

NodeRef Parser::parseVector() {
  auto vector = makeNode<VectorNode>();
  return parseForms(TokenType::tokRightBracket, vector->nodes) ? withPosition(std::move(vector)) : NodeRef();
}

NodeRef Parser::parseMap() {
  const NestingGuard nesting(*this);
  auto map = makeNode<MapNode>();
  withPosition(map);
  while (true) {
    skipCommentsAndNewlines();
    if (next().Typ == TokenType::tokRightBrace) return map;
    backup();
    const NodeRef key = parse();
    skipCommentsAndNewlines();
    const NodeRef value = parse();
    if (token_.Typ == TokenType::tokEOF) {
      if (!std::exchange(isAtEnd_, true)) unexpected();
      return {};
    }
    // If the last key has no value, that was already reported. The map still ends here.
    if (!value && token_.Typ == TokenType::tokRightBrace) return map;
    if (key && value && !map->Values.insert(key, value)) {
      Log::error("技能配置重复的key： {}   valNode:{}", as<KeywordNode>(key)->Val.text(), className(value->NodeType));
      Log::info("The key is at {}", source_->position(token_.Offset).text());
    }
  }
}

NodeRef Parser::parseNumber() {
  const char* begin = token_.Val.data();
  const char* end = begin + token_.Val.size();
  int32_t whole = 0;
  if (std::from_chars(begin, end, whole) == std::from_chars_result{end, {}})
    return withPosition(makeNode<IntNode>(whole));
  float number = 0;
  if (std::from_chars(begin, end, number, std::chars_format::fixed) == std::from_chars_result{end, {}})
    return withPosition(makeNode<FloatNode>(number));
  errorf(fmt::format("not a number {}", token_.Val));
  return {};
}

NodeRef Parser::parseSymbol() {
  if (token_.Val == "nil") return withPosition(makeNode<NilNode>());
  if (token_.Val == "true" || token_.Val == "false") return withPosition(makeNode<BoolNode>(token_.Val == "true"));
  return withPosition(makeNode<SymbolNode>(token_.Val));
}

NodeRef Parser::parseDispatch() {
  if (token_.Val == "#(") return parseFnLiteral();
  throwUnknownForm();
}

NodeRef Parser::parseFnLiteral() {
  if (isInLambda_) errorf("cannot nest fn literals");
  next();  // skips the "("
  isInLambda_ = true;
  const int32_t start = token_.Offset;
  auto body = makeNode<ListNode>();
  const bool isWhole = parseForms(TokenType::tokRightParen, body->nodes);
  isInLambda_ = false;
  if (!isWhole) return {};
  withPosition(body, start);
  return makeNode<FunctionNode>(std::move(body), nullptr);
}

NodeRef Parser::unexpected() {
  errorf(fmt::format("unexpected token {}", token_.Val));
  return {};
}

void Parser::errorf(std::string_view message) {
  Log::error("parseError{}{}", message, source_->position(token_.Offset).text());
}

void Parser::throwUnknownForm() {
  throw LispError(
      fmt::format("Reading a script: the form {} is not implemented", token_.Val.empty() ? "#" : token_.Val),
      source_->position(token_.Offset));
}

Parser::NestingGuard::NestingGuard(Parser& parser) : parser(parser) {
  if (parser.depth_ >= kDeepest)
    throw LispError(fmt::format("Reading a script: more than {} nested forms", kDeepest),
        parser.source_->position(parser.token_.Offset));
  ++parser.depth_;
}

}  // namespace

ASTTree ASTTree::ParseString(const std::string& fileName, std::string_view scriptText) {
  ASTTree tree;
  tree.Parse(fileName, scriptText);
  return tree;
}

void ASTTree::Parse(const std::string& fileName, std::string_view scriptText) {
  if (scriptText.size() > INT32_MAX) throw Error("Reading the script {}: it is too long", fileName);
  FileName = fileName;
  if (constexpr std::string_view kByteOrderMark = "\uFEFF"; scriptText.starts_with(kByteOrderMark))
    scriptText.remove_prefix(kByteOrderMark.size());
  Parser parser(fileName, scriptText);
  while (true) {
    parser.skipCommentsAndNewlines();
    NodeRef root = parser.parse();
    if (!root) return;
    Roots.push_back(std::move(root));
  }
}

const NodeRef& ASTTree::root(size_t index) const {
  if (index < Roots.size()) return Roots[index];
  throw Error("The script {} has only {} expressions, but expression {} is needed", FileName, Roots.size(), index + 1);
}

}  // namespace Ostra::KvLisp
