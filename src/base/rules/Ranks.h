#pragma once

#include <string_view>

#include "tables/PVP_Limit_BattleTableItem.h"

namespace Ostra::rules {

// Returns the reward for a rank in the weekly drill; empty: none. For example, if Rank1 is 1 and Rank2 is 10,
// RewardReq1 is for rank 1, and RewardReq2 for the ranks 2 to 10.
inline std::string_view rankPrize(const PVP_Limit_BattleTableItem& row, int32_t rank) {
  if (row.Rank1 != 0 && row.Rank1 == rank) return row.RewardReq1;
  for (int32_t i = 0; i + 1 < row.RankCount(); ++i) {
    if (row.GetRankByIndex(i) == 0 || row.GetRewardReqByIndex(i).empty()) continue;
    if (row.GetRankByIndex(i) < rank && rank <= row.GetRankByIndex(i + 1)) return row.GetRewardReqByIndex(i + 1);
  }
  return {};
}

}  // namespace Ostra::rules
