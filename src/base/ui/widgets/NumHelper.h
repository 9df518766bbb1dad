#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace Ostra::NumHelper {

std::string ToNumberString(float num);                          // 1234.6; from ten million on 12.3M
std::optional<int32_t> ToNumberInt(const std::string& numStr);  // 12300000 for 12.3M; none for what is no number
std::string ToRome(int32_t num);                                // Ⅰ to Ⅹ, else empty

}  // namespace Ostra::NumHelper
