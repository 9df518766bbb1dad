#pragma once

#include <memory>
#include <string>
#include <vector>

#include "heroes/HeroData.h"
#include "heroes/SoldierModel.h"
#include "reflection/NotNull.h"
#include "values/Callback.h"
#include "viewmodels/Offer.h"

// Drafts, upgrades and specialities of soldiers, and the heroes that lead them, as data for screens.
namespace Ostra {

struct SoldierViewModel {
  static std::vector<Offer> drafts();
  static void draft(const std::string& tid, Callback<> done);
  static int32_t arriving();             // soldiers of the current draft; 0: there is none
  static int32_t secondsLeft();          // until the soldiers arrive
  static Work coming();                  // the current draft
  static void receive(Callback<> done);  // takes the soldiers of the finished draft

  static std::vector<std::shared_ptr<SoldierModel>> soldiers();                          // best first
  static std::shared_ptr<SoldierModel> at(const NotNull<HeroData>& hero, int32_t slot);  // null: the slot is empty
  static bool isOwn(const NotNull<SoldierModel>& soldier);
  // Returns lines of text with the stats that the soldier gives to the hero that leads it.
  static std::string stats(const NotNull<SoldierModel>& soldier);
  static Offer level(const NotNull<SoldierModel>& soldier);
  static void raise(const NotNull<SoldierModel>& soldier, Callback<> done);

  static Offer speciality(const NotNull<SoldierModel>& soldier);  // the specialities, and the price for new random ones
  static void refresh(const NotNull<SoldierModel>& soldier, Callback<> done);  // replaces the specialities

  // If `soldier` is null, the soldier in the slot leaves the hero.
  static void lead(int64_t heroId, int32_t slot, const std::shared_ptr<SoldierModel>& soldier);
  static void fill(int64_t heroId);

  // Evolution merges three soldiers of one quality into one of the next quality. `quality` 0: any.
  static std::vector<std::shared_ptr<SoldierModel>> evolvable(int32_t quality);
  // Returns lines of text with what the evolution of these soldiers destroys: the price of their levels, and their
  // specialities. Empty: nothing.
  static std::string lostByEvolving(const std::vector<int64_t>& soldiers);
  static void evolve(const std::vector<int64_t>& soldiers, Callback<> done);
};

}  // namespace Ostra
