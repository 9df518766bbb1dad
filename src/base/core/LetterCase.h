#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace Ostra {

// Converts only the letters A to Z, independent of the locale.
inline char lowerCase(char letter) {
  return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
}

inline std::string lowerCase(std::string text) {
  for (char& letter : text) letter = lowerCase(letter);
  return text;
}

inline bool equalIgnoringCase(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, [](char x, char y) { return lowerCase(x) == lowerCase(y); });
}

}  // namespace Ostra
