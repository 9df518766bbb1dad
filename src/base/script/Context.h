#pragma once

#include <boost/container/static_vector.hpp>
#include <memory>

#include "script/Nodes.h"

namespace Ostra::KvLisp {

class Context;
using ContextRef = IntrusivePtr<Context>;
ContextRef makeContext(ContextRef parent = {});

// A scope that binds names to nodes. It keeps its parent scope alive. Each call creates a scope, so the first few names
// are stored without an allocation. Names that only the outermost scope binds, which are all functions, are found
// without a search. Create scopes with makeContext; they are reference-counted.
class Context {
public:
  Context(const Context&) = delete;

  // Returns the value from the nearest scope that binds the name. The value can be null.
  NodeRef Find(const Name& name) const;
  void Define(const Name& name, NodeRef node);  // in this scope only
  void Clear();
  ContextRef Copy() const;

  const ContextRef& Parent() const { return parent_; }
  // A value, and the scope that binds its name.
  struct Found {
    ASTNode* node = nullptr;
    const Context* scope = nullptr;  // null if no scope binds the name
  };
  Found look(const Name& name) const;
  // Clears this scope and all scopes below it, even if others refer to them. Scopes and values can refer to each other,
  // so without this call the memory of an ended battle would never be freed.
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
  Context* previous_ = nullptr;  // the outermost scope has a linked list of all scopes below it
  Context* next_ = nullptr;
  Near near_;
  std::unique_ptr<More> more_;
};
static_assert(sizeof(Context) <= NodePool::kLargest);

inline ContextRef makeContext(ContextRef parent) { return parent ? new Context(std::move(parent)) : new Context; }

}  // namespace Ostra::KvLisp
