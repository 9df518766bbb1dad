#pragma once

#include <cstdint>
#include <map>
#include <set>

#include "net/messages/Heroes.h"
#include "rules/Step.h"

namespace Ostra {
struct hero_advanceTableItem;
struct heroTableItem;
}  // namespace Ostra

// How heroes come to the tavern, how they grow, and what remains of them. Client and service reckon it alike.
namespace Ostra::rules {

struct Recruiting {
  HeroRecruitKind kind;
  Price voucher;         // pays for one. Without a number it is the first price in gems, which rises with each of a day
  const char* pause;     // a row of globals: seconds between two free ones; empty: there are none
  const char* lastFree;  // the attribute of the tavern that remembers the last free one
  int32_t lowest, highest;  // quality of those who come
  bool isInTens;            // whether ten may come at once
  const char* limit;        // the VIP privilege that says how many may come a day; empty: as many as can be paid
};
const std::vector<Recruiting>& recruitings();
const Recruiting* recruiting(HeroRecruitKind kind);  // none: it isn't offered

// How far a hero has come.
struct HeroState {
  const heroTableItem* kind = nullptr;
  int32_t level = 1, stars = 0, breakthroughs = 0, awakenings = 0;
  int32_t fosterStair = 0;
  std::set<std::string> fostered;            // slots of that stair, "1" to "5"
  std::map<std::string, int32_t> masteries;  // their levels
  std::map<std::string, int32_t> potential;  // points that are spent on each stat
  int32_t draws = 0;                         // of potential, whether they were used or not

  int32_t spentPotential() const;
  int32_t masteryLevels() const;  // all together
  static constexpr size_t kFosterSlots = 5;
};

enum class MasteryPrice : int32_t { Book = 1, Gems, Experience };

// One way for a hero to rise.
struct Rise {
  enum Kind { Level, Star, Breakthrough, Awakening, FosterSlot, FosterStair, Mastery, Potential } kind;
  std::string which = {};  // the slot, "1" to "5", or the mastery
  MasteryPrice price = MasteryPrice::Book;

  void apply(HeroState& hero) const;
};

enum class Rebirth : int32_t { Level, Foster, Mastery, Potential, Breakthrough };  // what of a hero starts anew

class HeroGrowth {
public:
  explicit HeroGrowth(const TableSource& tables) : tables_(tables) {}

  NextStep next(const HeroState& hero, const Rise& rise) const;
  // Each level brings points of potential. A draw, which is paid, offers a way to spread those that are left over the
  // stats.
  int32_t potentialLeft(const HeroState& hero) const;

  // Who fights learns: it raises the mastery that he has least of, step by step. Gives what is left of it for the next
  // one.
  int32_t learn(HeroState& hero, int32_t experience) const;
  int32_t lesson(const HeroState& hero) const {
    return lessonOf(hero).second;
  }  // what that step takes; 0: he can't learn

  // What it costs to begin a part of a hero anew, and what that gives back. None when there is nothing to begin anew.
  struct Return {
    int32_t gems = 0;
    std::vector<Price> back;
  };
  std::optional<Return> rebirth(const HeroState& hero, Rebirth part) const;
  std::vector<Price> dismissal(const heroTableItem& kind) const;

private:
  NextStep level(const HeroState& hero) const;
  NextStep star(const HeroState& hero) const;
  NextStep breakthrough(const HeroState& hero) const;
  NextStep awakening(const HeroState& hero) const;
  NextStep fosterSlot(const HeroState& hero, const std::string& slot) const;
  NextStep fosterStair(const HeroState& hero) const;  // when all slots are filled
  NextStep mastery(const HeroState& hero, const std::string& key, MasteryPrice price) const;
  NextStep potential(const HeroState& hero) const;
  std::pair<std::string, int32_t> lessonOf(const HeroState& hero) const;

  const hero_advanceTableItem* atStar(const heroTableItem& kind, int32_t star) const;
  int32_t global(std::string_view name) const;

  const TableSource& tables_;
};

}  // namespace Ostra::rules
