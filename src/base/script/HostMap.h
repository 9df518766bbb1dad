#pragma once

#include <memory>

#include "script/Nodes.h"
#include "values/OrderedMap.h"
#include "values/Value.h"

namespace Ostra::KvLisp {

// A value as a key: the integer 1 is another one than the float 1.0, and ":Camp" is the keyword.
struct HostKey {
  HostKey(Value key) : value(std::move(key)) {}
  explicit HostKey(std::string_view key) : value(key) {}
  explicit HostKey(const char* key) : value(key) {}
  friend bool operator==(const HostKey& a, const HostKey& b) { return a.value == b.value; }
  friend bool operator==(const HostKey& a, std::string_view b) {
    return a.value.is<std::string>() && a.value.as<std::string>() == b;
  }
  Value value;
};

// A script map as code of the host reads it. Travels in a Value as std::shared_ptr<HostMap>.
using HostMap = OrderedMap<HostKey, Value>;

// A script list, which is something else than a vector.
struct HostList {
  ValueList elements;
};

// Nodes in values: what EvalNode gives for quotes and functions.
Value nodeValue(NodeRef node);
NodeRef asNode(const Value& value);  // throws when the value holds something else

}  // namespace Ostra::KvLisp

template <>
struct std::hash<Ostra::KvLisp::HostKey> {
  size_t operator()(const Ostra::KvLisp::HostKey& key) const;
};
