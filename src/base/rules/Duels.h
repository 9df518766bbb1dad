#pragma once

#include <algorithm>
#include <cstdint>

// The opponents that a player may challenge. The client offers only these, and the service refuses all others.
namespace Ostra::rules {

struct Duelist {
  int64_t id = 0;
  int32_t hall = 0;  // level of the town hall
};
// The opponent's town hall may be at most one level lower than the player's: victories over weak players must not earn
// honour.
constexpr bool mayDuel(const Duelist& own, const Duelist& opponent) {
  return opponent.id != own.id && opponent.hall >= own.hall - 1;
}

// The ranks in the arena that a player may challenge: from half the player's own rank to 250 ranks below it.
struct ChallengeableRanks {
  int64_t first = 0, last = 0;
};
constexpr ChallengeableRanks ranksToChallenge(int64_t own) { return {std::max<int64_t>(own / 2, 1), own + 250}; }
constexpr bool mayChallenge(int64_t own, int64_t opponent) {
  const ChallengeableRanks ranks = ranksToChallenge(own);
  return opponent != own && opponent >= ranks.first && opponent <= ranks.last;
}

}  // namespace Ostra::rules
