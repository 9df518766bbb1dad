#pragma once

#include <algorithm>

#include "rules/HeroStats.h"

namespace Ostra::GameLib::KvUnit {

// The name of a unit's stat, as in unit.GetProperty_float("HP"). A name that is written in the code is resolved at
// compile time, so that reading it is as fast as reading a member. Any other text can be a name, too.
class PropertyName {
public:
  static constexpr size_t kPlaces = kPropertyNames.size();  // also the `place` of names that aren't in kPropertyNames

  template <size_t Size>
  consteval PropertyName(const char (&name)[Size]) : text(name, Size - 1), place(placeOf(text)) {}
  template <class Text>
  requires(std::is_convertible_v<const Text&, std::string_view> && !std::is_array_v<Text>)
      PropertyName(const Text& name)
      : text(name), place(placeOf(text)) {}

  std::string_view text;
  size_t place;

  friend bool operator==(const PropertyName& a, const PropertyName& b) {
    return a.place == b.place && (a.place != kPlaces || a.text == b.text);
  }

private:
  struct Entry {
    std::string_view name;
    size_t place;
  };
  static constexpr auto kSorted = [] {
    std::array<Entry, kPlaces> sorted;
    for (size_t i = 0; i < kPlaces; ++i) sorted[i] = {kPropertyNames[i], i};
    std::ranges::sort(sorted, {}, &Entry::name);
    return sorted;
  }();
  static constexpr size_t placeOf(std::string_view name) {
    const auto found = std::ranges::lower_bound(kSorted, name, {}, &Entry::name);
    return found != kSorted.end() && found->name == name ? found->place : kPlaces;
  }
};

}  // namespace Ostra::GameLib::KvUnit
