#include "script/Name.h"

#include <boost/unordered/unordered_flat_set.hpp>

namespace Ostra::KvLisp {

namespace {

struct NameHash {
  using is_transparent = void;
  size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
  size_t operator()(const Name::Entry* entry) const { return entry->hash; }
};

struct Equal {
  using is_transparent = void;
  static std::string_view text(std::string_view text) { return text; }
  static std::string_view text(const Name::Entry* entry) { return entry->text; }
  template <class A, class B>
  bool operator()(const A& a, const B& b) const {
    return text(a) == text(b);
  }
};

// Names can outlive worlds, as nodes can. The table is never destroyed, so that the last name may be released at any
// time.
boost::unordered_flat_set<Name::Entry*, NameHash, Equal>& table() {
  static auto& table = *new boost::unordered_flat_set<Name::Entry*, NameHash, Equal>;
  return table;
}

}  // namespace

Name::Name(std::string_view text) {
  const auto found = table().find(text);
  entry_ = found != table().end() ? *found : *table().insert(new Entry{std::string(text), NameHash()(text)}).first;
  ++entry_->references;
}

void Name::freeEntry(Entry* entry) {
  table().erase(entry);
  delete entry;
}

}  // namespace Ostra::KvLisp
