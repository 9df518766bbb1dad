#include "viewmodels/Offer.h"

#include "heroes/BuildingAddress.h"
#include "net/messages/City.h"
#include "rules/Prices.h"
#include "state/Gains.h"
#include "state/GameRules.h"
#include "state/UnlockFunctionHelper.h"
#include "tables/ExcelData.h"
#include "tables/ItemTableItem.h"
#include "tables/TimeHelper.h"
#include "tables/reqTableItem.h"
#include "ui/Screens.h"
#include "viewmodels/ItemSource.h"

namespace Ostra {

std::vector<CostLine> CostLine::of(const std::vector<rules::Price>& prices) {
  std::vector<CostLine> shown;
  for (const rules::Price& price : prices) {
    const ReqBaseData thing(price.catalog, price.type, price.num);
    const int32_t has = Holdings::HasNum(price.catalog, price.type);
    shown.push_back({.icon = iconOf(thing.IconType, thing.Icon),
        .num = price.num,
        .isEnough = has >= price.num,
        .has = has,
        .group = price.catalog,
        .listID = thing.ListID});
  }
  return shown;
}

std::vector<CostLine> CostLine::ofReq(std::string_view reqListID) {
  // If the table has no such row, GetreqTableItem logs an error.
  const bool isKnown = !reqListID.empty() && ExcelData::GetreqTableItem(reqListID);
  return isKnown ? of(rules::pricesOf(loadedTables(), reqListID)) : std::vector<CostLine>();
}

std::vector<CostLine> CostLine::asGains(std::vector<CostLine> lines) {
  for (CostLine& line : lines) line.isEnough = true, line.has = -1;
  return lines;
}

std::string CostLine::missingIn(const std::vector<CostLine>& price) {
  if (std::ranges::all_of(price, &CostLine::isEnough)) return "";
  for (const CostLine& cost : price)
    if (!cost.isEnough && !GameUtility::fitsStorage(cost.listID, cost.num))
      return textOf(cost.listID == "Gold" ? "UI_CityOffer_Vault" : "UI_CityOffer_Barn");
  for (const CostLine& cost : price) {
    const ReqBaseData thing(cost.group, cost.listID, cost.num);
    const ItemSource source = cost.isEnough ? ItemSource() : ItemSource::of(thing);
    if (!source.condition.empty()) return textOf("UI_CityOffer_SourceLater", {textOf(thing.NameID), source.condition});
    if (!source.place.empty()) return textOf("UI_CityOffer_Source", {textOf(thing.NameID), source.place});
  }
  return textOf("UI_CityOffer_Cost");
}

void Offer::needs(bool isMet, std::string_view textId, const ValueList& arguments) {
  if (!isMet) lacks(textOf(textId, arguments));
}

void Offer::needsFunction(std::string_view listID) {
  if (const std::string lock = UnlockFunctionHelper::LockText(listID); !lock.empty()) lacks(lock);
}

void Offer::lacks(std::string reason) {
  if (!missing.empty() && !lacksOnlyCosts) return;
  missing = std::move(reason);
  lacksOnlyCosts = false;
}

void Offer::needsCosts() {
  if (!missing.empty()) return;
  missing = CostLine::missingIn(costs);
  lacksOnlyCosts = !missing.empty();
}

void Work::setTime(int32_t secondsLeft, int32_t secondsInAll) {
  total = std::max(1, secondsInAll);
  left = std::clamp(secondsLeft, 0, total);
  time = DisplayItems::duration(secondsLeft);
}

void Work::priceToEnd() {
  costs = CostLine::of({{"Gem", "Gem", rules::gemsForTime(left, ExcelData::GetglobalsDic())}});
  missing = CostLine::missingIn(costs);
}

std::string DisplayItems::duration(int32_t seconds) {
  constexpr int32_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
  if (seconds < kHour) return TimeHelper::ToTimeText(seconds);
  const auto [unit, nextUnit] = seconds < kDay ? std::pair(kHour, kMinute) : std::pair(kDay, kHour);
  const int32_t rest = seconds % unit / nextUnit * nextUnit;
  return TimeHelper::ToTimeText5(seconds) + (rest > 0 ? duration(rest) : "");
}

DisplayItem DisplayItems::of(const std::string& group, const std::string& type) {
  const ReqBaseData known(group, type, 1);
  return {.tid = type,
      .name = textOf(known.NameID),
      .info = textOf(known.InfoItexID),
      .icon = iconOf(known.IconType, known.Icon),
      .quality = known.Quality};
}

std::vector<CostLine> DisplayItems::gains(const std::vector<QDNWDef::DefReq>& gains) {
  std::vector<CostLine> shown;
  for (const QDNWDef::DefReq& gain : gains) {
    const DisplayItem what = of(gain.type, gain.codename);
    shown.push_back({.icon = what.icon,
        .num = gain.num,
        .isEnough = true,
        .name = what.name,
        .quality = what.quality,
        .group = gain.type,
        .listID = gain.codename});
  }
  return shown;
}

void DisplayItems::useItem(const std::string& listID, Callback<> done) {
  using Gains = std::vector<ServerDataSynchronize::ReqVO>;
  const ItemTableItem* const item = ExcelData::GetItemTableItem(listID);
  if (!item) return done();  // GetItemTableItem has logged an error
  GameUtility::CheckResIsFullByReq(item->Output, [listID, done](bool yes) {
    if (!yes) return done();
    BuildingAddress::townHall().ask<Gains>(C2S_Item_Use{listID, 1}, [done](const Gains& gains) {
      done();
      showRewards(gains);
    });
  });
}

namespace {

// Converts the entries with which scripts describe prices and gains.
std::vector<CostLine> linesOf(const std::vector<CostModel>& cost) {
  std::vector<rules::Price> prices;
  for (const CostModel& line : cost) prices.push_back({line.CostGroup, line.CostCodeName, line.CostNum});
  return CostLine::of(prices);
}

}  // namespace

const MemberTable<CostLine> kCostLine = {
    Members<&CostLine::icon, &CostLine::num, &CostLine::isEnough, &CostLine::has, &CostLine::name, &CostLine::quality,
        &CostLine::group, &CostLine::listID>{},
    {"of", &linesOf}};

const MemberTable<DisplayItem> kDisplayItem = Members<&DisplayItem::tid, &DisplayItem::name, &DisplayItem::info,
    &DisplayItem::icon, &DisplayItem::quality, &DisplayItem::num, &DisplayItem::missing>{};

const MemberTable<Offer> kOffer = Members<&Offer::tid, &Offer::name, &Offer::info, &Offer::icon, &Offer::level,
    &Offer::time, &Offer::costs, &Offer::held, &Offer::most, &Offer::missing, &Offer::lacksOnlyCosts>{};

const MemberTable<Work> kWork = Members<&Work::tid, &Work::name, &Work::icon, &Work::level, &Work::left, &Work::total,
    &Work::time, &Work::costs, &Work::missing>{};

const MemberTable<DisplayItems> kDisplayItems = {
    {"costs", &CostLine::ofReq},  // for a row of the table req
    {"asGains", &CostLine::asGains},
    {"merged", &mergeEqualGains},  // adds up the gains with the same code name
    {"missingIn", &CostLine::missingIn},
    {"lines", &linesOf},
    {"line", +[](const ReqOneInfo& cost) { return CostLine::of({{cost.sGroupType, cost.sType, cost.nNum}}); }},
    Members<&DisplayItems::of, &DisplayItems::gains, &DisplayItems::duration, &DisplayItems::useItem>{},
    {"ofReq", +[](std::string reqListID) { return QDNWDef::DefInstance::createDefReqs(reqListID); }},
    {"showReq", +[](std::string reqListID) { showGains(QDNWDef::DefInstance::createDefReqs(reqListID)); }},
};

}  // namespace Ostra
