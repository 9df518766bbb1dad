#pragma once

#include <optional>

#include "script/Nodes.h"
#include "values/Error.h"

namespace Ostra::KvLisp {

// Script text that can't be read or evaluated any further. Travels to whoever asked for it, and says where it happened
// as far as known: at the node, else at the innermost form that is being evaluated.
class ScriptFailure : public Error {
public:
  explicit ScriptFailure(std::string_view what, const ASTNode* node = nullptr);
  ScriptFailure(std::string_view what, const ASTPos& position);
};

// "类型错误!!", the failure of each read of a node as a kind that it isn't.
[[noreturn]] void throwWrongType(const NodeRef& node);
// The node as one of class N, for functions that can't work with any other.
[[noreturn]] void throwWrongClass(const NodeRef& node, ASTNodeType wanted, std::string_view where);
template <class N>
N& need(const NodeRef& node, std::string_view where) {
  if (N* found = as<N>(node)) return *found;
  throwWrongClass(node, N::kType, where);
}

// A form whose evaluation has begun and not ended. Scripts are downloaded: one that calls itself without end must fail
// before the stack is used up, and one that multiplies its work must fail before the client seems dead.
class EvaluationGuard {
public:
  // `parts` are what it is made of, where each costs memory again.
  explicit EvaluationGuard(const ASTNode& form, size_t parts = 0)
      : form_(form), outer_(innermost_), depth_(outer_ ? outer_->depth_ + 1 : 1) {
    if (!outer_) begun_ = 0;
    begun_ += 1 + parts;
    if (depth_ > kDeepest || begun_ > kMost) [[unlikely]]
      throwEndless();
    innermost_ = this;
  }
  ~EvaluationGuard() { innermost_ = outer_; }
  EvaluationGuard(const EvaluationGuard&) = delete;

  // Of the innermost form that the reader made.
  static std::optional<ASTPos> position();

  static constexpr int kDeepest = 1000;
  static constexpr size_t kMost = 1'000'000;  // within one evaluation that the host asked for

private:
  [[noreturn]] void throwEndless() const;

  static inline constinit thread_local const EvaluationGuard* innermost_ = nullptr;
  static inline constinit thread_local size_t begun_ = 0;

  const ASTNode& form_;
  const EvaluationGuard* outer_;
  int depth_;
};

}  // namespace Ostra::KvLisp
