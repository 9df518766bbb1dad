#pragma once

#include <cstdint>

namespace Ostra::GameUtility {

int32_t Time2Gem(double seconds);  // what it costs to end a wait at once
int32_t Res2Gem(int32_t amount);   // what it costs to buy so much gold or food

}  // namespace Ostra::GameUtility
