#pragma once

#include <memory>
#include <string>
#include <vector>

#include "heroes/HeroData.h"
#include "panels/CityOffers.h"
#include "values/Callback.h"

// Whom the player can recruit, what makes heroes stronger, and what remains of them, ready to be shown. `tid` is what
// an offer is taken by.
namespace Ostra {

struct HeroOffers {
  static std::vector<std::shared_ptr<HeroData>> heroes();  // the strongest first

  static std::vector<CityOffer> recruits();  // `time`: until the next free one
  static void recruit(const std::string& tid, bool isTen, Callback<> done);

  // Ways in which a hero rises: "Level", "Star", "Breakthrough", "Awakening", "Foster", or one of his masteries. The
  // offer has no `tid` when he can rise no more.
  static CityOffer step(const std::shared_ptr<HeroData>& hero, const std::string& way);
  static std::vector<std::string> ways(const std::shared_ptr<HeroData>& hero);  // all of them but level and stars
  static void raise(int64_t hero, const std::string& way, Callback<> done);

  // Some ways can be gone anew: `costs` is the price, `gains` what comes back.
  struct Return {
    std::vector<CostLine> costs, gains;
    std::string missing;
  };
  static Return rebirth(const std::shared_ptr<HeroData>& hero, const std::string& way);
  static void beginAnew(const std::shared_ptr<HeroData>& hero, const std::string& way);

  static std::vector<std::shared_ptr<HeroData>> dismissible();  // the weakest first
  static Return dismissal(const std::shared_ptr<HeroData>& hero);
  static void dismiss(const std::shared_ptr<HeroData>& hero);
  static void lock(const std::shared_ptr<HeroData>& hero, bool isLocked);  // a locked one is never dismissed
};

}  // namespace Ostra
