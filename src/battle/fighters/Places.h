#pragma once

#include <array>
#include <optional>
#include <unordered_map>
#include <vector>

#include "fighters/Fighter.h"

namespace Ostra::GameBattle {

// Where everybody stands, or will when he has got there: nobody takes a place that another has. Places are game
// coordinates; those that are looked for lie on the corners of quarters of cells, as ways do.
class Places {
public:
  static Places& Instance() { return service<Places>(); }

  void take(const Fighter& who, vec2 place);
  void leave(const Fighter& who);
  bool isFree(vec2 place, float radius, const Fighter* but = nullptr) const;
  bool isFree(vec2 place, const Fighter& who) const { return isFree(place, who.BlockSize, &who); }  // or his

  // From where he can strike: the nearest that is free.
  struct Strike {
    std::optional<vec2> place;
    bool isCrowded = false;  // all are taken; the place is one behind those who stand there
  };
  enum class By { Footways, AnyWay };
  Strike toStrike(const Fighter& who, const Fighter& target, By by = By::Footways) const;
  std::optional<vec2> near(vec2 place, const Fighter& who) const;
  std::optional<vec2> beside(const Fighter& who, float radius) const;  // for another one, of that size

  // Before the city, and without a map, the ground is flat, and open everywhere.
  static bool isOpenField(const Fighter& who);
  static bool isOnField(vec2 place);       // before the city
  int32_t unitsInField(ivec2 cell) const;  // cells count from the field's corner

private:
  struct Stand {
    uint64_t who;
    vec2 place;
    float radius;
  };
  static constexpr int32_t kSide = 64;  // cells further away share their lists
  static size_t listOf(ivec2 cell) {
    return static_cast<size_t>((cell.x & (kSide - 1)) * kSide + (cell.y & (kSide - 1)));
  }

  struct Wanted;
  template <class Fits>
  std::optional<vec2> nearest(const Wanted& wanted, const Fits& fits) const;

  std::array<std::vector<Stand>, size_t{kSide} * kSide> stands_;
  std::unordered_map<uint64_t, vec2> placeOf_;
};

}  // namespace Ostra::GameBattle
