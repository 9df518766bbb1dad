#include "script/ScriptMap.h"

namespace Ostra::KvLisp {

ScriptMapKey::ScriptMapKey(const Value& value) : key_(std::make_shared<const Value>(value)) {
  if (value.is<std::string>()) key_ = Name(value.as<std::string>());
}

Value ScriptMapKey::value() const {
  const Name* text = std::get_if<Name>(&key_);
  return text ? Value(text->text()) : *std::get<1>(key_);
}

bool operator==(const ScriptMapKey& a, const ScriptMapKey& b) {
  const auto *valueA = std::get_if<1>(&a.key_), *valueB = std::get_if<1>(&b.key_);
  return valueA && valueB ? **valueA == **valueB : a.key_ == b.key_;
}

size_t ScriptMapKey::hash() const {
  if (const Name* text = std::get_if<Name>(&key_)) return text->entry().hash;
  const Value& value = *std::get<1>(key_);
  if (value.kind() == Value::Kind::Object) return std::hash<const void*>()(value.as<AnySharedPointer>().object.get());
  if (value.kind() == Value::Kind::Handle) return std::hash<uint64_t>()(value.as<Handle>().id());
  return std::hash<std::string>()(value.text()) + static_cast<size_t>(value.kind());
}

// The value keeps the node alive. Two values are equal if they hold the same node.
Value nodeValue(NodeRef node) {
  ASTNode* held = node.detach();
  return std::shared_ptr<ASTNode>(held, [](ASTNode* node) { node->release(); });
}

NodeRef asNode(const Value& value) { return value.as<std::shared_ptr<ASTNode>>().get(); }

}  // namespace Ostra::KvLisp
