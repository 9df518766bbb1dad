#pragma once

#include <string>
#include <string_view>

#include "script/Nodes.h"

namespace Ostra::KvLisp {

struct ASTToken {
  enum class TokenType : uint8_t {
    tokEOF,
    tokComment,
    tokError,
    tokString,
    tokApostrophe,
    tokLeftBrace,
    tokRightBrace,
    tokLeftBracket,
    tokRightBracket,
    tokNumber,
    tokLeftParen,
    tokRightParen,
    tokNewline,
    tokSymbol,
    tokKeyWord,
    tokOctothorpe,  // a "#" that begins nothing known
    tokDispatch,    // a "#" with the character after it
  };

  TokenType Typ = TokenType::tokEOF;
  int32_t Offset = 0;    // of its first character
  std::string_view Val;  // as it stands in the text; for an error its message
};

// Cuts a script text into tokens, one at a time. After an error or the end there is only the end.
class lexer {
public:
  // The source learns where lines begin.
  lexer(Source& source, std::string_view scriptText);

  ASTToken nextToken();

  static bool isSymbolChar(char32_t character);

private:
  using TokenType = ASTToken::TokenType;

  ASTToken lexString();
  ASTToken lexDispatch();
  ASTToken scanSymbol(TokenType type);
  template <class Belongs>
  ASTToken scan(TokenType type, Belongs belongs);
  ASTToken single(TokenType type);
  ASTToken emit(TokenType type) const;
  ASTToken errorf(std::string message);
  void skip();  // what was read so far is no part of a token
  void pass();  // one character

  Source& source_;
  const char* text_;
  const char* end_;
  const char* at_;
  const char* begin_;  // of the token
  int32_t beginOffset_ = 0;
  int32_t wide_ = 0;  // bytes up to at_ that are no character of their own
  std::string message_;
};

}  // namespace Ostra::KvLisp
