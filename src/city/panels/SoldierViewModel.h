#pragma once

#include <memory>
#include <string>
#include <vector>

#include "heroes/HeroData.h"
#include "heroes/SoldierModel.h"
#include "values/Callback.h"
#include "values/NotNull.h"
#include "viewmodels/Offer.h"

// How soldiers come, whom they follow and what they become, ready to be shown.
namespace Ostra {

struct SoldierViewModel {
  static std::vector<Offer> drafts();
  static void draft(const std::string& tid, Callback<> done);
  static int32_t arriving();     // soldiers of the draft that was begun; 0: none was
  static int32_t secondsLeft();  // until they are there
  static Work coming();          // the draft itself
  static void receive(Callback<> done);

  static std::vector<std::shared_ptr<SoldierModel>> soldiers();                          // the best first
  static std::shared_ptr<SoldierModel> at(const NotNull<HeroData>& hero, int32_t slot);  // none: it is empty
  static bool isOwn(const NotNull<SoldierModel>& soldier);
  static std::string stats(const NotNull<SoldierModel>& soldier);  // text with the bonus for the hero that leads it
  static Offer level(const NotNull<SoldierModel>& soldier);
  static void raise(const NotNull<SoldierModel>& soldier, Callback<> done);

  static Offer speciality(const NotNull<SoldierModel>& soldier);  // another one
  static void refresh(const NotNull<SoldierModel>& soldier, Callback<> done);

  static void lead(int64_t heroId, int32_t slot, const std::shared_ptr<SoldierModel>& soldier);  // none: he leaves
  static void fill(int64_t heroId);

  // Three of one quality become one of the next. 0: of any quality.
  static std::vector<std::shared_ptr<SoldierModel>> evolvable(int32_t quality);
  static void evolve(const std::vector<int64_t>& soldiers, Callback<> done);
};

}  // namespace Ostra
