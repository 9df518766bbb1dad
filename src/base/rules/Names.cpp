#include "rules/Names.h"

#include <algorithm>

#include "canvas/Unicode.h"

namespace Ostra::rules {

bool isAccountName(std::string_view text) {
  constexpr size_t kLongest = 32;  // characters
  const std::u32string letters = toCodePoints(text);
  return !letters.empty() && letters.size() <= kLongest && std::ranges::none_of(letters, &isInvisible);
}

bool isPlayerName(std::string_view text) {
  return isAccountName(text) && text.find('<') == std::string_view::npos &&
         !std::ranges::all_of(toCodePoints(text), &isBlank);
}

}  // namespace Ostra::rules
