#pragma once

#include <cstdint>
#include <map>
#include <set>

#include "net/messages/Heroes.h"
#include "rules/UpgradeTerms.h"

namespace Ostra {
struct hero_advanceTableItem;
struct heroTableItem;
}  // namespace Ostra

// Recruiting heroes, upgrading them, and refunds for resetting or dismissing them. Client and service compute these
// alike.
namespace Ostra::rules {

struct RecruitOffer {
  HeroRecruitKind kind;
  // The price of one recruit. If its `num` is 0, the price is in gems and rises with each recruit of the day.
  Price voucher;
  const char* pause;        // row of globals with the seconds between two free recruits; empty: none are free
  const char* lastFree;     // attribute of the tavern with the time of the last free recruit
  int32_t lowest, highest;  // quality of the recruits
  bool isInTens;            // ten heroes can be recruited at once
  const char* limit;        // VIP privilege with the daily limit; empty: no limit
};
const std::vector<RecruitOffer>& recruitOffers();
const RecruitOffer* recruitOffer(HeroRecruitKind kind);  // returns null if heroes can't be recruited in this way

struct HeroProgress {
  const heroTableItem* kind = nullptr;
  int32_t level = 1, stars = 0, breakthroughs = 0, awakenings = 0;
  int32_t fosterStair = 0;
  std::set<std::string> fostered;            // filled foster slots of the current `fosterStair`, "1" to "5"
  std::map<std::string, int32_t> masteries;  // levels by the id of the mastery
  std::map<std::string, int32_t> potential;  // spent potential points by stat
  int32_t draws = 0;                         // paid random distributions of potential points since the last reset
  int32_t masteryExperience = 0;             // gained in battles, and not spent yet

  int32_t spentPotential() const;
  int32_t masteryLevels() const;  // sum of the levels of all masteries
  static constexpr size_t kFosterSlots = 5;
};

enum class MasteryPrice : int32_t { Book = 1, Gems, Experience };

// One upgrade of a hero.
struct HeroUpgrade {
  enum Kind { Level, Star, Breakthrough, Awakening, FosterSlot, FosterStair, Mastery, Potential } kind;
  std::string which = {};  // the foster slot, "1" to "5", or the id of the mastery
  MasteryPrice price = MasteryPrice::Book;

  void apply(HeroProgress& hero) const;
};

// The part of a hero's progress that is reset.
enum class Rebirth : int32_t { Level, Foster, Mastery, Potential, Breakthrough };

class HeroUpgradeRules {
public:
  explicit HeroUpgradeRules(const TableProvider& tables) : tables_(tables) {}

  NextUpgrade next(const HeroProgress& hero, const HeroUpgrade& upgrade) const;
  // Returns the number of potential points that the hero hasn't spent yet.
  int32_t potentialLeft(const HeroProgress& hero) const;
  // Returns true if the player can accept this number of drawn potential points. It can be too high after a reset of
  // the hero's level, because the level determines the number of points.
  bool canAcceptPotential(const HeroProgress& hero, int32_t drawn) const {
    return drawn > 0 && drawn <= potentialLeft(hero);
  }

  // Returns the experience for the next level of the lowest mastery; 0 if no mastery can rise.
  int32_t masteryExperienceNeeded(const HeroProgress& hero) const;

  // The price of resetting a part of a hero's progress, and what the player gets back.
  struct Refund {
    int32_t gems = 0;
    std::vector<Price> back;
  };
  // Returns the price of a reset and what the player gets back; none if there is nothing to refund.
  std::optional<Refund> rebirth(const HeroProgress& hero, Rebirth part) const;
  std::vector<Price> dismissal(const heroTableItem& kind) const;

private:
  NextUpgrade level(const HeroProgress& hero) const;
  NextUpgrade star(const HeroProgress& hero) const;
  NextUpgrade breakthrough(const HeroProgress& hero) const;
  NextUpgrade awakening(const HeroProgress& hero) const;
  NextUpgrade fosterSlot(const HeroProgress& hero, const std::string& slot) const;
  NextUpgrade fosterStair(const HeroProgress& hero) const;  // requires the hero's foster slots to be filled
  NextUpgrade mastery(const HeroProgress& hero, const std::string& key, MasteryPrice price) const;
  NextUpgrade potential(const HeroProgress& hero) const;

  const hero_advanceTableItem* atStar(const heroTableItem& kind, int32_t star) const;
  int32_t global(std::string_view name) const;

  const TableProvider& tables_;
};

}  // namespace Ostra::rules
