#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "script/Nodes.h"

namespace Ostra::KvLisp {

// The syntax tree of a script. Errors are logged with their position. After some errors, the rest of the script is
// ignored. Unsupported syntax and excessive nesting throw a LispError.
class ASTTree {
public:
  // The file name is only used for messages and positions.
  static ASTTree ParseString(const std::string& fileName, std::string_view scriptText);
  void Parse(const std::string& fileName, std::string_view scriptText);

  const NodeRef& root(size_t index) const;  // the expression at this index; throws if the script has fewer expressions

  std::string FileName;
  std::vector<NodeRef> Roots;  // in the order of the text, without comments
};

}  // namespace Ostra::KvLisp
