#pragma once

#include <cstdint>

#include "tables/StageTableItem.h"

namespace Ostra::rules {

// Returns false for the first battle of a new player. It has no mission and can't be fought again.
inline bool isInCampaign(const StageTableItem& row) { return !row.Mission.empty(); }

// Stars that open the chests of a mission, one value per chest.
inline constexpr int32_t kChestStars[] = {5, 10, 15};

}  // namespace Ostra::rules
