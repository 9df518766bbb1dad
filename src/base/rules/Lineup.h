#pragma once

#include <cstdint>
#include <vector>

// Who stands where in a lineup. Client and service change it alike.
namespace Ostra::GameData {

struct Pos {
  int32_t x = 0, y = 0;
  friend bool operator==(const Pos&, const Pos&) = default;
};

struct LineupHero {
  int32_t attackIndex = 0;  // the hero's place in the order
  int64_t heroId = 0;       // 0: nobody
  int64_t instanceId = 0;
  GameData::Pos pos;  // in the city
  friend bool operator==(const LineupHero&, const LineupHero&) = default;
};

}  // namespace Ostra::GameData

namespace Ostra::rules {

using Lineup = std::vector<GameData::LineupHero>;

constexpr bool isBeforeGate(GameData::Pos place) { return place.x < 1; }  // of who defends the city

void sortLineup(Lineup& lineup);                               // by attackIndex
bool addTo(Lineup& lineup, const GameData::LineupHero& hero);  // false when the hero or its place is there already
void removeFrom(Lineup& lineup, int64_t heroId);
void relieve(Lineup& lineup, int64_t heroId, int64_t by);            // the other one takes the place
void exchange(Lineup& lineup, int64_t heroId, int64_t otherHeroId);  // they change places
void moveIn(Lineup& lineup, int64_t heroId, GameData::Pos pos, int32_t attackIndex);

}  // namespace Ostra::rules
