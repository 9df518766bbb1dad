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
    tokBool,  // never created: booleans are symbols
    tokNil,   // never created: nil is a symbol
    tokNumber,
    tokLeftParen,
    tokRightParen,
    tokNewline,
    tokSymbol,
    tokKeyWord,
    tokOctothorpe,  // a "#" that doesn't start a known expression
    tokDispatch,    // a "#" with the following character
  };

  TokenType Typ = TokenType::tokEOF;
  // Position of the token's first character in the script. If this is a "#", that of the character after it.
  int32_t Offset = 0;
  std::string_view Val;  // the text of the token; for errors: the message
};

// Splits a script into tokens. After an error or the end, it only returns the end token.
class lexer {
public:
  // `scriptText` must exist as long as the tokens, because they refer to it.
  lexer(SourcePositions& source, std::string_view scriptText);

  ASTToken nextToken();  // also stores in `source` where the lines start that it has passed

  static bool isSymbolChar(char32_t character);

private:
  using TokenType = ASTToken::TokenType;

  ASTToken lexString();
  ASTToken lexDispatch();
  ASTToken scanSymbol(TokenType type);
  template <class Belongs>
  ASTToken scan(TokenType type, Belongs belongs);
  ASTToken singleCharacter(TokenType type);
  ASTToken emit(TokenType type) const;
  ASTToken errorf(std::string message);
  void beginToken();  // starts the next token at the current character
  void advance();     // moves to the next character

  SourcePositions& source_;
  const char* text_;
  const char* end_;
  const char* at_;
  const char* begin_;  // start of the current token
  int32_t beginOffset_ = 0;
  int32_t continuationBytes_ = 0;  // number of UTF-8 continuation bytes before at_, because offsets count characters
  std::string message_;
};

}  // namespace Ostra::KvLisp
