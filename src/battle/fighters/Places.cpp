#include "fighters/Places.h"

#include "fighters/Legs.h"
#include "fighters/Targets.h"
#include "ground/Footprint.h"
#include "ground/Footways.h"
#include "ground/GameSceneHelper.h"
#include "town/BuildingInfo.h"

namespace Ostra::GameBattle {

namespace {

constexpr float kElbowRoom = 0.8f;  // of their sizes, between two who stand side by side

ivec2 cellOf(vec2 place) { return glm::floor(place); }
vec2 placeOfUnit(const Fighter& unit) {
  const vec3 position = unit.transform().position();
  return GameSceneHelper::WorldToGameCoordinate({position.x, position.z});
}

// How far somebody is from where another begins: from the wall of a building, not from a circle around it.
struct Outline {
  vec2 middle, half{0};
  float round;

  explicit Outline(const Fighter& unit) : middle(placeOfUnit(unit)), round(unit.BlockSize) {
    if (!unit.buildInfo || !unit.buildInfo->data) return;
    const Footprint::Body body = Footprint::bodyOf(*unit.buildInfo);
    half = vec2(body.size) / 4.0f;
    round = 0;
  }
  float distanceTo(vec2 place) const { return glm::length(glm::max(glm::abs(place - middle) - half, vec2(0))) - round; }
};

}  // namespace

bool Places::isOpenField(const Fighter& who) { return who.isOutCity || ground().GridArray.width() == 0; }

void Places::take(const Fighter& who, vec2 place) {
  leave(who);
  const ivec2 cell = cellOf(place);
  stands_[listOf(cell)].push_back({who.id(), place, who.BlockSize});
  placeOf_[who.id()] = place;
  if (!isOpenField(who)) GameSceneHelper::GridInfoChangeCount(cell.x, cell.y, 1);
}

void Places::leave(const Fighter& who) {
  const auto found = placeOf_.find(who.id());
  if (found == placeOf_.end()) return;
  const ivec2 cell = cellOf(found->second);
  std::erase_if(stands_[listOf(cell)], [&](const Stand& stand) { return stand.who == who.id(); });
  placeOf_.erase(found);
  if (!isOpenField(who)) GameSceneHelper::GridInfoChangeCount(cell.x, cell.y, -1);
}

bool Places::isFree(vec2 place, const Fighter& who) const {
  const ivec2 cell = cellOf(place);
  for (int32_t x = cell.x - 1; x <= cell.x + 1; ++x)
    for (int32_t y = cell.y - 1; y <= cell.y + 1; ++y)
      for (const Stand& stand : stands_[listOf({x, y})])
        if (stand.who != who.id() && glm::distance(stand.place, place) < kElbowRoom * (stand.radius + who.BlockSize))
          return false;
  return true;
}

// Of the corners that fit, the nearest to `to`.
template <class Fits>
std::optional<vec2> Places::nearest(const Fighter& who, vec2 middle, float reach, vec2 to, const Fits& fits) const {
  const bool isOpen = isOpenField(who);
  Footways* const ways = isOpen ? nullptr : &Footways::current();
  const std::optional<ivec2> start = isOpen ? std::nullopt : ways->near(placeOfUnit(who));
  if (!isOpen && !start) return {};
  const ivec2 first = glm::ceil(2.0f * (middle - reach)), last = glm::floor(2.0f * (middle + reach));
  std::optional<vec2> best;
  float least = std::numeric_limits<float>::max();
  for (int32_t x = first.x; x <= last.x; ++x)
    for (int32_t y = first.y; y <= last.y; ++y) {
      const vec2 place = vec2(x, y) * 0.5f;
      const float distance = glm::distance(place, to);
      if (distance >= least || !fits(place) || (ways && !ways->areConnected(*start, {x, y})) || !isFree(place, who))
        continue;
      least = distance;
      best = place;
    }
  return best;
}

std::optional<vec2> Places::toStrike(const Fighter& who, const Fighter& target) const {
  constexpr float kSafe = 0.1f;  // nearer than he has to be
  const Outline outline(target);
  const vec2 from = placeOfUnit(who);
  const float reach = who.targets->FireRadius() - kSafe, size = target.BlockSize;
  const auto place =
      nearest(who, outline.middle, reach + size, from, [&](vec2 at) { return outline.distanceTo(at) <= reach; });
  if (place) return place;
  constexpr float kBehind = 2.5f;
  return nearest(who, outline.middle, reach + size + kBehind, outline.middle, [](vec2) { return true; });
}

std::optional<vec2> Places::near(vec2 place, const Fighter& who) const {
  constexpr float kFar = 3;
  return nearest(who, place, kFar, place, [](vec2) { return true; });
}

}  // namespace Ostra::GameBattle
