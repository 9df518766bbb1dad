#pragma once

#include <memory>
#include <string>
#include <vector>

#include "heroes/HeroData.h"
#include "panels/CityOffers.h"
#include "values/Callback.h"

// Whom the player can recruit, and what makes heroes stronger, ready to be shown. `tid` is what an offer is taken by.
namespace Ostra {

struct HeroOffers {
  static std::vector<std::shared_ptr<HeroData>> heroes();  // the strongest first

  static std::vector<CityOffer> recruits();  // `time`: until the next free one
  static void recruit(const std::string& tid, Callback<> done);

  // The next level and star of a hero; `tid` is empty at the last one.
  static CityOffer level(const std::shared_ptr<HeroData>& hero);
  static CityOffer star(const std::shared_ptr<HeroData>& hero);
  static void raiseLevel(int64_t hero, Callback<> done);
  static void raiseStar(int64_t hero, Callback<> done);
};

struct SoldierOffers {
  static std::vector<CityOffer> drafts();
  static void draft(const std::string& tid, Callback<> done);
  static int32_t arriving();   // soldiers of the draft that was begun; 0: none was
  static int32_t secondsLeft();  // until they are there
  static void receive(Callback<> done);
};

}  // namespace Ostra
