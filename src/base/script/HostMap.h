#pragma once

#include <memory>
#include <variant>

#include "script/Nodes.h"
#include "values/OrderedMap.h"
#include "values/Value.h"

namespace Ostra::KvLisp {

// A value as a key: the integer 1 is another one than the float 1.0, and ":Camp" is the keyword. Nearly all are texts
// of the script, which are not copied.
class HostKey {
public:
  explicit HostKey(Name text) : key_(std::move(text)) {}
  explicit HostKey(std::string_view text) : key_(Name(text)) {}
  explicit HostKey(const char* text) : key_(Name(text)) {}
  explicit HostKey(const Value& value);

  Value value() const;
  size_t hash() const;

  friend bool operator==(const HostKey& a, const HostKey& b);
  friend bool operator==(const HostKey& a, std::string_view b) {
    const Name* text = std::get_if<Name>(&a.key_);
    return text && text->text() == b;
  }

private:
  std::variant<Name, std::shared_ptr<const Value>> key_;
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
  size_t operator()(const Ostra::KvLisp::HostKey& key) const { return key.hash(); }
};
