#pragma once

#include <string>
#include <vector>

#include "values/Callback.h"
#include "viewmodels/Offer.h"
#include "world/Clock.h"

// What the workshop, the research of tactics and the market do for the player, ready to be shown.
namespace Ostra {

struct BuildingBuffData;

struct WorkshopViewModel {
  static std::vector<Offer> products();
  static void make(const std::string& tid);
  static std::vector<Work> jobs();  // in their order; one can be taken when no time is left
  static void takeProducts();       // all that are done
};

struct StudyViewModel {
  static std::vector<Offer> tactics();
  static void study(const std::string& tid);
  static Work studied();
};

struct SpoilViewModel {  // which the module keeps
  static Offer spoil(const std::string& type);
  static Work opening(const std::string& type, WallTime end);
  static WallTime open(int64_t id, const std::string& type);              // when it will be
  static WallTime sooner(WallTime end, const BuildingBuffData& speedUp);  // of what lies there already
  static void take(int64_t id, Callback<> done);                          // what was in it
};

struct ShopViewModel {
  static std::vector<Offer> goods(const std::string& shop);  // "Item", "Honor"
  static void buy(const std::string& tid, Callback<> done);

  // What the travelling merchant has today, and others for a price.
  static void askRarities(bool areOthers, Callback<std::vector<Offer>> answer);
  static void buyRarity(const std::string& tid, Callback<> done);
};

}  // namespace Ostra
