#pragma once

#include <string>
#include <vector>

#include "panels/CityOffers.h"
#include "values/Callback.h"
#include "world/Clock.h"

// What the workshop, the research of tactics and the market do for the player, ready to be shown.
namespace Ostra {

struct WorkOffers {
  static std::vector<CityOffer> products();
  static void make(const std::string& tid);
  // In their order. `built` of `most` seconds have passed; it can be taken when all have.
  static std::vector<CityOffer> jobs();
  static void takeProducts();  // all that are done
};

struct StudyOffers {
  static std::vector<CityOffer> tactics();
  static void study(const std::string& tid);
  static CityOffer studied();  // as a job of the workshop; without a `tid` when nothing is. `costs`: to end it now
};

struct SpoilOffers {  // which the module keeps
  static CityOffer spoil(const std::string& type);
  static CityOffer opening(const std::string& type, WallTime end);  // as a job of the workshop
  static WallTime open(int64_t id, const std::string& type);        // when it will be
  static void take(int64_t id, Callback<> done);                    // what was in it
};

struct ShopOffers {
  static std::vector<CityOffer> goods(const std::string& shop);  // "Item", "Honor"
  static void buy(const std::string& tid, Callback<> done);

  // What the travelling merchant has today, and others for a price.
  static void askRarities(bool areOthers, Callback<std::vector<CityOffer>> answer);
  static void buyRarity(const std::string& tid, Callback<> done);
};

}  // namespace Ostra
