#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "script/Nodes.h"

namespace Ostra::KvLisp {

// The forms of one script text. Faults are logged with their place and reading goes on where it can; a form that the
// language doesn't have, or nesting without end, is a ScriptFailure.
class ASTTree {
public:
  // The file name serves messages and positions only.
  static ASTTree ParseString(const std::string& fileName, std::string_view scriptText);
  void Parse(const std::string& fileName, std::string_view scriptText);

  const NodeRef& root(size_t index) const;  // throws when the text has fewer forms

  std::string FileName;
  std::vector<NodeRef> Roots;  // in the order of the text, without comments
};

}  // namespace Ostra::KvLisp
