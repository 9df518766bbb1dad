#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "heroes/HeroData.h"
#include "reflection/NotNull.h"
#include "values/Callback.h"
#include "viewmodels/Offer.h"

// Heroes that the player has or can recruit, and their upgrades, as data for screens.
namespace Ostra {

struct HeroViewModel {
  // Returns the player's heroes in the order of SortHeroList.
  static std::vector<std::shared_ptr<HeroData>> heroes();
  // Heroes for a lineup. `missing` returns the reason why a hero can't take part; empty: it can. Available heroes come
  // first.
  static std::vector<Offer> standIns(
      BattleLineupType lineup, const std::function<std::string(const HeroData&)>& missing);

  // Returns the ways to recruit heroes. `time` is the time until the next free recruit.
  static std::vector<Offer> recruits();
  static Offer tenRecruits(const std::string& tid);                // empty `tid`: this way never recruits ten at once
  static std::vector<DisplayItem> comers(const std::string& tid);  // possible recruits, highest quality first
  static void recruit(const std::string& tid, bool isTen, Callback<> done);

  // Returns the next upgrade of a hero. `way` is "Level", "Star", "Breakthrough", "Awakening", "Foster", "Potential" or
  // the id of a mastery. The player can pay for a mastery with books, gems or experience: "Mastery_MaxHP:1",
  // "Mastery_MaxHP:2" or "Mastery_MaxHP:3". Without a number, the price is in books. If there is no further upgrade,
  // `tid` is empty.
  static Offer step(const NotNull<HeroData>& hero, const std::string& way);
  // Returns the kinds of upgrades that a hero can have, except "Level" and "Star".
  static std::vector<std::string> ways(const NotNull<HeroData>& hero);
  // Returns the ways to pay for a mastery, such as "Mastery_MaxHP:1" for books.
  static std::vector<std::string> payments(const std::string& mastery);
  static void raise(int64_t hero, const std::string& way, Callback<> done);

  // A stat of a hero, and the points of potential that raise it. The player pays for a random distribution of new
  // points over the stats, and can then accept or refuse it.
  struct Potential {
    std::string stat;  // "MaxHP"
    int32_t held = 0, drawn = 0;  // points that the stat has, and new points that the player can accept or refuse
    float each = 0;               // the stat grows by this value with each point of potential
  };
  static std::vector<Potential> potential(const NotNull<HeroData>& hero);
  static void drawPotential(int64_t hero, Callback<> done);  // refuses the points of an earlier draw
  static void acceptPotential(int64_t hero);                 // accepts the drawn points

  // A bonus that a hero has together with certain heroes or equipment.
  struct Fate {
    std::string name, info, effect, missing;  // `missing`: the stars or awakenings that the hero needs
    std::shared_ptr<Sprite> icon;
    bool holds = false;
    std::vector<DisplayItem> partners;  // the heroes and equipment that give the hero this bonus
  };
  static std::vector<Fate> fates(const NotNull<HeroData>& hero, BattleLineupType lineup);

  // The price for taking back upgrades (`costs`), and what the player gets back (`gains`).
  struct Refund {
    std::vector<CostLine> costs, gains;
    std::string missing;
  };
  static Refund rebirth(const NotNull<HeroData>& hero, const std::string& way);
  static void beginAnew(const NotNull<HeroData>& hero, const std::string& way);  // takes back all upgrades of this kind

  static std::vector<std::shared_ptr<HeroData>> dismissible();  // weakest first
  static Refund dismissal(const NotNull<HeroData>& hero);       // what the player gets for dismissing the hero
  static void dismiss(const NotNull<HeroData>& hero);
  static void lock(const NotNull<HeroData>& hero, bool isLocked);  // a locked hero can't be dismissed
};

}  // namespace Ostra
