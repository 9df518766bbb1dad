#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Ostra::NumHelper {

std::string ToNumberString(float num);  // 1234.6; 12.3M for ten million and more
// Returns 12300000 for 12.3M. Without M, returns none if the text isn't a whole number.
std::optional<int32_t> ToNumberInt(const std::string& numStr);
std::string ToRome(int32_t num);  // Ⅰ to Ⅹ; empty for other numbers

}  // namespace Ostra::NumHelper
