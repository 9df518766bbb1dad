#include "fighters/UnitPositions.h"

#include "fighters/Movement.h"
#include "fighters/Targeting.h"
#include "ground/Footprint.h"
#include "ground/FreeUnitPositionFinder.h"
#include "ground/GridQueries.h"
#include "town/BuildingInfo.h"
#include "world/World.h"

namespace Ostra::GameBattle {

namespace {

constexpr float kElbowRoom = 0.8f;  // minimum distance of two standing fighters, as a share of the sum of their radii

ivec2 cellOf(vec2 place) { return glm::floor(place); }

// Uses the record id, because it is the same each time a battle is fought. The id of the object isn't.
uint64_t numberOf(const Fighter& fighter) { return static_cast<uint64_t>(fighter.GetRecordId()); }

// Measures the distance to the edge of a unit. The edge of a building is its rectangular wall, the edge of other units
// a circle.
struct UnitShape {
  vec2 middle, half{0};
  float round;

  explicit UnitShape(const Fighter& unit) : middle(unit.movement->place()), round(unit.BlockSize) {
    if (!unit.buildInfo || !unit.buildInfo->data) return;
    const Footprint::UnwalkableArea body = Footprint::unwalkableAreaOf(*unit.buildInfo);
    half = vec2(body.size) / 4.0f;
    round = 0;
  }
  float distanceTo(vec2 place) const { return glm::length(glm::max(glm::abs(place - middle) - half, vec2(0))) - round; }
};

}  // namespace

bool UnitPositions::isOpenField(const Fighter& fighter) { return fighter.isOutCity || ground().GridArray.width() == 0; }

bool UnitPositions::isOnField(vec2 place) {
  const vec2 world = GridQueries::GameToWorldCoordinate(place);
  return GridQueries::IsInCenterOutSideMap({world.x, 0, world.y});
}

int32_t UnitPositions::unitsInField(ivec2 cell) const {
  const vec3 corner = ground().OutSideMapCenter;
  const vec2 from = GridQueries::WorldToGameCoordinate(vec2(corner.x, corner.z) + vec2(cell));
  const ivec2 first = cellOf(from);
  int32_t count = 0;
  for (int32_t x = first.x; x <= first.x + 1; ++x)
    for (int32_t y = first.y; y <= first.y + 1; ++y)
      for (const Reservation& reservation : reservations_[listOf({x, y})])
        count += glm::all(glm::greaterThanEqual(reservation.place, from)) &&
                 glm::all(glm::lessThan(reservation.place, from + 1.0f));
  return count;
}

void UnitPositions::reserve(const Fighter& fighter, vec2 place) {
  release(fighter);
  const ivec2 cell = cellOf(place);
  reservations_[listOf(cell)].push_back({fighter.id(), place, fighter.BlockSize});
  reservationOf_[fighter.id()] = {place, fighter.BlockSize};
  if (!isOpenField(fighter)) FreeUnitPositionFinder::GridInfoChangeCount(cell.x, cell.y, 1);
}

bool UnitPositions::hasReserved(const Fighter& fighter, vec2 place) const {
  return std::ranges::any_of(reservations_[listOf(cellOf(place))], [&](const Reservation& reservation) {
    return reservation.fighter == fighter.id() && reservation.place == place && reservation.radius == fighter.BlockSize;
  });
}

void UnitPositions::release(const Fighter& fighter) {
  const auto found = reservationOf_.find(fighter.id());
  if (found == reservationOf_.end()) return;
  const ivec2 cell = cellOf(found->second.place);
  std::erase_if(
      reservations_[listOf(cell)], [&](const Reservation& reservation) { return reservation.fighter == fighter.id(); });
  reservationOf_.erase(found);
  if (!isOpenField(fighter)) FreeUnitPositionFinder::GridInfoChangeCount(cell.x, cell.y, -1);
}

void UnitPositions::removeDead(const Fighter& fighter, vec2 last) {
  release(fighter);
  std::erase_if(motions_[listOf(cellOf(last))],
      [me = numberOf(fighter)](const FighterMotion& body) { return body.fighter == me; });
}

void UnitPositions::update(const Fighter& fighter, vec2 last, vec2 place, vec2 heading) {
  const FrameClock& clock = World::current().clock;
  const vec2 speed = fighter.movement->isMove ? (place - last) / clock.delta() : vec2(0);
  const FighterMotion now{numberOf(fighter), place, speed, heading, fighter.BlockSize, clock.frame()};
  std::vector<FighterMotion>&before = motions_[listOf(cellOf(last))], &after = motions_[listOf(cellOf(place))];
  const auto body = std::ranges::find(before, now.fighter, &FighterMotion::fighter);
  if (body != before.end() && &before == &after) {
    *body = now;
    return;
  }
  if (body != before.end()) before.erase(body);
  after.push_back(now);
}

// Some fighters are updated later in this step, so their positions are still those of the last step. For these
// fighters, adds the expected movement.
template <class Visit>
void UnitPositions::visitFightersNear(vec2 place, const Visit& visit) const {
  constexpr int32_t kFar = 2;  // radius of the search, in cells
  const FrameClock& clock = World::current().clock;
  const ivec2 cell = cellOf(place);
  for (int32_t x = cell.x - kFar; x <= cell.x + kFar; ++x)
    for (int32_t y = cell.y - kFar; y <= cell.y + kFar; ++y)
      for (FighterMotion body : motions_[listOf({x, y})]) {
        if (body.frame != clock.frame()) body.place += body.speed * clock.delta();
        visit(body);
      }
}

namespace {

// Minimum distance of two fighters, as a share of the sum of their radii; closer fighters collide.
constexpr float kTouch = 0.7f;

}  // namespace

// Returns by how many cells the fighter is too close to a fighter ahead. If two fighters walk side by side, the fighter
// with the lower id goes first.
float UnitPositions::missingDistanceAhead(const Fighter& fighter, vec2 heading) const {
  constexpr float kSideBySide = 0.02f;  // fighters are side by side if neither is ahead by more cells than this
  const vec2 from = fighter.movement->place();
  const uint64_t me = numberOf(fighter);
  float tooNear = 0;
  visitFightersNear(from, [&](const FighterMotion& other) {
    const vec2 way = other.place - from;
    const float touch = kTouch * (other.radius + fighter.BlockSize);
    if (other.fighter == me || glm::dot(other.heading, heading) <= 0 || glm::length(way) >= touch) return;
    // How far the other fighter is ahead, in cells. Seen from the other fighter, the number has the opposite sign, so
    // only one of the two waits.
    const float before = glm::dot(way, glm::normalize(heading + other.heading));
    if (before < -kSideBySide || (before <= kSideBySide && other.fighter > me)) return;
    const float along = glm::dot(way, heading);
    tooNear = std::max(tooNear, std::sqrt(touch * touch - glm::dot(way, way) + along * along) - along);
  });
  return tooNear;
}

// If two fighters walk straight towards each other, both keep to the right.
UnitPositions::OvertakingPositions UnitPositions::passingPositions(
    const Fighter& fighter, vec2 speed, float seconds) const {
  // Distance between two fighters that pass each other, as a share of the sum of their radii.
  constexpr float kRoom = 0.9f;
  // The position beside the other fighter is at least this many seconds ahead, so that the fighter doesn't seem to jump
  // aside.
  constexpr float kAhead = 0.3f;
  const vec2 from = fighter.movement->place(), right = glm::normalize(vec2(speed.y, -speed.x));
  const uint64_t me = numberOf(fighter);
  OvertakingPositions passing;
  visitFightersNear(from, [&](const FighterMotion& other) {
    const vec2 way = other.place - from, closing = speed - other.speed;
    const float nearer = glm::dot(way, closing), size = other.radius + fighter.BlockSize;
    if (other.fighter == me || nearer <= 0) return;
    const float time = nearer / glm::dot(closing, closing), touch = kTouch * size;
    const vec2 gap = way - closing * time;  // vector between the two fighters when they are closest
    const float tooNear = touch * touch - glm::dot(gap, gap);
    if (tooNear <= 0) return;
    const float touches = std::max(time - std::sqrt(tooNear / glm::dot(closing, closing)), 0.0f);
    if (touches >= seconds) return;
    seconds = touches;
    const vec2 meeting = from + speed * std::max(time, kAhead);
    // First tries to pass the other fighter on the nearer side.
    const float aside = glm::dot(gap, right), first = aside > 0.01f ? -1.0f : 1.0f;
    passing.count = 0;
    for (const float side : {first, -first})
      passing.places[passing.count++] = meeting + right * (aside + side * kRoom * size);
  });
  const auto isTaken = [&](vec2 place) {
    bool isTaken = false;
    visitFightersNear(place, [&](const FighterMotion& other) {
      const float distance = glm::distance(other.place + other.speed * seconds, place);
      isTaken |= other.fighter != me && distance < kTouch * (other.radius + fighter.BlockSize);
    });
    return isTaken;
  };
  passing.willCollide = passing.count > 0;
  if (passing.count == 2 && isTaken(passing.places[1])) passing.count = 1;
  if (passing.count > 0 && isTaken(passing.places[0])) passing.places[0] = passing.places[--passing.count];
  return passing;
}

bool UnitPositions::isFree(vec2 place, float radius, const Fighter* except) const {
  const ivec2 cell = cellOf(place);
  for (int32_t x = cell.x - 1; x <= cell.x + 1; ++x)
    for (int32_t y = cell.y - 1; y <= cell.y + 1; ++y)
      for (const Reservation& reservation : reservations_[listOf({x, y})])
        if ((!except || reservation.fighter != except->id()) &&
            glm::distance(reservation.place, place) < kElbowRoom * (reservation.radius + radius))
          return false;
  return true;
}

std::vector<PathBlockingUnit> UnitPositions::positionsOfOthers(const Fighter& fighter) const {
  std::vector<PathBlockingUnit> others;
  for (const auto& [id, reservation] : reservationOf_)
    if (id != fighter.id()) others.push_back(reservation);
  return others;
}

struct UnitPositions::PositionSearch {
  const Fighter& fighter;
  vec2 middle;
  float reach;  // maximum distance from `middle` in x and in y, in cells
  vec2 nearTo;
  PathType type = PathType::Walkable;
  bool mayBeTaken = false;
};

// Returns the grid corner nearest to `search.nearTo` that the fighter can reach and for which `fits` returns true. The
// corner must be free, unless `search.mayBeTaken` is true.
template <class Fits>
std::optional<vec2> UnitPositions::nearest(const PositionSearch& search, const Fits& fits) const {
  const PathGrid* const ways = isOpenField(search.fighter) ? nullptr : &PathGrid::current();
  const std::optional<ivec2> start = ways ? ways->nearestCorner(search.fighter.movement->place()) : ivec2(0);
  if (!start) return {};
  // A fighter outside the city stays on the field there, unless the search is around a place outside of that field,
  // such as the gate.
  const bool staysOnField = search.fighter.isOutCity && isOnField(search.middle);
  const auto canGo = [&](ivec2 corner) {
    if (!ways) return !staysOnField || isOnField(vec2(corner) * 0.5f);
    return search.type == PathType::OverObstacles ? ways->isOpen(corner) : ways->areConnected(*start, corner);
  };
  const ivec2 first = glm::ceil(2.0f * (search.middle - search.reach)),
              last = glm::floor(2.0f * (search.middle + search.reach));
  std::optional<vec2> best;
  float least = std::numeric_limits<float>::max();
  for (int32_t x = first.x; x <= last.x; ++x)
    for (int32_t y = first.y; y <= last.y; ++y) {
      const vec2 place = vec2(x, y) * 0.5f;
      const float distance = glm::distance(place, search.nearTo);
      if (distance >= least || !fits(place) || !canGo({x, y})) continue;
      if (!search.mayBeTaken && !isFree(place, search.fighter)) continue;
      least = distance;
      best = place;
    }
  return best;
}

UnitPositions::AttackPosition UnitPositions::attackPosition(
    const Fighter& fighter, const Fighter& target, PathType type) const {
  constexpr float kSafe = 0.1f;  // cells by which the fighter goes closer than necessary
  const UnitShape shape(target);
  const float reach = fighter.targets->FireRadius() - kSafe;
  PositionSearch search{fighter, shape.middle, reach + target.BlockSize, fighter.movement->place(), type};
  const auto isInReach = [&](vec2 at) { return shape.distanceTo(at) <= reach; };
  if (const auto place = nearest(search, isInReach)) return {place};
  search.mayBeTaken = true;
  if (!nearest(search, isInReach)) return {};
  constexpr float kBehind = 2.5f;
  search.mayBeTaken = false;
  search.reach += kBehind;
  search.nearTo = shape.middle;
  return {nearest(search, [](vec2) { return true; }), true};
}

std::optional<vec2> UnitPositions::nearestFree(vec2 place, const Fighter& fighter) const {
  constexpr float kFar = 3;
  return nearest({fighter, place, kFar, place}, [](vec2) { return true; });
}

std::optional<vec2> UnitPositions::freeBeside(const Fighter& fighter, float radius, float distance) const {
  const vec2 here = fighter.movement->place();
  return nearest(
      {fighter, here, distance, here, PathType::Walkable, true}, [&](vec2 at) { return isFree(at, radius); });
}

}  // namespace Ostra::GameBattle
