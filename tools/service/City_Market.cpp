#include <algorithm>

#include "City.h"
#include "rules/Waits.h"
#include "tables/SpoilTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/reqTableItem.h"

namespace Ostra {

namespace {

constexpr std::string_view kRarity = "goods_Mystety_", kPrice = "_price";

JsonObject& spoilOf(JsonObject& city, int64_t id) {
  for (Json& each : listIn(city, "spoils"))
    if (each.at("instanceId") == id) return each.as_object();
  throw Refusal("The player has no spoil {}", id);
}

}  // namespace

// ---- Shops

void City::trade(const std::string& good, int32_t num) {
  constexpr int32_t kMost = 99;
  building("Market");
  const std::string price = good + std::string(kPrice);
  if (!good.starts_with("goods_") || num < 1 || num > kMost || !tables_.get<reqTableItem>().find(price))
    throw Refusal("{} '{}' aren't for sale", num, good);
  pay(needs(price, 100 * num));
  data_ = gain(needs(good, 100 * num));
}

void City::buy(const C2S_ShopSpecial_Mall& asked) {
  if (asked.listID.starts_with(kRarity)) throw Refusal("{} isn't always for sale", asked.listID);
  trade(asked.listID, asked.num);
}

// Each day there are others, one of each.
void City::showGoods(const C2S_MysteryShop_Refresh_Free&) {
  building("Market");
  if (listIn(city_, "rarities").empty()) drawGoods();
  data_ = city_["rarities"];
}

void City::changeGoods(const C2S_MysteryShop_Refresh_Fee&) {
  building("Market");
  pay(needs("req_rarities"));
  drawGoods();
  data_ = city_["rarities"];
}

void City::drawGoods() {
  constexpr size_t kOffered = 4;
  std::vector<std::string> hat;
  for (const reqTableItem& row : tables_.get<reqTableItem>())
    if (row.ListID.view().starts_with(kRarity) && !row.ListID.view().ends_with(kPrice)) hat.emplace_back(row.ListID);
  Random chance(static_cast<uint64_t>(toMs(request_.time)));
  JsonArray& goods = city_["rarities"].emplace_array();
  while (!hat.empty() && goods.size() < kOffered) {
    const auto drawn = hat.begin() + chance.whole(0, static_cast<int32_t>(hat.size()));
    goods.push_back({{"codeName", *drawn}, {"num", 1}});
    hat.erase(drawn);
  }
}

void City::buyRarity(const C2S_MysteryShop_Buy& asked) {
  for (Json& good : listIn(city_, "rarities")) {
    JsonObject& offered = good.as_object();
    if (jsonText(offered["codeName"]) != asked.listID || number(offered, "num") < 1) continue;
    offered["num"] = number(offered, "num") - 1;
    return trade(asked.listID, 1);
  }
  throw Refusal("'{}' isn't for sale today", asked.listID);
}

// ---- Spoils: the altar opens one at a time

void City::openSpoil(const C2S_Spoil_Open& asked) {
  JsonObject& altar = building("Altar");
  JsonObject& spoil = spoilOf(city_, asked.instanceId);
  for (const Json& each : listIn(city_, "spoils"))
    if (each.at("endTime") != 0) throw Refusal("Another one lies on the altar");
  const auto* const kind = tables_.get<SpoilTableItem>().find(jsonText(spoil["codeName"]));
  if (!kind || taskOf(altar, "TaskBuilding")) throw Refusal("The altar can't open it");
  const int32_t seconds = rules::shortened(kind->Open_time, rowOf(altar).SpoilTimeRate);
  spoil["endTime"] = toMs(request_.time + std::chrono::seconds(seconds));
}

void City::takeSpoil(const C2S_Spoil_Reward& asked) {
  const JsonObject spoil = spoilOf(city_, asked.instanceId);
  if (spoil.at("endTime") == 0 || fromMs(spoil.at("endTime")) > request_.time) throw Refusal("It isn't open yet");
  eraseIf(listIn(city_, "spoils"), [&](const Json& each) { return each.at("instanceId") == asked.instanceId; });
  data_ = gain(needs("req_" + jsonText(spoil.at("codeName"))));
}

}  // namespace Ostra
