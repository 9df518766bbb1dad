#include "viewmodels/WorkshopViewModel.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "buildings/BuildGroups.h"
#include "buildings/BuildingBuffData.h"
#include "buildings/MapRawData.h"
#include "buildings/WorkShopModel.h"
#include "core/Session.h"
#include "heroes/BattleSkillData.h"
#include "heroes/BuildingAddress.h"
#include "heroes/PlayerBattleSkillData.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "rules/JobConditions.h"
#include "rules/JobTimes.h"
#include "rules/Shops.h"
#include "state/Gains.h"
#include "state/GameRules.h"
#include "state/UserBuffManager.h"
#include "tables/ExcelData.h"
#include "tables/SpellTableItem.h"
#include "tables/SpoilTableItem.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/reqTableItem.h"
#include "tables/workTableItem.h"
#include "ui/Screens.h"
#include "world/FrameClock.h"

namespace Ostra {

namespace {

using Gains = std::vector<ServerDataSynchronize::ReqVO>;
using GameModel::ProtocolStructure::Goods;

WallTime now() { return session().serverNow(); }
int32_t secondsOf(TimeSpan time) {
  return std::max(0, static_cast<int32_t>(std::chrono::ceil<std::chrono::seconds>(time).count()));
}
std::shared_ptr<BuildingData> building(const char* tid) {
  const PlayerInfo::City& city = PlayerInfo::Instance().MapRawData();
  return city ? city->GetBuildingDataByBuildTID(tid) : nullptr;
}

rules::BuildingWorkload jobBuilding(const std::shared_ptr<BuildingData>& building, size_t jobs) {
  if (!building) return {};
  return {building->level, building->is_Creating != 0, static_cast<int32_t>(jobs)};
}

// Returns the first item in a row of the table req.
DisplayItem firstOf(std::string_view reqListID) {
  const reqTableItem* const row = ExcelData::GetreqTableItem(reqListID);
  if (!row) return {};
  DisplayItem thing = DisplayItems::of(row->GetResCatalogByIndex(0), row->GetResTypeByIndex(0));
  thing.num = row->GetResNumByIndex(0);
  if (thing.num > 1) thing.name += fmt::format(" ×{}", thing.num);
  return thing;
}

Offer offerOf(const std::string& tid, const DisplayItem& thing) {
  return {.tid = tid, .name = thing.name, .info = thing.info, .icon = thing.icon, .level = thing.quality};
}

Work workOn(const std::string& tid, const DisplayItem& thing, WallTime start, WallTime finish) {
  Work work{.tid = tid, .name = thing.name, .icon = thing.icon, .level = thing.quality};
  work.setTime(secondsOf(finish - now()), secondsOf(finish - start));
  return work;
}

}  // namespace

// --- The workshop.

std::vector<Offer> WorkshopViewModel::products() {
  const auto& works = PlayerInfo::Instance().PlayersWorks;
  const rules::BuildingWorkload workshop = jobBuilding(building(BuildTID::Work), works.size());
  const bool isAnyDone =
      std::ranges::any_of(works, [time = now()](const auto& each) { return each.second->IsCanReward(time); });
  std::vector<Offer> offers;
  for (const workTableItem& row : ExcelData::GetworkDic()) {
    Offer offer = offerOf(std::string(row.ListID), firstOf(row.OutPutReq));
    offer.time = DisplayItems::duration(row.Time);
    offer.costs = CostLine::ofReq(row.InPutReq);
    const rules::MissingJobConditions obstacles = rules::missingConditions(row, workshop);
    offer.needs(!obstacles.level, "UI_Work_NeedLevel", {row.UnlockWorkLevel});
    offer.needs(!obstacles.construction, "UI_Work_Closed");
    offer.needs(!obstacles.jobs, isAnyDone ? "UI_Work_Full" : "UI_Work_Busy");
    const std::string noRoom = GameUtility::noRoomFor(QDNWDef::DefInstance::createDefReqs(row.OutPutReq.view()));
    offer.needs(noRoom.empty(), noRoom);
    offer.needsCosts();
    offers.push_back(std::move(offer));
  }
  return offers;
}

void WorkshopViewModel::make(const std::string& tid) {
  const auto offers = products();
  const auto chosen = std::ranges::find(offers, tid, &Offer::tid);
  if (chosen == offers.end() || !chosen->missing.empty()) return;
  auto& works = PlayerInfo::Instance().PlayersWorks;
  const WallTime begun = now();
  WallTime start = begun;
  for (const auto& [id, work] : works) start = std::max(start, work->FinishTimeStamp);
  const int64_t id = works.empty() ? 0 : works.rbegin()->first + 1;
  const auto seconds = std::chrono::seconds(ExcelData::GetworkTableItem(tid)->Time);
  works[id] = std::make_shared<WorkShopModel>(id, tid, start, start + seconds, false);
  send(C2S_Work_Start{tid}, "Work", 0, begun);
}

std::vector<Work> WorkshopViewModel::jobs() {
  std::vector<Work> jobs;
  for (const auto& [id, work] : PlayerInfo::Instance().PlayersWorks) {
    if (!work->WorkTable) continue;
    jobs.push_back(
        workOn(std::to_string(id), firstOf(work->WorkTable->OutPutReq), work->StartTimeStamp, work->FinishTimeStamp));
  }
  return jobs;
}

void WorkshopViewModel::takeProducts() {
  auto& works = PlayerInfo::Instance().PlayersWorks;
  const WallTime time = now();
  std::vector<QDNWDef::DefReq> gains;
  std::erase_if(works, [&](const auto& each) {
    if (!each.second->WorkTable || !each.second->IsCanReward(time)) return false;
    send(C2S_WORK_GET_REWARD(), "Work", 0, time);
    for (QDNWDef::DefReq& gain : QDNWDef::DefInstance::createDefReqs(each.second->WorkTable->OutPutReq.view()))
      gains.push_back(std::move(gain));
    return true;
  });
  showGains(gains);
}

// --- The study of tactics.

std::vector<Offer> StudyViewModel::tactics() {
  auto& known = PlayerBattleSkillData::Instance();
  const rules::BuildingWorkload laboratory = jobBuilding(building(BuildTID::KJS), known.IsStudingSkill() ? 1 : 0);
  std::vector<Offer> offers;
  for (const SpellTableItem& row : ExcelData::GetSpellDic()) {
    if (row.Level != 1 || row.IsShow == 0) continue;
    const std::string tactic(row.ClientCodename);
    const auto held = known.GetDataByKey(tactic);
    const int32_t level = held ? held->Skill_Level() : 0;
    Offer offer{.tid = tactic,
        .name = textOf(row.NameTextID),
        .info = textOf(row.InfoTextID),
        .icon = iconOf(IconType::SpellIcon, std::string(row.Icon)),
        .level = level};
    const SpellTableItem* const next = TableHelper::GetSpellByLevel(tactic, level + 1);
    offer.needs(next != nullptr, "UI_BuildingUpgrade_03");
    if (next) {
      offer.time = DisplayItems::duration(next->CostTime);
      offer.costs = CostLine::ofReq(next->CostReq);
      const rules::MissingJobConditions obstacles = rules::missingConditions(*next, laboratory);
      offer.needs(!obstacles.level, "UI_Study_NeedLevel", {next->TechLab_level});
      offer.needs(!obstacles.construction, "UI_Study_Closed");
      offer.needs(!obstacles.jobs, "UI_Study_Busy");
      offer.needsCosts();
    }
    offers.push_back(std::move(offer));
  }
  return offers;
}

void StudyViewModel::study(const std::string& tid) {
  const auto offers = tactics();
  const auto chosen = std::ranges::find(offers, tid, &Offer::tid);
  if (chosen == offers.end() || !chosen->missing.empty()) return;
  auto& known = PlayerBattleSkillData::Instance();
  const WallTime start = now();
  BuildingAddress::techLab().send(C2S_Upgrade_Spell_Start{tid}, start);
  if (!known.ContainsKey(tid)) PlayerInfo::AddPlayerBattleSkill(std::make_shared<BattleSkillData>(tid));
  known.StartStudySkill(tid, chosen->level + 1, start, TableHelper::GetSpellByLevel(tid, chosen->level + 1)->CostTime);
}

Work StudyViewModel::studied() {
  const auto& known = PlayerBattleSkillData::Instance();
  const auto studied = known.IsStudingSkill() ? known.GetDataByKey(known.StudySkillKey) : nullptr;
  if (!studied || !studied->StaticSpellTable()) return {};
  const SpellTableItem& row = *studied->StaticSpellTable();
  const DisplayItem tactic{.name = textOf(row.NameTextID),
      .icon = iconOf(IconType::SpellIcon, std::string(row.Icon)),
      .quality = known.StudyLevel};
  Work study = workOn(known.StudySkillKey, tactic, known.StudyTime.StartTime, known.StudyTime.FinishTime);
  study.priceToEnd();
  return study;
}

// --- Spoils.

namespace {

int32_t secondsToOpen(const std::string& type) {
  const SpoilTableItem* const row = ExcelData::GetSpoilTableItem(type);
  const auto altar = building(BuildTID::Altar);
  if (!row) return 0;
  if (!altar || !altar->staticBuild) return row->Open_time;
  const BuildingBuffData* const speedUp = altar->GetBuffDataByType(BuildingBuffType::Altar_speedup);
  const auto artefact = UserBuff::UserBuffManager::Instance().GetBuffItem(UserBuff::BuffAction::SpoilSpeed);
  return rules::secondsToOpen(
      row->Open_time, {altar->staticBuild->SpoilTimeRate, artefact.AddRate, speedUp ? speedUp->BuffRate : 0});
}

template <class Request>
void askForGains(const BuildingAddress& address, const Request& request, Callback<> done) {
  address.ask<Gains>(request, [done](const Gains& gains) {
    done();
    showRewards(gains);
  });
}

}  // namespace

Offer SpoilViewModel::spoil(const std::string& type, bool isAltarInUse) {
  Offer offer = offerOf(type, DisplayItems::of("Spo", type));
  offer.time = DisplayItems::duration(secondsToOpen(type));
  const rules::MissingJobConditions obstacles =
      rules::missingConditionsForChest(jobBuilding(building(BuildTID::Altar), isAltarInUse ? 1 : 0));
  offer.needs(!obstacles.level, "UI_Spoil_NeedAltar");
  offer.needs(!obstacles.construction, "UI_Spoil_Closed");
  offer.needs(!obstacles.jobs, "UI_Spoil_Busy");
  return offer;
}

Work SpoilViewModel::opening(const std::string& type, WallTime end) {
  return workOn(type, DisplayItems::of("Spo", type), end - std::chrono::seconds(secondsToOpen(type)), end);
}

WallTime SpoilViewModel::open(int64_t id, const std::string& type) {
  const WallTime start = now();
  send(C2S_Spoil_Open{id}, "Altar", 0, start);
  return start + std::chrono::seconds(secondsToOpen(type));
}

WallTime SpoilViewModel::sooner(WallTime end, const BuildingBuffData& speedUp) {
  return rules::sooner(end, speedUp.StartTime, speedUp.BuffRate);
}

void SpoilViewModel::take(int64_t id, Callback<> done) {
  askForGains({"Altar", 0}, C2S_Spoil_Reward{id}, std::move(done));
}

// --- The market.

namespace {

Offer goodOf(const std::string& id, bool isThere = true) {
  Offer offer = offerOf(id, firstOf(id));
  offer.costs = CostLine::ofReq(id + "_price");
  offer.needsFunction(rules::functionOfGood(id));
  offer.needs(isThere, "UI_Market_Sold");
  offer.needs(building(BuildTID::Market) != nullptr, "UI_Market_NeedMarket");
  offer.needsCosts();
  return offer;
}

}  // namespace

std::vector<Offer> ShopViewModel::goods(const std::string& shop) {
  const std::string start = "goods_" + shop + "_";
  std::vector<Offer> goods;
  for (const reqTableItem& row : ExcelData::GetreqDic())
    if (row.ListID.view().starts_with(start) && !row.ListID.view().ends_with("_price"))
      goods.push_back(goodOf(std::string(row.ListID)));
  return goods;
}

void ShopViewModel::buy(const std::string& tid, Callback<> done) {
  if (goodOf(tid).missing.empty()) askForGains(BuildingAddress::townHall(), C2S_ShopSpecial_Mall{tid}, std::move(done));
}

void ShopViewModel::askRarities(bool areOthers, Callback<std::vector<Goods>> answer) {
  const BuildingAddress hall = BuildingAddress::townHall();
  if (areOthers)
    hall.ask<std::vector<Goods>>(C2S_MysteryShop_Refresh_Fee(), answer);
  else
    hall.ask<std::vector<Goods>>(C2S_MysteryShop_Refresh_Free(), answer);
}

std::vector<Offer> ShopViewModel::rarities(const std::vector<Goods>& today) {
  std::vector<Offer> offers;
  for (const Goods& good : today) offers.push_back(goodOf(good.codeName, good.num > 0));
  return offers;
}

void ShopViewModel::buyRarity(const std::string& tid, Callback<> done) {
  if (goodOf(tid).missing.empty()) askForGains(BuildingAddress::townHall(), C2S_MysteryShop_Buy{tid}, std::move(done));
}

const MemberTable<WorkshopViewModel> kWorkshopViewModel = Members<&WorkshopViewModel::products,
    &WorkshopViewModel::make, &WorkshopViewModel::jobs, &WorkshopViewModel::takeProducts>{};

const MemberTable<StudyViewModel> kStudyViewModel =
    Members<&StudyViewModel::tactics, &StudyViewModel::study, &StudyViewModel::studied>{};

const MemberTable<SpoilViewModel> kSpoilViewModel = Members<&SpoilViewModel::spoil, &SpoilViewModel::opening,
    &SpoilViewModel::open, &SpoilViewModel::sooner, &SpoilViewModel::take>{};

const MemberTable<ShopViewModel> kShopViewModel = Members<&ShopViewModel::goods, &ShopViewModel::buy,
    &ShopViewModel::askRarities, &ShopViewModel::rarities, &ShopViewModel::buyRarity>{};

}  // namespace Ostra
