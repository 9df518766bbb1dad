#pragma once

#include <memory>
#include <variant>

#include "script/Nodes.h"
#include "values/OrderedMap.h"
#include "values/Value.h"

namespace Ostra::KvLisp {

// A key of a ScriptMap. The integer 1 and the float 1.0 are different keys. The keyword :Camp is the text ":Camp".
// Texts are interned, see Name.
class ScriptMapKey {
public:
  explicit ScriptMapKey(Name text) : key_(std::move(text)) {}
  explicit ScriptMapKey(std::string_view text) : key_(Name(text)) {}
  explicit ScriptMapKey(const char* text) : key_(Name(text)) {}
  explicit ScriptMapKey(const Value& value);

  Value value() const;
  size_t hash() const;

  friend bool operator==(const ScriptMapKey& a, const ScriptMapKey& b);
  friend bool operator==(const ScriptMapKey& a, std::string_view b) {
    const Name* text = std::get_if<Name>(&a.key_);
    return text && text->text() == b;
  }

private:
  std::variant<Name, std::shared_ptr<const Value>> key_;
};

// A script map for the client's code. A Value holds it as std::shared_ptr<ScriptMap>.
using ScriptMap = OrderedMap<ScriptMapKey, Value>;

// A list of a script, such as (a b). A vector, such as [a b], becomes a ValueList instead.
struct ScriptList {
  ValueList elements;
};

// These functions convert between a node and a Value that holds it. RT::EvalNode returns quotes and functions as such a
// Value.
Value nodeValue(NodeRef node);
NodeRef asNode(const Value& value);  // null for an empty value; throws if it isn't a node

}  // namespace Ostra::KvLisp

template <>
struct std::hash<Ostra::KvLisp::ScriptMapKey> {
  size_t operator()(const Ostra::KvLisp::ScriptMapKey& key) const { return key.hash(); }
};
