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
  bool isFree(vec2 place, const Fighter& who) const;  // or his

  // The nearest one from which he can strike. When all are taken: one behind those who do. None: there is no way.
  std::optional<vec2> toStrike(const Fighter& who, const Fighter& target) const;
  std::optional<vec2> near(vec2 place, const Fighter& who) const;

  // Before the city, and without a map, the ground is flat, and open everywhere.
  static bool isOpenField(const Fighter& who);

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

  template <class Fits>
  std::optional<vec2> nearest(const Fighter& who, vec2 middle, float reach, vec2 to, const Fits& fits) const;

  std::array<std::vector<Stand>, size_t{kSide} * kSide> stands_;
  std::unordered_map<uint64_t, vec2> placeOf_;
};

}  // namespace Ostra::GameBattle
