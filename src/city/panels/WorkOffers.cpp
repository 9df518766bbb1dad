#include "panels/WorkOffers.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "buildings/WorkShopModel.h"
#include "core/Session.h"
#include "heroes/BattleSkillData.h"
#include "heroes/BuildingAddress.h"
#include "heroes/PlayerBattleSkillData.h"
#include "hotscript/WallTimes.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "rules/Prices.h"
#include "rules/Waits.h"
#include "tables/ExcelData.h"
#include "tables/SpellTableItem.h"
#include "tables/SpoilTableItem.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/reqTableItem.h"
#include "tables/workTableItem.h"
#include "ui/Screens.h"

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

// What a row of gains begins with.
CityOffer offerOf(std::string tid, std::string_view reqListID) {
  const reqTableItem* const row = ExcelData::GetreqTableItem(reqListID);
  CityOffer offer = row ? CityOffers::thing(row->GetResCatalogByIndex(0), row->GetResTypeByIndex(0)) : CityOffer();
  offer.tid = std::move(tid);
  if (row && row->GetResNumByIndex(0) > 1) offer.name += fmt::format(" ×{}", row->GetResNumByIndex(0));
  return offer;
}

void showProgress(CityOffer& offer, WallTime start, WallTime finish) {
  offer.most = std::max(1, secondsOf(finish - start));
  offer.built = std::clamp(secondsOf(now() - start), 0, offer.most);
  offer.time = CityOffers::duration(secondsOf(finish - now()));
}

}  // namespace

// ---- The workshop

std::vector<CityOffer> WorkOffers::products() {
  const auto workshop = building(BuildTID::Work);
  std::vector<CityOffer> offers;
  for (const workTableItem& row : ExcelData::GetworkDic()) {
    CityOffer offer = offerOf(std::string(row.ListID), row.OutPutReq);
    offer.time = CityOffers::duration(row.Time);
    offer.costs = CostLine::ofReq(row.InPutReq);
    offer.needs(workshop && workshop->level >= row.UnlockWorkLevel, "UI_Work_NeedLevel", {row.UnlockWorkLevel});
    offer.needs(workshop && workshop->is_Creating == 0, "UI_Work_Closed");
    offer.needs(std::ssize(PlayerInfo::Instance().PlayersWorks) < rules::kLongestQueue, "UI_Work_Busy");
    offer.needs(offer.canPay(), "UI_CityOffer_Cost");
    offers.push_back(std::move(offer));
  }
  return offers;
}

void WorkOffers::make(const std::string& tid) {
  const auto offers = products();
  const auto chosen = std::ranges::find(offers, tid, &CityOffer::tid);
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

std::vector<CityOffer> WorkOffers::jobs() {
  std::vector<CityOffer> jobs;
  for (const auto& [id, work] : PlayerInfo::Instance().PlayersWorks) {
    if (!work->WorkTable) continue;
    jobs.push_back(offerOf(std::to_string(id), work->WorkTable->OutPutReq));
    showProgress(jobs.back(), work->StartTimeStamp, work->FinishTimeStamp);
  }
  return jobs;
}

void WorkOffers::takeProducts() {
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
  CityOffers::show(gains);
}

// ---- The study of tactics

std::vector<CityOffer> StudyOffers::tactics() {
  const auto lab = building(BuildTID::KJS);
  auto& known = PlayerBattleSkillData::Instance();
  std::vector<CityOffer> offers;
  for (const SpellTableItem& row : ExcelData::GetSpellDic()) {
    if (row.Level != 1 || row.IsShow == 0) continue;
    const std::string tactic(row.ClientCodename);
    const auto held = known.GetDataByKey(tactic);
    const int32_t level = held ? held->Skill_Level() : 0;
    CityOffer offer{.tid = tactic,
        .name = textOf(row.NameTextID),
        .info = textOf(row.InfoTextID),
        .icon = iconOf(IconType::SpellIcon, std::string(row.Icon)),
        .level = level};
    const SpellTableItem* const next = TableHelper::GetSpellByLevel(tactic, level + 1);
    offer.needs(next != nullptr, "UI_BuildingUpgrade_03");
    if (next) {
      offer.time = CityOffers::duration(next->CostTime);
      offer.costs = CostLine::ofReq(next->CostReq);
      offer.needs(lab && lab->level >= next->TechLab_level, "UI_Study_NeedLevel", {next->TechLab_level});
      offer.needs(lab && lab->is_Creating == 0, "UI_Study_Closed");
      offer.needs(!known.IsStudingSkill(), "UI_Study_Busy");
      offer.needs(offer.canPay(), "UI_CityOffer_Cost");
    }
    offers.push_back(std::move(offer));
  }
  return offers;
}

void StudyOffers::study(const std::string& tid) {
  const auto offers = tactics();
  const auto chosen = std::ranges::find(offers, tid, &CityOffer::tid);
  if (chosen == offers.end() || !chosen->missing.empty()) return;
  auto& known = PlayerBattleSkillData::Instance();
  const WallTime start = now();
  BuildingAddress::techLab().send(C2S_Upgrade_Spell_Start{tid}, start);
  if (!known.ContainsKey(tid)) PlayerInfo::AddPlayerBattleSkill(std::make_shared<BattleSkillData>(tid));
  known.StartStudySkill(tid, chosen->level + 1, start, TableHelper::GetSpellByLevel(tid, chosen->level + 1)->CostTime);
}

CityOffer StudyOffers::studied() {
  const auto& known = PlayerBattleSkillData::Instance();
  const auto tactic = known.IsStudingSkill() ? known.GetDataByKey(known.StudySkillKey) : nullptr;
  if (!tactic || !tactic->StaticSpellTable()) return {};
  const SpellTableItem& row = *tactic->StaticSpellTable();
  CityOffer offer{.tid = known.StudySkillKey,
      .name = textOf(row.NameTextID),
      .icon = iconOf(IconType::SpellIcon, std::string(row.Icon)),
      .level = known.StudyLevel};
  showProgress(offer, known.StudyTime.StartTime, known.StudyTime.FinishTime);
  const int32_t left = offer.most - offer.built;
  offer.costs = CityOffers::lines({CostModel("Gem", "Gem", rules::gemsForTime(left, ExcelData::GetglobalsDic()))});
  offer.needs(offer.canPay(), "UI_CityOffer_Cost");
  return offer;
}

// ---- Spoils, which the altar opens

namespace {

int32_t secondsToOpen(const std::string& type) {
  const SpoilTableItem* const row = ExcelData::GetSpoilTableItem(type);
  const auto altar = building(BuildTID::Altar);
  return row ? rules::shortened(row->Open_time, altar && altar->staticBuild ? altar->staticBuild->SpoilTimeRate : 0)
             : 0;
}

template <class Request>
void askForGains(const BuildingAddress& address, const Request& request, Callback<> done) {
  address.ask<Gains>(request, [done](const Gains& gains) {
    done();
    CityOffers::showGains(gains);
  });
}

}  // namespace

CityOffer SpoilOffers::spoil(const std::string& type) {
  CityOffer offer = CityOffers::thing("Spo", type);
  offer.time = CityOffers::duration(secondsToOpen(type));
  return offer;
}

CityOffer SpoilOffers::opening(const std::string& type, WallTime end) {
  CityOffer offer = spoil(type);
  showProgress(offer, end - std::chrono::seconds(secondsToOpen(type)), end);
  return offer;
}

WallTime SpoilOffers::open(int64_t id, const std::string& type) {
  const WallTime start = now();
  send(C2S_Spoil_Open{id}, "Altar", 0, start);
  return start + std::chrono::seconds(secondsToOpen(type));
}

void SpoilOffers::take(int64_t id, Callback<> done) {
  askForGains({"Altar", 0}, C2S_Spoil_Reward{id}, std::move(done));
}

// ---- The market

namespace {

CityOffer goodOf(const std::string& id) {
  CityOffer offer = offerOf(id, id);
  offer.costs = CostLine::ofReq(id + "_price");
  offer.needs(building(BuildTID::Market) != nullptr, "UI_Market_NeedMarket");
  offer.needs(offer.canPay(), "UI_CityOffer_Cost");
  return offer;
}

}  // namespace

std::vector<CityOffer> ShopOffers::goods(const std::string& shop) {
  const std::string start = "goods_" + shop + "_";
  std::vector<CityOffer> goods;
  for (const reqTableItem& row : ExcelData::GetreqDic())
    if (row.ListID.view().starts_with(start) && !row.ListID.view().ends_with("_price"))
      goods.push_back(goodOf(std::string(row.ListID)));
  return goods;
}

void ShopOffers::buy(const std::string& tid, Callback<> done) {
  if (goodOf(tid).missing.empty()) askForGains(BuildingAddress::townHall(), C2S_ShopSpecial_Mall{tid}, std::move(done));
}

void ShopOffers::askRarities(bool areOthers, Callback<std::vector<CityOffer>> answer) {
  const Callback<const std::vector<Goods>&> show = [answer](const std::vector<Goods>& today) {
    std::vector<CityOffer> offers;
    for (const Goods& good : today) {
      CityOffer offer = goodOf(good.codeName);
      if (good.num < 1) offer.missing = textOf("UI_Market_Sold");
      offers.push_back(std::move(offer));
    }
    answer(offers);
  };
  const BuildingAddress hall = BuildingAddress::townHall();
  areOthers ? hall.ask<std::vector<Goods>>(C2S_MysteryShop_Refresh_Fee(), show)
            : hall.ask<std::vector<Goods>>(C2S_MysteryShop_Refresh_Free(), show);
}

void ShopOffers::buyRarity(const std::string& tid, Callback<> done) {
  if (goodOf(tid).missing.empty()) askForGains(BuildingAddress::townHall(), C2S_MysteryShop_Buy{tid}, std::move(done));
}

const Described<WorkOffers> kWorkOffers = {
    {"products", &WorkOffers::products},
    {"make", &WorkOffers::make},
    {"jobs", &WorkOffers::jobs},
    {"takeProducts", &WorkOffers::takeProducts},
};

const Described<StudyOffers> kStudyOffers = {
    {"tactics", &StudyOffers::tactics},
    {"study", &StudyOffers::study},
    {"studied", &StudyOffers::studied},
};

const Described<SpoilOffers> kSpoilOffers = {
    {"spoil", &SpoilOffers::spoil},
    {"opening", &SpoilOffers::opening},
    {"open", &SpoilOffers::open},
    {"take", &SpoilOffers::take},
};

const Described<ShopOffers> kShopOffers = {
    {"goods", &ShopOffers::goods},
    {"buy", &ShopOffers::buy},
    {"askRarities", &ShopOffers::askRarities},
    {"buyRarity", &ShopOffers::buyRarity},
};

}  // namespace Ostra
