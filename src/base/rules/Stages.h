#pragma once

#include <cstdint>

namespace Ostra::rules {

// Stars that open the chests of a mission, one value per chest.
inline constexpr int32_t kChestStars[] = {5, 10, 15};

}  // namespace Ostra::rules
