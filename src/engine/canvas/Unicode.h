#pragma once

#include <string>
#include <string_view>

namespace Ostra {

// Conversions and properties of characters for text layout. Invalid UTF-8 becomes the replacement character U+FFFD.
std::u32string toCodePoints(std::string_view utf8);
std::string toUtf8(std::u32string_view letters);
bool isValidUtf8(std::string_view utf8);  // true if no character is damaged or cut

bool isInvisible(char32_t letter);  // line breaks, joiners and similar characters without width or picture
bool isBlank(char32_t letter);      // spaces of any width, and all other characters without a picture
bool isWide(char32_t letter);       // Chinese, Japanese and Korean characters and punctuation, and most emoji
bool mayBreakBetween(char32_t before, char32_t after);

}  // namespace Ostra
