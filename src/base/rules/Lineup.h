#pragma once

#include <cstdint>
#include <vector>

// Positions of the heroes in a lineup. Client and service change lineups alike.
namespace Ostra::GameData {

struct Pos {
  int32_t x = 0, y = 0;
  friend bool operator==(const Pos&, const Pos&) = default;
};

struct LineupHero {
  int32_t attackIndex = 0;  // position in the lineup, from 1; 0 for heroes that defend the city
  int64_t heroId = 0;       // 0: no hero
  int64_t instanceId = 0;
  GameData::Pos pos;  // cell of a hero that defends the city; 0, 0 in other lineups
  friend bool operator==(const LineupHero&, const LineupHero&) = default;
};

}  // namespace Ostra::GameData

namespace Ostra::rules {

using Lineup = std::vector<GameData::LineupHero>;

constexpr bool isBeforeGate(GameData::Pos place) { return place.x < 1; }  // only for heroes that defend a city

void sortLineup(Lineup& lineup);  // sorts the heroes by attackIndex
// Returns false if the hero id is 0, if the lineup already has the hero, or if another hero has the same attackIndex
// and the same cell.
bool addTo(Lineup& lineup, const GameData::LineupHero& hero);
void removeFrom(Lineup& lineup, int64_t heroId);
// The hero `by` takes the other hero's place. Does nothing if `by` is already in the lineup.
void replaceHero(Lineup& lineup, int64_t heroId, int64_t by);
// Swaps the positions of two heroes. If only one of them is in the lineup, the other takes its place.
void swapHeroes(Lineup& lineup, int64_t heroId, int64_t otherHeroId);
void moveHero(Lineup& lineup, int64_t heroId, GameData::Pos pos, int32_t attackIndex);

}  // namespace Ostra::rules
