#pragma once

#include <string>
#include <string_view>

namespace Ostra {

// What layout needs to know of single letters. Broken UTF-8 gives the replacement letter U+FFFD.
std::u32string toCodePoints(std::string_view utf8);
std::string toUtf8(std::u32string_view letters);
bool isValidUtf8(std::string_view utf8);  // unbroken

bool isInvisible(char32_t letter);  // line ends, joiners and the like: no width, no picture
bool isWide(char32_t letter);       // Chinese letters and signs
bool mayBreakBetween(char32_t before, char32_t after);

}  // namespace Ostra
