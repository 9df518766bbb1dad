#include "script/HostMap.h"

namespace Ostra::KvLisp {

// The value holds the node like any other holder; two values are equal when they hold the same one.
Value nodeValue(NodeRef node) {
  ASTNode* held = node.detach();
  return std::shared_ptr<ASTNode>(held, [](ASTNode* node) { node->release(); });
}

NodeRef asNode(const Value& value) { return value.as<std::shared_ptr<ASTNode>>().get(); }

}  // namespace Ostra::KvLisp

size_t std::hash<Ostra::KvLisp::HostKey>::operator()(const Ostra::KvLisp::HostKey& key) const {
  using Ostra::SharedObject, Ostra::Value;
  const Value& value = key.value;
  if (value.is<std::string>()) return std::hash<std::string>()(value.as<std::string>());
  if (value.kind() == Value::Kind::Object) return std::hash<const void*>()(value.as<SharedObject>().object.get());
  if (value.kind() == Value::Kind::Handle) return std::hash<uint64_t>()(value.as<Ostra::Handle>().id());
  return std::hash<std::string>()(value.text()) + static_cast<size_t>(value.kind());
}
