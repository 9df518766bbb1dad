#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Ostra::NumHelper {

std::string ToNumberString(float num);                          // 1234.6; 12.3M for ten million and more
std::optional<int32_t> ToNumberInt(const std::string& numStr);  // 12300000 for 12.3M; none if it isn't a number
std::string ToRome(int32_t num);                                // Ⅰ to Ⅹ; empty for other numbers

}  // namespace Ostra::NumHelper
