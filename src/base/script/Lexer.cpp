#include "script/Lexer.h"

#include <utf8proc.h>

#include <array>

namespace Ostra::KvLisp {

namespace {

enum : uint8_t { kSymbol = 1, kNumber = 2 };

constexpr std::array<uint8_t, 128> kClasses = [] {
  std::array<uint8_t, 128> classes{};
  for (int c = 'a'; c <= 'z'; ++c) classes[c] = classes[c - 'a' + 'A'] = kSymbol;
  for (int c = '0'; c <= '9'; ++c) classes[c] = kSymbol | kNumber;
  for (const char c : std::string_view("!#$&*+-./:<=>?_")) classes[c] = kSymbol;
  classes['.'] |= kNumber;
  return classes;
}();

bool isAscii(char c) { return static_cast<uint8_t>(c) < 0x80; }
bool isOfClass(char c, uint8_t wanted) { return isAscii(c) && (kClasses[static_cast<uint8_t>(c)] & wanted); }

// The first character of a text and its length in bytes. Invalid UTF-8 counts as one character per byte.
struct DecodedCharacter {
  char32_t character;
  int bytes;
};
DecodedCharacter decode(const char* at, const char* end) {
  utf8proc_int32_t character = 0;
  const auto bytes = utf8proc_iterate(reinterpret_cast<const uint8_t*>(at), end - at, &character);
  return bytes > 0 ? DecodedCharacter{static_cast<char32_t>(character), static_cast<int>(bytes)}
                   : DecodedCharacter{0xFFFD, 1};
}

}  // namespace

lexer::lexer(SourcePositions& source, std::string_view scriptText)
    : source_(source),
      text_(scriptText.data()),
      end_(scriptText.data() + scriptText.size()),
      at_(text_),
      begin_(text_) {}

// True for letters, decimal digits and some punctuation.
bool lexer::isSymbolChar(char32_t character) {
  if (character < 0x80) return kClasses[character] & kSymbol;
  switch (utf8proc_category(static_cast<utf8proc_int32_t>(character))) {
    case UTF8PROC_CATEGORY_LU:
    case UTF8PROC_CATEGORY_LL:
    case UTF8PROC_CATEGORY_LT:
    case UTF8PROC_CATEGORY_LM:
    case UTF8PROC_CATEGORY_LO:
    case UTF8PROC_CATEGORY_ND: return true;
    default: return false;
  }
}

ASTToken lexer::nextToken() {
  beginToken();
  while (at_ < end_) {
    const char c = *at_;
    switch (c) {
      case '"': return lexString();
      case '#': return lexDispatch();
      case '%': advance(); return scanSymbol(TokenType::tokSymbol);
      case ':': return scanSymbol(TokenType::tokKeyWord);
      case '\\':
        // There are no character literals: \a is a symbol, and the backslash is part of its text.
        advance();
        continue;
      case ';': return scan(TokenType::tokComment, [](char each) { return each != '\n'; });
      case '(': return singleCharacter(TokenType::tokLeftParen);
      case ')': return singleCharacter(TokenType::tokRightParen);
      case '\'': return singleCharacter(TokenType::tokApostrophe);
      case '[': return singleCharacter(TokenType::tokLeftBracket);
      case ']': return singleCharacter(TokenType::tokRightBracket);
      case '{': return singleCharacter(TokenType::tokLeftBrace);
      case '}': return singleCharacter(TokenType::tokRightBrace);
      case '\n': return singleCharacter(TokenType::tokNewline);
      case '\t':
      case '\v':
      case '\f':
      case '\r':
      case ' ':
      case ',':
        ++at_;
        beginToken();
        continue;
      default: break;
    }
    const bool isNegative = c == '-' && at_ + 1 < end_ && at_[1] >= '0' && at_[1] <= '9';
    if ((c >= '0' && c <= '9') || isNegative) {
      ++at_;
      return scan(TokenType::tokNumber, [](char each) { return isOfClass(each, kNumber); });
    }
    const auto [character, bytes] = decode(at_, end_);
    if (isSymbolChar(character)) return scanSymbol(TokenType::tokSymbol);
    const std::string_view shown = character == 0xFFFD ? "\uFFFD" : std::string_view(at_, static_cast<size_t>(bytes));
    return errorf("unrecognized token starting with " + std::string(shown));
  }
  return emit(TokenType::tokEOF);
}

// A backslash before a quote prevents the end of the string. Both characters stay in the string.
ASTToken lexer::lexString() {
  bool isEscaped = false;
  for (++at_; at_ < end_;) {
    const char c = *at_;
    advance();
    if (c == '"' && !isEscaped) return emit(TokenType::tokString);
    isEscaped = c == '\\' && !isEscaped;
  }
  return errorf("reached EOF before string closing quote");
}

ASTToken lexer::lexDispatch() {
  ++at_;
  if (at_ == end_) return emit(TokenType::tokOctothorpe);
  const char* dispatch = at_ - 1;
  beginToken();
  switch (*at_) {
    case '(':
    case '{':
    case '"': break;  // the character starts the next token
    case '\'':
    case '_': ++at_; break;
    default: return emit(TokenType::tokOctothorpe);
  }
  return {TokenType::tokDispatch, beginOffset_, {dispatch, 2}};
}

ASTToken lexer::scanSymbol(TokenType type) {
  while (at_ < end_) {
    if (isOfClass(*at_, kSymbol))
      ++at_;
    else if (!isAscii(*at_) && isSymbolChar(decode(at_, end_).character))
      advance();
    else
      break;
  }
  return emit(type);
}

template <class Belongs>
ASTToken lexer::scan(TokenType type, Belongs belongs) {
  while (at_ < end_ && belongs(*at_)) advance();
  return emit(type);
}

ASTToken lexer::singleCharacter(TokenType type) {
  advance();
  return emit(type);
}

ASTToken lexer::emit(TokenType type) const { return {type, beginOffset_, {begin_, static_cast<size_t>(at_ - begin_)}}; }

ASTToken lexer::errorf(std::string message) {
  message_ = std::move(message);
  at_ = end_;
  return {TokenType::tokError, beginOffset_, message_};
}

void lexer::beginToken() {
  begin_ = at_;
  beginOffset_ = static_cast<int32_t>(at_ - text_) - continuationBytes_;
}

void lexer::advance() {
  if (isAscii(*at_)) {
    if (*at_++ == '\n') source_.addLine(static_cast<int32_t>(at_ - text_) - continuationBytes_);
    return;
  }
  const int bytes = decode(at_, end_).bytes;
  at_ += bytes;
  continuationBytes_ += bytes - 1;
}

}  // namespace Ostra::KvLisp
