#include "script/LispError.h"

namespace Ostra::KvLisp {

namespace {

std::string withPosition(std::string_view what, const std::optional<ASTPos>& position) {
  return position ? fmt::format("{} {}", what, position->text()) : std::string(what);
}

std::optional<ASTPos> positionOf(const ASTNode* node) {
  const auto own = node ? node->Position() : std::nullopt;
  return own ? own : EvaluationGuard::position();
}

}  // namespace

LispError::LispError(std::string_view what, const ASTNode* node) : Error(withPosition(what, positionOf(node))) {}

LispError::LispError(std::string_view what, const ASTPos& position) : Error(withPosition(what, position)) {}

void throwWrongType(const NodeRef& node) { throw LispError("类型错误!!", node.get()); }

void throwWrongClass(const NodeRef& node, ASTNodeType wanted, std::string_view where) {
  throw LispError(fmt::format("{}: needs a {}, not a {}", where, className(wanted),
                      node ? className(node->NodeType) : std::string_view("none")),
      node.get());
}

std::optional<ASTPos> EvaluationGuard::position() {
  for (const EvaluationGuard* form = innermost_; form; form = form->outer_)
    if (auto position = form->form_.Position()) return position;
  return {};
}

void EvaluationGuard::throwEndless() const {
  const std::string what = depth_ > kMaxDepth ? fmt::format("more than {} nested forms", kMaxDepth)
                                              : fmt::format("more than {} forms", kMaxForms);
  throw LispError("Evaluating a script: it needs " + what, &form_);
}

}  // namespace Ostra::KvLisp
