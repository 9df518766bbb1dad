#pragma once

#include <boost/container/static_vector.hpp>
#include <memory>

#include "script/Nodes.h"

namespace Ostra::KvLisp {

class Context;
using ContextRef = IntrusivePtr<Context>;
ContextRef makeContext(ContextRef parent = {});

// One scope: names bound to nodes, below the scope that encloses it and that it keeps alive. Calls make a scope each,
// so the first few names need no memory of their own, and names that only the outermost scope binds (all functions) are
// found without a search. makeContext makes them: they live as long as somebody holds them.
class Context {
public:
  Context(const Context&) = delete;

  // What the nearest scope that binds the name binds it to, which can be none.
  NodeRef Find(const Name& name) const;
  void Define(const Name& name, NodeRef node);  // in this scope only
  void Clear();
  ContextRef Copy() const;

  const ContextRef& Parent() const { return parent_; }
  // The same as Find, and in which scope.
  struct Found {
    ASTNode* node = nullptr;
    const Context* scope = nullptr;  // none when no scope binds the name
  };
  Found look(const Name& name) const;
  // Clears this scope and all below it, whoever holds them. What they hold can hold them in turn, so a battle that
  // ended would stay for good without this.
  void ClearAll();

  void hold() { ++holders_; }
  void release() {
    if (--holders_ == 0) delete this;
  }

  static void* operator new(size_t size) { return NodePool::take(size); }
  static void operator delete(void* scope, size_t size) { NodePool::give(scope, size); }

private:
  friend ContextRef makeContext(ContextRef parent);
  Context() = default;
  explicit Context(ContextRef parent);
  ~Context();

  using Binding = std::pair<Name, NodeRef>;
  using Near = boost::container::static_vector<Binding, 4>;
  using More = OrderedMap<Name, NodeRef>;

  const NodeRef* own(const Name& name) const;

  uint32_t holders_ = 0;
  ContextRef parent_;
  Context* outermost_ = this;
  Context* previous_ = nullptr;  // the outermost scope begins the list of all scopes below it
  Context* next_ = nullptr;
  Near near_;
  std::unique_ptr<More> more_;
};
static_assert(sizeof(Context) <= NodePool::kLargest);

inline ContextRef makeContext(ContextRef parent) { return parent ? new Context(std::move(parent)) : new Context; }

}  // namespace Ostra::KvLisp
