#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "heroes/HeroData.h"
#include "values/Callback.h"
#include "values/NotNull.h"
#include "viewmodels/Offer.h"

// Whom the player can recruit, what makes heroes stronger, and what remains of them, ready to be shown. `tid` is what
// an offer is taken by.
namespace Ostra {

struct HeroViewModel {
  static std::vector<std::shared_ptr<HeroData>> heroes();  // the strongest first
  // To stand in this lineup. Why somebody can't comes from `missing`; who can stands first.
  static std::vector<Offer> standIns(
      BattleLineupType lineup, const std::function<std::string(const HeroData&)>& missing);

  static std::vector<Offer> recruits();  // `time`: until the next free one; `most`: how many may come at once
  static std::vector<CostLine> priceOfTen(const std::string& tid);  // at once; none: they come one by one
  static std::vector<DisplayItem> comers(const std::string& tid);   // possible recruits, highest quality first
  static void recruit(const std::string& tid, bool isTen, Callback<> done);

  // Ways in which a hero rises: "Level", "Star", "Breakthrough", "Awakening", "Foster", "Potential", or one of his
  // masteries, which are paid in several ways: "Mastery_MaxHP:2". The offer has no `tid` when he can rise no more.
  static Offer step(const NotNull<HeroData>& hero, const std::string& way);
  static std::vector<std::string> ways(const NotNull<HeroData>& hero);  // all of them but level and stars
  static std::vector<std::string> payments(const std::string& mastery);
  static void raise(int64_t hero, const std::string& way, Callback<> done);

  // Points of potential that a draw has found, for each stat that grows. The player takes them, or draws again.
  struct Potential {
    std::string stat;  // "MaxHP"
    int32_t held = 0, drawn = 0;
    float each = 0;  // what a point is worth
  };
  using Draw = OrderedMap<std::string, int32_t>;
  static std::vector<Potential> potential(const NotNull<HeroData>& hero, const Draw& draw);
  static void drawPotential(int64_t hero, Callback<const Draw&> done);
  static void usePotential(int64_t hero, const Draw& draw, bool isUsed);

  // What binds a hero to others, or to a thing.
  struct Fate {
    std::string name, info, effect, missing;  // the stars or the awakening that the hero lacks
    std::shared_ptr<Sprite> icon;
    bool holds = false;
    std::vector<DisplayItem> partners;  // `missing`: not in the lineup, or not worn
  };
  static std::vector<Fate> fates(const NotNull<HeroData>& hero, BattleLineupType lineup);

  // Some ways can be gone anew: `costs` is the price, `gains` what comes back.
  struct Return {
    std::vector<CostLine> costs, gains;
    std::string missing;
  };
  static Return rebirth(const NotNull<HeroData>& hero, const std::string& way);
  static void beginAnew(const NotNull<HeroData>& hero, const std::string& way);

  static std::vector<std::shared_ptr<HeroData>> dismissible();  // the weakest first
  static Return dismissal(const NotNull<HeroData>& hero);
  static void dismiss(const NotNull<HeroData>& hero);
  static void lock(const NotNull<HeroData>& hero, bool isLocked);  // a locked one is never dismissed
};

}  // namespace Ostra
