#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "values/Value.h"

namespace Ostra {

// Fills a pattern from data. {0}, {1} and so on are replaced by the arguments; {{ and }} are literal braces. Numbers
// can have a format: {0:D2} at least two digits, {0:F1} one decimal, {0:P0} a percentage, {0:0.#} digit by digit, where
// # is left out if it is 0. Throws if the pattern is invalid or an argument is missing.
std::string formatText(std::string_view pattern, const ValueList& arguments);

std::vector<std::string> splitText(std::string_view text, char separator);  // "a,,b" has three parts

}  // namespace Ostra
