#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "values/Value.h"

namespace Ostra {

// Replaces the placeholders {0}, {1} and so on in a text by the arguments. {{ and }} are literal braces. A placeholder
// can have a number format: {0:D2} shows at least two digits, {0:F1} one decimal, {0:P0} a percentage. In {0:0.0#},
// each 0 is a digit that is always shown, and # is a decimal that is hidden if it is a trailing zero. Throws if the
// pattern is invalid or an argument is missing.
std::string formatText(std::string_view pattern, const ValueList& arguments);

// Splits a text at each separator. "a,,b" has three parts; the second one is empty.
std::vector<std::string> splitText(std::string_view text, char separator);

}  // namespace Ostra
