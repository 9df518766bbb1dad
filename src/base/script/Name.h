#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

namespace Ostra::KvLisp {

class ASTNode;
class Context;

// An interned text: equal names share one entry, so two names are compared by comparing pointers. The entry is freed
// with its last reference.
class Name {
public:
  struct Entry {
    const std::string text;
    const size_t hash;
    uint32_t references = 0;

    // Context sets these members, so that it finds the values of most names without a search.
    uint32_t innerScopes = 0;            // number of scopes that define this name and have a parent scope
    const Context* outermost = nullptr;  // a scope that defines this name and has no parent scope
    ASTNode* value = nullptr;            // the value of this name in the scope `outermost`
  };

  Name() : Name(std::string_view()) {}
  Name(std::string_view text);
  Name(const std::string& text) : Name(std::string_view(text)) {}
  Name(const char* text) : Name(std::string_view(text)) {}
  Name(const Name& other) : entry_(other.entry_) { ++entry_->references; }
  ~Name() {
    if (--entry_->references == 0) freeEntry(entry_);
  }
  Name& operator=(Name other) noexcept {
    std::swap(entry_, other.entry_);
    return *this;
  }

  const std::string& text() const { return entry_->text; }
  operator const std::string&() const { return entry_->text; }
  Entry& entry() const { return *entry_; }

  friend bool operator==(const Name& a, const Name& b) { return a.entry_ == b.entry_; }

private:
  static void freeEntry(Entry* entry);

  Entry* entry_;
};

}  // namespace Ostra::KvLisp

template <>
struct std::hash<Ostra::KvLisp::Name> {
  size_t operator()(const Ostra::KvLisp::Name& name) const { return name.entry().hash; }
};
