#include "viewmodels/HeroViewModel.h"

#include <algorithm>

#include "buildings/CityScreenParams.h"
#include "core/Session.h"
#include "heroes/BuildingAddress.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/RecruitModel.h"
#include "net/messages/ServerRecords.h"
#include "rules/Heroes.h"
#include "tables/ExcelData.h"
#include "tables/heroTableItem.h"
#include "ui/Screens.h"
#include "viewmodels/UpgradeOffer.h"

// Recruiting heroes in the tavern.
namespace Ostra {

namespace {

using Gains = std::vector<ServerDataSynchronize::ReqVO>;
using Hero = std::shared_ptr<HeroData>;

GameData::PlayerHeroData& store() { return GameData::PlayerHeroData::Instance(); }

// Seconds until the next free recruit; 0 or less: it is available now.
int32_t secondsToFree(HeroRecruitKind kind) {
  return kind == HeroRecruitKind::Normal ? RecruitModel::GetLastHeroNormalFreeTimeSeconds()
                                         : RecruitModel::GetLastHeroSupperFreeTimeSeconds();
}

void countRecruit(HeroRecruitKind kind, bool isFree) {
  if (kind == HeroRecruitKind::Preferential)
    ++*RecruitModel::DayRecruitPreferenceCount;
  else if (kind == HeroRecruitKind::Soul)
    RecruitModel::HeroSoulReruitCount(RecruitModel::HeroSoulReruitCount() + 1);
  else if (isFree)
    (kind == HeroRecruitKind::Normal ? *RecruitModel::LastHeroNormalFreeTimeStamp
                                     : *RecruitModel::LastHeroSupperFreeTimeStamp) = session().serverNow();
}

void showRecruits(const Gains& come) {
  if (come.size() > 1) {
    std::vector<Hero> heroes;
    for (const auto& each : come)
      if (const Hero hero = store().GetDataByKey(std::stoll(each.extend2))) heroes.push_back(hero);
    return void(screens().Show("Dialog_NewHeroes", TypeConverter<std::vector<Hero>>::toValue(heroes)));
  }
  const Hero hero = come.empty() ? nullptr : store().GetDataByKey(std::stoll(come.front().extend2));
  if (!hero) return;
  const auto param = std::make_shared<HotScript::UI::Param::Dialog_HeroDetailInfoUIParam>();
  param->HeroData = hero;
  screens().Show("Dialog_HeroDetailInfoUI", param, true);
  screens().Show("Panel_HeroComes", hero);
}

const rules::RecruitOffer* recruitingNamed(const std::string& tid) {
  const auto& all = rules::recruitOffers();
  const auto way = std::ranges::find_if(
      all, [&](const rules::RecruitOffer& each) { return std::to_string(static_cast<int32_t>(each.kind)) == tid; });
  return way == all.end() ? nullptr : &*way;
}

bool isOverForToday(HeroRecruitKind kind) {
  if (kind == HeroRecruitKind::Preferential) return !RecruitModel::GetIsCanDayRecruit();
  // IsCanHeroSoulRecruit returns true if no recruit is left: its name says the opposite.
  return kind == HeroRecruitKind::Soul && RecruitModel::IsCanHeroSoulRecruit();
}

Offer offerOf(const rules::RecruitOffer& way) {
  const std::string tid = std::to_string(static_cast<int32_t>(way.kind));
  Offer offer{.tid = tid, .name = textOf("UI_Recruit_Name_" + tid), .info = textOf("UI_Recruit_Info_" + tid)};
  rules::Price price = way.voucher;
  if (price.num == 0) price.num = RecruitModel::GetDayPreferenceRecruitCost();
  const ReqBaseData thing(price.catalog, price.type, price.num);
  offer.icon = iconOf(thing.IconType, thing.Icon);
  const int32_t wait = *way.pause ? secondsToFree(way.kind) : 0;
  if (wait > 0) offer.time = DisplayItems::duration(wait);
  if (!*way.pause || wait > 0) offer.costs = CostLine::of({price});
  offer.needs(store().CheckHousingNum(1), "UI_Recruit_Full");
  offer.needs(!isOverForToday(way.kind), "UI_Recruit_Tomorrow");
  offer.needsCosts();
  return offer;
}

}  // namespace

std::vector<Offer> HeroViewModel::recruits() {
  std::vector<Offer> offers;
  for (const rules::RecruitOffer& way : rules::recruitOffers()) offers.push_back(offerOf(way));
  return offers;
}

Offer HeroViewModel::tenRecruits(const std::string& tid) {
  constexpr int32_t kTen = 10;
  const rules::RecruitOffer* const way = recruitingNamed(tid);
  if (!way || !way->isInTens) return {};
  Offer offer{.tid = tid, .costs = CostLine::of({{way->voucher.catalog, way->voucher.type, way->voucher.num * kTen}})};
  offer.needs(store().CheckHousingNum(1), "UI_Recruit_Full");
  offer.needs(store().CheckHousingNum(kTen), "UI_Recruit_NoTen", {kTen});
  offer.needsCosts();
  return offer;
}

std::vector<DisplayItem> HeroViewModel::comers(const std::string& tid) {
  const rules::RecruitOffer* const way = recruitingNamed(tid);
  std::vector<DisplayItem> all;
  for (const heroTableItem& hero : ExcelData::GetheroDic())
    if (way && hero.IsShow == 1 && hero.Quality >= way->lowest && hero.Quality <= way->highest)
      all.push_back(DisplayItems::of("Her", hero.ListID));
  std::ranges::stable_sort(all, std::greater(), &DisplayItem::quality);
  return all;
}

void HeroViewModel::recruit(const std::string& tid, bool isTen, Callback<> done) {
  const rules::RecruitOffer* const way = recruitingNamed(tid);
  if (!way) return;
  const Offer offer = isTen ? tenRecruits(tid) : offerOf(*way);
  if (offer.tid.empty() || !offer.missing.empty()) return;
  const HeroRecruitKind kind = way->kind;
  const bool isFree = !isTen && offer.costs.empty();
  const auto come = [=](const Gains& heroes) {
    if (kind == HeroRecruitKind::Large) *RecruitModel::HeroLargeRecruitCount += static_cast<int32_t>(heroes.size());
    if (!isTen) countRecruit(kind, isFree);
    done();
    showRecruits(heroes);
  };
  if (isTen)
    BuildingAddress::heroTraining().ask<Gains>(C2S_Trainhero_Train_Hero_10{kind}, come);
  else
    BuildingAddress::heroTraining().ask<Gains>(C2S_Trainhero_Train_Hero{kind, isFree}, come);
}

}  // namespace Ostra
