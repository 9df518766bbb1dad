#include "panels/HeroOffers.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "buildings/CityScreenParams.h"
#include "core/Session.h"
#include "heroes/BuildingAddress.h"
#include "heroes/DraftModel.h"
#include "heroes/HeroHelper.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "heroes/RecruitModel.h"
#include "net/messages/ServerRecords.h"
#include "rules/Heroes.h"
#include "state/CityHandOvers.h"
#include "tables/ExcelData.h"
#include "tables/TimeHelper.h"
#include "tables/Unit_draftTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/hero_advanceTableItem.h"
#include "tables/hero_levelsTableItem.h"
#include "tables/reqTableItem.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

using Gains = std::vector<ServerDataSynchronize::ReqVO>;
using GameData::PlayerHeroData, GameData::PlayerSoldierData;

constexpr const char* kDraftOffice = "TID_BUILDING_ZHENGBINGSUO";

const buildingsTableItem* draftOffice() {  // none before it was built
  const std::string row = cityHandOvers().buildingRow(kDraftOffice);
  return row.empty() ? nullptr : ExcelData::GetbuildingsTableItem(row);
}

bool canPay(const CityOffer& offer) { return std::ranges::all_of(offer.costs, &CostLine::isEnough); }

std::vector<CostLine> costsOf(std::string_view reqListID) {
  const reqTableItem* const row = reqListID.empty() ? nullptr : ExcelData::GetreqTableItem(reqListID);
  return row ? CostLine::of(CostModel::GetCostModelListFormReq(*row)) : std::vector<CostLine>();
}

// ---- The tavern

// 0 or less: now.
int32_t secondsToFree(HeroRecruitKind kind) {
  return kind == HeroRecruitKind::Normal ? RecruitModel::GetLastHeroNormalFreeTimeSeconds()
                                         : RecruitModel::GetLastHeroSupperFreeTimeSeconds();
}

void remember(HeroRecruitKind kind, bool isFree) {
  if (kind == HeroRecruitKind::Preferential)
    ++*RecruitModel::DayRecruitPreferenceCount;
  else if (isFree)
    (kind == HeroRecruitKind::Normal ? *RecruitModel::LastHeroNormalFreeTimeStamp
                                     : *RecruitModel::LastHeroSupperFreeTimeStamp) = session().serverNow();
}

void showNew(const ServerDataSynchronize::ReqVO& gain) {
  const auto hero = PlayerHeroData::Instance().GetDataByKey(std::stoll(gain.extend2));
  if (!hero) return;
  const auto param = std::make_shared<HotScript::UI::Param::Dialog_HeroDetailInfoUIParam>();
  param->HeroData = hero;
  screens().Show("Dialog_HeroDetailInfoUI", param, true);
}

CityOffer offerOf(const rules::Recruiting& way) {
  const std::string tid = std::to_string(static_cast<int32_t>(way.kind));
  CityOffer offer{.tid = tid, .name = text("UI_Recruit_Name_" + tid), .info = text("UI_Recruit_Info_" + tid)};
  const bool takesGems = !*way.voucher;
  const CostModel price = takesGems ? CostModel("Gem", "Gem", RecruitModel::GetDayPreferenceRecruitCost())
                                    : CostModel("Ite", way.voucher, 1);
  const ReqBaseData thing(price.CostGroup, price.CostCodeName, price.CostNum);
  offer.icon = iconOf(thing.IconType, thing.Icon);
  const int32_t wait = takesGems ? 0 : secondsToFree(way.kind);
  if (wait > 0) offer.time = TimeHelper::ToTimeText(wait);
  if (takesGems || wait > 0) offer.costs = CostLine::of({price});
  if (!PlayerHeroData::Instance().CheckHousingNum(1))
    offer.missing = text("UI_Recruit_Full");
  else if (takesGems && !RecruitModel::GetIsCanDayRecruit())
    offer.missing = text("UI_Recruit_Tomorrow");
  else if (!canPay(offer))
    offer.missing = text("UI_CityOffer_Cost");
  return offer;
}

// ---- A hero

// How much of a stat a hero has, and what each level adds: first without stars, then for each of them.
struct Stat {
  const char* name;
  float BattleUnitModel::* value;
  float heroTableItem::* up;
  float heroTableItem::* upOfStar;
};
constexpr Stat kStats[] = {
    {"Property_MaxHP", &BattleUnitModel::MaxHP, &heroTableItem::MaxHPUp, &heroTableItem::MaxHPUp_Advance},
    {"Property_SecondAttack", &BattleUnitModel::SecondAttack, &heroTableItem::SecondAttackUp,
        &heroTableItem::SecondAttackUp_Advance},
    {"Property_Defence", &BattleUnitModel::Defence, &heroTableItem::DefenceUp, &heroTableItem::DefenceUp_Advance},
    {"Property_Technique", &BattleUnitModel::Technique, &heroTableItem::TechniqueUp,
        &heroTableItem::TechniqueUp_Advance},
};

template <class Gain>
std::string statsOf(const HeroData& hero, const Gain& gain) {
  std::string lines;
  const auto model = hero.GetBattleUnitModel(BattleLineupType::Attack);
  for (const Stat& stat : kStats) {
    lines += fmt::format("{}{}  {:.0f}", lines.empty() ? "" : "\n", text(stat.name), (*model).*stat.value);
    if (const float more = gain(stat); more >= 0.5f) lines += fmt::format("  <color=#87FF7E>+{:.0f}</color>", more);
  }
  return lines;
}

rules::HeroGrowth growth() { return {ExcelData::Gethero_levelsDic(), ExcelData::Gethero_advanceDic()}; }

CityOffer offerFor(const HeroData& hero) {
  return {.tid = std::to_string(hero.GUID),
      .name = text(hero.NameTextID),
      .icon = iconOf(IconType::HeroIcon, hero.Icon),
      .level = hero.Level};
}

// The server pays for it at once, and the hero has it when it has answered.
template <class Request, class Change>
void raise(const Request& request, const Change& change, Callback<> done) {
  BuildingAddress::heroTraining().ask<Json>(request, [change, done](const Json&) {
    change();
    done();
  });
}

}  // namespace

std::vector<std::shared_ptr<HeroData>> HeroOffers::heroes() {
  std::vector<std::pair<int32_t, std::shared_ptr<HeroData>>> all;
  for (const auto& hero : PlayerHeroData::Instance().GetAllValues())
    if (hero->heroTableItem) all.emplace_back(-HeroHelper::GetHeroBattleValue(*hero, BattleLineupType::Attack), hero);
  std::ranges::stable_sort(all, {}, &std::pair<int32_t, std::shared_ptr<HeroData>>::first);
  std::vector<std::shared_ptr<HeroData>> heroes;
  for (auto& [value, hero] : all) heroes.push_back(std::move(hero));
  return heroes;
}

std::vector<CityOffer> HeroOffers::recruits() {
  std::vector<CityOffer> offers;
  for (const rules::Recruiting& way : rules::kRecruiting) offers.push_back(offerOf(way));
  return offers;
}

void HeroOffers::recruit(const std::string& tid, Callback<> done) {
  const auto way = std::ranges::find_if(rules::kRecruiting,
      [&](const rules::Recruiting& each) { return std::to_string(static_cast<int32_t>(each.kind)) == tid; });
  if (way == std::end(rules::kRecruiting) || !offerOf(*way).missing.empty()) return;
  const HeroRecruitKind kind = way->kind;
  const bool isFree = *way->pause && secondsToFree(kind) < 1;
  BuildingAddress::heroTraining().ask<Gains>(
      C2S_Trainhero_Train_Hero{kind, isFree}, [kind, isFree, done](const Gains& come) {
        remember(kind, isFree);
        done();
        for (const auto& hero : come) showNew(hero);
      });
}

CityOffer HeroOffers::level(const std::shared_ptr<HeroData>& hero) {
  const heroTableItem& kind = *hero->heroTableItem;
  CityOffer offer = offerFor(*hero);
  const auto* const next = growth().nextLevel(kind, hero->Level, hero->Star);
  offer.info = statsOf(*hero, [&](const Stat& stat) {
    return next ? kind.*stat.up + static_cast<float>(hero->Star) * kind.*stat.upOfStar : 0.f;
  });
  if (!next) {
    offer.tid.clear();
    offer.missing = text(growth().nextStar(kind, hero->Star) ? "UI_Hero_NeedStar" : "UI_BuildingUpgrade_03");
    return offer;
  }
  offer.costs = CostLine::of({CostModel("Tok", kind.LevelExp, next->GetQualityExpByIndex(kind.Quality))});
  if (PlayerInfo::Pd().level() < next->CityLevel)
    offer.missing = text("UI_CityOffer_Level", {next->CityLevel});
  else if (!canPay(offer))
    offer.missing = text("UI_CityOffer_Cost");
  return offer;
}

CityOffer HeroOffers::star(const std::shared_ptr<HeroData>& hero) {
  const heroTableItem& kind = *hero->heroTableItem;
  CityOffer offer = offerFor(*hero);
  const auto* const next = growth().nextStar(kind, hero->Star);
  offer.info = statsOf(*hero,
      [&](const Stat& stat) { return next ? static_cast<float>(hero->Level - 1) * kind.*stat.upOfStar : 0.f; });
  if (!next) {
    offer.tid.clear();
    offer.missing = text("UI_Hero_LastStar");
    return offer;
  }
  offer.costs = costsOf(growth().atStar(kind, hero->Star)->ReqID);
  if (hero->Level < next->ReqLevel)
    offer.missing = text("UI_Hero_NeedLevel", {next->ReqLevel});
  else if (!canPay(offer))
    offer.missing = text("UI_CityOffer_Cost");
  return offer;
}

void HeroOffers::raiseLevel(int64_t hero, Callback<> done) {
  raise(C2S_Trainhero_Train_Hero_Upgrade{hero, 1}, [hero] { PlayerHeroData::Instance().ChangeLevel(hero, 1); }, done);
}

void HeroOffers::raiseStar(int64_t hero, Callback<> done) {
  const auto change = [hero] {
    if (const auto raised = PlayerHeroData::Instance().GetDataByKey(hero))
      PlayerHeroData::Instance().SetStar(hero, raised->Star + 1);
  };
  raise(C2S_Trainhero_Train_Hero_Advanced{hero}, change, done);
}

// ---- Soldiers

std::vector<CityOffer> SoldierOffers::drafts() {
  const buildingsTableItem* const office = draftOffice();
  std::vector<CityOffer> offers;
  for (const Unit_draftTableItem& row : ExcelData::GetUnit_draftDic()) {
    CityOffer offer{.tid = std::string(row.ListID),
        .name = text(row.NameTextID),
        .info = text(row.InfoTextID),
        .time = TimeHelper::ToTimeText(rules::draftSeconds(row.CostTime, office ? office->DraftTimeRate : 0)),
        .costs = costsOf(row.CostReq)};
    if (!offer.costs.empty()) offer.icon = offer.costs.front().icon;
    if (!office || office->Level < row.DraftLevel)
      offer.missing = text("UI_Draft_NeedLevel", {row.DraftLevel});
    else if (arriving() > 0)
      offer.missing = text("UI_Draft_Busy");
    else if (!PlayerSoldierData::Instance().CheckHousingNum(row.Num))
      offer.missing = text("UI_Draft_Full");
    else if (!canPay(offer))
      offer.missing = text("UI_CityOffer_Cost");
    offers.push_back(std::move(offer));
  }
  return offers;
}

void SoldierOffers::draft(const std::string& tid, Callback<> done) {
  const Unit_draftTableItem* const row = ExcelData::GetUnit_draftTableItem(tid);
  const buildingsTableItem* const office = draftOffice();
  if (!row || !office || arriving() > 0) return;
  const auto begun = session().serverNow();
  const auto end = begun + std::chrono::seconds(rules::draftSeconds(row->CostTime, office->DraftTimeRate));
  const int32_t num = row->Num;
  ask<Json>(
      C2S_Unit_Draft{tid}, "Draft", cityHandOvers().buildingId(kDraftOffice),
      [tid, end, num, done](const Json&) {
        *DraftModel::DraftLevel = cityHandOvers().buildingLevel(kDraftOffice);
        DraftModel::SetDraftType(tid, end);
        DraftModel::DraftCount(num);
        done();
      },
      begun);
}

int32_t SoldierOffers::arriving() { return DraftModel::DraftCount(); }
int32_t SoldierOffers::secondsLeft() { return std::max(0, DraftModel::GetLastDraftSeconds()); }

void SoldierOffers::receive(Callback<> done) {
  if (arriving() == 0 || secondsLeft() > 0) return;
  ask<Gains>(C2S_Unit_Draft_Reward(), "Draft", cityHandOvers().buildingId(kDraftOffice), [done](const Gains& come) {
    DraftModel::DraftCount(0);
    done();
    CityOffers::showGains(come);
  });
}

const Described<HeroOffers> kHeroOffers = {
    {"heroes", &HeroOffers::heroes},
    {"recruits", &HeroOffers::recruits},
    {"recruit", &HeroOffers::recruit},
    {"level", &HeroOffers::level},
    {"star", &HeroOffers::star},
    {"raiseLevel", &HeroOffers::raiseLevel},
    {"raiseStar", &HeroOffers::raiseStar},
};

const Described<SoldierOffers> kSoldierOffers = {
    {"drafts", &SoldierOffers::drafts},
    {"draft", &SoldierOffers::draft},
    {"arriving", &SoldierOffers::arriving},
    {"secondsLeft", &SoldierOffers::secondsLeft},
    {"receive", &SoldierOffers::receive},
};

}  // namespace Ostra
