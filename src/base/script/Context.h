#pragma once

#include <boost/container/static_vector.hpp>
#include <memory>

#include "script/Nodes.h"

namespace Ostra::KvLisp {

class Context;
using ContextRef = IntrusivePtr<Context>;
ContextRef makeContext(ContextRef parent = {});

// A scope that binds names to nodes. It keeps its parent scope alive. Create scopes with makeContext; they are
// reference-counted. Each call of a function creates a scope, so scopes must be fast: the first few names need no
// allocation, and names that only the outermost scope binds, such as those of functions, are found without a search.
class Context {
public:
  Context(const Context&) = delete;

  // Returns the value from the nearest scope that binds the name; null if there is none. The value can be null, too.
  NodeRef Find(const Name& name) const;
  void Define(const Name& name, NodeRef node);  // binds the name in this scope only
  void Clear();
  ContextRef Copy() const;

  const ContextRef& Parent() const { return parent_; }
  // A value, and the scope that binds its name.
  struct ValueWithScope {
    ASTNode* node = nullptr;
    const Context* scope = nullptr;  // null if no scope binds the name
  };
  ValueWithScope findWithScope(const Name& name) const;
  // Call this on the outermost scope. It clears that scope and all scopes below it, even if something still refers to
  // them. Scopes and values can refer to each other, so without this call the memory of an ended battle would never be
  // freed. On an inner scope it only does the same as Clear().
  void ClearAll();

  void addReference() { ++references_; }
  void release() {
    if (--references_ == 0) delete this;
  }

  static void* operator new(size_t size) { return ScriptNodePool::allocate(size); }
  static void operator delete(void* scope, size_t size) { ScriptNodePool::deallocate(scope, size); }

private:
  friend ContextRef makeContext(ContextRef parent);
  Context() = default;
  explicit Context(ContextRef parent);
  ~Context();

  using Binding = std::pair<Name, NodeRef>;
  using FirstBindings = boost::container::static_vector<Binding, 4>;
  using OtherBindings = OrderedMap<Name, NodeRef>;

  const NodeRef* findHere(const Name& name) const;

  uint32_t references_ = 0;
  ContextRef parent_;
  Context* outermost_ = this;
  Context* previous_ = nullptr;  // the outermost scope has a linked list of all scopes below it
  Context* next_ = nullptr;
  FirstBindings firstBindings_;
  std::unique_ptr<OtherBindings> otherBindings_;
};
static_assert(sizeof(Context) <= ScriptNodePool::kLargest);

inline ContextRef makeContext(ContextRef parent) { return parent ? new Context(std::move(parent)) : new Context; }

}  // namespace Ostra::KvLisp
