#pragma once

#include <cstdint>

namespace Ostra::rules {

// A mission has a chest for each of these: so many stars its stages must have brought.
inline constexpr int32_t kChestStars[] = {5, 10, 15};

}  // namespace Ostra::rules
