#pragma once

#include <algorithm>
#include <cstdint>

// Whom a player may challenge. The client offers only these opponents, and the service refuses all others.
namespace Ostra::rules {

struct Duelist {
  int64_t id = 0;
  int32_t hall = 0;  // level of the town hall
};
// Players can't fight themselves, and nobody whose town hall is more than one level lower than their own: beating
// weaker players must not earn honour.
constexpr bool mayDuel(const Duelist& own, const Duelist& opponent) {
  return opponent.id != own.id && opponent.hall >= own.hall - 1;
}

// In the arena a player may challenge the places from half their own place to 250 places behind it.
struct Places {
  int64_t first = 0, last = 0;
};
constexpr Places placesToChallenge(int64_t own) { return {std::max<int64_t>(own / 2, 1), own + 250}; }
constexpr bool mayChallenge(int64_t own, int64_t place) {
  const Places places = placesToChallenge(own);
  return place != own && place >= places.first && place <= places.last;
}

}  // namespace Ostra::rules
