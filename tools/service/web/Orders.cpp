#include "../WebHandlers.h"
#include "tables/payTableItem.h"

// Orders of a provider that takes no money. The game's own connection pays them: C2S_Charge.
namespace Ostra {

namespace {

std::string place(const WebCall& call, const std::string& longId, const std::string& item) {
  const int64_t player = PlayerId::read(longId);
  if (!call.cities.has(PlayerId::of(player)) || !call.cities.tables().get<payTableItem>().find(item))
    throw Refusal("Nobody can order '{}'", item);
  return call.cities.orders.add(player, item);
}

// {"a": the player's long id, "b": the row of the table pay, ...}
std::string order(const WebCall& call, std::string_view parameter) {
  const Json wanted = parseJson(call.text(parameter), "an order");
  return place(call, jsonText(wanted.at("a")), jsonText(wanted.at("b")));
}

Json alipay(const WebCall& call) { return Json(order(call, "passback")); }

Json wechat(const WebCall& call) {
  return {{"prepayid", order(call, "passback")}, {"appid", ""}, {"partnerid", ""}, {"package", ""}, {"noncestr", ""},
      {"timestamp", ""}, {"sign", ""}};
}

Json lunta(const WebCall& call) {
  const std::string made = order(call, "extension");
  return {{"CporderID", made}, {"orderID", made}, {"extension", call.text("extension")}};
}

// Some phones name what is bought as their own shop does.
Json tev(const WebCall& call) {
  std::string item = call.text("productID");
  for (const payTableItem& row : call.cities.tables().get<payTableItem>())
    if (row.PayID_Alias == item) {
      item = std::string(row.ListID);
      break;
    }
  return {{"orderid", place(call, call.text("uid"), item)}};
}

const WebHandlers kOrders = {
    {"AliPayCreate", &alipay},
    {"RvPay", &lunta},
    {"TevCreate", &tev},
    {"WechatPayCreate", &wechat},
    {"luntacreate", &lunta},
    {"luntaioscreate", &lunta},
};

}  // namespace
}  // namespace Ostra
