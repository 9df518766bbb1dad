#pragma once

#include <array>
#include <map>
#include <optional>
#include <vector>

#include "fighters/Fighter.h"
#include "ground/Footways.h"

namespace Ostra::GameBattle {

// Where everybody stands, or will when he has got there: nobody takes a place that another has. Places are game
// coordinates; those that are looked for lie on the corners of quarters of cells, as ways do.
class Places {
public:
  static Places& Instance() { return service<Places>(); }

  void take(const Fighter& who, vec2 place);
  bool holds(const Fighter& who, vec2 place) const;
  void leave(const Fighter& who);
  void fall(const Fighter& who, vec2 last);  // where he was noted: he is in nobody's way any more
  bool isFree(vec2 place, float radius, const Fighter* but = nullptr) const;
  bool isFree(vec2 place, const Fighter& who) const { return isFree(place, who.BlockSize, &who); }  // or his

  // From where he can strike: the nearest that is free.
  struct Strike {
    std::optional<vec2> place;
    bool isCrowded = false;  // all are taken; the place is one behind those who stand there
  };
  // Around whom he has to walk.
  std::vector<Bystander> others(const Fighter& who) const;

  // Where everybody is just now, where he was noted last, and which way he wants to go: 0 who stays.
  void note(const Fighter& who, vec2 last, vec2 place, vec2 heading);
  // Whom he would run into soon if he went on like this, he can pass there: none to two places, the better one first.
  struct Passing {
    std::array<vec2, 2> places;
    size_t count = 0;
    bool isSomebodyThere = false;
  };
  Passing passing(const Fighter& who, vec2 speed, float seconds) const;
  // How much too near he is to another who goes the same way before him: in cells.
  float onHisHeels(const Fighter& who, vec2 heading) const;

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

  struct Body {
    uint64_t who;
    vec2 place, speed, heading;  // in cells a second
    float radius;
    uint64_t frame;  // when that was so
  };
  template <class Visit>
  void eachBody(vec2 place, const Visit& visit) const;  // around there

  struct Wanted;
  template <class Fits>
  std::optional<vec2> nearest(const Wanted& wanted, const Fits& fits) const;

  std::array<std::vector<Stand>, size_t{kSide} * kSide> stands_;
  std::map<uint64_t, Bystander> standOf_;
  std::array<std::vector<Body>, size_t{kSide} * kSide> bodies_;
};

}  // namespace Ostra::GameBattle
