#include "rules/Lineup.h"

#include <algorithm>

#include "reflection/Type.h"

namespace Ostra::rules {

using GameData::LineupHero;

namespace {

auto isHero(int64_t id) {
  return [id](const LineupHero& hero) { return hero.heroId == id; };
}

}  // namespace

// Insertion sort: a lineup is short, and usually at most one hero is out of order.
void sortLineup(Lineup& lineup) {
  for (auto hero = lineup.begin(); hero != lineup.end(); ++hero)
    std::rotate(std::ranges::upper_bound(lineup.begin(), hero, hero->attackIndex, {}, &LineupHero::attackIndex), hero,
        hero + 1);
}

bool addTo(Lineup& lineup, const LineupHero& hero) {
  const bool isTaken = hero.heroId == 0 || std::ranges::any_of(lineup, [&](const LineupHero& other) {
    return other.heroId == hero.heroId || (other.attackIndex == hero.attackIndex && other.pos == hero.pos);
  });
  if (!isTaken) lineup.push_back(hero);
  return !isTaken;
}

void removeFrom(Lineup& lineup, int64_t heroId) {
  if (const auto found = std::ranges::find_if(lineup, isHero(heroId)); found != lineup.end()) lineup.erase(found);
}

void replaceHero(Lineup& lineup, int64_t heroId, int64_t by) {
  if (std::ranges::any_of(lineup, isHero(by))) return;  // a hero can't be in a lineup twice
  for (LineupHero& hero : lineup)
    if (hero.heroId == heroId) hero.heroId = by;
}

void swapHeroes(Lineup& lineup, int64_t heroId, int64_t otherHeroId) {
  int changed = 0;
  for (LineupHero& hero : lineup) {
    if (changed == 2 || (hero.heroId != heroId && hero.heroId != otherHeroId)) continue;
    hero.heroId = hero.heroId == heroId ? otherHeroId : heroId;
    ++changed;
  }
}

void moveHero(Lineup& lineup, int64_t heroId, GameData::Pos pos, int32_t attackIndex) {
  const auto hero = std::ranges::find_if(lineup, isHero(heroId));
  if (hero == lineup.end()) return;
  hero->pos = pos;
  hero->attackIndex = attackIndex;
}

}  // namespace Ostra::rules

namespace Ostra::GameData {

const MemberTable<Pos> kPos = Members<&Pos::x, &Pos::y>{};

const MemberTable<LineupHero> kLineupHero =
    Members<&LineupHero::attackIndex, &LineupHero::heroId, &LineupHero::instanceId, &LineupHero::pos>{};

}  // namespace Ostra::GameData
