#pragma once

#include <algorithm>

#include "rules/HeroStats.h"

namespace Ostra::GameLib::KvUnit {

// The name of a unit's stat, as in unit.GetProperty_float("HP"). A name that is written in the code is looked up at
// compile time, so that reading the stat needs no search. Any other text can also be a name.
class StatName {
public:
  // Number of known stats. All unknown stats have this number as their `index`.
  static constexpr size_t kCount = kPropertyNames.size();

  template <size_t Size>
  consteval StatName(const char (&name)[Size]) : text(name, Size - 1), index(indexOf(text)) {}
  template <class Text>
    requires(std::is_convertible_v<const Text&, std::string_view> && !std::is_array_v<Text>)
  StatName(const Text& name) : text(name), index(indexOf(text)) {}

  std::string_view text;
  size_t index;

  friend bool operator==(const StatName& a, const StatName& b) {
    return a.index == b.index && (a.index != kCount || a.text == b.text);
  }

private:
  struct Entry {
    std::string_view name;
    size_t index;
  };
  static constexpr auto kSorted = [] {
    std::array<Entry, kCount> sorted;
    for (size_t i = 0; i < kCount; ++i) sorted[i] = {kPropertyNames[i], i};
    std::ranges::sort(sorted, {}, &Entry::name);
    return sorted;
  }();
  static constexpr size_t indexOf(std::string_view name) {
    const auto found = std::ranges::lower_bound(kSorted, name, {}, &Entry::name);
    return found != kSorted.end() && found->name == name ? found->index : kCount;
  }
};

}  // namespace Ostra::GameLib::KvUnit
