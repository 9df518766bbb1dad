#include <algorithm>

#include "../Cities.h"
#include "../Handlers.h"
#include "Activities.h"
#include "Buildings.h"
#include "Tasks.h"
#include "net/messages/City.h"
#include "rules/JobConditions.h"
#include "rules/JobTimes.h"
#include "rules/Prices.h"
#include "rules/Purse.h"
#include "rules/Shops.h"
#include "tables/ItemTableItem.h"
#include "tables/SpoilTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/item_buffTableItem.h"
#include "tables/payTableItem.h"
#include "tables/reqTableItem.h"

// Shops, items, and spoils: chests that the altar opens.
namespace Ostra {

namespace {

constexpr std::string_view kRarity = "goods_Mystety_", kPrice = "_price";

JsonObject& spoilOf(City& city, int64_t id) { return findIn(listIn(city.stored, field::kSpoils), id, "chest"); }

// --- Shops.

void buyResources(City& city, const C2S_Gem_Buy_Res& asked) {
  if (asked.amount == 0) return;  // the player has got the missing resources in the meantime
  if (asked.amount < 0 || (asked.resource != "Gold" && asked.resource != "Elixir"))
    throw Refusal("Gems can't buy {} {}", asked.amount, asked.resource);
  const int64_t held = number(city.stored, asked.resource == "Gold" ? field::kGold : field::kFood);
  if (!rules::canBuyMissing(held + asked.amount, city.capacity(asked.resource)))
    throw Refusal("The city has no room for {} {}", asked.amount, asked.resource);
  city.payGems(rules::gemsForResources(asked.amount, city.tables.get<globalsTableItem>()));
  city.gain({{"Res", asked.resource, asked.amount}});
}

JsonArray buyGood(City& city, const std::string& good, int32_t num) {
  constexpr int32_t kMost = 99;
  city.building("Market");
  const std::string price = good + std::string(kPrice);
  if (!good.starts_with("goods_") || num < 1 || num > kMost || !city.tables.get<reqTableItem>().find(price))
    throw Refusal("{} '{}' aren't for sale", num, good);
  city.requireFunction(rules::functionOfGood(good));
  city.pay(city.prices(price, 100 * num));
  return city.gain(city.prices(good, 100 * num));
}

JsonArray buy(City& city, const C2S_ShopSpecial_Mall& asked) {
  if (asked.listID.starts_with(kRarity)) throw Refusal("Only the merchant for rare goods sells {}", asked.listID);
  return buyGood(city, asked.listID, asked.num);
}

// Selects the goods that the merchant for rare goods offers today. They are random, but all different.
void selectGoods(City& city) {
  constexpr size_t kOffered = 4;
  std::vector<std::string> candidates;
  for (const reqTableItem& row : city.tables.get<reqTableItem>())
    if (row.ListID.view().starts_with(kRarity) && !row.ListID.view().ends_with(kPrice))
      candidates.emplace_back(row.ListID);
  Random chance = city.randomNumbers();
  JsonArray& goods = city.stored[field::kOffers].emplace_array();
  while (!candidates.empty() && goods.size() < kOffered) {
    const auto drawn = candidates.begin() + chance.whole(0, static_cast<int32_t>(candidates.size()));
    goods.push_back({{key::kCodeName, *drawn}, {key::kNum, 1}});
    candidates.erase(drawn);
  }
}

Json showGoods(City& city, const C2S_MysteryShop_Refresh_Free&) {
  city.building("Market");
  if (listIn(city.stored, field::kOffers).empty()) selectGoods(city);
  return city.stored[field::kOffers];
}

Json refreshGoods(City& city, const C2S_MysteryShop_Refresh_Fee&) {
  city.building("Market");
  city.pay("req_rarities");
  selectGoods(city);
  return city.stored[field::kOffers];
}

JsonArray buyRarity(City& city, const C2S_MysteryShop_Buy& asked) {
  // A new day has just begun. The client asks for its goods now.
  if (listIn(city.stored, field::kOffers).empty()) return {};
  for (Json& good : listIn(city.stored, field::kOffers)) {
    JsonObject& offered = good.as_object();
    if (nameOf(offered) != asked.listID || number(offered, key::kNum) < 1) continue;
    offered[key::kNum] = number(offered, key::kNum) - 1;
    countBountyAction(city, BountyAction::BuyRarity);
    return buyGood(city, asked.listID, 1);
  }
  throw Refusal("'{}' isn't for sale today", asked.listID);
}

// --- Items.

JsonArray useItem(City& city, const C2S_Item_Use& asked) {
  const auto* const item = city.tables.get<ItemTableItem>().find(asked.listID);
  if (!item || item->Output.empty() || asked.num < 1 || asked.num > 999)
    throw Refusal("The item '{}' can't be used {} times", asked.listID, asked.num);
  city.pay({{"Ite", asked.listID, asked.num}});
  return city.gain(city.prices(item->Output, 100 * asked.num));
}

// --- Spoils: chests that the altar opens, one at a time.

// Returns the rate of the speed-up that is running for the altar; 0: none is running.
float speedOf(City& city, JsonObject& altar) {
  for (const Json& buff : listIn(altar, key::kBuffs))
    if (const auto* const row = city.tables.get<item_buffTableItem>().find(textIn(buff, key::kId));
        row && endOf(buff) > city.now)
      return row->BuffRate;
  return 0;
}

void openSpoil(City& city, const C2S_Spoil_Open& asked) {
  JsonObject& altar = city.building("Altar");
  JsonObject& spoil = spoilOf(city, asked.instanceId);
  const auto* const kind = city.tables.get<SpoilTableItem>().find(nameOf(spoil));
  const auto opened = std::ranges::count_if(
      listIn(city.stored, field::kSpoils), [](const Json& each) { return endOf(each) != WallTime(); });
  if (!kind || rules::missingConditionsForChest({levelOf(altar), isAtWork(altar), static_cast<int32_t>(opened)}))
    throw Refusal("The altar can't open the chest now");
  const int32_t seconds = rules::secondsToOpen(
      kind->Open_time, {city.rowOf(altar).SpoilTimeRate, city.modifierOf("SpoilSpeed").rate, speedOf(city, altar)});
  spoil[key::kEndTime] = toMs(city.now + std::chrono::seconds(seconds));
}

JsonArray takeSpoil(City& city, const C2S_Spoil_Reward& asked) {
  const JsonObject spoil = spoilOf(city, asked.instanceId);
  if (endOf(spoil) == WallTime() || !city.isOver(endOf(spoil))) throw Refusal("The chest isn't open yet");
  eraseIf(listIn(city.stored, field::kSpoils), [&](const Json& each) { return hasId(each, asked.instanceId); });
  countBountyAction(city, BountyAction::OpenSpoil);
  return city.gain("req_" + nameOf(spoil));
}

// --- Purchases with money.

// Delivers an order once. If the client repeats the request because it got no answer, the player gets nothing more.
JsonArray charge(City& city, const C2S_Charge& asked) {
  const std::string item = city.cities.orders.pay(asked.order, city.id);
  const auto* const row = city.tables.get<payTableItem>().find(item);
  if (!row) return {};
  City::Prices gains = deliver(city, *row);
  gains.push_back({"Exp", "Exp_Vip", row->VipExp});
  JsonObject& vip = groupIn(city.stored, field::kVip);
  vip[key::kPaidMoney] = number(vip, key::kPaidMoney) + row->CostNumber / 100;
  JsonArray gained = city.gain(gains);
  city.tell("C2S_Activity_Update", activitiesOf(city));
  return gained;
}

const Handlers kMarket = {
    charge,
    buyResources,
    useItem,
    buy,
    showGoods,
    refreshGoods,
    buyRarity,
    openSpoil,
    takeSpoil,
};

}  // namespace
}  // namespace Ostra
