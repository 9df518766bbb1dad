#include "script/Context.h"

namespace Ostra::KvLisp {

Context::Context(ContextRef parent) : parent_(std::move(parent)) {
  outermost_ = parent_->outermost_;
  previous_ = outermost_;
  next_ = outermost_->next_;
  if (next_) next_->previous_ = this;
  outermost_->next_ = this;
}

Context::~Context() {
  Clear();
  if (previous_) previous_->next_ = next_;
  if (next_) next_->previous_ = previous_;
}

const NodeRef* Context::findHere(const Name& name) const {
  for (const Binding& binding : firstBindings_)
    if (binding.first == name) return &binding.second;
  return otherBindings_ ? otherBindings_->find(name) : nullptr;
}

Context::ValueWithScope Context::findWithScope(const Name& name) const {
  const Name::Entry& entry = name.entry();
  const Context* scope = outermost_;
  if (entry.innerScopes)
    for (scope = this; scope->parent_; scope = scope->parent_.get())
      if (const NodeRef* found = scope->findHere(name)) return {found->get(), scope};
  if (entry.outermost == scope) return {entry.value, scope};
  if (const NodeRef* found = scope->findHere(name)) return {found->get(), scope};
  return {};
}

NodeRef Context::Find(const Name& name) const { return findWithScope(name).node; }

void Context::Define(const Name& name, NodeRef node) {
  Name::Entry& entry = name.entry();
  if (!parent_) {
    if (!entry.outermost) entry.outermost = this;
    if (entry.outermost == this) entry.value = node.get();
  }
  if (const NodeRef* found = findHere(name)) {
    // The old value is released at the end, because its destruction may use this scope.
    const NodeRef old = std::exchange(const_cast<NodeRef&>(*found), std::move(node));
    return;
  }
  if (parent_) ++entry.innerScopes;
  if (firstBindings_.size() < firstBindings_.capacity()) {
    firstBindings_.emplace_back(name, std::move(node));
    return;
  }
  if (!otherBindings_) otherBindings_ = std::make_unique<OtherBindings>();
  (*otherBindings_)[name] = std::move(node);
}

void Context::Clear() {
  const FirstBindings near = std::move(firstBindings_);
  firstBindings_.clear();
  const std::unique_ptr<OtherBindings> more = std::move(otherBindings_);
  const auto forget = [this](const Name& name) {
    Name::Entry& entry = name.entry();
    if (parent_)
      --entry.innerScopes;
    else if (entry.outermost == this)
      entry.outermost = nullptr, entry.value = nullptr;
  };
  for (const auto& [name, node] : near) forget(name);
  if (more)
    for (const auto& [name, node] : *more) forget(name);
}

ContextRef Context::Copy() const {
  ContextRef copy = makeContext(parent_);
  for (const auto& [name, node] : firstBindings_) copy->Define(name, node);
  if (otherBindings_)
    for (const auto& [name, node] : *otherBindings_) copy->Define(name, node);
  return copy;
}

void Context::ClearAll() {
  std::vector<ContextRef> below;
  for (Context* scope = parent_ ? nullptr : next_; scope; scope = scope->next_) below.emplace_back(scope);
  for (const ContextRef& scope : below) scope->Clear();
  Clear();
}

}  // namespace Ostra::KvLisp
