#pragma once

#include <array>
#include <map>
#include <optional>
#include <vector>

#include "fighters/Fighter.h"
#include "ground/PathGrid.h"

namespace Ostra::GameBattle {

// The positions and destinations of all fighters. Two fighters can't have the same destination, because each fighter
// reserves its place. Positions are game coordinates. Searches return grid corners, which are half a cell apart, as in
// path finding.
class UnitPositions {
public:
  static UnitPositions& Instance() { return service<UnitPositions>(); }

  void reserve(const Fighter& fighter, vec2 place);  // reserves a place for the fighter, instead of its previous one
  bool hasReserved(const Fighter& fighter, vec2 place) const;  // the fighter has reserved this place
  void release(const Fighter& fighter);                        // the fighter gives up its reserved place
  // Forgets a fighter that has died or is destroyed. `last`: the position in the last call of update() for this
  // fighter.
  void removeDead(const Fighter& fighter, vec2 last);
  bool isFree(vec2 place, float radius, const Fighter* except = nullptr) const;
  // Returns whether the place is free for the fighter. Also true if the fighter itself has reserved the place.
  bool isFree(vec2 place, const Fighter& fighter) const { return isFree(place, fighter.BlockSize, &fighter); }

  // The nearest free position from which a fighter can hit its target.
  struct AttackPosition {
    std::optional<vec2> place;
    bool isCrowded = false;  // all positions in range are reserved, so `place` is behind the waiting fighters
  };
  // Returns the places that the other fighters have reserved, so that a path can lead around them.
  std::vector<PathBlockingUnit> positionsOfOthers(const Fighter& fighter) const;

  // Stores the current position `place` of a fighter. `last`: the position in the previous call. `heading`: the
  // direction in which the fighter wants to walk; 0: none.
  void update(const Fighter& fighter, vec2 last, vec2 place, vec2 heading);
  // Positions at which a fighter can pass another fighter that it would otherwise hit within `seconds`. There are none,
  // one or two of them. The better one comes first.
  struct OvertakingPositions {
    std::array<vec2, 2> places;
    size_t count = 0;
    bool willCollide = false;
  };
  OvertakingPositions passingPositions(const Fighter& fighter, vec2 speed, float seconds) const;
  // Returns by how many cells a fighter is too close to another fighter that walks ahead in the same direction. 0: the
  // distance is large enough.
  float missingDistanceAhead(const Fighter& fighter, vec2 heading) const;

  enum class PathType { Walkable, OverObstacles };
  AttackPosition attackPosition(
      const Fighter& fighter, const Fighter& target, PathType type = PathType::Walkable) const;
  // Returns the free position nearest to `place` that the fighter can reach. Searches up to 3 cells away in x and in y.
  std::optional<vec2> nearestFree(vec2 place, const Fighter& fighter) const;
  // Returns a free position for another unit with this radius, up to `distance` cells away from the fighter.
  std::optional<vec2> freeBeside(const Fighter& fighter, float radius, float distance) const;

  // Returns true on the field outside the city, and in scenes without a map. The ground there is flat and has no
  // obstacles.
  static bool isOpenField(const Fighter& fighter);
  static bool isOnField(vec2 place);  // on the field outside the city
  // Returns how many units have reserved a place in this cell. (0, 0) is the corner of the field.
  int32_t unitsInField(ivec2 cell) const;

private:
  struct Reservation {
    uint64_t fighter;
    vec2 place;
    float radius;
  };
  // Fighters are stored in lists by their cell. Two cells share a list if their coordinates differ by a multiple of
  // kSide.
  static constexpr int32_t kSide = 64;
  static size_t listOf(ivec2 cell) {
    return static_cast<size_t>((cell.x & (kSide - 1)) * kSide + (cell.y & (kSide - 1)));
  }

  struct FighterMotion {
    uint64_t fighter;
    vec2 place, speed, heading;  // speed in cells per second
    float radius;
    uint64_t frame;  // frame in which this entry was stored
  };
  template <class Visit>
  void visitFightersNear(vec2 place, const Visit& visit) const;  // only visits fighters that can walk

  struct PositionSearch;
  template <class Fits>
  std::optional<vec2> nearest(const PositionSearch& search, const Fits& fits) const;

  std::array<std::vector<Reservation>, size_t{kSide} * kSide> reservations_;
  std::map<uint64_t, PathBlockingUnit> reservationOf_;
  std::array<std::vector<FighterMotion>, size_t{kSide} * kSide> motions_;
};

}  // namespace Ostra::GameBattle
