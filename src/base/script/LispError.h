#pragma once

#include <optional>

#include "script/Nodes.h"
#include "values/Error.h"

namespace Ostra::KvLisp {

// An error while parsing or evaluating a script. The message contains the position in the script, if it is known.
class LispError : public Error {
public:
  explicit LispError(std::string_view what, const ASTNode* node = nullptr);
  LispError(std::string_view what, const ASTPos& position);
};

// Throws "类型错误!!". Used when a node isn't of the kind that the caller reads.
[[noreturn]] void throwWrongType(const NodeRef& node);
[[noreturn]] void throwWrongClass(const NodeRef& node, ASTNodeType wanted, std::string_view where);
// Returns the node as class N. Throws if it is null or of another class. `where` begins the message.
template <class N>
N& need(const NodeRef& node, std::string_view where) {
  if (N* found = as<N>(node)) return *found;
  throwWrongClass(node, N::kType, where);
}

// Limits the recursion and the work of an evaluation. Scripts are downloaded, so endless recursion must fail before a
// stack overflow, and exponential work before the client appears to hang.
class EvaluationGuard {
public:
  // `parts` is the number of entries that are created for a list or a map.
  explicit EvaluationGuard(const ASTNode& form, size_t parts = 0)
      : form_(form), outer_(innermost_), depth_(outer_ ? outer_->depth_ + 1 : 1) {
    if (!outer_) formCount_ = 0;
    formCount_ += 1 + parts;
    if (depth_ > kMaxDepth || formCount_ > kMaxForms) [[unlikely]]
      throwEndless();
    innermost_ = this;
  }
  ~EvaluationGuard() { innermost_ = outer_; }
  EvaluationGuard(const EvaluationGuard&) = delete;

  // Returns the position that the evaluation has reached in the script; none if no position is known.
  static std::optional<ASTPos> position();

  static constexpr int kMaxDepth = 1000;
  // Maximum for one evaluation: the sum of all expressions, list entries and map entries.
  static constexpr size_t kMaxForms = 1'000'000;

private:
  [[noreturn]] void throwEndless() const;

  static inline constinit thread_local const EvaluationGuard* innermost_ = nullptr;
  static inline constinit thread_local size_t formCount_ = 0;

  const ASTNode& form_;
  const EvaluationGuard* outer_;
  int depth_;
};

}  // namespace Ostra::KvLisp
