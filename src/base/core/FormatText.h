#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "values/Value.h"

namespace Ostra {

// Fills a pattern that comes from data: {0}, {1} and so on stand for the arguments, {{ and }} for the braces
// themselves. Numbers may say how they want to be written: {0:D2} at least two digits, {0:F1} one decimal, {0:P0} as a
// percentage, {0:0.#} and the like digit by digit, where # stands for
// one that is left out when it says nothing. Throws when the pattern is broken or an argument is missing.
std::string formatText(std::string_view pattern, const ValueList& arguments);

std::vector<std::string> splitText(std::string_view text, char separator);  // "a,,b" has three

}  // namespace Ostra
