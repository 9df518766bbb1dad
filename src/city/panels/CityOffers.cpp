#include "panels/CityOffers.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "core/Session.h"
#include "heroes/BuildingAddress.h"
#include "net/messages/City.h"
#include "rules/Prices.h"
#include "state/BattleHandOvers.h"
#include "state/GameRules.h"
#include "tables/ExcelData.h"
#include "tables/SpoilTableItem.h"
#include "tables/TableHelper.h"
#include "tables/TimeHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/reqTableItem.h"
#include "tables/townhall_levelsTableItem.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

MapRawData& city() { return *PlayerInfo::Instance().MapRawData(); }

CityOffer offerOf(const buildingsTableItem& row) {
  const MapRawData::Building hall = city().GetTownHall();
  CityOffer offer{.tid = std::string(row.TID),
      .name = textOf(row.NameTextID),
      .info = textOf(row.InfoTextID),
      .icon = iconOf(IconType::BuildingIcon, std::string(row.HudIcon)),
      .level = row.Level,
      .time = row.BuildingTimeSec > 0 ? CityOffers::duration(row.BuildingTimeSec) : "",
      .costs = CostLine::ofReq(row.BuildCostReq)};
  offer.needs(
      row.Group == "TownHall" || (hall && hall->level >= row.TownHallLevel), "UI_CityOffer_Hall", {row.TownHallLevel});
  offer.needs(PlayerInfo::Pd().level() >= row.CityLevel, "UI_CityOffer_Level", {row.CityLevel});
  offer.needs(
      row.UnlockLevelID.empty() || battleHandOvers().isLevelOver(std::string(row.UnlockLevelID)), "UI_CityOffer_Stage");
  offer.needs(offer.canPay(), "UI_CityOffer_Cost");
  return offer;
}

}  // namespace

std::vector<CostLine> CostLine::of(std::vector<CostModel> lines) {
  std::vector<CostLine> shown;
  for (CostModel& line : lines) {
    const ReqBaseData thing(line.CostGroup, line.CostCodeName, line.CostNum);
    shown.push_back({.icon = iconOf(thing.IconType, thing.Icon),
        .num = line.CostNum,
        .isEnough = line.IsEnough(),
        .group = line.CostGroup,
        .listID = thing.ListID});
  }
  return shown;
}

std::vector<CostLine> CostLine::ofReq(std::string_view reqListID) {
  const reqTableItem* const row = reqListID.empty() ? nullptr : ExcelData::GetreqTableItem(reqListID);
  return row ? of(CostModel::GetCostModelListFormReq(*row)) : std::vector<CostLine>();
}

void CityOffer::needs(bool isMet, std::string_view textId, const ValueList& arguments) {
  if (!isMet && missing.empty()) missing = textOf(textId, arguments);
}

std::string CityOffers::duration(int32_t seconds) {
  constexpr int32_t kHour = 3600, kDay = 24 * kHour;
  if (seconds < kHour) return TimeHelper::ToTimeText(seconds);
  return seconds % (seconds < kDay ? kHour : kDay) ? TimeHelper::ToTimeText4(seconds)
                                                   : TimeHelper::ToTimeText5(seconds);
}

CityOffer CityOffers::upgrade(const std::shared_ptr<BuildingData>& record) {
  const auto levels = TableHelper::GetBuildListByCodeName(record->CodeName);
  const auto next = std::ranges::find(levels, record->level + 1, &buildingsTableItem::Level);
  return next == levels.end() ? CityOffer() : offerOf(**next);
}

std::vector<CityOffer> CityOffers::buildings(const std::string& category) {
  const townhall_levelsTableItem* const hall = GameUtility::townHallRow();
  std::vector<CityOffer> offers;
  for (const buildingsTableItem& row : ExcelData::GetbuildingsDic()) {
    if (row.Level != 1 || !row.IsShop || row.ShopCategory != category) continue;
    CityOffer offer = offerOf(row);
    offer.built = city().GetBuildingNumByNumType(row.NumType);
    const Value most = hall ? hall->GetValue(row.NumType) : Value();
    offer.most = most.is<int32_t>() ? most.as<int32_t>() : 0;
    offer.needs(offer.built < offer.most, "UI_CityOffer_Most");
    offers.push_back(std::move(offer));
  }
  // What can be had now comes first.
  std::ranges::stable_partition(offers, [](const CityOffer& offer) { return offer.missing.empty(); });
  return offers;
}

std::vector<CityOffer> CityOffers::decorations() {
  std::vector<CityOffer> offers;
  for (const decoratesTableItem& row : ExcelData::GetdecoratesDic()) {
    CityOffer offer{.tid = std::string(row.TID),
        .name = textOf(row.NameTextID),
        .info = textOf("UI_Shop_Decoration", {row.Width, row.Height}),
        .icon = iconOf(IconType::BuildingIcon, std::string(row.HudIcon)),
        .level = 1,
        .costs = CostLine::ofReq(row.BuildCostReq),
        .built = city().GetDecorateNumByNumType(std::string(row.ListID)),
        .most = row.MaxCount};
    offer.needs(offer.built < offer.most, "UI_CityOffer_Most");
    offer.needs(offer.canPay(), "UI_CityOffer_Cost");
    offers.push_back(std::move(offer));
  }
  return offers;
}

CityOffer CityOffers::details(const std::shared_ptr<BuildingData>& record) {
  return record->staticBuild ? offerOf(*record->staticBuild) : CityOffer();
}

CityOffer CityOffers::thing(const std::string& group, const std::string& type) {
  const SpoilTableItem* const spoil = group == "Spo" ? ExcelData::GetSpoilTableItem(type) : nullptr;
  if (spoil)
    return {.tid = type,
        .name = textOf(spoil->NameID),
        .info = textOf(spoil->InfoID),
        .icon = iconOf(IconType::SpellIcon, std::string(spoil->Icon)),
        .level = spoil->Quality};
  const ReqBaseData known(group, type, 1);
  return {.tid = type,
      .name = textOf(known.NameID),
      .info = textOf(known.InfoItexID),
      .icon = iconOf(known.IconType, known.Icon),
      .level = known.Quality};
}

std::vector<CostLine> CityOffers::gains(const std::vector<QDNWDef::DefReq>& gains) {
  std::vector<CostLine> shown;
  for (const QDNWDef::DefReq& gain : gains) {
    const CityOffer what = thing(gain.type, gain.codename);
    shown.push_back({what.icon, gain.num, true, what.name, what.level});
  }
  return shown;
}

void CityOffers::show(const std::vector<QDNWDef::DefReq>& gains) {
  std::vector<QDNWDef::DefReq> shown;
  for (const QDNWDef::DefReq& gain : gains) {
    const auto same = std::ranges::find(shown, gain.codename, &QDNWDef::DefReq::codename);
    if (same == shown.end())
      shown.push_back(gain);
    else
      same->num += gain.num;
  }
  constexpr int32_t kReqs = 8;  // of what kind the screen's list is
  if (!shown.empty())
    screens().Show(
        UIID::Panel_GetItem, static_cast<int32_t>(shown.size()), kReqs, Ops<decltype(shown)>::toValue(shown));
}

void CityOffers::useItem(const std::string& listID, Callback<> done) {
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  BuildingAddress::townHall().ask<Gains>(C2S_Item_Use{listID, 1}, [done](const Gains& gains) {
    done();
    showGains(gains);
  });
}

void CityOffers::stopWork(std::shared_ptr<BuildingData> record) {
  const Ref<BuildingBuilder> builder = BuildingBuilder::Instance();
  const Ref<BuildingInfo> info = BuildingObjects::Get(record->Guid);
  if (builder && info) builder->OnClickStopBuildButton(info);
}

std::vector<CityOffer> CityOffers::reforms(const std::shared_ptr<BuildingData>& record) {
  std::vector<CityOffer> offers;
  const MapRawData::Building hall = city().GetTownHall();
  const auto levels = TableHelper::GetBuildListByCodeName(record->CodeName);  // a young one can't become anything yet
  if (levels.empty()) return offers;
  for (int32_t i = 0; i < levels.back()->ChangeToCount(); ++i) {
    const std::string target(levels.back()->GetChangeToByIndex(i));
    const buildingsTableItem* const row = target.empty() ? nullptr : ExcelData::GetbuildingsTableItem(target + "1");
    if (!row) continue;
    CityOffer offer{.tid = std::to_string(i + 1),
        .name = textOf(row->NameTextID),
        .info = textOf(row->InfoTextID),
        .icon = iconOf(IconType::BuildingIcon, std::string(row->HudIcon)),
        .level = 1,
        .costs = CostLine::ofReq(levels.back()->GetChangeCostReqByIndex(i))};
    offer.needs(!record->nextBdData, "UI_Reform_NotGrownUp");
    offer.needs(hall && hall->level >= row->TownHallLevel, "UI_CityOffer_Hall", {row->TownHallLevel});
    offer.needs(offer.canPay(), "UI_CityOffer_Cost");
    offers.push_back(std::move(offer));
  }
  return offers;
}

void CityOffers::reform(std::shared_ptr<BuildingData> record, int32_t choice) {
  if (const Ref<BuildingBuilder> builder = BuildingBuilder::Instance()) builder->StartReform(record, choice);
}

CityOffer CityOffers::repair(const std::shared_ptr<BuildingData>& gate) {
  CityOffer offer = details(gate);
  const auto left = gate->GetLeftRepairTime(session().serverNow());
  offer.level = std::max(0, static_cast<int32_t>(std::chrono::ceil<std::chrono::seconds>(left).count()));
  offer.time = duration(offer.level);
  offer.costs = lines({CostModel("Gem", "Gem", rules::gemsForTime(offer.level, ExcelData::GetglobalsDic()))});
  offer.missing.clear();
  offer.needs(offer.canPay(), "UI_CityOffer_Cost");
  return offer;
}

void CityOffers::finishRepair(std::shared_ptr<BuildingData> gate) {
  constexpr int32_t kForGems = 1, kToItsEnd = -1;
  const CityOffer offer = repair(gate);
  if (offer.level > 0 && offer.missing.empty())
    BuildingBuilder::AddRepairTime(gate, kForGems, kToItsEnd, {"Gem", "Gem", offer.costs.front().num});
}

void CityOffers::startUpgrade(std::shared_ptr<BuildingData> record) {
  if (const Ref<BuildingBuilder> builder = BuildingBuilder::Instance()) builder->StartUpgrade(record);
}

void CityOffers::place(const std::string& tid, bool isDecoration) {
  const Ref<BuildingBuilder> builder = BuildingBuilder::Instance();
  if (!builder) return;
  const int64_t id = PlayerInfo::Instance().MaxInstanceId() + 1;
  const Ref<BuildingInfo> made =
      isDecoration ? BuildingBuilder::CreateDecorate(tid, id) : BuildingBuilder::CreateBuilding(tid, id);
  if (!made) return;
  builder->MoveToFreePlace(made);
  builder->SelectBuilding(made);
}

const Described<CostLine> kCostLine = {
    {"icon", &CostLine::icon},
    {"num", &CostLine::num},
    {"isEnough", &CostLine::isEnough},
    {"name", &CostLine::name},
    {"quality", &CostLine::quality},
    {"group", &CostLine::group},
    {"listID", &CostLine::listID},
    {"of", &CostLine::of},
};

const Described<CityOffer> kCityOffer = {
    {"tid", &CityOffer::tid},
    {"name", &CityOffer::name},
    {"info", &CityOffer::info},
    {"icon", &CityOffer::icon},
    {"level", &CityOffer::level},
    {"time", &CityOffer::time},
    {"costs", &CityOffer::costs},
    {"built", &CityOffer::built},
    {"most", &CityOffer::most},
    {"missing", &CityOffer::missing},
};

const Described<CityOffers> kCityOffers = {
    {"upgrade", &CityOffers::upgrade},
    {"buildings", &CityOffers::buildings},
    {"decorations", &CityOffers::decorations},
    {"startUpgrade", &CityOffers::startUpgrade},
    {"reforms", &CityOffers::reforms},
    {"reform", &CityOffers::reform},
    {"repair", &CityOffers::repair},
    {"finishRepair", &CityOffers::finishRepair},
    {"details", &CityOffers::details},
    {"costs", &CostLine::ofReq},  // of a row of the table req
    {"lines", &CityOffers::lines},
    {"line", &CityOffers::line},
    {"gains", &CityOffers::gains},
    {"duration", &CityOffers::duration},
    {"useItem", &CityOffers::useItem},
    {"stopWork", &CityOffers::stopWork},
    {"place", &CityOffers::place},
};

}  // namespace Ostra
