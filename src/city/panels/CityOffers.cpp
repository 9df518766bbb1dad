#include "panels/CityOffers.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "heroes/BuildingAddress.h"
#include "net/messages/City.h"
#include "state/BattleHandOvers.h"
#include "state/GameRules.h"
#include "tables/ExcelData.h"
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

std::vector<CostLine> costsOf(std::string_view reqListID) {
  const reqTableItem* const row = reqListID.empty() ? nullptr : ExcelData::GetreqTableItem(reqListID);
  return row ? CostLine::of(CostModel::GetCostModelListFormReq(*row)) : std::vector<CostLine>();
}

bool canPay(const CityOffer& offer) { return std::ranges::all_of(offer.costs, &CostLine::isEnough); }

CityOffer offerOf(const buildingsTableItem& row) {
  const MapRawData::Building hall = city().GetTownHall();
  CityOffer offer{.tid = std::string(row.TID),
      .name = textOf(row.NameTextID),
      .info = textOf(row.InfoTextID),
      .icon = iconOf(IconType::BuildingIcon, std::string(row.HudIcon)),
      .level = row.Level,
      .time = row.BuildingTimeSec > 0 ? TimeHelper::ToTimeText(row.BuildingTimeSec) : "",
      .costs = costsOf(row.BuildCostReq)};
  const bool isHall = row.Group == "TownHall";
  if (!isHall && (!hall || hall->level < row.TownHallLevel))
    offer.missing = textOf("UI_CityOffer_Hall", {row.TownHallLevel});
  else if (PlayerInfo::Pd().level() < row.CityLevel)
    offer.missing = textOf("UI_CityOffer_Level", {row.CityLevel});
  else if (!row.UnlockLevelID.empty() && !battleHandOvers().isLevelOver(std::string(row.UnlockLevelID)))
    offer.missing = textOf("UI_CityOffer_Stage");
  else if (!canPay(offer))
    offer.missing = textOf("UI_CityOffer_Cost");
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
    if (offer.missing.empty() && offer.built >= offer.most) offer.missing = textOf("UI_CityOffer_Most");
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
        .icon = iconOf(IconType::BuildingIcon, std::string(row.HudIcon)),
        .level = 1,
        .costs = costsOf(row.BuildCostReq),
        .built = city().GetDecorateNumByNumType(std::string(row.ListID)),
        .most = row.MaxCount};
    if (offer.built >= offer.most)
      offer.missing = textOf("UI_CityOffer_Most");
    else if (!canPay(offer))
      offer.missing = textOf("UI_CityOffer_Cost");
    offers.push_back(std::move(offer));
  }
  return offers;
}

CityOffer CityOffers::details(const std::shared_ptr<BuildingData>& record) {
  return record->staticBuild ? offerOf(*record->staticBuild) : CityOffer();
}

std::vector<CostLine> CityOffers::gains(const std::vector<QDNWDef::DefReq>& gains) {
  std::vector<CostLine> shown;
  for (const QDNWDef::DefReq& gain : gains) {
    const ReqBaseData thing(gain.type, gain.codename, gain.num);
    shown.push_back({iconOf(thing.IconType, thing.Icon), gain.num, true, textOf(thing.NameID), thing.Quality});
  }
  return shown;
}

void CityOffers::showGains(const std::vector<ServerDataSynchronize::ReqVO>& gains) {
  std::vector<QDNWDef::DefReq> shown;
  for (QDNWDef::DefReq& gain : QDNWDef::DefInstance::createDefReqs(gains)) {
    const auto same = std::ranges::find(shown, gain.codename, &QDNWDef::DefReq::codename);
    if (same == shown.end())
      shown.push_back(std::move(gain));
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
    {"details", &CityOffers::details},
    {"lines", &CityOffers::lines},
    {"line", &CityOffers::line},
    {"gains", &CityOffers::gains},
    {"useItem", &CityOffers::useItem},
    {"stopWork", &CityOffers::stopWork},
    {"place", &CityOffers::place},
};

}  // namespace Ostra
