#pragma once

#include <array>
#include <map>
#include <optional>
#include <vector>

#include "fighters/Fighter.h"
#include "ground/PathGrid.h"

namespace Ostra::GameBattle {

// Where all fighters stand, and the places that they are walking to: each place can be taken only once. Positions are
// game coordinates. Searches return corners of quarter cells, as path finding does.
class UnitPositions {
public:
  static UnitPositions& Instance() { return service<UnitPositions>(); }

  void take(const Fighter& fighter, vec2 place);
  bool holds(const Fighter& fighter, vec2 place) const;
  void leave(const Fighter& fighter);
  // Forgets a fighter that has died. `last`: the position in the last call of note().
  void removeDead(const Fighter& fighter, vec2 last);
  bool isFree(vec2 place, float radius, const Fighter* except = nullptr) const;
  bool isFree(vec2 place, const Fighter& fighter) const {
    return isFree(place, fighter.BlockSize, &fighter);
  }  // also true if only `fighter` has taken the place

  // The nearest free place from which a fighter can hit its target.
  struct AttackPlace {
    std::optional<vec2> place;
    bool isCrowded = false;  // all places in range are taken, so `place` is behind the waiting fighters
  };
  // Returns the fighters that a path must lead around.
  std::vector<UnitObstacle> others(const Fighter& fighter) const;

  // Stores a fighter's position for passing() and missingDistanceAhead(). `last`: the position in the previous call.
  // `heading`: the walking direction; 0: the fighter stands.
  void note(const Fighter& fighter, vec2 last, vec2 place, vec2 heading);
  // Places at which a fighter can pass another fighter that it would hit within `seconds`. There are none, one or two
  // places. The better place comes first.
  struct Passing {
    std::array<vec2, 2> places;
    size_t count = 0;
    bool willCollide = false;
  };
  Passing passing(const Fighter& fighter, vec2 speed, float seconds) const;
  // Returns how many cells a fighter is too close to another fighter that walks ahead in the same direction. 0: not too
  // close.
  float missingDistanceAhead(const Fighter& fighter, vec2 heading) const;

  enum class By { PathGrid, AnyWay };
  AttackPlace attackPlace(const Fighter& fighter, const Fighter& target, By by = By::PathGrid) const;
  std::optional<vec2> near(vec2 place, const Fighter& fighter) const;
  // A free place for another fighter with this radius.
  std::optional<vec2> beside(const Fighter& fighter, float radius) const;

  // Returns true on the field before the city, and in scenes without a map. The ground there is flat and has no
  // obstacles.
  static bool isOpenField(const Fighter& fighter);
  static bool isOnField(vec2 place);       // on the field before the city
  int32_t unitsInField(ivec2 cell) const;  // `cell` counts from the corner of the field

private:
  struct Reservation {
    uint64_t fighter;
    vec2 place;
    float radius;
  };
  static constexpr int32_t kSide = 64;  // cells that are 64 apart share a list
  static size_t listOf(ivec2 cell) {
    return static_cast<size_t>((cell.x & (kSide - 1)) * kSide + (cell.y & (kSide - 1)));
  }

  struct Body {
    uint64_t fighter;
    vec2 place, speed, heading;  // speed in cells per second
    float radius;
    uint64_t frame;  // frame in which this entry was stored
  };
  template <class Visit>
  void eachBody(vec2 place, const Visit& visit) const;  // near `place`

  struct Wanted;
  template <class Fits>
  std::optional<vec2> nearest(const Wanted& wanted, const Fits& fits) const;

  std::array<std::vector<Reservation>, size_t{kSide} * kSide> reservations_;
  std::map<uint64_t, UnitObstacle> reservationOf_;
  std::array<std::vector<Body>, size_t{kSide} * kSide> bodies_;
};

}  // namespace Ostra::GameBattle
