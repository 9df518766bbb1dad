#include "viewmodels/SoldierViewModel.h"

#include <algorithm>

#include "account/ModeServerMessages.h"
#include "account/PlayerInfo.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "core/Session.h"
#include "heroes/BuildingAddress.h"
#include "heroes/CombatPowerTracker.h"
#include "heroes/DraftModel.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "net/messages/ServerRecords.h"
#include "rules/Daily.h"
#include "rules/Gear.h"
#include "rules/JobConditions.h"
#include "rules/JobTimes.h"
#include "state/CityHooks.h"
#include "state/Gains.h"
#include "tables/ExcelData.h"
#include "tables/Unit_draftTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/unitTableItem.h"
#include "ui/Screens.h"
#include "viewmodels/UpgradeOffer.h"

namespace Ostra {

namespace {

using Gains = std::vector<ServerDataSynchronize::ReqVO>;
using GameData::PlayerHeroData, GameData::PlayerSoldierData;
using Soldier = std::shared_ptr<SoldierModel>;

constexpr const char* kDraftOffice = "TID_BUILDING_ZHENGBINGSUO";

BuildingAddress draftOffice() { return {"Draft", cityHooks().buildingId(kDraftOffice)}; }

const buildingsTableItem* draftOfficeRow() {  // null before it is built
  const std::string row = cityHooks().buildingRow(kDraftOffice);
  return row.empty() ? nullptr : ExcelData::GetbuildingsTableItem(row);
}

rules::BuildingWorkload draftBuilding() {
  const PlayerInfo::City& city = PlayerInfo::Instance().MapRawData();
  const auto office = city ? city->GetBuildingDataByBuildTID(kDraftOffice) : nullptr;
  if (!office) return {};
  return {office->level, office->is_Creating != 0, SoldierViewModel::arriving() > 0 ? 1 : 0};
}

std::shared_ptr<Sprite> iconOfDraft(const Unit_draftTableItem& row) {
  const auto price = rules::pricesOf(loadedTables(), row.CostReq);
  if (price.empty()) return nullptr;
  const ReqBaseData thing(price.front().catalog, price.front().type, 1);
  return iconOf(thing.IconType, thing.Icon);
}

rules::GearUpgradeRules upgradeRules() { return rules::GearUpgradeRules(loadedTables()); }

std::string specialitiesOf(const SoldierModel& soldier) {  // empty: it has none
  std::string effects;
  for (const auto& [id, speciality] : soldier.SoldierSpecialDic) effects += effectText(speciality.SpecialEffect);
  return effects;
}

}  // namespace

// --- Drafts.

std::vector<Offer> SoldierViewModel::drafts() {
  const buildingsTableItem* const office = draftOfficeRow();
  std::vector<Offer> offers;
  for (const Unit_draftTableItem& row : ExcelData::GetUnit_draftDic()) {
    Offer offer{.tid = std::string(row.ListID),
        .name = textOf(row.NameTextID),
        .info = textOf(row.InfoTextID),
        .icon = iconOfDraft(row),
        .time = DisplayItems::duration(rules::shortened(row.CostTime, office ? office->DraftTimeRate : 0)),
        .costs = CostLine::of(rules::pricesOf(loadedTables(), row.CostReq))};
    const rules::MissingJobConditions obstacles = rules::missingConditions(row, draftBuilding());
    offer.needs(!obstacles.level, "UI_Draft_NeedLevel", {row.DraftLevel});
    offer.needs(!obstacles.construction, "UI_Draft_Closed");
    offer.needs(!obstacles.jobs, secondsLeft() > 0 ? "UI_Draft_Busy" : "UI_Draft_First");
    offer.needs(rules::mayDraft(row, PlayerInfo::Instance().GetRecruitUnitNum(offer.tid)), "UI_Recruit_Tomorrow");
    offer.needs(PlayerSoldierData::Instance().CheckHousingNum(row.Num), "UI_Draft_Full");
    offer.needsCosts();
    offers.push_back(std::move(offer));
  }
  return offers;
}

void SoldierViewModel::draft(const std::string& tid, Callback<> done) {
  const Unit_draftTableItem* const row = ExcelData::GetUnit_draftTableItem(tid);
  const buildingsTableItem* const office = draftOfficeRow();
  const auto offers = drafts();
  const auto chosen = std::ranges::find(offers, tid, &Offer::tid);
  if (!row || !office || chosen == offers.end() || !chosen->missing.empty()) return;
  const auto begun = session().serverNow();
  const auto end = begun + std::chrono::seconds(rules::shortened(row->CostTime, office->DraftTimeRate));
  const int32_t num = row->Num;
  draftOffice().ask<Json>(
      C2S_Unit_Draft{tid},
      [tid, end, num, done](const Json&) {
        *DraftModel::DraftLevel = cityHooks().buildingLevel(kDraftOffice);
        DraftModel::SetDraftType(tid, end);
        DraftModel::DraftCount(num);
        PlayerInfo::Instance().AddRecruitUnitNum(tid, 1);
        done();
      },
      begun);
}

int32_t SoldierViewModel::arriving() { return DraftModel::DraftCount(); }
int32_t SoldierViewModel::secondsLeft() { return std::max(0, DraftModel::GetLastDraftSeconds()); }

Work SoldierViewModel::coming() {
  const Unit_draftTableItem* const row =
      arriving() > 0 ? ExcelData::GetUnit_draftDic().find(DraftModel::DraftType()) : nullptr;
  Work draft{.name = textOf("UI_Draft_Coming", {arriving()})};
  if (arriving() > 0) draft.tid = "Draft";
  if (row) {
    const buildingsTableItem* const office = draftOfficeRow();
    draft.icon = iconOfDraft(*row);
    draft.setTime(secondsLeft(), rules::shortened(row->CostTime, office ? office->DraftTimeRate : 0));
  }
  return draft;
}

void SoldierViewModel::receive(Callback<> done) {
  if (arriving() == 0 || secondsLeft() > 0) return;
  draftOffice().ask<Gains>(C2S_Unit_Draft_Reward(), [done](const Gains& come) {
    DraftModel::DraftCount(0);
    done();
    showRewards(come);
  });
}

// --- Upgrades.

std::vector<Soldier> SoldierViewModel::soldiers() {
  const auto all = PlayerSoldierData::Instance().GetAllValues();
  std::vector<Soldier> sorted;
  std::ranges::copy_if(all, std::back_inserter(sorted), [](const Soldier& each) { return each->tableSoldier; });
  std::ranges::stable_sort(
      sorted, std::greater(), [](const Soldier& each) { return std::pair(each->tableSoldier->Quality, each->levels); });
  return sorted;
}

Soldier SoldierViewModel::at(const NotNull<HeroData>& hero, int32_t slot) {
  return hero->AddditionSoldier[static_cast<size_t>(slot) % HeroData::kSlots];
}

bool SoldierViewModel::isOwn(const NotNull<SoldierModel>& soldier) {
  return PlayerSoldierData::Instance().GetDataByKey(soldier->GUID) == soldier;
}

std::string SoldierViewModel::stats(const NotNull<SoldierModel>& soldier) {
  std::string lines;
  for (const auto& [stat, value] : soldier->GetSupportProperty())
    lines += (lines.empty() ? "" : "\n") + statLine(stat, static_cast<float>(value), static_cast<float>(value));
  return lines;
}

Offer SoldierViewModel::level(const NotNull<SoldierModel>& soldier) {
  const unitTableItem& now = *soldier->tableSoldier;
  Offer offer{.tid = std::to_string(soldier->GUID),
      .name = textOf(now.TIDName),
      .icon = iconOf(IconType::SoldierIcon, now.Icon),
      .level = soldier->levels,
      .time = textOf("UI_Step_Stage", {soldier->levels})};
  const rules::NextUpgrade step = upgradeRules().soldierLevel(now);
  const unitTableItem* const next = upgradeRules().soldierAt(now.ClientName, soldier->levels + 1);
  if (step && next)
    for (const auto& [stat, value] : soldier->GetSupportProperty())
      offer.info += gainOf(stat, static_cast<float>(value), next->GetValue(stat).as<float>());
  offerUpgrade(offer, step, soldier->levels, 0);
  return offer;
}

void SoldierViewModel::raise(const NotNull<SoldierModel>& soldier, Callback<> done) {
  if (!level(soldier).missing.empty()) return;
  draftOffice().ask<Json>(C2S_Unit_Upgrade{soldier->GUID, 1}, [soldier, done](const Json&) {
    soldier->LevelUp();
    if (const auto leader = soldier->BindingHeroData()) PlayerHeroData::Instance().UpdateData(leader->GUID, leader);
    done();
  });
}

Offer SoldierViewModel::speciality(const NotNull<SoldierModel>& soldier) {
  Offer offer{.tid = "speciality",
      .name = textOf("UI_Soldier_Speciality"),
      .icon = iconOf(IconType::SoldierIcon, soldier->tableSoldier->Icon)};
  offer.info = specialitiesOf(*soldier);
  if (offer.info.empty()) offer.info = textOf("UI_Soldier_NoSpeciality");
  offerUpgrade(offer, upgradeRules().speciality(*soldier->tableSoldier), soldier->levels, 0);
  return offer;
}

void SoldierViewModel::refresh(const NotNull<SoldierModel>& soldier, Callback<> done) {
  using Specialities = std::vector<GameModel::ProtocolStructure::SoldierSpeciality>;
  if (!speciality(soldier).missing.empty()) return;
  draftOffice().ask<Specialities>(C2S_Unit_Speciality_Refresh{soldier->GUID}, [soldier, done](const Specialities& now) {
    soldier->SetSoldierSpecial(now);
    SoldierPracticeModel::AddSoldierRefreshCount(soldier->GUID, 1);
    if (const auto leader = soldier->BindingHeroData()) PlayerHeroData::Instance().UpdateData(leader->GUID, leader);
    done();
  });
}

void SoldierViewModel::lead(int64_t heroId, int32_t slot, const Soldier& soldier) {
  const auto hero = PlayerHeroData::Instance().GetDataByKey(heroId);
  if (!hero || (soldier && !rules::canBeLed(*soldier->tableSoldier, hero->Level))) return;
  const Soldier led = hero->AddditionSoldier.at(static_cast<size_t>(slot));
  const CombatPowerTracker combatPower = CombatPowerTracker::ofHero(heroId);
  if (soldier) {
    BuildingAddress::townHall().send(C2S_Hanger_Update_Unit{heroId, slot, soldier->GUID});
    if (const auto leader = soldier->BindingHeroData())
      PlayerHeroData::Instance().SetSoldier(leader->GUID, nullptr, soldier->BindingHeroIndex);
  } else if (led) {
    BuildingAddress::townHall().send(C2S_Hanger_Remove_Unit{heroId, led->GUID});
  }
  PlayerHeroData::Instance().SetSoldier(heroId, soldier, slot);
  combatPower.showChange();
}

// Fills the hero's empty slots with the best free soldiers that the hero can lead.
void SoldierViewModel::fill(int64_t heroId) {
  const auto hero = PlayerHeroData::Instance().GetDataByKey(heroId);
  if (!hero) return;
  const CombatPowerTracker combatPower = CombatPowerTracker::ofHero(heroId);
  C2S_AddUnitServerMessage::Soldiers chosen;
  std::vector<Soldier> free = soldiers();
  std::erase_if(free, [](const Soldier& each) { return bool(each->BindingHeroData()); });
  const bool areNoneFree = free.empty();
  std::erase_if(free, [&](const Soldier& each) { return !rules::canBeLed(*each->tableSoldier, hero->Level); });
  const bool isFull = std::ranges::count(hero->AddditionSoldier, nullptr) == 0;
  for (size_t slot = 0, next = 0; slot < HeroData::kSlots && next < free.size(); ++slot) {
    if (hero->AddditionSoldier[slot]) continue;
    chosen[static_cast<int32_t>(slot)] = free[next];
    PlayerHeroData::Instance().SetSoldier(heroId, free[next++], static_cast<int32_t>(slot));
  }
  if (chosen.empty())
    return screens().DriftAlertName(isFull        ? "UI_Soldier_Full"
                                    : areNoneFree ? "UI_Soldier_NoneFree"
                                                  : "UI_Soldier_NeedLevel");
  ValueList arguments = {heroId, static_cast<int32_t>(chosen.size())};
  for (const auto& [place, soldier] : chosen) arguments.insert(arguments.end(), {place, soldier->GUID});
  C2S_AddUnitServerMessage::Instance().SendAddUnitServerMessage(chosen, arguments);
  combatPower.showChange();
}

std::vector<Soldier> SoldierViewModel::evolvable(int32_t quality) {
  std::vector<Soldier> all = soldiers();
  std::erase_if(all, [&](const Soldier& each) {
    return each->BindingHeroData() || each->isLock || (quality != 0 && each->tableSoldier->Quality != quality) ||
           upgradeRules().evolved(each->tableSoldier->Quality).empty();
  });
  std::ranges::reverse(all);
  return all;
}

std::string SoldierViewModel::lostByEvolving(const std::vector<int64_t>& soldiers) {
  std::vector<QDNWDef::DefReq> paid;
  std::string specialities;
  for (const int64_t id : soldiers) {
    const Soldier soldier = PlayerSoldierData::Instance().GetDataByKey(id);
    if (!soldier) continue;
    for (int32_t level = 2; level <= soldier->levels; ++level)
      if (const unitTableItem* const row = upgradeRules().soldierAt(soldier->tableSoldier->ClientName, level))
        std::ranges::move(QDNWDef::DefInstance::createDefReqs(row->UpgradeCostReq), std::back_inserter(paid));
    specialities += specialitiesOf(*soldier);
  }
  std::string lost;
  for (const CostLine& line : DisplayItems::gains(mergeEqualGains(paid)))
    lost += fmt::format("{}{}×{}", lost.empty() ? "" : "，", line.name, line.num);
  if (!specialities.empty())
    lost += fmt::format("{}{}：{}", lost.empty() ? "" : "\n", textOf("UI_Soldier_Speciality"), specialities);
  return lost;
}

void SoldierViewModel::evolve(const std::vector<int64_t>& soldiers, Callback<> done) {
  if (soldiers.size() != rules::kSoldiersToEvolve) return;
  draftOffice().ask<Gains>(C2S_Unit_Evolution{soldiers}, [done](const Gains& come) {
    done();
    showRewards(come);
  });
}

const MemberTable<SoldierViewModel> kSoldierViewModel = {
    Members<&SoldierViewModel::drafts, &SoldierViewModel::draft, &SoldierViewModel::arriving,
        &SoldierViewModel::secondsLeft, &SoldierViewModel::coming, &SoldierViewModel::receive,
        &SoldierViewModel::soldiers, &SoldierViewModel::level, &SoldierViewModel::raise, &SoldierViewModel::at,
        &SoldierViewModel::isOwn, &SoldierViewModel::stats, &SoldierViewModel::speciality, &SoldierViewModel::refresh,
        &SoldierViewModel::lead, &SoldierViewModel::fill, &SoldierViewModel::evolvable,
        &SoldierViewModel::lostByEvolving, &SoldierViewModel::evolve>{},
    {"leave", +[](int64_t heroId, int32_t slot) { SoldierViewModel::lead(heroId, slot, nullptr); }},
};

}  // namespace Ostra
